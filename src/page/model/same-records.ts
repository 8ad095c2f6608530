/**
 * Tells which record of a list is which, before and after a change. The user may be at work in one of them: what he
 * types has to stay with it, and must not get into another one.
 *
 * The rows of a collection are known by their keys, unless {@link findRenamed} finds one under another key. The records
 * of a plain list are known by what they hold:
 * 1. One that has not changed is the same, in its place if it can be.
 * 2. One that has changed has kept something that no other has, wherever it is now: a new amount brings new totals, and
 *    these may bring another order. Names tell more than numbers: where it had names of its own, one must have stayed.
 * 3. Else it is the one between the same neighbours, unless all names of its own have gone, or the one in the same place
 *    that has what the user has entered there.
 */

/**
 * Finds each record in the list as it was before: its place there, or -1 when it is new. `received` has the former
 * records without what has been entered since.
 */
export function findRecords(
  records: readonly unknown[],
  before: readonly unknown[],
  received: readonly unknown[] = before,
): number[] {
  const found = findUnchanged(records.map(identify), before.map(identify))
  const stayed = new Set(found)
  if (!stayed.delete(-1) || stayed.size === before.length) return found

  const shared = new Set(
    before.flatMap((record, place) => (stayed.has(place) ? traitsOf(record) : [])).map(textOf),
  )
  const ownNow = findOwnTraits(records, at => found[at]! < 0, shared)
  const ownBefore = findOwnTraits(before, place => !stayed.has(place), shared)
  const entered = before.map((record, place) =>
    stayed.has(place) ? [] : findEntered(record, received[place]),
  )
  const named = new Set<number>()
  for (const [text, { place, isName }] of ownBefore) {
    // What the user has entered may be stored in other words.
    if (isName && !entered[place]!.includes(text)) named.add(place)
  }
  findByTraits(found, ownNow, ownBefore, named)

  const hasNeighbours = found.some(place => place >= 0)
  for (const [at, place] of pairInPlace(found, before.length)) {
    const isLikely = !named.has(place) && (hasNeighbours || entered[place]!.length > 0)
    if (isLikely || hasAny(records[at], entered[place]!)) found[at] = place
  }
  return found
}

/** A row of a collection. */
export interface KeyedRecord {
  key: string
  values: unknown
}

/**
 * Finds new rows of a collection that have only got another key, as a new record does when it is stored, among those that
 * have gone. Such a row has the same names, which no other has, or it stands in the same place and none of its names has
 * changed. `found` has the places of the rows that have kept their keys.
 */
export function findRenamed(
  found: number[],
  records: readonly KeyedRecord[],
  before: readonly KeyedRecord[],
  isNew: (record: KeyedRecord) => boolean,
  hasGone: (record: KeyedRecord) => boolean,
): void {
  const byNames = new Map<string, number>()
  const stayed = new Set(found)
  for (const [place, record] of before.entries()) {
    const names = namesOf(record)
    byNames.set(names, byNames.has(names) || stayed.has(place) || !hasGone(record) ? -1 : place)
  }
  for (const [at, record] of records.entries()) {
    if (found[at]! >= 0 || !isNew(record)) continue
    const names = namesOf(record)
    if (names) found[at] = byNames.get(names) ?? -1
    byNames.delete(names)
  }
  for (const [at, place] of pairInPlace(found, before.length)) {
    const [record, former] = [records[at]!, before[place]!]
    if (isNew(record) && hasGone(former) && isRenamed(record, former)) found[at] = place
  }
}

/** The names in a record but for its key. */
function namesOf({ key, values }: KeyedRecord): string {
  const names = traitsOf(values).filter(({ isName, text }) => isName && !text.endsWith(`=${key}`))
  return names.map(textOf).join('\n')
}

/** A record without names is told by its numbers. */
function isRenamed(record: KeyedRecord, former: KeyedRecord): boolean {
  const [current, before] = [Object(record.values), Object(former.values)]
  const isKey = (name: string) => String(before[name]) === former.key && String(current[name]) === record.key
  const traits = traitsOf({ ...before, [Object.keys(before).find(isKey) ?? '']: null })
  const names = traits.filter(({ isName }) => isName)
  const stayed = new Set(traitsOf(current).map(textOf))
  return (names.length > 0 ? names : traits).every(({ text }) => stayed.has(text))
}

/**
 * What is new beside what has gone: pairs of places now and before, where as many have come as have gone between the same
 * neighbours.
 */
