import type { AxisData, AxisPosition, AxisUserOptions } from '#axis'
import {
  type KroContainer,
  KroJSONUtils,
  KroLayoutUtils,
  KroObj,
  KroRectangle,
  KroStyleUtils,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartMarkerUtils } from '../data/bubble-sizes.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartAxisUtils } from '../data/extents.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import type { ChartAxes } from '../drawing.ts'
import { KroChartDefaults } from '../options/defaults.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { KroChartAxis } from './chart-axis.ts'

/** Room for the half of a label that reaches beyond the far end of a horizontal axis. */
const CHART_AXIS_BUFFER = 14

/** What lies at least between a label and the edge of the chart, or another text. */
const LABEL_MARGIN = 2

/** The share of the space that the numbers of one axis may take where `axisMaxSize` is too little for them. */
const MOST_FOR_NUMBERS = 0.35

/** An axis that is not drawn yet. */
interface MeasuredAxis {
  axis: KroChartAxis
  data: AxisData
  /** The room that it wants across. */
  size: number
  /** The axis whose ticks it takes over. */
  leader?: KroChartAxis | undefined
}

/**
 * Places the axes around the plot area. First the y axes get their room, then the x axis lies between them, and the
 * y axes have the length that it has left.
 */
export const KroChartAxisRenderer = {
  render(chart: KroChartImpl, container: KroContainer, space: KroRectangle): ChartAxes {
    const buffer = KroChartDefaults.getGapSize(chart, CHART_AXIS_BUFFER)
    space.w -= buffer
    if (KroStyleUtils.isLocaleR2L()) space.x += buffer
    if (KroChartTypeUtils.isBubble(chart)) KroChartMarkerUtils.calcBubbleSizes(chart, space.w, space.h)
    const yAxes = createYAxes(chart)
    keepNumbersWithin(chart, yAxes, space)
    measureYAxes(chart, yAxes, space, space)
    let { xAxis, plot } = arrange(chart, yAxes, space)
    // On a shorter axis the numbers may be others, and need more room.
    if (measureYAxes(chart, yAxes, space, plot)) ({ xAxis, plot } = arrange(chart, yAxes, space))

    for (const measured of [...yAxes, xAxis]) {
      const { axis, size } = measured
      if (isBeside(axis)) axis.render(dataOf(measured), size, plot.h)
      else {
        axis.setTranslateX(plot.x)
        keepLabelsWithin(chart, axis, plot)
        axis.render(dataOf(measured), plot.w, size)
      }
      // Some only tell where values stand.
      if (axis.getNumChildren()) container.addChild(axis)
    }
    Object.assign(space, plot)
    return { x: xAxis.axis, y: yAxes[0]!.axis, y2: yAxes[1]?.axis }
  },
}
KroObj.createSubclass(KroChartAxisRenderer, KroObj, 'KroChartAxisRenderer')

/** The second value axis has the ticks of the first, so that their grid lines are the same. */
function createYAxes(chart: KroChartImpl): MeasuredAxis[] {
  const first = createYAxis(chart, 'y')
  if (!KroChartTypeUtils.hasY2Data(chart)) return [first]
  const { alignTickMarks, majorIncrement } = chart.getOptions().y2Axis
  const leader = alignTickMarks && majorIncrement == null ? first.axis : undefined
  return [first, { ...createYAxis(chart, 'y2'), leader }]
}

function createYAxis(chart: KroChartImpl, name: 'y' | 'y2'): MeasuredAxis {
  const { minValue, maxValue } = KroChartAxisUtils.getMinMaxValue(chart, name)
  const title = chart.getData()[`${name}Axis`]?.title
  const data = { title, minDataValue: minValue, maxDataValue: maxValue, timeAxisType: 'disabled' }
  const position =
    name === 'y' ? KroChartAxisUtils.getYAxisPosition(chart) : KroChartAxisUtils.getY2AxisPosition(chart)
  const options = getAxisOptions(chart, `${name}Axis`, position)
  return { axis: new KroChartAxis(chart.getContext(), null, null, options), data, size: 0 }
}

/** The leader has been laid out before. */
function dataOf({ data, leader }: MeasuredAxis): AxisData {
  if (!leader) return data
  return { ...data, tickCounts: { major: leader.getMajorTickCount()!, minor: leader.getMinorTickCount()! } }
}

/** Gives the y axes the room that they need beside such a plot. Answers whether that is more than they had. */
function measureYAxes(
  chart: KroChartImpl,
  yAxes: MeasuredAxis[],
  space: KroRectangle,
  plot: KroRectangle,
): boolean {
  const former = yAxes.map(({ size }) => size)
  for (const yAxis of yAxes) yAxis.size = Math.max(yAxis.size, measure(chart, yAxis, space, plot))
  return yAxes.some(({ size }, i) => size > former[i]!)
}

/** Places the axes at the edges of the space. What they leave is for the data. */
function arrange(chart: KroChartImpl, yAxes: MeasuredAxis[], { x, y, w, h }: KroRectangle) {
  const plot = new KroRectangle(x, y, w, h)
  for (const yAxis of yAxes) place(chart, yAxis, plot)
  if (KroChartTypeUtils.isBubble(chart)) KroChartMarkerUtils.calcBubbleSizes(chart, plot.w, plot.h)
  if (KroChartStyleUtils.getBarSpacing(chart) === 'pixel' && KroChartTypeUtils.isBar(chart)) {
    giveGroupsWholePixels(plot, KroChartDataUtils.getGroupCount(chart))
  }
  const xAxis = createXAxis(chart, plot)
  // Below the lowest number.
  place(chart, xAxis, plot, overhangOf(yAxes))
  return { xAxis, plot }
}

