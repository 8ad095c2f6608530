import type { ChartGroup, Id } from '#chart'

/** What determines the position of a data item. */
export interface Place {
  seriesId: Id
  groupId?: Id
  group?: Id
}

interface Group {
  entry: ChartGroup
  /** The number of items that each series has in the group. */
  counts: Map<Id, number>
  size: number
}

/**
 * Returns the groups in the order of their first items, and the index of each item. A series without an item in a group
 * has a gap there. If a series has several items in a group, the group is repeated. Items without a group follow each
 * other.
 */
export function findGroups(items: readonly Place[]): { groups: ChartGroup[]; indexes: number[] } {
  const found: Group[] = []
  // An id never refers to a group that has it as its name.
  const [byId, byName] = [new Map<unknown, Group>(), new Map<unknown, Group>()]
  const places = items.map(({ seriesId, groupId, group: name }) => {
    const [known, key] = groupId ? [byId, groupId] : [byName, name]
    let group = known.get(key)
    if (!group) {
      const entry = groupId ? { id: groupId, name: name as string } : (name ?? null)
      group = { entry, counts: new Map(), size: 0 }
      known.set(key, group)
      found.push(group)
    }
    const nth = group.counts.get(seriesId) ?? 0
    group.counts.set(seriesId, nth + 1)
    group.size = Math.max(group.size, nth + 1)
    return { group, nth }
  })

  const starts = new Map<Group, number>()
  const groups: ChartGroup[] = []
  for (const group of found) {
    starts.set(group, groups.length)
    for (let nth = 0; nth < group.size; nth++) groups.push(group.entry)
  }
  return {
    // The chart itself names groups that have no name.
    groups: groups.some(entry => entry !== null) ? groups : [],
    indexes: places.map(({ group, nth }) => starts.get(group)! + nth),
  }
}
