import { KroMath } from '#toolkit'
import type { DialBackground } from './dial-gauge.ts'
import type { GaugeData } from './options.ts'

type Sweep = Pick<DialBackground, 'startAngle' | 'angleExtent'>

/** Returns the position of the value within its range, from 0 to 1. It is 0 if the range is empty. */
export function ratioOf({ value, minValue, maxValue }: GaugeData): number {
  const ratio = minValue! < maxValue! ? (value! - minValue!) / (maxValue! - minValue!) : 0
  return Math.min(Math.max(ratio, 0), 1)
}

/** Returns how far the needle is turned, in radians clockwise from the top. In right-to-left pages it is mirrored. */
export function needleRotation({ startAngle, angleExtent }: Sweep, ratio: number, isR2L: boolean): number {
  const rotation = KroMath.degreesToRads(90 - startAngle + ratio * angleExtent)
  return isR2L ? -rotation : rotation
}

/** Returns the ratio at which the needle points in the given direction. Outside its sweep, the nearer end counts. */
export function ratioAt({ startAngle, angleExtent }: Sweep, dx: number, dy: number, isR2L: boolean): number {
  // In degrees clockwise from the right, as on the screen.
  const start = isR2L ? 180 + startAngle - angleExtent : -startAngle
  const turn = KroMath.radsToDegrees(Math.atan2(dy, dx)) - start
  const way = ((turn % 360) + 360) % 360
  const isBeyond = way >= angleExtent
  const nearerEnd = 360 - way < way - angleExtent ? 0 : 1
  const ratio = isBeyond ? nearerEnd : way / angleExtent
  return isR2L ? 1 - ratio : ratio
}
