import { KroObj } from '../core/obj.ts'

export const KroMath = {
  RADS_PER_DEGREE: Math.PI / 180,
  DEGREES_PER_RAD: 180 / Math.PI,
  HALF_PI: Math.PI / 2,
  QUARTER_PI: Math.PI / 4,

  degreesToRads: (degrees: number): number => degrees * KroMath.RADS_PER_DEGREE,
  radsToDegrees: (rads: number): number => rads * KroMath.DEGREES_PER_RAD,

  /** Returns `from` at 0 and exactly `to` at 1, and extrapolates outside of this range. */
  interpolateNumber: (from: number, to: number, percent: number): number =>
    percent === 1 ? to : from + percent * (to - from),

  /** Returns the number that a value is or, as a string, contains. Data and options may have numbers as strings. */
  numberIn(value: unknown): number | undefined {
    const number = typeof value === 'string' && value.trim() ? Number(value) : value
    return typeof number === 'number' && Number.isFinite(number) ? number : undefined
  },
}
KroObj.createSubclass(KroMath, KroObj, 'KroMath')
