/** How long a motion takes, in milliseconds: no time where the system asks for less motion. */
export function motionTime(duration: number): number {
  return matchMedia('(prefers-reduced-motion: reduce)').matches ? 0 : duration
}

/** Longer than any motion of the style sheet. */
const LONGEST = 2000

/** Waits for a motion, but not for ever: it must not keep the page. The answer is whether it has ended. */
export function waitForMotion(motion: PromiseLike<unknown>): Promise<boolean> {
  const patience = new Promise<boolean>(resolve => setTimeout(() => resolve(false), LONGEST))
  return Promise.race([Promise.resolve(motion).then(() => true), patience])
}
