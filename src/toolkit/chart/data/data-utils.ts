import { KroObj } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { KroChartObjPeer } from '../interaction/logical-objects.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import type { ChartData, ChartSelectionItem, ChartSeries, DataItem, Id } from './chart-data.ts'
import { identifySeries, isId } from './ids.ts'
import { prepareData } from './prepare-data.ts'
import { KroChartTypeUtils } from './type-utils.ts'

/** Anything that has data: a chart, or a former drawing of it. */
interface DataHolder {
  getData(): ChartData
}

/** Reads the data of a chart. `prepareData` has already converted all values to numbers, or removed them. */
export const KroChartDataUtils = {
  hasData(chart: DataHolder): boolean {
    return seriesOf(chart).some(series => !!series?.data?.length)
  },

  processDataObject(chart: KroChartImpl): void {
    if (KroChartDataUtils.hasData(chart)) prepareData(chart)
  },

  getSeriesCount(chart: DataHolder): number {
    return seriesOf(chart).length
  },

  identifySeries,

  /** Returns the id of a series. */
  getSeries(chart: DataHolder, seriesIndex: number): Id | null {
    return KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.id ?? null
  },

  getSeriesLabel(chart: DataHolder, seriesIndex: number): string | null {
    return KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.name ?? null
  },

  getSeriesIndex(chart: KroChartImpl, id: Id): number {
    const indexes = chart.oncePerRender('series indexes', () =>
      placesOf(seriesOf(chart).map((_, index) => KroChartDataUtils.getSeries(chart, index))),
    )
    return indexes.get(String(id)) ?? -1
  },

  /** Returns the index of the colour and shape of a series, which it keeps when other series are added or removed. */
  getSeriesStyleIndex(chart: KroChartImpl, id: Id): number {
    const indexes = chart.oncePerRender('style indexes', () => placesOf(chart.getSeriesStyleArray()))
    return indexes.get(String(id)) ?? -1
  },

  getSeriesItem(chart: DataHolder, seriesIndex: number): ChartSeries | undefined {
    return seriesOf(chart)[seriesIndex] ?? undefined
  },

  getDataItem(chart: DataHolder, seriesIndex: number, groupIndex: number): DataItem | undefined {
    return KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.data?.[groupIndex]
  },

  getGroupCount(chart: DataHolder): number {
    return chart.getData().groups?.length ?? 0
  },

  /** Returns the id of a group. */
  getGroup(chart: DataHolder, groupIndex: number): Id | null {
    const group = chart.getData().groups?.[groupIndex]
    if (typeof group === 'object' && group) return isId(group.id) ? group.id : (group.name ?? null)
    return isId(group) ? group : null
  },

  getGroupLabel(chart: DataHolder, groupIndex: number): Id | null {
    const group = chart.getData().groups?.[groupIndex]
    if (typeof group === 'object' && group?.name) return group.name
    return KroChartDataUtils.getGroup(chart, groupIndex)
  },

  getGroups(chart: DataHolder): (Id | null)[] {
    return (chart.getData().groups ?? []).map((_, index) => KroChartDataUtils.getGroup(chart, index))
  },

  /** Returns null if the series has no value for this group. */
  getValue(chart: DataHolder, seriesIndex: number, groupIndex: number): number | null {
    const item = KroChartDataUtils.getDataItem(chart, seriesIndex, groupIndex)
    return (typeof item === 'object' ? item?.y : item) ?? null
  },

  /** Returns where the item ends in its stack, or its value if the chart is not stacked. */
  getCumulativeValue(
    chart: KroChartImpl,
    seriesIndex: number,
    groupIndex: number,
    includeHidden = false,
  ): number | null {
    if (!KroChartTypeUtils.isStacked(chart)) return KroChartDataUtils.getValue(chart, seriesIndex, groupIndex)
    const totals = chart.oncePerRender(`totals ${includeHidden}`, () => stackUp(chart, includeHidden))
    return totals[seriesIndex]?.[groupIndex] ?? 0
  },

  isAssignedToY2(chart: KroChartImpl, seriesIndex: number): boolean {
    return (
      !!KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.assignedToY2 && KroChartTypeUtils.isDualY(chart)
    )
  },

  hasTimeAxis(chart: DataHolder): boolean {
    const { timeAxisType } = chart.getData()
    return !!timeAxisType && timeAxisType !== 'disabled'
  },

  hasMixedFrequency(chart: DataHolder): boolean {
    return chart.getData().timeAxisType === 'mixedFrequency'
  },

  /**
   * Returns the selection from the data. Items with only an id get the series and group of the object drawn for them.
   */
  getInitialSelection(
    chart: DataHolder,
    objects: readonly KroChartObjPeer[] = [],
  ): ChartSelectionItem[] | undefined {
    const { selection } = chart.getData()
    const unplaced = selection?.filter(item => isId(item.id) && !(isId(item.series) && isId(item.group)))
    if (unplaced?.length) {
      const drawn = new Map(objects.toReversed().map(peer => [peer.getDataItemId(), peer]))
      for (const item of unplaced) {
        const peer = drawn.get(item.id)
        if (peer) Object.assign(item, { series: peer.getSeries(), group: peer.getGroup() })
      }
    }
    return selection
  },
}
KroObj.createSubclass(KroChartDataUtils, KroObj, 'KroChartDataUtils')

function seriesOf(chart: DataHolder): (ChartSeries | null)[] {
  return chart.getData().series ?? []
}

/** Returns the first index of each id. */
function placesOf(ids: readonly (Id | null)[]): Map<string, number> {
  return new Map(ids.map((id, index): [string, number] => [String(id), index]).reverse())
}

/**
 * Returns where each item ends in its stack, by series and group. Each group has one stack for each value axis and, in
 * a combination chart, for each type of series. Negative bars have their own stack, which grows downwards. Lines and
 * areas show the running total instead.
 */
function stackUp(chart: KroChartImpl, includeHidden: boolean): number[][] {
  const stacks = new Map<string, number[]>()
  const findStack = (name: string) => {
    if (!stacks.has(name)) stacks.set(name, [])
    return stacks.get(name)!
  }
  const groups = Array.from({ length: KroChartDataUtils.getGroupCount(chart) }, (_, index) => index)
  return seriesOf(chart).map((_, seriesIndex) => {
    const type = KroChartStyleUtils.getSeriesType(chart, seriesIndex)
    const name = `${type} ${KroChartDataUtils.isAssignedToY2(chart, seriesIndex)}`
    const above = findStack(name)
    // A spark chart only stacks bars on a floor, which may be below zero.
    const isSplit = type === 'bar' && !KroChartTypeUtils.isSpark(chart)
    const below = isSplit ? findStack(`${name} below zero`) : above
    const counts = includeHidden || KroChartStyleUtils.isSeriesRendered(chart, seriesIndex)
    return groups.map(groupIndex => {
      const value = (counts && KroChartDataUtils.getValue(chart, seriesIndex, groupIndex)) || 0
      const stack = value < 0 ? below : above
      stack[groupIndex] = (stack[groupIndex] ?? 0) + value
      return stack[groupIndex]
    })
  })
}
