import type { ChartGroup, Id } from '#chart'

/** What determines the position of a data item. */
export interface Place {
  seriesId: Id
  groupId?: Id
  group?: Id
  /** The number or time that the group stands for, if any. */
  rank?: number | undefined
  isDate?: boolean
}

interface Group {
  entry: ChartGroup
  /** The position among the groups in the order of their first items. */
  index: number
  rank: number
  isDate: boolean | undefined
  /** The groups that directly precede this one in any series. */
  former: Set<Group>
  /** The number of items that each series has in the group. */
  counts: Map<Id, number>
  size: number
}

/**
 * Returns the groups and the index of each item. The groups are in the order of their first items unless a series has
 * them in another order. Dates are sorted if all series have them sorted, and always on a time axis. A series without an
 * item in a group has a gap there. If a series has several items in a group, the group is repeated. Items without a
 * group follow each other.
 */
export function findGroups(
  items: readonly Place[],
  isTimeAxis = false,
): { groups: ChartGroup[]; indexes: number[] } {
  const found: Group[] = []
  // An id never refers to a group that has it as its name.
  const [byId, byName] = [new Map<unknown, Group>(), new Map<unknown, Group>()]
  const latest = new Map<Id, Group>()
  const places = items.map(({ seriesId, groupId, group: name, rank = -Infinity, isDate }) => {
    const [known, key] = groupId ? [byId, groupId] : [byName, name]
    let group = known.get(key)
    if (!group) {
      const entry = groupId ? { id: groupId, name: name as string } : (name ?? null)
      group = { entry, index: found.length, rank, isDate, former: new Set(), counts: new Map(), size: 0 }
      known.set(key, group)
      found.push(group)
    }
    const nth = group.counts.get(seriesId) ?? 0
    group.counts.set(seriesId, nth + 1)
    group.size = Math.max(group.size, nth + 1)
    if (nth === 0) {
      const former = latest.get(seriesId)
      if (former) group.former.add(former)
      latest.set(seriesId, group)
    }
    return { group, nth }
  })

  const starts = new Map<Group, number>()
  const groups: ChartGroup[] = []
  for (const group of isTimeAxis ? sortByRank(found) : sortBySeries(found)) {
    starts.set(group, groups.length)
    for (let nth = 0; nth < group.size; nth++) groups.push(group.entry)
  }
  return {
    // The chart itself names groups that have no name.
    groups: groups.some(entry => entry !== null) ? groups : [],
    indexes: places.map(({ group, nth }) => starts.get(group)! + nth),
  }
}

/**
 * Sorts groups so that their order suits every series. The order of the first items often does not if rows come series
 * by series: the months that the first series lacks are then found last, but belong between those that it has.
 */
function sortBySeries(found: readonly Group[]): readonly Group[] {
  const suits = (place: (group: Group) => number) =>
    found.every(group => Array.from(group.former).every(former => place(former) < place(group)))
  // A date belongs between those around it, even if no series has them together.
  const areDates = found.every(({ isDate }) => isDate) && found.some(({ former }) => former.size)
  if (!areDates && suits(({ index }) => index)) return found
  if (suits(({ rank }) => rank)) return sortByRank(found)
  if (suits(({ rank }) => -rank)) return sortByRank(found).reverse()
  return sortByNeighbours(found)
}

/** Groups that are neither numbers nor times come first. */
function sortByRank(groups: readonly Group[]): Group[] {
  return groups.toSorted((one, other) => one.rank - other.rank)
}

/**
 * Puts each group after those that precede it in any series. Where series contradict each other, their groups form a
 * cycle. These stay together, in the order of their first items. Cycles are found by Gabow's algorithm for strongly
 * connected components.
 */
function sortByNeighbours(found: readonly Group[]): Group[] {
  const sorted = new Set<Group>()
  /** The groups that have been visited but are not sorted yet. */
  const path: Group[] = []
  const places = new Map<Group, number>()
  /** The places in the path where cycles may begin. */
  const starts: number[] = []
  // Each group is visited twice: before and after those that precede it.
  const visits = found.toReversed()
  while (visits.length > 0) {
    const group = visits.pop()!
    if (sorted.has(group)) continue
    const place = places.get(group)
    if (place === undefined) {
      places.set(group, path.length)
      starts.push(path.length)
      path.push(group)
      visits.push(group)
      for (const former of group.former) if (!places.has(former)) visits.push(former)
      continue
    }
    for (const former of group.former) {
      if (sorted.has(former)) continue
      // It is still in the path, so all groups from there on are in one circle.
      while (starts.at(-1)! > places.get(former)!) starts.pop()
    }
    if (starts.at(-1) !== place) continue
    starts.pop()
    const cycle = path.splice(place).sort((one, other) => one.index - other.index)
    for (const member of cycle) sorted.add(member)
  }
  return [...sorted]
}
