/**
 * Which of two values is the newer one. The protocol has neither a clock nor versions, but this is sure:
 *
 * - The Java layer does what it is asked in the order in which it is asked, however late or mixed up the answers are. So
 *   of two values that were asked for or written, that of the later request is newer.
 * - It tells of each change of what the page has, also when the page has made it. Such an event may overtake answers, and
 *   is never overtaken. So an event is newer than all that was asked for before it came: when an answer knows better,
 *   another event is to come.
 * - Of an event that comes while a write is on its way nobody can say whether it was sent before the write or because of
 *   it. What the user has written stays until the answer is there; by then the last event tells what became of it.
 *
 * So the cache holds what the Java layer has said last, and over that lie the writes that it has not answered.
 */

import { parse } from '../expression/parser.ts'
import { escapeText } from '../expression/quoting.ts'
import { coverPair, findPlace, type Place, writePair } from './cache.ts'
import { context } from './context.ts'
import type { NameValuePair } from './protocol.ts'

/** When the value that is cached under a name was said, and those of the names inside it. */
interface Said {
  at: number
  inside: Map<string, Said>
}

/** A value that the cache shows while the Java layer has not answered whether it takes it. */
export interface Write {
  readonly pair: NameValuePair
  readonly names: string[]
  readonly at: number
  /** Shows again what lies below. Absent when it has no place any more, or a later write has put an end to it. */
  takeBack?: (() => void) | undefined
  /** For a value in a list: its place in the element that the list had then. */
  readonly listed: ListedPlace | undefined
}

interface ListedPlace {
  list: unknown
  path: readonly string[]
  place: Place
}

let clock = 0
/** When the requests were sent that are still to be answered. Without any, there is no older value to come. */
const awaited = new Set<number>()
let said: Said = { at: 0, inside: new Map() }
let writes: Write[] = []

/** Begins a request and answers its time. Whoever does so ends it, too. */
export function startRequest(): number {
  awaited.add(++clock)
  return clock
}

export function endRequest(at: number): void {
  awaited.delete(at)
  if (awaited.size === 0) said = { at: 0, inside: new Map() }
}

/** Whether answers are still to come, which may be older than what an event tells. */
export function isAwaitingAnswers(): boolean {
  return awaited.size > 0
}

/** Changes what the Java layer has said. The writes that it has not answered stay on top. */
export function changeSaid(change: () => void): void {
  for (const write of [...writes].reverse()) write.takeBack?.()
  try {
    change()
  } finally {
    for (const write of writes) write.takeBack = show(write)
  }
}

/** What held the value may have gone. */
function show({ pair, listed }: Write): (() => void) | undefined {
  if (listed && findPlace(listed.path)?.read() !== listed.list) {
    // Another element may have its number now. Rows on screen still have the one that was written.
    listed.place.write(pair.value)
    return undefined
  }
  try {
    return coverPair(pair)
  } catch {
    return undefined
  }
}

/** An event has brought the value of a name. */
export function noteTold(name: string): void {
  if (awaited.size > 0) note(namesOf(name), ++clock)
}

/**
 * Puts the value of an answer in its place, unless a newer one is known: then it answers false. What is newer inside the
 * value stays. To be called within {@link changeSaid}.
 */
export function takeAnswer(name: string, since: number, put: () => void): boolean {
  // Most answers come when nothing else is under way.
  if (awaited.size === 1 && awaited.has(since) && said.inside.size === 0) {
    put()
    return true
  }
  const names = namesOf(name)
  if (isOutdated(names, since)) return false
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

/** Whether a write lies over the value of a name. */
export function isWritten(name: string): boolean {
  return writes.some(write => isWithin(namesOf(name), write.names))
}

/** Writes a value into the cache, to be sent then. */
export function startWrite(pair: NameValuePair): Write {
  const takeBack = coverPair(pair)
  const names = namesOf(pair.name)
  const write: Write = { pair, names, at: startRequest(), takeBack, listed: findListed(names) }
  writes.push(write)
  return write
}

/**
 * The Java layer has answered a write, or never will. True when the listeners are to hear of it, as no event has told
 * them the value that was written.
 */
export function endWrite(write: Write, isStored: boolean): boolean {
  const { pair, names, at } = write
  let isTold = false
  if (writes.includes(write)) {
    changeSaid(() => {
      isTold = findPlace(names)?.read() === pair.value
      // Whatever was sent before it has been done by now.
      const isOver = (other: Write) => isStored && other.at < at && isWithin(other.names, names)
      for (const other of writes) if (isOver(other)) other.takeBack = undefined
      writes = writes.filter(other => other !== write && !isOver(other))
      if (isStored) takeAnswer(pair.name, at, () => writePair(pair))
    })
  } else if (!isStored) write.takeBack?.()
  endRequest(at)
  return !isTold
}

/** From now on a name stands for something else, so what was asked for or written under it is of no use. */
export function replaceRoot(name: string, replace: () => void): void {
  writes = writes.filter(write => write.names[0] !== name)
  replace()
  noteTold(`#{${name}}`)
}

/**
 * Forgets what has been told of the members of a root variable since a request that changed what it stands for: nobody
 * knows on which side of the change that was. They are asked for again. An answer that comes too late changes nothing.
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
  let place: Said | undefined = said
  for (const name of names) {
    place = place.inside.get(name)
    if (!place) return false
    if (place.at > since) return true
  }
  return false
}

/** The paths inside a value that have been said after a time. */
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

/** What leads to the place of a value. A form component calls a row's value by its column, others do not. */
function namesOf(expression: string): string[] {
  const names = parse(expression).placeKeys(context) ?? []
  const isColumn = names.length > 3 && names.at(-3) === 'bindings' && names.at(-1) === 'inputValue'
  return isColumn ? [...names.slice(0, -3), names.at(-2)!] : names
}

function textOf([root, ...names]: readonly string[]): string {
  return `#{${root}${names.map(name => `['${escapeText(name)}']`).join('')}}`
}
