import { KroMath } from '#toolkit'
import type { DialBackground } from './dial-gauge.ts'
import type { GaugeData } from './options.ts'

type Sweep = Pick<DialBackground, 'startAngle' | 'angleExtent'>

/** Where the value lies within its range, from 0 to 1. A range without length has but its start. */
export function ratioOf({ value, minValue, maxValue }: GaugeData): number {
  const ratio = minValue! < maxValue! ? (value! - minValue!) / (maxValue! - minValue!) : 0
  return Math.min(Math.max(ratio, 0), 1)
}

/** How far the needle is turned, in radians clockwise from the top. Pages in the other direction see it in a mirror. */
export function needleRotation({ startAngle, angleExtent }: Sweep, ratio: number, isR2L: boolean): number {
  const rotation = KroMath.degreesToRads(90 - startAngle + ratio * angleExtent)
  return isR2L ? -rotation : rotation
}

/** The ratio whose needle points from the pivot to a place. Beyond the sweep it is that of the nearer end. */
export function ratioAt({ startAngle, angleExtent }: Sweep, dx: number, dy: number, isR2L: boolean): number {
  // Clockwise from the right, as angles grow on the screen.
  const start = isR2L ? 180 + startAngle - angleExtent : -startAngle
  const turn = KroMath.radsToDegrees(Math.atan2(dy, dx)) - start
  const way = ((turn % 360) + 360) % 360
  const isBeyond = way >= angleExtent
  const nearerEnd = 360 - way < way - angleExtent ? 0 : 1
  const ratio = isBeyond ? nearerEnd : way / angleExtent
  return isR2L ? 1 - ratio : ratio
}
