import { KroMath } from '#toolkit'
import { wholeIfNear, withoutError } from './numbers.ts'
import type { AxisScaleOptions } from './options.ts'

/** The ends and steps of a numeric axis. */
export interface NumericScale {
  min: number
  max: number
  majorIncrement: number
  minorIncrement: number
}

type Options = Omit<AxisScaleOptions, 'position'>

/** Returns round ends around the data, and round steps that suit an axis of the given length in pixels. */
export function numericScale(
  dataMin: number | null | undefined,
  dataMax: number | null | undefined,
  options: Options,
  length: number,
): NumericScale {
  // An axis without a length is scaled as if it had this one.
  const pixels = length > 0 ? length : 100
  const { min, max, step } = extentOf(dataMin, dataMax, options, pixels)
  const orDefault = (increment: unknown, fallback: number) => {
    const given = KroMath.numberIn(increment)
    const steps = wholeIfNear((max - min) / (given ?? 0))
    // An increment beyond the axis would leave a single number, which says nothing about the data.
    return given && steps >= 1 && steps <= pixels ? given : fallback
  }
  const majorIncrement = orDefault(options.majorIncrement, step)
  const minorIncrement = orDefault(options.minorIncrement, majorIncrement / 2)
  return {
    min,
    max,
    majorIncrement,
    minorIncrement: majorIncrement / minorIncrement >= 2 ? minorIncrement : majorIncrement / 2,
  }
}

/** Steps that are easy to read, as multiples of a power of ten. */
const ROUND = [1, 1.5, 2, 2.5, 3, 4, 5, 6, 8]

/**
 * Returns a scale with the given number of major steps, which need not be whole. Takes the smallest round steps that
 * cover the data, unless both ends are fixed.
 */
export function scaleInSteps(
  dataMin: number | null | undefined,
  dataMax: number | null | undefined,
  options: Options,
  count: number,
): Pick<NumericScale, 'min' | 'max' | 'majorIncrement'> {
  const { low, high, largest, fixedMin, fixedMax } = spanOf(dataMin, dataMax, options)
  const start = fixedMin ?? low
  const span = (fixedMax ?? high) - start
  const length = span > 0 ? span : 100
  if (fixedMin === undefined || fixedMax === undefined) {
    const least = length / count
    const power = 10 ** Math.floor(Math.log10(least))
    for (const factor of [...ROUND, ...ROUND.map(round => 10 * round)]) {
      const step = withoutError(factor * power)
      if (step < withoutError(least)) continue
      const min =
        fixedMin ??
        (fixedMax === undefined ? Math.floor(wholeIfNear(low / step)) * step : fixedMax - count * step)
      const max = withoutError(min + count * step)
      if (fixedMax !== undefined || (max > largest && max >= high)) {
        return { min: withoutError(min), max, majorIncrement: step }
      }
    }
  }
  return { min: start, max: start + length, majorIncrement: length / count }
}

interface Extent {
  min: number
  max: number
  step: number
}

/** Returns the range that the axis has to cover, and its fixed ends. */
function spanOf(dataMin: number | null | undefined, dataMax: number | null | undefined, options: Options) {
  const hasData = Number.isFinite(dataMin) && Number.isFinite(dataMax)
  const [smallest, largest] = hasData ? [dataMin!, dataMax!] : [0, 0]
  // Equal values have no span of their own, so the axis includes zero.
  const holdsZero = options.scaledFromBaseline === 'on' || smallest === largest
  return {
    low: holdsZero ? Math.min(smallest, 0) : smallest,
    high: holdsZero ? Math.max(largest, 0) : largest,
    largest,
    fixedMin: KroMath.numberIn(options.minValue),
    fixedMax: KroMath.numberIn(options.maxValue),
  }
}

function extentOf(
  dataMin: number | null | undefined,
  dataMax: number | null | undefined,
  options: Options,
  pixels: number,
): Extent {
  const { low, high, largest, fixedMin, fixedMax } = spanOf(dataMin, dataMax, options)
  const span = (fixedMax ?? high) - (fixedMin ?? low)
  if (!(span > 0)) {
    const min = fixedMin ?? (fixedMax ?? 100) - 100
    return { min, max: min + 100, step: 10 }
  }

  const extend = (step: number): Extent => {
    const steps = (from: number, to: number) => wholeIfNear((to - from) / step)
    const along = (from: number, count: number) => withoutError(from + count * step)
    const min =
      fixedMin ??
      (fixedMax === undefined
        ? along(0, Math.floor(steps(0, low)))
        : along(fixedMax, -Math.ceil(steps(low, fixedMax))))
    // The largest value must be below the end.
    const max =
      fixedMax ?? along(min, Math.max(Math.floor(steps(min, largest)) + 1, Math.ceil(steps(min, high))))
    return { min, max, step }
  }
  const extent = extend(stepFor(span, pixels))
  // Data that differ only beyond 14 digits are rounded far apart. Grid lines closer than this look like a solid area.
  const whole = extent.max - extent.min
  return whole / extent.step > pixels / 5 ? extend(stepFor(whole, pixels)) : extent
}

/** Returns a step that divides the span into five to ten parts, or fewer on an axis shorter than 100 pixels. */
function stepFor(span: number, pixels: number): number {
  let power = Math.ceil(Math.log10(span)) - 2
  let factor = factorFor(Math.round(withoutError(span / 10 ** power)))
  if (pixels < 100) {
    let least = (factor * 100) / pixels
    for (; least >= 20; least /= 10) power++
    factor = [2, 4, 5, 10].find(round => least <= round) ?? 20
  }
  return power < 0 ? factor / 10 ** -power : factor * 10 ** power
}

/** Returns the step for a span of 10 to 100. */
function factorFor(span: number): number {
  if (span < 15) return 2
  if (span < 20) return 3
  if (span < 25) return 4
  if (span <= 45) return 5
  if (span <= 80) return 10
  return span < 100 ? 15 : 20
}
