import { isFragment } from '../expression/fragments.ts'
import { isNullMarker, setMember } from '../expression/members.ts'
import { getLocalValue } from './cache.ts'
import { bindingsOf, type CollectionModel, type Rows, rowAt } from './collection-model.ts'
import { readAgain } from './get-value.ts'
import { notifyOfAnswers } from './listeners.ts'
import { changeSaid, outdatedCollections } from './newest.ts'
import type { TreeNodeIterator } from './tree-node-iterator.ts'

/**
 * The time between a response and the next request, in milliseconds. Rows can change all the time, even because their
 * collections are read, and the Java layer has to be free for the user.
 */
const PAUSE = 300

let isReading = false
let isHeld = false

/**
 * Adds the collections in cached rows to the new values of these rows, which are received without them. They stay on
 * screen until they have been requested again.
 */
export function keepCollections(cached: unknown, values: unknown): void {
  if (!isRecord(cached) || !isRecord(values)) return
  for (const [name, member] of Object.entries(cached)) {
    if (Object.hasOwn(values, name)) keepCollections(member, values[name])
    else if (Object(member).collectionModel) {
      setMember(values, name, member)
      noteOutdated(member)
    }
  }
}

/** Notes a collection and those in its rows. */
function noteOutdated(value: unknown): void {
  if (!isRecord(value)) return
  if (value['.type'] === 'TreeBindings') outdatedCollections.add(`#{${value['id']}.collectionModel}`)
  Object.values(value).forEach(noteOutdated)
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value) && !isNullMarker(value)
}

/**
 * Requests the kept collections again, since the Java layer may not report their changes separately. What changes in the
 * meantime is part of the next request.
 */
export function readKeptCollections(): void {
  if (isReading || isHeld || outdatedCollections.size === 0) return
  // Each collection comes before those in its rows, which are missing from its response.
  const names = [...outdatedCollections].sort((one, other) => one.length - other.length)
  const former: (CollectionModel | undefined)[] = names.map(getLocalValue)
  outdatedCollections.clear()
  isReading = true
  readAgain(names, isAnswered => {
    if (isAnswered) {
      for (const model of former) if (isRecord(model)) readOtherRows(model)
      setTimeout(() => {
        isReading = false
        readKeptCollections()
      }, PAUSE)
      return
    }
    isReading = false
    // The next event leads to another attempt.
    for (const name of names) outdatedCollections.add(name)
  })
}

/**
 * A response may only have some rows of a collection. The others keep their former values until they have been requested,
 * too: without these, the page would not know which row the user taps.
 */
function readOtherRows(former: CollectionModel): void {
  const id = `${former.id}.collectionModel`
  const model: CollectionModel | null | undefined = getLocalValue(`#{${id}}`)
  if (!model) return
  const before = bindingsOf(former)
  const { keys, providers } = bindingsOf(model)
  let others: unknown[] = []
  // What the user has entered in the meantime may be all that is there of a row.
  const isMissing = (key: string) => !Object.hasOwn(providers, key) || isFragment(providers[key])
  changeSaid(() => {
    others = keys.filter(key => rowAt(before, key) && isMissing(String(key)))
    for (const key of others) setMember(providers, String(key), rowAt(before, key))
  })
  readRows(id, others)
}

/**
 * Requests rows again, one set after the other, since only the Java layer knows how many rows a set has. `size` is the
 * number of rows in the last set.
 */
function readRows(id: string, others: readonly unknown[], size = 1): void {
  const rows: TreeNodeIterator | null | undefined = getLocalValue(`#{${id}.iterator}`)
  if (!rows) return
  const { keys } = rows.treeNodeBindings
  const wanted = new Set(others)
  // Some rows may have been removed in the meantime.
  const [first, ...further] = keys.flatMap((key, at) => (wanted.has(key) ? at : []))
  if (first === undefined) return
  // The set should end with a row that the page had: it would request any further rows each time from now on, too.
  const last = further.findLast(at => at < first + size) ?? first
  const readOn = (_request: unknown, set: Rows | null) => {
    notifyOfAnswers([id])
    const isLeft = (key: unknown) => key !== keys[first] && !Object.hasOwn(Object(set), String(key))
    readRows(id, others.filter(isLeft), Object.keys(Object(set)).length || 1)
  }
  // A navigation may have begun in the meantime.
  if (isHeld) outdatedCollections.add(`#{${id}}`)
  else rows.fetchSet('next', Math.max(0, last + 1 - size), readOn, [])
}

/** Prevents requests for kept collections until the returned function is called. */
export function holdKeptCollections(): () => void {
  isHeld = true
  return () => {
    isHeld = false
    readKeptCollections()
  }
}
