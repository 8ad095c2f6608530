import type { ChartSeries, Id } from './chart-data.ts'

/** Zero is a valid id, as it may stand for midnight, or for no children. */
export function isId(value: unknown): value is Id {
  return value != null && value !== ''
}

/**
 * Returns the id of each series, or else its name. If several series without an id share a name, only the first is
 * identified by it. All others are identified by their index.
 */
export function identifySeries(series: readonly (ChartSeries | null)[]): (Id | null)[] {
  const ids = series.map(entry => (isId(entry?.id) ? entry.id : undefined))
  const taken = new Set(ids.flatMap(id => (id === undefined ? [] : String(id))))
  series.forEach((entry, index) => {
    const name = entry?.name
    if (name == null || ids[index] !== undefined || taken.has(String(name))) return
    ids[index] = name
    taken.add(String(name))
  })
  return series.map((entry, index) => {
    if (!entry || ids[index] !== undefined) return ids[index] ?? null
    // The index may already be taken by a name that is a number.
    let place = index
    while (taken.has(String(place))) place += series.length
    taken.add(String(place))
    return String(place)
  })
}
