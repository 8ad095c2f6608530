import { type KroMarker, KroObj } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { DataItemRecord } from './chart-data.ts'
import { type Extents, KroChartAxisUtils } from './extents.ts'

const MIN_RADIUS = 5
/** The radius of the largest bubble, as a fraction of the smaller side of the space for the plot and the axes. */
const MAX_RADIUS_SHARE = 0.125
/** The diameter of a single bubble, as a fraction of the smaller side of the plot. */
const LONE_BUBBLE_SHARE = 0.2
/** The fraction of the range of sizes that remains when there are many bubbles. */
const CROWDED_SHARE = 0.15
/** How much the smallest bubble grows when there are few, as a fraction of the range of sizes. */
const SPARSE_GROWTH = 0.005

interface AreaRange {
  minArea: number
  maxArea: number
}

/** Calculates the sizes of bubbles, so that their areas are proportional to their values. */
export const KroChartMarkerUtils = {
  /**
   * Stores the diameter of each bubble in its data item, and its radius in units of the axes, which leave room for it.
   * Width and height are the space for the plot and the axes.
   */
  calcBubbleSizes(chart: KroChartImpl, width: number, height: number): void {
    const bubbles = bubblesOf(chart)
    const series = chart.getData().series ?? []
    const isLone = series.length === 1 && series[0]?.data?.length === 1
    const plotShare = 1 - chart.getOptions().layout.axisMaxSize
    const axisWidth = plotShare * width
    const axisHeight = plotShare * height
    const xRange = rangeFromZero(KroChartAxisUtils.getMinMaxValue(chart, 'x')) || (isLone ? 100 : 0)
    const yRange = rangeFromZero(KroChartAxisUtils.getMinMaxValue(chart, 'y')) || (isLone ? 100 : 0)
    const diameterOf = isLone
      ? () => LONE_BUBBLE_SHARE * Math.min(axisWidth, axisHeight)
      : scale(chart, Math.min(width, height))

    for (const bubble of bubbles) {
      const diameter = diameterOf(bubble.z!)
      bubble.markerSize = diameter
      bubble._xAxisRadius = (diameter / axisWidth) * 0.5 * xRange
      bubble._yAxisRadius = (diameter / axisHeight) * 0.5 * yRange
    }
  },

  /** Sorts large markers first, so that small ones are on top. */
  sortMarkers(markers: KroMarker[]): void {
    markers.sort(KroChartMarkerUtils._compareSize)
  },

  _compareSize(a: KroMarker, b: KroMarker): number {
    return Math.sign(b.getSize() - a.getSize())
  },

  /** Reduces the range of sizes if there are many bubbles, and sooner if many of them are large. */
  _adjustBubbleSizeRangeForCount(
    chart: KroChartImpl,
    minArea: number,
    maxArea: number,
    minValue: number,
    maxValue: number,
  ): AreaRange {
    const values = bubblesOf(chart).map(bubble => bubble.z!)
    const mean = values.reduce((sum, value) => sum + value, 0) / values.length
    const meanSize = (mean - minValue) / (maxValue - minValue)
    if (!Number.isFinite(meanSize)) return { minArea, maxArea }

    const between = (least: number, most: number) => least + Math.floor((1 - meanSize) * (most - least))
    const crowding = progress(values.length, between(15, 45), between(30, 180))
    const largest = maxArea - crowding * (1 - CROWDED_SHARE) * (maxArea - minArea)
    const filling = progress(values.length, between(5, 20), between(30, 100))
    const smallest = minArea + (1 - filling) * SPARSE_GROWTH * (largest - minArea)
    return { minArea: smallest, maxArea: largest }
  },

  /** Keeps the areas of bubbles from differing more than their values do. */
  _adjustBubbleSizeRangeForDataRange(
    _chart: KroChartImpl,
    minArea: number,
    maxArea: number,
    minValue: number,
    maxValue: number,
  ): AreaRange {
    if (minValue === maxValue) return { minArea: maxArea, maxArea }
    if (minValue * maxValue <= 0) return { minArea, maxArea }
    const dataRatio = minValue > 0 ? maxValue / minValue : minValue / maxValue
    return { minArea: Math.max(minArea, maxArea / dataRatio), maxArea }
  },
}
KroObj.createSubclass(KroChartMarkerUtils, KroObj, 'KroChartMarkerUtils')

/** Resets the room for the bubbles, as the range of the values is first calculated without it. */
export function forgetBubbleSizes(chart: KroChartImpl): void {
  for (const bubble of bubblesOf(chart)) {
    bubble._xAxisRadius = undefined
    bubble._yAxisRadius = undefined
  }
}

/** Returns the items that have a value for their size, other than 0. */
function bubblesOf(chart: KroChartImpl): DataItemRecord[] {
  return (chart.getData().series ?? []).flatMap(
    series =>
      series?.data?.filter((item): item is DataItemRecord => typeof item === 'object' && !!item?.z) ?? [],
  )
}

function rangeFromZero({ minValue, maxValue }: Extents): number {
  return Math.max(0, maxValue) - Math.min(0, minValue)
}

/** Returns a function that converts a value to a diameter. */
function scale(chart: KroChartImpl, plotSize: number): (value: number) => number {
  const { minValue, maxValue } = KroChartAxisUtils.getMinMaxValue(chart, 'z')
  const largest = Math.PI * (MAX_RADIUS_SHARE * plotSize) ** 2
  const smallest = Math.min(Math.PI * MIN_RADIUS ** 2, largest)
  const forCount = KroChartMarkerUtils._adjustBubbleSizeRangeForCount(
    chart,
    smallest,
    largest,
    minValue,
    maxValue,
  )
  const { minArea, maxArea } = KroChartMarkerUtils._adjustBubbleSizeRangeForDataRange(
    chart,
    forCount.minArea,
    forCount.maxArea,
    minValue,
    maxValue,
  )
  return value => {
    const size = maxValue === minValue ? 0 : (value - minValue) / (maxValue - minValue)
    return 2 * Math.sqrt((minArea + size * (maxArea - minArea)) / Math.PI)
  }
}

/** Returns 0 up to the start, 1 from the end on, and a fraction in between. */
function progress(count: number, start: number, end: number): number {
  return Math.min(1, Math.max(0, (count - start) / (end - start)))
}
