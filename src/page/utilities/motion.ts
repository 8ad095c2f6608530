/** Returns the duration of an animation in milliseconds: 0 when the user prefers reduced motion. */
export function motionTime(duration: number): number {
  return matchMedia('(prefers-reduced-motion: reduce)').matches ? 0 : duration
}

/** Longer than any animation in the style sheets. */
const LONGEST = 2000

/** Waits for an animation, but not forever, as it must not block the page. Resolves with whether it has ended. */
export function waitForMotion(motion: PromiseLike<unknown>): Promise<boolean> {
  const patience = new Promise<boolean>(resolve => setTimeout(() => resolve(false), LONGEST))
  return Promise.race([Promise.resolve(motion).then(() => true), patience])
}
