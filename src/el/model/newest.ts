/**
 * Decides which of two values is newer. The protocol has neither timestamps nor versions, but it guarantees this:
 *
 * - The Java layer processes requests in the order in which they are made, however late or out of order the responses
 *   are. So of two values that were read or written, that of the later request is newer.
 * - It reports every change to a value that the page has, even if the page made the change. Such an event may overtake
 *   responses, but is never overtaken. So an event is newer than everything that was requested before it arrived: if a
 *   response has an even newer value, another event will follow.
 * - If an event arrives while a write is pending, it may have been sent before the write or because of it. The value
 *   that the user entered stays until the response arrives; by then, the last event has reported the actual value.
 *
 * So the cache holds the latest values that the Java layer has reported, covered by the writes that are still pending.
 */

import { parse } from '../expression/parser.ts'
import { escapeText } from '../expression/quoting.ts'
import { coverPair, findPlace, type Place, writePair } from './cache.ts'
import { noteKeyChange } from './changed-keys.ts'
import { isCollectionOrRow } from './collection-model.ts'
import { context } from './context.ts'
import type { NameValuePair } from './protocol.ts'

/** The time at which the cached value of a name was reported, and the times for the names inside it. */
interface Said {
  at: number
  inside: Map<string, Said>
}

/** A value that has been written but not yet confirmed by the Java layer. The cache already shows it. */
export interface Write {
  readonly pair: NameValuePair
  readonly names: string[]
  readonly at: number
  /** Restores the value below. Undefined if the value no longer has a place, or if a later write has replaced it. */
  takeBack?: (() => void) | undefined
  /** For a value in a list: its place in the element that was there at the time of the write. */
  readonly listed: ListedPlace | undefined
}

interface ListedPlace {
  list: unknown
  path: readonly string[]
  place: Place
}

let clock = 0
/** The times of the pending requests. When there are none, no older value can arrive. */
const awaited = new Set<number>()
let said: Said = { at: 0, inside: new Map() }
let writes: Write[] = []

/** The collections in rows that may have changed and have to be requested again, as expressions. */
export const outdatedCollections = new Set<string>()

/** Registers a request and returns its time. The caller must end it with {@link endRequest}. */
export function startRequest(): number {
  awaited.add(++clock)
  return clock
}

export function endRequest(at: number): void {
  awaited.delete(at)
  if (awaited.size === 0) said = { at: 0, inside: new Map() }
}

/** Whether responses are pending, which may be older than the values of an event. */
export function isAwaitingAnswers(): boolean {
  return awaited.size > 0
}

/** Changes the values that the Java layer has reported. The pending writes still cover them afterwards. */
export function changeSaid(change: () => void): void {
  for (const write of [...writes].reverse()) write.takeBack?.()
  try {
    change()
  } finally {
    for (const write of writes) write.takeBack = show(write)
  }
}

/** Shows a pending write in the cache. Returns a function that takes it back, or undefined if its place is gone. */
function show({ pair, listed }: Write): (() => void) | undefined {
  if (listed && findPlace(listed.path)?.read() !== listed.list) {
    // Another element may have its index now. Rows on screen still use the element to which the value was written.
    listed.place.write(pair.value)
    return undefined
  }
  try {
    return coverPair(pair)
  } catch {
    return undefined
  }
}

/** Notes that an event has reported the value of a name. */
export function noteTold(name: string): void {
  if (awaited.size > 0) note(namesOf(name), ++clock)
}

/**
 * Caches the value of a response unless a newer one is known. Returns whether it was cached. Newer values inside it are
 * kept. Must be called within {@link changeSaid}.
 */
export function takeAnswer(name: string, since: number, put: () => void): boolean {
  // Most responses arrive when no other request is pending.
  if (awaited.size === 1 && awaited.has(since) && said.inside.size === 0) {
    put()
    return true
  }
  const names = namesOf(name)
  if (isOutdated(names, since)) return false
  // If the row around a collection has been reported since, the collection may have changed with it.
  if (isOutdated(names.slice(0, -1), since)) outdatedCollections.add(name)
  const newer = findNewer(names, since).flatMap(path => {
    const place = findPlace(path)
    return place ? [{ path, value: place.read() }] : []
  })
  put()
  for (const { path, value } of newer) {
    if (value === undefined) findPlace(path)?.write(undefined)
    else writePair({ name: textOf(path), value })
  }
  note(names, since)
  return true
}

