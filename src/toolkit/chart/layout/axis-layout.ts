import type { AxisData, AxisPosition, AxisUserOptions } from '#axis'
import {
  type KroContainer,
  KroJSONUtils,
  KroLayoutUtils,
  KroObj,
  type KroRectangle,
  KroStyleUtils,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartMarkerUtils } from '../data/bubble-sizes.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartAxisUtils } from '../data/extents.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import { KroChartDefaults } from '../options/defaults.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { KroChartAxis } from './chart-axis.ts'

/** Room for the half of a label that reaches beyond the far end of a horizontal axis. */
const CHART_AXIS_BUFFER = 14

/** What lies at least between a label and the edge of the chart. */
const LABEL_MARGIN = 2

/** An axis that is not drawn yet, with the room that it wants. */
interface MeasuredAxis {
  axis: KroChartAxis
  data: AxisData
  position: string
  width: number
  height: number
}

/**
 * Places the axes around the plot area. First the y axes get their room, then the x axis is drawn between them, and last
 * the y axes in the length that it has left.
 */
export const KroChartAxisRenderer = {
  render(chart: KroChartImpl, container: KroContainer, space: KroRectangle): void {
    if (!KroChartTypeUtils.hasAxes(chart)) return
    const isHorizontal = KroChartTypeUtils.isHorizontal(chart)
    const isBubble = KroChartTypeUtils.isBubble(chart)
    const { tickLabelGapWidth, tickLabelGapHeight } = chart.getOptions().layout
    const gapBeside = KroChartDefaults.getGapSize(chart, tickLabelGapWidth)
    const gapBelow = KroChartDefaults.getGapSize(chart, tickLabelGapHeight)
    const place = ({ axis, position, width, height }: MeasuredAxis) => {
      const gap = isBeside(position) ? gapBeside : gapBelow
      KroLayoutUtils.position(space, position, axis, width, height, gap)
    }
    const draw = ({ axis, data, position }: MeasuredAxis, width: number, height: number) => {
      // A long label at an end of the axis is not to leave the chart.
      if (!isBeside(position)) {
        axis.setLabelRange({ start: LABEL_MARGIN - space.x, end: chart.Width - LABEL_MARGIN - space.x })
      }
      axis.render(data, width, height)
    }

    const buffer = KroChartDefaults.getGapSize(chart, CHART_AXIS_BUFFER)
    space.w -= buffer
    if (KroStyleUtils.isLocaleR2L()) space.x += buffer
    if (isBubble) KroChartMarkerUtils.calcBubbleSizes(chart, space.w, space.h)
    const yAxes = [createYAxis(chart, space, 'y')]
    if (KroChartTypeUtils.hasY2Data(chart)) {
      const { axis, data } = createYAxis(chart, space, 'y2')
      alignYAxes(chart, yAxes[0]!.axis, axis)
      // With the steps of the first axis its labels may be longer.
      yAxes.push(measure(chart, axis, data, space))
    }
    yAxes.forEach(place)

    if (isBubble) KroChartMarkerUtils.calcBubbleSizes(chart, space.w, space.h)
    if (KroChartStyleUtils.getBarSpacing(chart) === 'pixel' && KroChartTypeUtils.isBar(chart)) {
      giveGroupsWholePixels(space, KroChartDataUtils.getGroupCount(chart))
    }
    const xAxis = createXAxis(chart, space)
    draw(xAxis, xAxis.width, xAxis.height)
    place(xAxis)

    const [y, y2] = yAxes.map(({ axis }) => axis)
    for (const measured of yAxes) {
      const { axis, width, height } = measured
      if (axis === y2) alignYAxes(chart, y!, y2)
      if (isHorizontal) axis.setTranslateX(space.x)
      draw(measured, isHorizontal ? space.w : width, isHorizontal ? height : space.h)
    }
    // Some only tell where values stand.
    for (const { axis } of [...yAxes, xAxis]) if (axis.getNumChildren()) container.addChild(axis)
    chart.xAxis = xAxis.axis
    chart.yAxis = y
    chart.y2Axis = y2
  },
}
KroObj.createSubclass(KroChartAxisRenderer, KroObj, 'KroChartAxisRenderer')

function createYAxis(chart: KroChartImpl, space: KroRectangle, name: 'y' | 'y2'): MeasuredAxis {
  const { minValue, maxValue } = KroChartAxisUtils.getMinMaxValue(chart, name)
  const title = chart.getData()[`${name}Axis`]?.title
  const data = { title, minDataValue: minValue, maxDataValue: maxValue, timeAxisType: 'disabled' }
  const position =
    name === 'y' ? KroChartAxisUtils.getYAxisPosition(chart) : KroChartAxisUtils.getY2AxisPosition(chart)
  const options = getAxisOptions(chart, `${name}Axis`, position)
  const axis = new KroChartAxis(chart.getContext(), null, null, options)
  return measure(chart, axis, data, space)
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
  if (hasTimeAxis) axis.setTimeStep(KroChartAxisUtils.getTimeStep(chart))
  const measured = measure(chart, axis, data, space)
  if (!hasTimeAxis || !KroChartTypeUtils.hasBarSeries(chart)) return measured

  // On a time axis offsets are pixels, and the room that the outer bars need is known only now.
  axis.setOptions(withOffset(offset + getRoomForOuterBars(axis)))
  return measure(chart, axis, data, space)
}

function getAxisOptions(
  chart: KroChartImpl,
  name: 'xAxis' | 'yAxis' | 'y2Axis',
  position: AxisPosition,
): AxisUserOptions {
  const options = KroJSONUtils.clone(chart.getOptions()[name])
  return { ...options, position, layout: { ...options.layout, gapRatio: chart.getGapRatio() } }
}

/** An axis wants the whole length of its edge, and may take a share of the space across it. */
function measure(
  chart: KroChartImpl,
  axis: KroChartAxis,
  data: AxisData,
  { w, h }: KroRectangle,
): MeasuredAxis {
  const { axisMaxSize } = chart.getOptions().layout
  const position = axis.getPosition()
  const [width, height] = isBeside(position) ? [axisMaxSize * w, h] : [w, axisMaxSize * h]
  return { axis, data, position, ...axis.getPreferredSize(data, width, height) }
}

function isBeside(position: string): boolean {
  return position === 'left' || position === 'right'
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

/** Gives the second value axis the ticks of the first, so that their grid lines are the same. */
function alignYAxes(chart: KroChartImpl, yAxis: KroChartAxis, y2Axis: KroChartAxis): void {
  const { alignTickMarks, majorIncrement } = chart.getOptions().y2Axis
  if (!alignTickMarks || majorIncrement != null) return
  y2Axis.setMajorTickCount(yAxis.getMajorTickCount()!)
  y2Axis.setMinorTickCount(yAxis.getMinorTickCount()!)
  const options = y2Axis.getOptions()
  options.majorIncrement = y2Axis.getMajorIncrement()
  options.minorIncrement = y2Axis.getMinorIncrement()
}
