import { type ChartData, type KroChart, KroChartDataUtils, type KroChartImpl } from '#chart'
import type { ZovNode } from '#page'

/** The last selection in the data of each chart. */
const selections = new WeakMap<ZovNode, ChartData['selection']>()

/**
 * Returns the new data with what the user has hidden in the chart on screen. The selection of a data record is applied
 * only once, because the user may have changed it since.
 */
export function keepUserState(node: ZovNode, data: ChartData, shown: KroChart | undefined): ChartData {
  const isSelectionNew = data.selection !== selections.get(node)
  selections.set(node, data.selection)
  if (!shown) return data
  const before = (shown as KroChartImpl).getData()
  const visibilities = new Map(before.series?.map(series => [String(series?.id), series?.visibility]))
  const ids = KroChartDataUtils.identifySeries(data.series ?? [])
  const hidden = new Set(before._hiddenCategories?.map(String))
  return {
    ...data,
    selection: isSelectionNew ? data.selection : undefined,
    series: data.series?.map((series, at) => {
      const visibility = visibilities.get(String(ids[at]))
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
