import { isNullMarker, setMember } from '../expression/members.ts'
import { getLocalValue } from './cache.ts'
import { bindingsOf, type CollectionModel, rowAt } from './collection-model.ts'
import { readAgain } from './get-value.ts'
import { notifyOfAnswers } from './listeners.ts'
import { changeSaid } from './newest.ts'
import type { TreeNodeIterator } from './tree-node-iterator.ts'

/**
 * The time between a response and the next request, in milliseconds. Rows can change all the time, even because their
 * collections are read, and the Java layer has to be free for the user.
 */
const PAUSE = 300

/** The collections to request again, as expressions. */
const outdated = new Set<string>()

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
  if (value['.type'] === 'TreeBindings') outdated.add(`#{${value['id']}.collectionModel}`)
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
  if (isReading || isHeld || outdated.size === 0) return
  // Each collection comes before those in its rows, which are missing from its response.
  const names = [...outdated].sort((one, other) => one.length - other.length)
  const former: (CollectionModel | undefined)[] = names.map(getLocalValue)
  outdated.clear()
  isReading = true
  readAgain(names, isAnswered => {
    if (isAnswered) {
      for (const model of former) if (isRecord(model)) readFurtherRows(model)
      setTimeout(() => {
        isReading = false
        readKeptCollections()
      }, PAUSE)
      return
    }
    isReading = false
    // The next event leads to another attempt.
    for (const name of names) outdated.add(name)
  })
}

/**
 * A response may only have the first rows of a collection. The others are requested again, and keep their former values
 * until then: without these, the page would not know which row the user taps.
 */
function readFurtherRows(former: CollectionModel): void {
  const id = `${former.id}.collectionModel`
  const rows: TreeNodeIterator | null | undefined = getLocalValue(`#{${id}.iterator}`)
  if (!rows) return
  const { keys, providers } = rows.treeNodeBindings
  let rangeSize = 0
  changeSaid(() => {
    rangeSize = rows.getCachedRowCount(0)
    for (const key of keys) {
      const row = rowAt(bindingsOf(former), key)
      if (row && !Object.hasOwn(providers, key)) setMember(providers, String(key), row)
    }
  })
  const end = rangeSize > 0 ? rows.getCachedRowCount(0) : 0
  // A navigation may have begun since the request.
  if (isHeld && end > rangeSize) outdated.add(`#{${id}}`)
  else {
    const tell = () => notifyOfAnswers([id])
    for (let at = rangeSize; at < end; at += rangeSize) rows.fetchSet('next', at, tell, [])
  }
}

/** Prevents requests for kept collections until the returned function is called. */
export function holdKeptCollections(): () => void {
  isHeld = true
  return () => {
    isHeld = false
    readKeptCollections()
  }
}
