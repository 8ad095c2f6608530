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
  changeSaid(() => {
    const had = Object.keys(before.providers).length
    const size = Object.keys(providers).length
    // The page has all rows, or whole sets. Rows that new ones have moved out of these would add set after set.
    const end = had < before.keys.length ? Math.round(had / size) * size || had : keys.length
    others = keys.slice(0, end).filter(key => rowAt(before, key) && !Object.hasOwn(providers, key))
    for (const key of others) setMember(providers, String(key), rowAt(before, key))
  })
  readRows(id, others)
}

/** Requests rows again, one set after the other, since only the Java layer knows how many rows a set has. */
function readRows(id: string, [key, ...others]: unknown[]): void {
  const rows: TreeNodeIterator | null | undefined = getLocalValue(`#{${id}.iterator}`)
  if (key === undefined || !rows) return
  const readOn = (_request: unknown, set: Rows | null) => {
    notifyOfAnswers([id])
    const left = others.filter(other => !Object.hasOwn(Object(set), String(other)))
    readRows(id, left)
  }
  // A navigation may have begun in the meantime.
  if (isHeld) outdatedCollections.add(`#{${id}}`)
  else rows.fetchSet('next', rows.treeNodeBindings.keys.indexOf(key), readOn, [])
}

/** Prevents requests for kept collections until the returned function is called. */
export function holdKeptCollections(): () => void {
  isHeld = true
  return () => {
    isHeld = false
    readKeptCollections()
  }
}