/** Whether a pending write covers the value of a name. */
export function isWritten(name: string): boolean {
  return writes.some(write => isWithin(namesOf(name), write.names))
}

/** Writes a value to the cache before it is sent. */
export function startWrite(pair: NameValuePair): Write {
  const names = namesOf(pair.name)
  noteKeyChange(names)
  const takeBack = coverPair(pair)
  const write: Write = { pair, names, at: startRequest(), takeBack, listed: findListed(names) }
  writes.push(write)
  return write
}

/**
 * Ends a write after its response, or when there will be none. Returns whether the listeners still have to be notified,
 * because no event has reported the written value.
 */
export function endWrite(write: Write, isStored: boolean): boolean {
  const { pair, names, at } = write
  let isTold = false
  if (writes.includes(write)) {
    changeSaid(() => {
      isTold = findPlace(names)?.read() === pair.value
      // All requests that were sent earlier have been processed by now.
      const isOver = (other: Write) => isStored && other.at < at && isWithin(other.names, names)
      for (const other of writes) if (isOver(other)) other.takeBack = undefined
      writes = writes.filter(other => other !== write && !isOver(other))
      if (isStored) takeAnswer(pair.name, at, () => writePair(pair))
    })
  } else if (!isStored) write.takeBack?.()
  endRequest(at)
  return !isTold
}

/** Replaces a root variable. Earlier requests and writes under its name no longer apply. */
export function replaceRoot(name: string, replace: () => void): void {
  writes = writes.filter(write => write.names[0] !== name)
  replace()
  noteTold(`#{${name}}`)
}

/**
 * Discards what has been reported about the members of a root variable since a request that replaced it: it may refer
 * to the old value or the new one. The members are then requested again. Late responses have no effect.
 */
export function forgetTold(root: string, since: number): void {
  if (!awaited.has(since)) return
  for (const [, member] of findNewer([root], since)) findPlace([root, member!])?.write(undefined)
}

function findListed(names: readonly string[]): ListedPlace | undefined {
  const place = findPlace(names)
  for (let end = 1; place && end < names.length; end++) {
    const path = names.slice(0, end)
    const list = findPlace(path)?.read()
    if (Array.isArray(list)) return { list, path, place }
  }
  return undefined
}

function note(names: readonly string[], at: number): void {
  let place = said
  for (const name of names) {
    let next = place.inside.get(name)
    if (!next) place.inside.set(name, (next = { at: 0, inside: new Map() }))
    place = next
  }
  place.at = Math.max(place.at, at)
}

function isOutdated(names: readonly string[], since: number): boolean {
  if (!awaited.has(since)) return true
  const collection = names.lastIndexOf('collectionModel')
  let place: Said | undefined = said
  for (const [index, name] of names.entries()) {
    place = place.inside.get(name)
    if (!place) return false
    // What has been reported about a row says nothing about the collections in it.
    const isAround = index < collection && isCollectionOrRow(names.slice(0, index + 1))
    if (place.at > since && !isAround) return true
  }
  return false
}

/** Returns the paths inside a value that were reported after a time. */
function findNewer(names: readonly string[], since: number): string[][] {
  let place: Said | undefined = said
  for (const name of names) place = place?.inside.get(name)
  return [...(place?.inside ?? [])].flatMap(([name, { at }]) => {
    const path = [...names, name]
    return at > since ? [path] : findNewer(path, since)
  })
}

function isWithin(names: readonly string[], outer: readonly string[]): boolean {
  return outer.every((name, index) => names[index] === name)
}

/**
 * Returns the keys of the path to a value. Form components read a value of a row through its column, others read it
 * directly. The keys are the same in both cases.
 */
function namesOf(expression: string): string[] {
  const names = parse(expression).placeKeys(context) ?? []
  const isColumn = names.length > 3 && names.at(-3) === 'bindings' && names.at(-1) === 'inputValue'
  return isColumn ? [...names.slice(0, -3), names.at(-2)!] : names
}

function textOf([root, ...names]: readonly string[]): string {
  return `#{${root}${names.map(name => `['${escapeText(name)}']`).join('')}}`
}
