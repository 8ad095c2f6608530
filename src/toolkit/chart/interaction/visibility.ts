import { KroArrayUtils, KroObj } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { type Id, recordOf, type Visibility } from '../data/chart-data.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import type { ChartOptions } from '../options/chart-options.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'

/** Hides and shows series and other categories in the chart's own copy of the data. */
export const KroChartEventUtils = {
  getHideAndShowBehavior(chart: KroChartImpl): ChartOptions['chart']['hideAndShowBehavior'] {
    return chart.getOptions().chart.hideAndShowBehavior
  },

  getRolloverBehavior(chart: KroChartImpl): ChartOptions['chart']['rolloverBehavior'] {
    return chart.getOptions().chart.rolloverBehavior
  },

  getLegendScrolling(chart: KroChartImpl): ChartOptions['legend']['scrolling'] {
    return chart.getOptions().legend.scrolling
  },

  /**
   * Returns whether anything changed. In a pie or a chart that rescales, the last visible series or item cannot be
   * hidden.
   */
  setVisibility(chart: KroChartImpl, category: Id, visibility: Visibility): boolean {
    const series = KroChartDataUtils.getSeriesItem(chart, KroChartDataUtils.getSeriesIndex(chart, category))
    const isHiding = visibility === 'hidden'
    const rescales = KroChartEventUtils.getHideAndShowBehavior(chart) === 'withRescale'

    if (series && series.visibility !== visibility) {
      if (isHiding && (rescales || KroChartTypeUtils.isPie(chart)) && countVisibleSeries(chart) <= 1)
        return false
      series.visibility = visibility
      return true
    }

    if (!KroChartTypeUtils.isScatter(chart) && !KroChartTypeUtils.isBubble(chart)) return false
    if (isHiding && rescales && !hasItemsWithout(chart, category)) return false
    const hidden = KroChartStyleUtils.getHiddenCategories(chart)
    const place = KroArrayUtils.indexOf(hidden, category)
    if (isHiding) hidden.push(category)
    else if (place >= 0) hidden.splice(place, 1)
    for (const section of chart.getData().legend?.sections ?? []) {
      for (const item of section.items ?? []) {
        if (String(item.id) === String(category)) item.visibility = visibility
      }
    }
    return true
  },
}
KroObj.createSubclass(KroChartEventUtils, KroObj, 'KroChartEventUtils')

function countVisibleSeries(chart: KroChartImpl): number {
  const series = chart.getData().series ?? []
  return series.filter((_, index) => KroChartStyleUtils.getVisibility(chart, index) === 'visible').length
}

/** Whether any data item would stay visible without the category. A missing item counts as one without categories. */
function hasItemsWithout(chart: KroChartImpl, category: Id): boolean {
  const groups = Array.from({ length: KroChartDataUtils.getGroupCount(chart) }, (_, index) => index)
  return (chart.getData().series ?? []).some((_, seriesIndex) =>
    groups.some(groupIndex => {
      const item = KroChartDataUtils.getDataItem(chart, seriesIndex, groupIndex)
      if (KroArrayUtils.indexOf(recordOf(item)?.categories, category) >= 0) return false
      return KroChartStyleUtils.isDataItemRendered(chart, seriesIndex, groupIndex)
    }),
  )
}
