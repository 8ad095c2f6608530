import { KroObj } from '../core/obj.ts'

/** Converts the linear progress of an animation to the progress of its values. */
export type Easing = (progress: number) => number

/**
 * The polynomial functions stay between 0 and 1. The others exceed this range, and the animated values do so too. Their
 * additional parameters are for callers that wrap them in an easing of their own; 0 stands for the default.
 */
export const KroEasing = {
  linear: (p: number): number => p,
  quadraticIn: (p: number): number => polyIn(p, 2),
  quadraticOut: (p: number): number => polyOut(p, 2),
  quadraticInOut: (p: number): number => polyInOut(p, 2),
  cubicIn: (p: number): number => polyIn(p, 3),
  cubicOut: (p: number): number => polyOut(p, 3),
  cubicInOut: (p: number): number => polyInOut(p, 3),

  /** Exceeds 1 and then returns to it. */
  backOut(p: number, overshoot?: number): number {
    return 1 - KroEasing.backIn(1 - p, overshoot)
  },

  /** Starts by going below 0. */
  backIn(p: number, overshoot?: number): number {
    const s = overshoot || 1.70158
    return p * p * (p + s * (p - 1))
  },

  elasticIn(p: number, amplitude?: number, period?: number): number {
    if (p <= 0 || p >= 1) return p
    const a = Math.max(1, amplitude || 1)
    const wave = (2 * Math.PI) / (period || 0.45)
    const shift = Math.asin(1 / a) / wave
    return -a * 2 ** (10 * (p - 1)) * Math.sin((p - 1 - shift) * wave)
  },

  elasticOut(p: number, amplitude?: number, period?: number): number {
    return 1 - KroEasing.elasticIn(1 - p, amplitude, period)
  },
}
KroObj.createSubclass(KroEasing, KroObj, 'KroEasing')

function polyIn(p: number, exponent: number): number {
  return Math.min(1, Math.max(0, p)) ** exponent
}

function polyOut(p: number, exponent: number): number {
  return 1 - polyIn(1 - p, exponent)
}

function polyInOut(p: number, exponent: number): number {
  return p < 0.5 ? polyIn(2 * p, exponent) / 2 : (1 + polyOut(2 * p - 1, exponent)) / 2
}
