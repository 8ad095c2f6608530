import { hasChangedKey } from '#el'

/**
 * Matches the records of a list before and after a change. The user may be editing one of them: what they type has to
 * stay with that record, and must not end up in another one.
 *
 * The rows of a collection are matched by their keys, unless {@link findRenamed} finds one under another key. The
 * records of a plain list are matched by their contents:
 * 1. An unchanged record matches itself, in the same place if possible.
 * 2. A changed record has kept a value that no other record has, wherever it is now: a new amount changes totals, and
 *    these may change the order. Names say more than numbers: if a record had names of its own, one must have stayed.
 * 3. Otherwise, it is the record between the same neighbours, unless all its own names have gone, or the record in the
 *    same place that has what the user has entered there.
 */

/**
 * Finds each record's index in the list before the change, or -1 for a new record. `received` has the previous records
 * without what has been entered since.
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
    // The model may store what the user has entered in another form.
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
 * Matches new rows of a collection with removed ones, as a row may only have got another key: a new record does when it
 * is stored. Two rows match if the former key may be provisional or has been changed by the user, and they have the same
 * names, which no other row has, or are in the same place and none of the names has changed. `found` has the previous
 * indexes of the rows that have kept their keys, and receives those of the matching rows.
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
    const place = byNames.get(names) ?? -1
    if (names && place >= 0 && mayBeRenamed(before[place]!, record)) found[at] = place
    byNames.delete(names)
  }
  for (const [at, place] of pairInPlace(found, before.length)) {
    const [record, former] = [records[at]!, before[place]!]
    if (!isNew(record) || !hasGone(former)) continue
    if (mayBeRenamed(former, record) && isRenamed(record, former)) found[at] = place
  }
}

function mayBeRenamed(former: KeyedRecord, { key }: KeyedRecord): boolean {
  return isProvisional(former.key, key) || hasChangedKey(former.values)
}

/**
 * Whether a record may have had this key until it was stored, such as "new", -1 or 0. If both keys have the same kinds of
 * characters, they belong to two records that only look the same, such as the results of two searches.
 */
function isProvisional(key: string, finalKey: string): boolean {
  return [/^-/, /[1-9]/, /[a-z]/, /[A-Z]/].some(kind => kind.test(key) !== kind.test(finalKey))
}

/** Returns the names in a record, except its key. */
function namesOf({ key, values }: KeyedRecord): string {
  const names = traitsOf(values).filter(({ isName, text }) => isName && !text.endsWith(`=${key}`))
  return names.map(textOf).join('\n')
}

/** Whether only the key has changed. A record without names is compared by its numbers. */
function isRenamed(record: KeyedRecord, former: KeyedRecord): boolean {
  const [current, before] = [Object(record.values), Object(former.values)]
  const isKey = (name: string) => String(before[name]) === former.key && String(current[name]) === record.key
  const traits = traitsOf({ ...before, [Object.keys(before).find(isKey) ?? '']: null })
  const names = traits.filter(({ isName }) => isName)
  const stayed = new Set(traitsOf(current).map(textOf))
  return (names.length > 0 ? names : traits).every(({ text }) => stayed.has(text))
}

/**
 * Pairs added records with removed ones where as many were added as were removed between the same neighbours. Returns
 * their indexes now and before.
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

/**
 * Finds the unchanged records. Equal ones are distinguished by their positions: those before the change have kept their
 * indexes, and those after it have all moved by the same amount.
 */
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

/** Returns a text that identifies a record: its key, which records created by scripts may have, or its contents. */
function identify(record: any): string {
  return hasKey(record) ? `key ${record.rowKey()}` : textAsReceived(record)
}

/** Collections are missing from a value that is received, and are cached there later. */
function textAsReceived(value: unknown): string {
  return JSON.stringify(value, (_name, member) => (member?.collectionModel ? undefined : member))
}

function hasKey(record: any): boolean {
  return typeof record?.rowKey === 'function'
}

/** A value that helps to recognise a record. */
interface Trait {
  text: string
  /** Whether the value is a text that is not a number. A typed number may come back from the model as a number. */
  isName: boolean
}

const textOf = ({ text }: Trait) => text

function traitsOf(record: unknown): Trait[] {
  if (hasKey(record)) return [{ text: identify(record), isName: true }]
  const members = typeof record === 'object' ? Object.entries(record ?? {}) : [['', record] as const]
  return members.flatMap(([member, value]) => {
    if (typeof value === 'boolean' || isEmpty(value)) return []
    const text = typeof value === 'object' ? textAsReceived(value) : String(value)
    return { text: `${member}=${text}`, isName: typeof value === 'string' && Number.isNaN(Number(value)) }
  })
}

function isEmpty(value: any): boolean {
  return value === undefined || value === null || value === '' || value['.null'] === true
}

/** The values that only one record has, each with the index of that record. */
type OwnTraits = Map<string, { place: number; isName: boolean }>

/** Returns the values that only one of the remaining records has, except those in `shared`. */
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
    // Two records that have exchanged a state are distinguished by their positions.
    const likeliness = (place: number) => counts.get(place)! + (place === at ? 0.5 : 0)
    const [best] = [...counts.keys()]
      .filter(place => !taken.has(place))
      .sort((one, other) => likeliness(other) - likeliness(one))
    if (best === undefined) continue
    found[at] = best
    taken.add(best)
  }
}

/** Returns the values that have been written to a record since it was received. */
function findEntered(record: any, received: any): string[] {
  if (typeof record !== 'object' || record === null || hasKey(record)) return []
  const written = Object.entries(record).filter(([member, value]) => value !== received?.[member])
  return written.length > 0 ? traitsOf(Object.fromEntries(written)).map(textOf) : []
}

function hasAny(record: unknown, texts: readonly string[]): boolean {
  return texts.length > 0 && traitsOf(record).some(({ text }) => texts.includes(text))
}
