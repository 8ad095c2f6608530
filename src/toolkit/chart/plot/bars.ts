import {
  KroContainer,
  type KroFill,
  KroGradientFill,
  KroPolygon,
  KroSelectablePolygon,
  KroSelectionEffectUtils,
  KroSolidFill,
  KroSolidStroke,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartAxisUtils } from '../data/extents.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import type { ChartAxes } from '../drawing.ts'
import { KroChartObjPeer } from '../interaction/logical-objects.ts'
import { KroChartSeriesEffectUtils } from '../style/series-effects.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { getRenderedSeries, UNSEEN_FILL } from './data-shapes.ts'
import { getValueAxis } from './runs.ts'

export interface Bar {
  seriesIndex: number
  groupIndex: number
  /** Four corners as a flat list of x and y: two at the end that shows the value, then two at the base. */
  points: number[]
  /** Whether the bar is visible. A bar without length is not, but receives pointer events. */
  isSeen: boolean
}

const LEAST_SEEN_LENGTH = 1
/** Thinner bars would be too faint to see. If there is not enough room, they overlap. */
const LEAST_WIDTH = 1
/** Thinner bars get no gradient: it would look like one colour, yet take the browser as long as the bars themselves. */
const LEAST_SHADED_WIDTH = 2
const UNSEEN_LENGTH = 3

/** Returns the bars in drawing order. They are clipped at the ends of the value axis, and left out beyond it. */
export function layoutBars(chart: KroChartImpl, axes: ChartAxes): Bar[] {
  const isHorizontal = KroChartTypeUtils.isHorizontal(chart)
  const isStacked = KroChartTypeUtils.isStacked(chart)
  const isSideBySide = !isStacked && !KroChartDataUtils.hasMixedFrequency(chart)

  const series = getRenderedSeries(chart, 'bar')
  if (!isStacked && KroChartTypeUtils.isMirrored(chart)) series.reverse()
  const width = KroChartStyleUtils.getBarWidth(chart, series.length, axes.x)
  const y2Offset = KroChartStyleUtils.getY2BarOffset(chart, width)
  let offset = KroChartStyleUtils.getBarOffset(chart, width, series.length)

  const bars: Bar[] = []
  for (const seriesIndex of series) {
    const isOnY2 = KroChartDataUtils.isAssignedToY2(chart, seriesIndex)
    const valueAxis = getValueAxis(chart, axes, seriesIndex)
    const data = KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.data ?? []
    const groupCount = Math.min(data.length, KroChartDataUtils.getGroupCount(chart))
    for (let groupIndex = 0; groupIndex < groupCount; groupIndex++) {
      const xValue = KroChartAxisUtils.getXAxisValue(chart, data[groupIndex], groupIndex)
      const center = xValue === null ? null : axes.x.getCoordAt(xValue)
      if (center === null) continue
      const value = KroChartDataUtils.getValue(chart, seriesIndex, groupIndex) ?? 0
      const total = KroChartDataUtils.getCumulativeValue(chart, seriesIndex, groupIndex) ?? 0
      const end = valueAxis.getBoundedCoordAt(total)!
      const base = isStacked ? valueAxis.getBoundedCoordAt(total - value)! : valueAxis.getBaselineCoord()!
      if (end === base && valueAxis.getCoordAt(total) === null) continue

      const isSeen = Math.abs(end - base) >= LEAST_SEEN_LENGTH
      const tip = shorten(isSeen ? end : base + (end > base ? UNSEEN_LENGTH : -UNSEEN_LENGTH))
      const foot = shorten(base)
      const near = Math.round(center + offset + (isOnY2 ? y2Offset : 0))
      const far = shorten(near + Math.max(width, LEAST_WIDTH))
      const points = isHorizontal
        ? [tip, near, tip, far, foot, far, foot, near]
        : [near, tip, far, tip, far, foot, near, foot]
      bars.push({ seriesIndex, groupIndex, points, isSeen })
    }
    if (isSideBySide) offset += width
  }
  // Bars with the same time overlap, so the shorter ones are drawn last.
  return KroChartDataUtils.hasMixedFrequency(chart) ? bars.sort((a, b) => lengthOf(b) - lengthOf(a)) : bars
}

function lengthOf({ points: [x1, y1, , , x2, y2] }: Bar): number {
  return Math.abs(x1! - x2!) + Math.abs(y1! - y2!)
}

/** Rounds to a thousandth of a pixel: writing and parsing long fractions takes as long as creating the shapes. */
function shorten(coordinate: number): number {
  return Math.round(coordinate * 1000) / 1000
}

export function renderBars(chart: KroChartImpl, container: KroContainer, axes: ChartAxes): KroChartObjPeer[] {
  const context = chart.getContext()
  const isSelectable = chart.isSelectionSupported()
  const isHorizontal = KroChartTypeUtils.isHorizontal(chart)
  const bars = layoutBars(chart, axes)
  if (!bars.length) return []
  const isOnPixels = KroChartStyleUtils.getBarSpacing(chart) === 'pixel'
  // In a layer of their own, a hovered bar can move in front of other bars, but not of the lines and markers above.
  const layer = isSelectable ? new KroContainer(context) : container
  if (layer !== container) container.addChild(layer)
  return bars.map(({ seriesIndex, groupIndex, points, isSeen }) => {
    const color = KroChartStyleUtils.getColor(chart, seriesIndex, groupIndex)
    const borderColor = KroChartStyleUtils.getBorderColor(chart, seriesIndex, groupIndex)
    const bar = isSelectable ? new KroSelectablePolygon(context, points) : new KroPolygon(context, points)
    if (bar instanceof KroSelectablePolygon) {
      bar.setDataColor(color)
      bar.setCursor(KroSelectionEffectUtils.getSelectingCursor())
    }
    const isThin = Math.hypot(points[2]! - points[0]!, points[3]! - points[1]!) < LEAST_SHADED_WIDTH
    bar.setFill(
      isSeen
        ? chart._paints.get(`${isThin ? 'thin ' : ''}bar ${color}`, () => {
            const fill = KroChartSeriesEffectUtils.getBarFill(chart, seriesIndex, groupIndex, isHorizontal)
            return isThin ? flatten(fill) : fill
          })
        : UNSEEN_FILL,
    )
    if (isSeen && borderColor) {
      bar.setStroke(chart._paints.get(`border ${borderColor}`, () => new KroSolidStroke(borderColor)))
    }
    if (isOnPixels) bar.setPixelHinting(true)
    layer.addChild(bar)
    return KroChartObjPeer.associate(bar, chart, seriesIndex, groupIndex, points)
  })
}

/** Replaces a gradient with the colour at its edge, which is about the mean of all. */
function flatten(fill: KroFill): KroFill {
  return fill instanceof KroGradientFill ? new KroSolidFill(fill.getColors()![0]) : fill
}
