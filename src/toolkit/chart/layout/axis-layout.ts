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

/** Room for the half of the last label that extends beyond the end of a horizontal axis. */
const CHART_AXIS_BUFFER = 14

/** The minimum distance between a label and the edge of the chart or another text. */
const LABEL_MARGIN = 2

/** The share of the space that the numbers of one axis may take if `axisMaxSize` is too small for them. */
const MOST_FOR_NUMBERS = 0.35

/** An axis that is not drawn yet. */
interface MeasuredAxis {
  axis: KroChartAxis
  data: AxisData
  /** The width of a vertical axis, or the height of a horizontal one. */
  size: number
  /** The axis whose tick counts it copies. */
  leader?: KroChartAxis | undefined
}

/**
 * Places the axes around the plot area. The y axes get their room first, then the x axis fits between them. Its own
 * room determines the length of the y axes.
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
    // A shorter axis may have other numbers, which may need more room.
    if (measureYAxes(chart, yAxes, space, plot)) ({ xAxis, plot } = arrange(chart, yAxes, space))

    for (const measured of [...yAxes, xAxis]) {
      const { axis, size } = measured
      if (isBeside(axis)) axis.render(dataOf(measured), size, plot.h)
      else {
        axis.setTranslateX(plot.x)
        keepLabelsWithin(chart, axis, plot)
        axis.render(dataOf(measured), plot.w, size)
      }
      // An axis that shows nothing is only used to position values.
      if (axis.getNumChildren()) container.addChild(axis)
    }
    Object.assign(space, plot)
    return { x: xAxis.axis, y: yAxes[0]!.axis, y2: yAxes[1]?.axis }
  },
}
KroObj.createSubclass(KroChartAxisRenderer, KroObj, 'KroChartAxisRenderer')

/** Creates the value axes. The second one copies the tick counts of the first, so that they share their grid lines. */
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

/** Adds the tick counts of the leader, which has already been laid out. */
function dataOf({ data, leader }: MeasuredAxis): AxisData {
  if (!leader) return data
  return { ...data, tickCounts: { major: leader.getMajorTickCount()!, minor: leader.getMinorTickCount()! } }
}

/** Gives the y axes the room that they need next to the plot. Returns whether any of them needs more than before. */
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

/** Places the axes at the edges of the space. The rest is the plot area. */
function arrange(chart: KroChartImpl, yAxes: MeasuredAxis[], { x, y, w, h }: KroRectangle) {
  const plot = new KroRectangle(x, y, w, h)
  for (const yAxis of yAxes) place(chart, yAxis, plot)
  if (KroChartTypeUtils.isBubble(chart)) KroChartMarkerUtils.calcBubbleSizes(chart, plot.w, plot.h)
  if (KroChartStyleUtils.getBarSpacing(chart) === 'pixel' && KroChartTypeUtils.isBar(chart)) {
    giveGroupsWholePixels(plot, KroChartDataUtils.getGroupCount(chart))
  }
  const xAxis = createXAxis(chart, plot)
  // The x axis must not overlap the lowest number of the y axes.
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
    // On a time axis, offsets are in pixels, and the room for the outer bars is known only after measuring.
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
 * Returns the room that the axis needs across when it is as long as the plot. If that is more than its share of the
 * space, the title is left out first, then the numbers.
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

/** Returns how far the numbers extend beyond the ends of a vertical axis, including a margin. */
function overhangOf(yAxes: MeasuredAxis[]): number {
  const heights = yAxes.map(({ axis }) => (isBeside(axis) ? axis.getLineHeight() : 0))
  const highest = Math.max(...heights)
  return highest && highest / 2 + LABEL_MARGIN
}

/** Shrinks the space if the outer gaps of a small chart are too small for the numbers at the ends of the y axes. */
function keepNumbersWithin(chart: KroChartImpl, yAxes: MeasuredAxis[], space: KroRectangle): void {
  const { layout, xAxis } = chart.getOptions()
  const margin = KroChartDefaults.getGapSize(chart, layout.outerGapHeight)
  const missing = Math.max(0, overhangOf(yAxes) - margin)
  const isLowest = xAxis.tickLabel?.rendered === false
  space.y += missing
  space.h -= isLowest ? 2 * missing : missing
}

/** Keeps long labels at the ends of the axis inside the chart. */
function keepLabelsWithin(chart: KroChartImpl, axis: KroChartAxis, { x }: KroRectangle): void {
  axis.setLabelRange({ start: LABEL_MARGIN - x, end: chart.Width - LABEL_MARGIN - x })
}

/** Returns half the width that groups have once the axis has been shortened by this result at both ends. */
function getRoomForOuterBars(axis: KroChartAxis): number {
  const { StartCoord, EndCoord } = axis.Info!
  return 0.5 / (1 / axis.getGroupWidth() + 1 / (EndCoord - StartCoord))
}

/** Reduces the width so that each group gets a whole number of pixels. */
function giveGroupsWholePixels(space: KroRectangle, groupCount: number): void {
  if (space.w <= groupCount) return
  const rest = space.w % groupCount
  space.w -= rest
  space.x += rest / 2
}
