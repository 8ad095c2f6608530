/** For phones that do not tell when they are idle, in milliseconds. */
const MOMENT = 200

/** Runs work that nobody waits for when the phone has nothing else to do. The web views of iOS do not tell when that is. */
export function whenIdle(work: () => void): void {
  if ('requestIdleCallback' in globalThis) requestIdleCallback(() => work())
  else setTimeout(work, MOMENT)
}
