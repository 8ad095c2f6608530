import type { ChartData, KroChart, KroChartImpl } from '#chart'

/** Hides in new data what the user has hidden in the chart that is on screen. */
export function keepHidden(data: ChartData, shown: KroChart): void {
  const before = (shown as KroChartImpl).getData()
  const visibilities = new Map(before.series?.map(series => [String(series?.id), series?.visibility]))
  for (const series of data.series ?? []) {
    const visibility = visibilities.get(String(series?.id))
    if (visibility) series!.visibility = visibility
  }
  const hidden = before._hiddenCategories ?? []
  data._hiddenCategories = [...hidden]
  for (const item of data.legend?.sections?.flatMap(section => section.items ?? []) ?? []) {
    if (hidden.some(category => String(category) === String(item.id))) item.visibility = 'hidden'
  }
}
