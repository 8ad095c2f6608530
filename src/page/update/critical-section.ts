import { isPromise, settled } from '#base'

let isHeld = false
let pauses = 0
let isRunningWaiting = false
const waiting: (() => unknown)[] = []

/**
 * Runs work that changes the page's nodes, or needs them to stay the same: at once, or after all work that is already
 * waiting. If it returns a promise, no other such work begins before that has settled.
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

/**
 * Enters the critical section, for work that cannot use {@link runAlone}. Leave it exactly once, even after an error.
 */
export function enterCriticalSection(): void {
  if (isHeld) throw new Error('Illegal attempt to access the critical section')
  isHeld = true
}

export function leaveCriticalSection(): void {
  isHeld = false
  runWaiting()
}

/** Calls a function when the critical section is free, so that it can enter. */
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

/** Postpones page displays, data changes and page events, so that an animation keeps its elements. */
export function pauseUIChanges(): void {
  pauses++
}

/** Ends one pause. Postponed work runs when no pause is left. */
export function resumeUIChanges(): void {
  pauses = Math.max(0, pauses - 1)
  runWaiting()
}

/** Runs the waiting work in a loop instead of recursively, as there may be thousands of calls. */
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
