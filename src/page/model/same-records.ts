/**
 * Finds each record of a list in the list that it had before: its place there, or -1 when it is new. Nothing says which
 * record is which, so one that has not changed is known by all that it holds, and one that has changed by its neighbours
 * and by anything that told it from the others: a new amount may bring new totals with it.
 */
export function findRecords(records: readonly unknown[], before: readonly unknown[]): number[] {
  const places = new Map<string, number[]>()
  for (const [place, record] of before.entries()) {
    const text = identify(record)
    const same = places.get(text)
    if (same) same.push(place)
    else places.set(text, [place])
  }
  const found = records.map(record => places.get(identify(record))?.shift() ?? -1)
  const taken = new Set(found)
  if (!taken.has(-1)) return found

  const counts = countValues(before)
  let next = 0
  for (const [at, record] of records.entries()) {
    const isChanged = found[at]! < 0 && next < before.length && !taken.has(next)
    if (isChanged && isSame(record, before[next], counts)) found[at] = next
    if (found[at]! >= 0) next = found[at]! + 1
  }
  return found
}

/** Records that scripts make may have a key. */
function identify(record: any): string {
  return typeof record?.rowKey === 'function' ? `key ${record.rowKey()}` : JSON.stringify(record)
}

type Member = [name: string, value: unknown]

/** How many records have each value. */
function countValues(records: readonly unknown[]): Map<string, number> {
  const counts = new Map<string, number>()
  for (const member of records.flatMap(membersOf)) {
    const text = JSON.stringify(member)
    counts.set(text, (counts.get(text) ?? 0) + 1)
  }
  return counts
}

function isSame(record: unknown, before: unknown, counts: ReadonlyMap<string, number>): boolean {
  const telling = membersOf(before)
    .map(member => JSON.stringify(member))
    .filter(text => counts.get(text) === 1)
  const current = new Set(membersOf(record).map(member => JSON.stringify(member)))
  return telling.some(text => current.has(text))
}

function membersOf(record: unknown): Member[] {
  return typeof record === 'object' ? Object.entries(record ?? {}) : []
}
