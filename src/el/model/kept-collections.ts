import { isNullMarker, setMember } from '../expression/members.ts'
import { readAgain } from './get-value.ts'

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
  outdated.clear()
  isReading = true
  readAgain(names, isAnswered => {
    if (isAnswered) {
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

/** Prevents requests for kept collections until the returned function is called. */
export function holdKeptCollections(): () => void {
  isHeld = true
  return () => {
    isHeld = false
    readKeptCollections()
  }
}
