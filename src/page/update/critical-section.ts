import { isPromise, settled } from '#base'

type Work = () => unknown

let isHeld = false
let pauses = 0
const waiting: Work[] = []

/**
 * Runs work that changes the page's nodes, or needs them to stay: at once, or after all that already waits. Nothing
 * else of the kind begins before its promise has settled.
 */
export function runAlone(work: Work): void {
  waiting.push(work)
  runWaiting()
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

function runWaiting(): void {
  while (!isHeld && pauses === 0 && waiting.length > 0) run(waiting.shift()!)
}

function run(work: Work): void {
  isHeld = true
  let result: unknown
  try {
    result = work()
  } catch (error) {
    console.error(error)
  }
  if (!isPromise(result)) isHeld = false
  else
    settled(result, leave, error => {
      console.error(error)
      leave()
    })
}

function leave(): void {
  isHeld = false
  runWaiting()
}