function pairInPlace(found: readonly number[], count: number): [at: number, place: number][] {
  const pairs: [number, number][] = []
  const taken = new Set(found)
  let start = 0
  let first = 0
  for (const [end, next] of [...found, count].entries()) {
    if (next < 0) continue
    for (let at = start; at < end && next - first === end - start; at++) {
      const place = first + at - start
      if (!taken.has(place)) pairs.push([at, place])
    }
    start = end + 1
    first = next + 1
  }
  return pairs
}

/** Equal records are told apart by their places: those before a change have kept them, those behind it moved together. */
function findUnchanged(now: readonly string[], before: readonly string[]): number[] {
  const found = now.map(() => -1)
  const shift = before.length - now.length
  let start = 0
  while (start < now.length && now[start] === before[start]) found[start] = start++
  let end = now.length
  while (end > start && end + shift > start && now[end - 1] === before[end - 1 + shift]) {
    end--
    found[end] = end + shift
  }
  const places = new Map<string, number[]>()
  for (let place = start; place < end + shift; place++) {
    const text = before[place]!
    if (shift === 0 && text === now[place]) found[place] = place
    else if (places.has(text)) places.get(text)!.push(place)
    else places.set(text, [place])
  }
  for (let at = start; at < end; at++) if (found[at]! < 0) found[at] = places.get(now[at]!)?.shift() ?? -1
  return found
}

/** Records that scripts make may have a key. */
function identify(record: any): string {
  return hasKey(record) ? `key ${record.rowKey()}` : JSON.stringify(record)
}

function hasKey(record: any): boolean {
  return typeof record?.rowKey === 'function'
}

/** A value that tells something of a record. */
interface Trait {
  text: string
  /** Whether it is a text that cannot be read as a number: what is typed may come back as one. */
  isName: boolean
}

const textOf = ({ text }: Trait) => text

function traitsOf(record: unknown): Trait[] {
  if (hasKey(record)) return [{ text: identify(record), isName: true }]
  const members = typeof record === 'object' ? Object.entries(record ?? {}) : [['', record] as const]
  return members.flatMap(([member, value]) => {
    if (typeof value === 'boolean' || isEmpty(value)) return []
    const text = typeof value === 'object' ? JSON.stringify(value) : String(value)
    return { text: `${member}=${text}`, isName: typeof value === 'string' && Number.isNaN(Number(value)) }
  })
}

function isEmpty(value: any): boolean {
  return value === undefined || value === null || value === '' || value['.null'] === true
}

/** What one record has and no other, with the place of that record. */
type OwnTraits = Map<string, { place: number; isName: boolean }>

/** The own traits of the records that are left, beside what others share. */
function findOwnTraits(
  records: readonly unknown[],
  isLeft: (place: number) => boolean,
  shared: ReadonlySet<string>,
): OwnTraits {
  const own: OwnTraits = new Map()
  const several = new Set(shared)
  for (const [place, record] of records.entries()) {
    for (const { text, isName } of isLeft(place) ? traitsOf(record) : []) {
      if (own.delete(text)) several.add(text)
      else if (!several.has(text)) own.set(text, { place, isName })
    }
  }
  return own
}

function findByTraits(found: number[], now: OwnTraits, before: OwnTraits, named: ReadonlySet<number>): void {
  const votes = new Map<number, Map<number, number>>()
  for (const [text, { place: at, isName }] of now) {
    const former = before.get(text)?.place
    if (former === undefined || (named.has(former) && !isName)) continue
    const counts = votes.get(at) ?? new Map<number, number>()
    votes.set(at, counts.set(former, (counts.get(former) ?? 0) + 1))
  }
  const taken = new Set(found)
  for (const [at, counts] of votes) {
    // Two that have exchanged a state are told apart by their places.
    const likeliness = (place: number) => counts.get(place)! + (place === at ? 0.5 : 0)
    const [best] = [...counts.keys()]
      .filter(place => !taken.has(place))
      .sort((one, other) => likeliness(other) - likeliness(one))
    if (best === undefined) continue
    found[at] = best
    taken.add(best)
  }
}

/** What has been written into a record since it was received. */
function findEntered(record: any, received: any): string[] {
  if (typeof record !== 'object' || record === null || hasKey(record)) return []
  const written = Object.entries(record).filter(([member, value]) => value !== received?.[member])
  return written.length > 0 ? traitsOf(Object.fromEntries(written)).map(textOf) : []
}

function hasAny(record: unknown, texts: readonly string[]): boolean {
  return texts.length > 0 && traitsOf(record).some(({ text }) => texts.includes(text))
}
