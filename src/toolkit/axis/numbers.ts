/** Removes a floating-point error: returns 0.6 for 0.6000000000000001. */
export function withoutError(value: number): number {
  return Number.isInteger(value) ? value : Number(value.toPrecision(14))
}

/**
 * Returns how many decimals are needed to write the number. One without a short decimal form, such as a third, is
 * written with three digits or, as a tick of an axis, exactly to a hundredth of the given step.
 */
export function decimalsOf(value: number, step?: number): number {
  if (!value || !Number.isFinite(value)) return 0
  const [mantissa, exponent] = value.toExponential(11).split('e')
  const digits = mantissa!.replace(/[-.]|0+$/g, '').length
  let decimals = digits - 1 - Number(exponent)
  if (digits > 9) decimals = step ? Math.ceil(-Math.log10(step / 50)) : 2 - Number(exponent)
  return Math.min(Math.max(decimals, 0), 100)
}

/** Returns how many decimals the ticks of an axis need, by the first of them and the distance between two. */
export function decimalsOfTicks(first: number, step: number): number {
  return Math.max(decimalsOf(step), decimalsOf(first, step))
}

/** Rounds a number of steps that is whole except for a floating-point error: returns 6 for 5.9999999999995. */
export function wholeIfNear(value: number): number {
  const whole = Math.round(value)
  return Math.abs(value - whole) < 1e-6 ? whole : value
}