function place(chart: KroChartImpl, { axis, size }: MeasuredAxis, space: KroRectangle, leastGap = 0): void {
  const { tickLabelGapWidth, tickLabelGapHeight } = chart.getOptions().layout
  const [width, height, gap] = isBeside(axis)
    ? [size, space.h, tickLabelGapWidth]
    : [space.w, size, tickLabelGapHeight]
  const scaledGap = Math.max(KroChartDefaults.getGapSize(chart, gap), leastGap)
  KroLayoutUtils.position(space, axis.getPosition(), axis, width, height, scaledGap)
}

function createXAxis(chart: KroChartImpl, space: KroRectangle): MeasuredAxis {
  const { xAxis, groups, timeAxisType } = chart.getData()
  const hasTimeAxis = KroChartDataUtils.hasTimeAxis(chart)
  const data: AxisData = { title: xAxis?.title, groups, timeAxisType: timeAxisType || 'disabled' }
  if (hasTimeAxis || !KroChartAxisUtils.hasGroupAxis(chart)) {
    const { minValue, maxValue } = KroChartAxisUtils.getMinMaxValue(chart, 'x')
    data.minDataValue = minValue
    data.maxDataValue = maxValue
  }
  const options = getAxisOptions(chart, 'xAxis', KroChartAxisUtils.getXAxisPosition(chart))
  const offset = KroChartAxisUtils.getGroupAxisOffset(chart)
  const withOffset = (both: number) => ({ ...options, startGroupOffset: both, endGroupOffset: both })
  const axis = new KroChartAxis(chart.getContext(), null, null, withOffset(offset))
  if (!isBeside(axis)) keepLabelsWithin(chart, axis, space)
  if (hasTimeAxis) {
    data.timeUnit = KroChartAxisUtils.getTimeUnit(chart)
    axis.setTimeStep(KroChartAxisUtils.getTimeStep(chart))
  }
  const measured = { axis, data, size: 0 }
  measured.size = measure(chart, measured, space, space)
  if (hasTimeAxis && KroChartTypeUtils.hasBarSeries(chart)) {
    // On a time axis offsets are pixels, and the room that the outer bars need is known only now.
    axis.setOptions(withOffset(offset + getRoomForOuterBars(axis)))
    measured.size = measure(chart, measured, space, space)
  }
  return measured
}

function getAxisOptions(
  chart: KroChartImpl,
  name: 'xAxis' | 'yAxis' | 'y2Axis',
  position: AxisPosition,
): AxisUserOptions {
  const options = KroJSONUtils.clone(chart.getOptions()[name])
  return { ...options, position, layout: { ...options.layout, gapRatio: chart.getGapRatio() } }
}

/**
 * What the axis needs across, when it is as long as the plot. It may take a share of the space, and numbers more. Where that
 * is too little, the title goes first, and then the numbers.
 */
function measure(
  chart: KroChartImpl,
  measured: MeasuredAxis,
  space: KroRectangle,
  plot: KroRectangle,
): number {
  const { axis, data } = measured
  const { axisMaxSize } = chart.getOptions().layout
  const room = isBeside(axis) ? space.w : space.h
  const most = Math.max(axisMaxSize, MOST_FOR_NUMBERS) * room
  const getWish = () =>
    isBeside(axis)
      ? axis.getPreferredSize(dataOf(measured), axisMaxSize * room, plot.h).width
      : axis.getPreferredSize(dataOf(measured), plot.w, axisMaxSize * room).height
  let wish = getWish()
  if (wish > most && data.title) {
    data.title = undefined
    wish = getWish()
  }
  return wish > most ? 0 : wish
}

function isBeside(axis: KroChartAxis): boolean {
  return ['left', 'right'].includes(axis.getPosition())
}

/** What the numbers take beyond the ends of an upright axis: half a line, and what keeps them apart from others. */
function overhangOf(yAxes: MeasuredAxis[]): number {
  const heights = yAxes.map(({ axis }) => (isBeside(axis) ? axis.getLineHeight() : 0))
  const highest = Math.max(...heights)
  return highest && highest / 2 + LABEL_MARGIN
}

/** Where the margin of a small chart has too little room for them. */
function keepNumbersWithin(chart: KroChartImpl, yAxes: MeasuredAxis[], space: KroRectangle): void {
  const { layout, xAxis } = chart.getOptions()
  const margin = KroChartDefaults.getGapSize(chart, layout.outerGapHeight)
  const missing = Math.max(0, overhangOf(yAxes) - margin)
  const isLowest = xAxis.tickLabel?.rendered === false
  space.y += missing
  space.h -= isLowest ? 2 * missing : missing
}

/** A long label at an end of the axis is not to leave the chart. */
function keepLabelsWithin(chart: KroChartImpl, axis: KroChartAxis, { x }: KroRectangle): void {
  axis.setLabelRange({ start: LABEL_MARGIN - x, end: chart.Width - LABEL_MARGIN - x })
}

/** Half a group, as wide as groups are once the axis has given away so much at both ends. */
function getRoomForOuterBars(axis: KroChartAxis): number {
  const { StartCoord, EndCoord } = axis.Info!
  return 0.5 / (1 / axis.getGroupWidth() + 1 / (EndCoord - StartCoord))
}

/** Cuts the width so that each group gets a whole number of pixels. */
function giveGroupsWholePixels(space: KroRectangle, groupCount: number): void {
  if (space.w <= groupCount) return
  const rest = space.w % groupCount
  space.w -= rest
  space.x += rest / 2
}
