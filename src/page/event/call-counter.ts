/** Counts the page events that are being processed, for outside observers such as a test harness. */
export const callCounter = {
  NONBLOCKING_CALL_COUNTER: 0,
}

export function pushNonBlockingCall(): void {
  callCounter.NONBLOCKING_CALL_COUNTER++
}

export function popNonBlockingCall(): void {
  callCounter.NONBLOCKING_CALL_COUNTER--
}

export function getUnresolvedCallDepth(): number {
  return callCounter.NONBLOCKING_CALL_COUNTER
}
