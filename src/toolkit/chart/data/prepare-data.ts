import { KroLooks, KroMath } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { DataItem, DataItemRecord } from './chart-data.ts'
import { KroChartDataUtils } from './data-utils.ts'
import { identifySeries } from './ids.ts'

/**
 * Completes the chart's copy of the data: each series gets an id and a place among the colours, each item a group, and
 * values that read as a number become one. Any other value counts as missing. On a time axis, each item gets the time
 * of its group unless it has its own. An item without either becomes null.
 */
export function prepareData(chart: KroChartImpl): void {
  const data = chart.getData()
  const series = data.series ?? []

  const ids = identifySeries(series)
  series.forEach((entry, index) => {
    if (entry) entry.id = ids[index]!
  })
  KroLooks.assign(
    chart.getSeriesStyleArray(),
    ids.filter(id => id !== null),
    chart.getOptions().styleDefaults.colors.length,
  )

  const groups = (data.groups ??= [])
  const itemCount = Math.max(...series.map(entry => entry?.data?.length ?? 0))
  while (groups.length < itemCount) groups.push(chart.getText('DEFAULT_GROUP_NAME', groups.length + 1))

  const times = KroChartDataUtils.hasTimeAxis(chart)
    ? groups.map((_, index) => KroMath.numberIn(KroChartDataUtils.getGroupLabel(chart, index)) ?? null)
    : []
  for (const entry of series) {
    if (entry?.data) entry.data = entry.data.map((item, index) => prepareItem(item, times[index]))
  }
}

/** `groupTime` is null if the group has no time, and undefined without a time axis. */
function prepareItem(item: unknown, groupTime: number | null | undefined): DataItem {
  if (typeof item === 'object' && item) {
    const record: DataItemRecord = item
    for (const key of ['x', 'y', 'z'] as const)
      if (key in record) record[key] = KroMath.numberIn(record[key]) ?? null
    if (groupTime === undefined) return record
    record.x ??= groupTime
    return record.x === null ? null : record
  }
  const value = KroMath.numberIn(item) ?? null
  if (value === null || groupTime === undefined) return value
  return groupTime === null ? null : { x: groupTime, y: value }
}
