import type { KroDisplayable } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartAxisUtils } from '../data/extents.ts'
import type { ChartAxes } from '../drawing.ts'
import type { KroChartAxis } from '../layout/chart-axis.ts'

/** Consecutive items of a series that have a value. They form a line, or the upper edge of an area. */
export interface Run {
  /** A flat list of x and y. Points may be outside the plot area, which clips the line. */
  points: number[]
  /** The group of each point, by index. */
  groups: number[]
}

export function getRunsForSeries(chart: KroChartImpl, axes: ChartAxes, seriesIndex: number): Run[] {
  const valueAxis = getValueAxis(chart, axes, seriesIndex)
  const runs: Run[] = []
  let run: Run | undefined
  KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.data?.forEach((item, groupIndex) => {
    if (KroChartDataUtils.getValue(chart, seriesIndex, groupIndex) === null) {
      run = undefined
      return
    }
    if (!run) {
      run = { points: [], groups: [] }
      runs.push(run)
    }
    const x = KroChartAxisUtils.getXAxisValue(chart, item, groupIndex)!
    const total = KroChartDataUtils.getCumulativeValue(chart, seriesIndex, groupIndex)!
    run.points.push(
      toHundredths(axes.x.getCoordAt(x) ?? axes.x.getUnboundedCoordAt(x)!),
      toHundredths(valueAxis.getUnboundedCoordAt(total)!),
    )
    run.groups.push(groupIndex)
  })
  return runs
}

/** Rounds a coordinate, as the browser takes longer to parse all digits than to draw the line. */
function toHundredths(pixels: number): number {
  return Math.round(pixels * 100) / 100
}

export function getValueAxis(chart: KroChartImpl, axes: ChartAxes, seriesIndex: number): KroChartAxis {
  return KroChartDataUtils.isAssignedToY2(chart, seriesIndex) ? axes.y2! : axes.y
}

const pointGroups = new WeakMap<KroDisplayable, number[]>()

/** Remembers the groups of the points of a line or area, so that a change of the data can be animated. */
export function setPointGroups(shape: KroDisplayable, groups: number[]): void {
  pointGroups.set(shape, groups)
}

export function getPointGroups(shape: KroDisplayable): number[] {
  return pointGroups.get(shape)!
}
