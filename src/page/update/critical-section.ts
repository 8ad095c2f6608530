import { isPromise, settled } from '#base'

let isHeld = false
let pauses = 0
let isRunningWaiting = false
const waiting: (() => unknown)[] = []

/**
 * Runs work that changes the page's nodes, or needs them to stay: at once, or after all that already waits. Nothing
 * else of the kind begins before its promise has settled.
 */
export function runAlone(work: () => unknown): void {
  waiting.push(() => {
    enterCriticalSection()
    let result: unknown
    try {
      result = work()
    } catch (error) {
      console.error(error)
    }
    if (!isPromise(result)) leaveCriticalSection()
    else
      settled(result, leaveCriticalSection, error => {
        console.error(error)
        leaveCriticalSection()
      })
  })
  runWaiting()
}

/** Whether such work has to wait. */
export function isInsideCriticalSection(): boolean {
  return isHeld || pauses > 0
}

/** For work that cannot be given to {@link runAlone}. Whoever enters leaves, once, whatever happens. */
export function enterCriticalSection(): void {
  if (isHeld) throw new Error('Illegal attempt to access the critical section')
  isHeld = true
}

export function leaveCriticalSection(): void {
  isHeld = false
  runWaiting()
}

/** Has a function called when the section is free: it may enter. */
export function queueCriticalSectionFunction(
  run: (...params: any[]) => unknown,
  receiver?: unknown,
  ...params: unknown[]
): void {
  if (!isInsideCriticalSection()) {
    throw new Error('Attempt to queue critical section code when not inside a critical section')
  }
  waiting.push(() => run.apply(receiver, params))
}

/** Holds back page displays, data changes and page events, so that an animation keeps its elements. */
export function pauseUIChanges(): void {
  pauses++
}

/** Ends one pause. What has waited runs when no pause is left. */
export function resumeUIChanges(): void {
  pauses = Math.max(0, pauses - 1)
  runWaiting()
}

/** What waits runs in a loop, not each within the end of the last: there may be thousands. */
function runWaiting(): void {
  if (isRunningWaiting) return
  isRunningWaiting = true
  while (!isInsideCriticalSection() && waiting.length > 0) {
    try {
      waiting.shift()!()
    } catch (error) {
      console.error(error)
    }
  }
  isRunningWaiting = false
}
