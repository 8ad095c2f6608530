import { type ChartData, type ChartSeries, type KroChart, KroChartDataUtils, type KroChartImpl } from '#chart'
import type { ZovNode } from '#page'

/** The last selection in the data of each chart. */
const selections = new WeakMap<ZovNode, ChartData['selection']>()

/** The series that the user has hidden or shown in each chart, by id. Some may have no data for a while. */
const visibilities = new WeakMap<KroChart, Map<string, ChartSeries['visibility']>>()

/**
 * Returns the new data with what the user has hidden in the chart on screen. The selection of a data record is applied
 * only once, because the user may have changed it since.
 */
export function keepUserState(node: ZovNode, data: ChartData, shown: KroChart | undefined): ChartData {
  const isSelectionNew = data.selection !== selections.get(node)
  selections.set(node, data.selection)
  if (!shown) return data
  const before = (shown as KroChartImpl).getData()
  const known = visibilities.get(shown) ?? new Map<string, ChartSeries['visibility']>()
  visibilities.set(shown, known)
  for (const series of before.series ?? []) known.set(String(series?.id), series?.visibility)
  const ids = KroChartDataUtils.identifySeries(data.series ?? [])
  const hidden = new Set(before._hiddenCategories?.map(String))
  return {
    ...data,
    selection: isSelectionNew ? data.selection : undefined,
    series: data.series?.map((series, at) => {
      const visibility = known.get(String(ids[at]))
      return visibility ? { ...series, visibility } : series
    }),
    _hiddenCategories: [...(before._hiddenCategories ?? [])],
    legend: {
      ...data.legend,
      sections: data.legend?.sections?.map(section => ({
        ...section,
        items: section.items?.map(item =>
          hidden.has(String(item.id)) ? { ...item, visibility: 'hidden' as const } : item,
        ),
      })),
    },
  }
}
