/** How long a motion takes, in milliseconds: no time where the system asks for less motion. */
export function motionTime(duration: number): number {
  return matchMedia('(prefers-reduced-motion: reduce)').matches ? 0 : duration
}
