import { KroKeyboardEvent } from '#toolkit'
import type { GaugeData } from './options.ts'

/** Returns the value that a key selects, starting from the current one, as on a slider. Undefined for any other key. */
export function findByKey(
  keyCode: number | undefined,
  { value, minValue, maxValue }: GaugeData,
  isR2L: boolean,
): number | undefined {
  if (!(minValue! < maxValue!)) return undefined
  // Round steps, of which the range has between ten and a hundred.
  const step = 10 ** (Math.ceil(Math.log10(maxValue! - minValue!)) - 2)
  const go = (steps: number) => {
    // 0.3 / 0.1 is a little less than 3.
    const count = Number((value! / step).toFixed(9))
    const next = steps + (steps > 0 ? Math.floor(count) : Math.ceil(count))
    return Math.min(Math.max(Number((next * step).toPrecision(12)), minValue!), maxValue!)
  }
  switch (keyCode) {
    case KroKeyboardEvent.UP_ARROW:
      return go(1)
    case KroKeyboardEvent.DOWN_ARROW:
      return go(-1)
    case KroKeyboardEvent.RIGHT_ARROW:
      return go(isR2L ? -1 : 1)
    case KroKeyboardEvent.LEFT_ARROW:
      return go(isR2L ? 1 : -1)
    case KroKeyboardEvent.HOME:
      return minValue
    case KroKeyboardEvent.END:
      return maxValue
    default:
      return undefined
  }
}
