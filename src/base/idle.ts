/** The delay on phones that do not report when they are idle, in milliseconds. */
const MOMENT = 200

/** Runs low-priority work when the phone is idle, or after a short delay on iOS, whose web views do not report that. */
export function whenIdle(work: () => void): void {
  if ('requestIdleCallback' in globalThis) requestIdleCallback(() => work())
  else setTimeout(work, MOMENT)
}
