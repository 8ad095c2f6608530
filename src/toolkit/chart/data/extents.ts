import { KroTimeAxisInfo } from '#axis'
import { KroObj, KroStyleUtils } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { type DataItem, type DataItemRecord, recordOf } from './chart-data.ts'
import { KroChartDataUtils } from './data-utils.ts'
import { KroChartTypeUtils } from './type-utils.ts'

/** Without any value, the minimum is infinity and the maximum is minus infinity. */
export interface Extents {
  minValue: number
  maxValue: number
}

/** Determines the range and the position of the axes of a chart. */
export const KroChartAxisUtils = {
  getXAxisPosition(chart: KroChartImpl): 'bottom' | 'left' | 'right' {
    return KroChartTypeUtils.isHorizontal(chart) ? startSide() : 'bottom'
  },

  getYAxisPosition(chart: KroChartImpl): 'bottom' | 'left' | 'right' {
    return KroChartTypeUtils.isHorizontal(chart) ? 'bottom' : startSide()
  },

  getY2AxisPosition(chart: KroChartImpl): 'top' | 'left' | 'right' {
    if (KroChartTypeUtils.isHorizontal(chart)) return 'top'
    return startSide() === 'left' ? 'right' : 'left'
  },

  hasGroupAxis(chart: KroChartImpl): boolean {
    return ['bar', 'horizontalBar', 'line', 'area', 'combo'].includes(chart.getType())
  },

  /** Returns the room before the first and after the last group, in groups. Bars need half a group. */
  getGroupAxisOffset(chart: KroChartImpl): number {
    return KroChartTypeUtils.hasBarSeries(chart) ? 0.5 : 0
  },

  /** Returns null for an item without a position: one that lacks the x of a point, or its time on a time axis. */
  getXAxisValue(chart: KroChartImpl, item: DataItem | undefined, groupIndex: number): number | null {
    const x = recordOf(item)?.x
    if (x != null) return x
    return KroChartAxisUtils.hasGroupAxis(chart) && !KroChartDataUtils.hasTimeAxis(chart) ? groupIndex : null
  },

  /**
   * Returns the smallest distance between the times of one series, in milliseconds. Bars of this width never overlap.
   * If no series has several times, those of all series are compared. Undefined if there is only one time.
   */
  getTimeStep(chart: KroChartImpl): number | undefined {
    const times = getTimes(chart)
    return leastStep(times) ?? leastStep([times.flat()])
  },

  /** Returns the unit in which the times of a series differ, or those of all series if none has several. */
  getTimeUnit(chart: KroChartImpl): number {
    const times = getTimes(chart).filter(list => new Set(list).size > 1)
    const units = times.map(KroTimeAxisInfo.unitOfTimes)
    return units.length ? Math.min(...units) : KroTimeAxisInfo.unitOfTimes(getTimes(chart).flat())
  },

  /**
   * Returns the range of the values, with room for whole bubbles. In a stacked chart, it covers the ends of the stacks.
   */
  getMinMaxValue(chart: KroChartImpl, axis: 'x' | 'y' | 'y2' | 'z'): Extents {
    const countHidden = chart.getOptions().chart.hideAndShowBehavior === 'withoutRescale'
    const extents = { minValue: Number.POSITIVE_INFINITY, maxValue: Number.NEGATIVE_INFINITY }
    const isGrouped = KroChartAxisUtils.hasGroupAxis(chart)
    const valueAt = (seriesIndex: number, groupIndex: number, item: DataItem) => {
      if (axis === 'x' || axis === 'z') return recordOf(item)?.[axis]
      const hasValue = KroChartDataUtils.getValue(chart, seriesIndex, groupIndex) !== null
      return hasValue && KroChartDataUtils.getCumulativeValue(chart, seriesIndex, groupIndex, countHidden)
    }

    chart.getData().series?.forEach((series, seriesIndex) => {
      const isOnY2 = KroChartDataUtils.isAssignedToY2(chart, seriesIndex)
      if (axis === (isOnY2 ? 'y' : 'y2')) return
      series?.data?.forEach((item, groupIndex) => {
        if (!countHidden && !KroChartStyleUtils.isDataItemRendered(chart, seriesIndex, groupIndex)) return
        if (!isGrouped && !isPoint(item)) return
        const value = valueAt(seriesIndex, groupIndex, item)
        if (typeof value !== 'number') return
        const radius = radiusOf(recordOf(item), axis)
        extents.minValue = Math.min(extents.minValue, value - radius)
        extents.maxValue = Math.max(extents.maxValue, value + radius)
      })
    })
    return extents
  },
}
KroObj.createSubclass(KroChartAxisUtils, KroObj, 'KroChartAxisUtils')

/** Returns the times of each visible series. */
function getTimes(chart: KroChartImpl): number[][] {
  return (chart.getData().series ?? []).map((series, index) =>
    KroChartStyleUtils.isSeriesRendered(chart, index)
      ? (series?.data ?? []).flatMap(item => recordOf(item)?.x ?? [])
      : [],
  )
}

/** Whether the item has a position between two numeric axes. */
function isPoint(item: DataItem): boolean {
  const { x, y } = recordOf(item) ?? {}
  return x != null && y != null
}

function leastStep(lists: number[][]): number | undefined {
  const steps = lists.flatMap(list => {
    const sorted = list.toSorted((a, b) => a - b)
    return sorted.slice(1).map((value, index) => value - sorted[index]!)
  })
  const least = steps.reduce((least, step) => (step > 0 ? Math.min(least, step) : least), Infinity)
  return Number.isFinite(least) ? least : undefined
}

function startSide(): 'left' | 'right' {
  return KroStyleUtils.isLocaleR2L() ? 'right' : 'left'
}

function radiusOf(item: DataItemRecord | undefined, axis: string): number {
  if (axis === 'z') return 0
  return (axis === 'x' ? item?._xAxisRadius : item?._yAxisRadius) ?? 0
}
