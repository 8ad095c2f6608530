import { getTextValue, type ZovNode } from '#page'

/** The values that a slider offers: both ends, and the multiples of the step between them. */
export interface Scale {
  minimum: number
  maximum: number
  step: number
}

export function readScale(node: ZovNode): Scale {
  const minimum = readNumber(node.getAttribute('minimum'), 0)
  const maximum = readNumber(node.getAttribute('maximum'), 100)
  const step = readNumber(node.getAttribute('stepSize'), 1)
  return { minimum, maximum: Math.max(minimum, maximum), step: step > 0 ? step : 1 }
}

/** Returns the number that an attribute contains, as a number or as a text. */
export function readNumber(value: unknown, otherwise: number): number {
  const text = getTextValue(value).trim()
  const number = Number(text)
  return text && Number.isFinite(number) ? number : otherwise
}

/** Returns the nearest multiple of the step, clamped to the range. */
export function snap(value: number, scale: Scale): number {
  return takeStep(Math.round(value / scale.step), scale)
}

/** Returns the next value up or down. */
export function stepFrom(value: number, by: 1 | -1, scale: Scale): number {
  // 0.3 / 0.1 is a little less than 3.
  const steps = Number((value / scale.step).toFixed(9))
  return takeStep(by + (by > 0 ? Math.floor(steps) : Math.ceil(steps)), scale)
}

function takeStep(count: number, { minimum, maximum, step }: Scale): number {
  // A product such as 3 * 0.1 has more digits than the step.
  const value = Number((count * step).toFixed(countDecimals(step)))
  return Math.min(Math.max(value, minimum), maximum)
}

function countDecimals(step: number): number {
  return String(step).split('.')[1]?.length ?? 0
}

/** Converts a value to a position, from 0 at the minimum to 1 at the maximum. */
export function toFraction(value: number, { minimum, maximum }: Scale): number {
  return maximum > minimum ? (value - minimum) / (maximum - minimum) : 0
}

export function toValue(fraction: number, { minimum, maximum }: Scale): number {
  return minimum + fraction * (maximum - minimum)
}
