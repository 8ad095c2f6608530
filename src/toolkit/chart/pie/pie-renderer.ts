import { KroChartTextUtils } from '#axis'
import {
  KroColorUtils,
  type KroContainer,
  KroCSSStyle,
  KroFill,
  KroLayoutUtils,
  KroObj,
  KroPoint,
  type KroRectangle,
  KroStyleUtils,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { recordOf } from '../data/chart-data.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import type { ChartOptions } from '../options/chart-options.ts'
import { getRenderedSeries } from '../plot/data-shapes.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { KroChartTooltipUtils } from '../text/tooltip-utils.ts'
import { KroPieChart } from './pie-chart.ts'
import { KroPieInfo, LabelPosition, LabelType } from './pie-info.ts'
import { KroSliceInfo } from './slice-info.ts'

/** The radius as a fraction of the smaller side of the space, without and with labels outside. */
const RADIUS = 0.4
const RADIUS_LABELS = 0.33

/** The depth as a fraction of the height of the space. */
const THREED_DEPTH = 0.1
/** How much smaller the vertical radius of a solid pie is than the horizontal one. */
const THREED_TILT = 0.41
const THREED_MARGIN = 5
const THREED_LABEL_ROOM = 1.125

/**
 * Creates the pie of a chart from its options and data. Each series is a slice, sized by its value in the first group.
 */
export const KroPieRenderer = {
  render(chart: KroChartImpl, container: KroContainer, space: KroRectangle): KroPieChart {
    renderGroupLabel(chart, container, space)
    const pie = new KroPieChart(chart.getContext(), chart.getEventManager())
    pie.setPieInfo(createPieInfo(chart))
    placePie(chart, pie, space)
    const slices = createSliceInfos(chart)
    if (KroStyleUtils.isLocaleR2L()) slices.reverse()
    for (const slice of slices) pie.addSliceInfo(slice)
    container.addChild(pie)
    pie.render()
    setInitialSelection(chart, pie)
    return pie
  },
}
KroObj.createSubclass(KroPieRenderer, KroObj, 'KroPieRenderer')

/** Draws the name of the group below the pie, with an empty line below it. */
function renderGroupLabel(chart: KroChartImpl, container: KroContainer, space: KroRectangle): void {
  const label = KroChartDataUtils.getGroupLabel(chart, 0)
  if (!label) return
  const style = chart.getOptions().styleDefaults.pieLabelStyle
  const manager = chart.getEventManager()
  const text = KroChartTextUtils.createText(manager, container, String(label), style, 0, 0, space.w, space.h)
  if (!text) return
  KroLayoutUtils.alignTextStart(text)
  const { w, h } = text.getDimensions()
  space.h -= h
  KroLayoutUtils.position(space, 'bottom', text, w, h, 0)
}

const LABEL_POSITIONS = new Map<string, LabelPosition>([
  ['inside', LabelPosition.INSIDE],
  ['outside', LabelPosition.OUTSIDE_FEELERS],
])

const LABEL_TYPES = new Map<string, LabelType>([
  ['text', LabelType.TEXT],
  ['value', LabelType.VALUE],
  ['textAndPercent', LabelType.TEXT_PERCENT],
])

const FILL_TYPES: Record<ChartOptions['styleDefaults']['seriesEffect'], number> = {
  gradient: KroFill.GRADIENT,
  pattern: KroFill.PATTERN,
  color: KroFill.COLOR,
}

function createPieInfo(chart: KroChartImpl): KroPieInfo {
  const { sliceLabel, pieFeelerColor } = chart.getOptions().styleDefaults
  const info = new KroPieInfo()
  info.setFillType(FILL_TYPES[KroChartStyleUtils.getSeriesEffect(chart)])
  info.setFeelerColor(pieFeelerColor)
  info.setCSSStyle(new KroCSSStyle(sliceLabel.style))
  info.setLabelPosition(LABEL_POSITIONS.get(sliceLabel.position) ?? LabelPosition.NONE)
  info.setLabelType(LABEL_TYPES.get(sliceLabel.textType) ?? LabelType.PERCENT)
  info.setConverter(sliceLabel.converter)
  info.setAnimationDuration(KroChartStyleUtils.getAnimationDuration(chart))
  return info
}

function placePie(chart: KroChartImpl, pie: KroPieChart, space: KroRectangle): void {
  const { x, y, w, h } = space
  const center = new KroPoint(x + Math.floor(w / 2), y + Math.floor(h / 2))
  const info = pie.getPieInfo()
  if (chart.getOptions().styleDefaults.threeDEffect === 'on') {
    const depth = THREED_DEPTH * h
    pie.set3D(true)
    pie.setDepth(depth)
    center.y -= Math.floor(depth / 2)
    const radius = Math.max(0, solidRadius(info, space))
    pie.setPosition(center, radius, radius * (1 - THREED_TILT), space)
  } else {
    const hasLabelsOutside = info.getLabelPosition() === LabelPosition.OUTSIDE_FEELERS
    const radius = Math.max(0, Math.floor(Math.min(w, h) * (hasLabelsOutside ? RADIUS_LABELS : RADIUS)))
    pie.setPosition(center, radius, radius, space)
  }
}

/** Leaves room for a line of labels above and below a solid pie. */
function solidRadius(info: KroPieInfo, { w, h }: KroRectangle): number {
  if (info.getLabelPosition() !== LabelPosition.OUTSIDE_FEELERS) return Math.min(w, h) / 2 - THREED_MARGIN
  const style = info.getCSSStyle()?.getStyle('font-size') ?? KroCSSStyle.DEFAULT_FONT_SIZE
  return Math.min((h / 2 - Number.parseFloat(style)) / THREED_LABEL_ROOM, w * RADIUS_LABELS)
}

/** Leaves out series without a positive value. */
function createSliceInfos(chart: KroChartImpl): KroSliceInfo[] {
  return getRenderedSeries(chart).flatMap(index => {
    const value = KroChartDataUtils.getValue(chart, index, 0) ?? 0
    return value > 0 ? createSliceInfo(chart, index, value) : []
  })
}

function createSliceInfo(chart: KroChartImpl, seriesIndex: number, value: number): KroSliceInfo {
  const info = new KroSliceInfo()
  info.setId(KroChartDataUtils.getSeries(chart, seriesIndex)!)
  info.setValue(value)
  info.setText(KroChartDataUtils.getSeriesLabel(chart, seriesIndex) ?? undefined)
  info.setTooltip(KroChartTooltipUtils.getDatatip(null, chart, seriesIndex, 0) ?? undefined)
  info.setExplode(KroChartStyleUtils.getPieSliceExplode(chart, seriesIndex))
  const color = KroChartStyleUtils.getColor(chart, seriesIndex)
  info.setFillColor(KroColorUtils.getRGB(color))
  info.setFillAlpha(KroColorUtils.getAlpha(color))
  const borderColor = KroChartStyleUtils.getBorderColor(chart, seriesIndex)
  if (borderColor) {
    info.setStrokeColor(KroColorUtils.getRGB(borderColor))
    info.setStrokeAlpha(KroColorUtils.getAlpha(borderColor))
  }
  info.setAction(recordOf(KroChartDataUtils.getDataItem(chart, seriesIndex, 0))?.action)
  return info
}

/** Selects the slices that are named in the data. */
function setInitialSelection(chart: KroChartImpl, pie: KroPieChart): void {
  const selected = KroChartDataUtils.getInitialSelection(chart) ?? []
  const ids = selected.flatMap(({ series }) => {
    const index = series === undefined ? -1 : KroChartDataUtils.getSeriesIndex(chart, series)
    return KroChartDataUtils.getSeries(chart, index) ?? []
  })
  chart.getSelectionHandler()?.processInitialSelections(ids, pie.__getSlices())
}
