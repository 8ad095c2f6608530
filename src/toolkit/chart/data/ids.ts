import type { ChartSeries, Id } from './chart-data.ts'

/** Zero is an id: midnight, or no children. */
export function isId(value: unknown): value is Id {
  return value != null && value !== ''
}

/**
 * The id that each series has, else its name. Where several without an id have one name, the first is known by it. All
 * others are known by their place.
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
    // A place may be taken by a name that is a number.
    let place = index
    while (taken.has(String(place))) place += series.length
    taken.add(String(place))
    return String(place)
  })
}
