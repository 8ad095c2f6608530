import { KroArrayUtils, KroLooks, KroObj } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { type Id, recordOf, type SeriesType } from '../data/chart-data.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import type { StyleDefaults } from '../options/chart-options.ts'

const SERIES_TYPE_RAMP: SeriesType[] = ['bar', 'line', 'area']

/**
 * Determines the appearance and visibility of series and data items. The style of a data item overrides that of its
 * series, which overrides the options. Without a group index, the result is that of the series.
 */
export const KroChartStyleUtils = {
  _SERIES_TYPE_RAMP: SERIES_TYPE_RAMP,

  getSeriesType(chart: KroChartImpl, seriesIndex: number): SeriesType | 'auto' {
    const type = chart.getType()
    if (KroChartTypeUtils.isBar(chart)) return 'bar'
    if (type === 'line' || type === 'area') return type
    if (type !== 'combo') return 'auto'
    const own = KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.type
    return own && own !== 'auto' ? own : fromRamp(chart, SERIES_TYPE_RAMP, seriesIndex)
  },

  getSeriesEffect(chart: KroChartImpl): StyleDefaults['seriesEffect'] {
    return defaultsOf(chart).seriesEffect
  },

  getColor(chart: KroChartImpl, seriesIndex: number, groupIndex?: number): string {
    const [item, series] = stylesOf(chart, seriesIndex, groupIndex)
    if (item?.color || series?.color) return item?.color || series!.color!
    return KroLooks.colorAt(defaultsOf(chart).colors, placeOf(chart, seriesIndex)) || '#000000'
  },

  /** Returns null for no border. */
  getBorderColor(chart: KroChartImpl, seriesIndex: number, groupIndex?: number): string | null {
    const [item, series] = stylesOf(chart, seriesIndex, groupIndex)
    return item?.borderColor || series?.borderColor || defaultsOf(chart).borderColor
  },

  getMarkerColor(chart: KroChartImpl, seriesIndex: number, groupIndex?: number): string {
    const [item, series] = stylesOf(chart, seriesIndex, groupIndex)
    return (
      item?.color ||
      series?.markerColor ||
      defaultsOf(chart).markerColor ||
      KroChartStyleUtils.getColor(chart, seriesIndex, groupIndex)
    )
  },

  getMarkerShape(chart: KroChartImpl, seriesIndex: number, groupIndex?: number): string {
    const [item, series] = stylesOf(chart, seriesIndex, groupIndex)
    const shape = item?.markerShape || series?.markerShape || defaultsOf(chart).markerShape
    if (shape !== 'auto') return shape
    if (KroChartTypeUtils.isBubble(chart)) return 'circle'
    return fromRamp(chart, defaultsOf(chart).shapes, seriesIndex)
  },

  getMarkerSize(chart: KroChartImpl, seriesIndex: number, groupIndex?: number): number {
    const [item, series] = stylesOf(chart, seriesIndex, groupIndex)
    return item?.markerSize || series?.markerSize || defaultsOf(chart).markerSize
  },

  getMarkerDisplayed(chart: KroChartImpl, seriesIndex: number, groupIndex?: number): boolean {
    if (KroChartTypeUtils.isScatter(chart) || KroChartTypeUtils.isBubble(chart)) return true
    const own = stylesOf(chart, seriesIndex, groupIndex).map(style => style?.markerDisplayed)
    return own.find(displayed => typeof displayed === 'boolean') ?? defaultsOf(chart).markerDisplayed
  },

  getLineWidth(chart: KroChartImpl, seriesIndex: number): number {
    return KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.lineWidth || defaultsOf(chart).lineWidth
  },

  getLineStyle(chart: KroChartImpl, seriesIndex: number): string {
    return KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.lineStyle || defaultsOf(chart).lineStyle
  },

  /** Returns how far the slice of a pie should be pulled out, in pixels. */
  getPieSliceExplode(chart: KroChartImpl, seriesIndex: number): number {
    const explode = Number(KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.pieSliceExplode)
    return Math.max(0, explode || 0)
  },

  getBarSpacing(chart: KroChartImpl): 'subpixel' | 'pixel' {
    return chart.getOptions().chart.__sparkBarSpacing
  },

  getBarWidth(chart: KroChartImpl, barSeriesCount: number, axis: { getGroupWidth(): number }): number {
    const { barGroupGap, maxBarWidth } = chart.getOptions().__layout
    const groupWidth = axis.getGroupWidth()
    const gap = barGroupGap * groupWidth
    if (KroChartStyleUtils.getBarSpacing(chart) === 'pixel') {
      return Math.max(1, Math.floor(groupWidth - 2 * Math.floor(gap)))
    }
    const room = groupWidth - gap
    const stackCount = KroChartTypeUtils.hasY2BarData(chart) ? 2 : 1
    const width = room / (KroChartTypeUtils.isStacked(chart) ? stackCount : barSeriesCount)
    return Math.min(width, maxBarWidth * room)
  },

  /** Returns the distance from the middle of a group to the start of its first bar. */
  getBarOffset(chart: KroChartImpl, barWidth: number, barSeriesCount: number): number {
    const isRow = !KroChartTypeUtils.isStacked(chart) && !KroChartDataUtils.hasMixedFrequency(chart)
    if (isRow) return -(barWidth * barSeriesCount) / 2
    if (!KroChartTypeUtils.hasY2BarData(chart)) return -barWidth / 2
    return KroChartTypeUtils.isMirrored(chart) ? 0 : -barWidth
  },

  /** Returns the additional offset of bars on the second value axis, whose stack is next to that of the first. */
  getY2BarOffset(chart: KroChartImpl, barWidth: number): number {
    if (!KroChartTypeUtils.isStacked(chart)) return 0
    return KroChartTypeUtils.isMirrored(chart) ? -barWidth : barWidth
  },

  getVisibility(chart: KroChartImpl, seriesIndex: number): string {
    return KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.visibility || 'visible'
  },

  isSeriesRendered(chart: KroChartImpl, seriesIndex: number): boolean {
    return KroChartStyleUtils.getVisibility(chart, seriesIndex) !== 'hidden'
  },

  isDataItemRendered(chart: KroChartImpl, seriesIndex: number, groupIndex: number): boolean {
    if (!KroChartStyleUtils.isSeriesRendered(chart, seriesIndex)) return false
    const hidden = KroChartStyleUtils.getHiddenCategories(chart)
    if (!hidden.length) return true
    const [item] = stylesOf(chart, seriesIndex, groupIndex)
    return !item?.categories?.some(category => KroArrayUtils.indexOf(hidden, category) >= 0)
  },

  getAnimationOnDisplay(chart: KroChartImpl): string {
    return chart.getOptions().chart.animationOnDisplay
  },

  getAnimationOnDataChange(chart: KroChartImpl): string {
    return chart.getOptions().chart.animationOnDataChange
  },

  /** In seconds. */
  getAnimationDuration(chart: KroChartImpl): number {
    return defaultsOf(chart).animationDuration / 1000
  },

  getAnimationIndicators(chart: KroChartImpl): StyleDefaults['animationIndicators'] {
    return defaultsOf(chart).animationIndicators
  },

  getAnimationUpColor(chart: KroChartImpl): string {
    return defaultsOf(chart).animationUpColor
  },

  getAnimationDownColor(chart: KroChartImpl): string {
    return defaultsOf(chart).animationDownColor
  },

  /** Returns the hidden categories other than series. This is the list itself, and lasts until new data arrive. */
  getHiddenCategories(chart: KroChartImpl): Id[] {
    return (chart.getData()._hiddenCategories ??= [])
  },
}
KroObj.createSubclass(KroChartStyleUtils, KroObj, 'KroChartStyleUtils')

function defaultsOf(chart: KroChartImpl): StyleDefaults {
  return chart.getOptions().styleDefaults
}

/** Returns the styles of the data item and of its series. */
function stylesOf(chart: KroChartImpl, seriesIndex: number, groupIndex = -1) {
  return [
    recordOf(KroChartDataUtils.getDataItem(chart, seriesIndex, groupIndex)),
    KroChartDataUtils.getSeriesItem(chart, seriesIndex),
  ] as const
}

function fromRamp<Entry>(chart: KroChartImpl, ramp: Entry[], seriesIndex: number): Entry {
  return ramp[placeOf(chart, seriesIndex) % ramp.length]!
}

/** Returns the index of the default colour, shape and type of a series. */
function placeOf(chart: KroChartImpl, seriesIndex: number): number {
  const id = KroChartDataUtils.getSeries(chart, seriesIndex)
  return id === null ? seriesIndex : KroChartDataUtils.getSeriesStyleIndex(chart, id)
}
