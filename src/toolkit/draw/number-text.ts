import { numberFormat } from './language.ts'

/** The divisors of shortened numbers, and the suffixes that stand for them. */
const SCALES = [
  { name: 'none', divisor: 1, suffix: '' },
  { name: 'thousand', divisor: 1e3, suffix: 'K' },
  { name: 'million', divisor: 1e6, suffix: 'M' },
  { name: 'billion', divisor: 1e9, suffix: 'B' },
  { name: 'trillion', divisor: 1e12, suffix: 'T' },
  { name: 'quadrillion', divisor: 1e15, suffix: 'Q' },
] as const

/** The relative error that a single number may have when it is shortened: first three digits are right, then two. */
const TOLERANCES = [0.005, 0.05]

/** Below this font scale a number is shortened instead. */
const LEAST_SCALE = 0.75

/** A text that fits into a space, and the font scale that it needs for that. */
export interface FittedText {
  text: string
  scale: number
}

/**
 * Formats the numbers of drawings. A number is shown in full, shortened, or not at all. It is never cut like a text,
 * since the rest would be a different number.
 */
export const KroNumberText = {
  /** Formats a number in the language of the page. Trailing zeros are left out down to `leastDecimals`. */
  write(value: number, decimals: number, leastDecimals = decimals): string {
    const digits = Math.min(decimals, 20)
    const options = { minimumFractionDigits: Math.min(leastDecimals, digits), maximumFractionDigits: digits }
    // Rounding can result in -0, which would be shown with a minus sign.
    return numberFormat(options).format(Number(value.toFixed(digits)) || 0)
  },

  /** Returns the scale with the given name, or else the one that keeps numbers up to the largest short. */
  findScale(largest: number, name?: string | null): (typeof SCALES)[number] {
    const named = SCALES.find(scale => scale.name === name)
    return named ?? SCALES.findLast(({ divisor }) => divisor <= largest) ?? SCALES[0]
  },

  /** Formats a value that has no format of its own, with two decimals or as many as three significant digits need. */
  writePlain(value: number): string {
    const magnitude = Math.floor(Math.log10(Math.abs(value) || 1))
    return KroNumberText.write(value, Math.max(2, 2 - magnitude), 0)
  },

  /**
   * Returns a value from the data as a text, if there is one. Only fractions are formatted: a whole number may identify
   * something, such as a shop.
   */
  writeGiven(value: unknown): string | undefined {
    if (value === undefined || value === null) return undefined
    const isFraction = typeof value === 'number' && !Number.isInteger(value)
    return isFraction ? KroNumberText.writePlain(value) : String(value)
  },

  /**
   * Returns a name from the data as a text. A fraction keeps all its digits, as another group may differ in the last
   * one.
   */
  writeName(name: number | string): string {
    const isFraction = typeof name === 'number' && !Number.isInteger(name)
    return isFraction ? numberFormat({ maximumSignificantDigits: 15 }).format(name) : String(name)
  },

  /** Whether a converter's text is close enough to the value. A text that says something else is right too. */
  isRight(text: string, value: number, tolerance: number): boolean {
    return !((findNumber(text, value)?.error ?? 0) > tolerance)
  },

  /** Yields the texts for a number, from the full one to the shortest. On a range they stay exact enough for it. */
  *formsOf(value: number, text: string, rangeLength?: number): Iterable<string> {
    yield text
    for (const [form] of KroNumberText.shorten([value], [text], rangeLength)) yield form!
  },

  /**
   * Returns the first text that fits at nearly its full font size, or undefined if none does. The caller says at which
   * font scale a text would fit.
   */
  fit(texts: Iterable<string>, scaleFor: (text: string) => number): FittedText | undefined {
    for (const text of texts) {
      const scale = Math.min(1, scaleFor(text))
      if (scale >= LEAST_SCALE) return { text, scale }
    }
    return undefined
  },

  /** Rounds the numbers in the texts. A small number keeps the digit that distinguishes it from 0. */
  round(values: readonly number[], texts: readonly string[], decimals: number): string[] {
    return texts.map((text, index) => {
      const number = findNumber(text, values[index]!)
      if (!number) return text
      const size = Math.abs(number.value)
      const isLost = size > 0 && !Number(size.toFixed(decimals))
      const digits = isLost ? -Math.floor(Math.log10(size)) : decimals
      return number.before + KroNumberText.write(size, digits) + number.after
    })
  },

  /**
   * Returns shorter and shorter forms of the texts of numbers that are shown together, such as the ticks of an axis,
   * for use when the texts themselves do not fit. The text around the numbers is kept: "€12,345.60" becomes "€12,346",
   * "€12.3K" and "€12K". There are no forms if a text says anything other than its number.
   *
   * Ticks that differ still do. A single number, and each number on a range, is rounded relative to its size or, if
   * that is smaller, the length of the range.
   */
  shorten(values: readonly number[], texts: readonly string[], rangeLength?: number): string[][] {
    const numbers = values.map((value, index) => findNumber(texts[index]!, value))
    if (!numbers.every(number => number !== undefined)) return []
    const shown = numbers.map(({ value }) => value)
    const scale = KroNumberText.findScale(Math.max(...shown.map(Math.abs)))
    // A share of 0.15 that is shown as "15 %" is on a range of 100.
    const unit = values[0] ? shown[0]! / values[0] : 1
    const forms = findTolerances(shown, rangeLength && unit * rangeLength).flatMap(tolerance =>
      [SCALES[0], scale].map(({ divisor, suffix }) => {
        const decimals = findDecimals(shown, divisor, tolerance)
        const zero = KroNumberText.write(0, divisor > 1 ? 0 : decimals)
        return numbers.map(
          ({ before, value, after }) =>
            before +
            (value ? KroNumberText.write(Math.abs(value) / divisor, decimals) + suffix : zero) +
            after,
        )
      }),
    )
    const lengthOf = (form: readonly string[]) => Math.max(...form.map(text => text.length))
    let least = lengthOf(texts)
    return forms
      .sort((one, other) => lengthOf(other) - lengthOf(one))
      .filter(form => lengthOf(form) < least && (least = lengthOf(form)))
  },
}

interface NumberInText {
  before: string
  /** The value as shown: 15 for a share of 0.15 in the text "15 %". */
  value: number
  after: string
  /** The difference between the value and the number in the text. */
  error: number
}

/** Finds the number in a text, if it is the only one and stands for the value. */
function findNumber(text: string, value: number): NumberInText | undefined {
  const [whole, before, digits, after] = /^(\P{Nd}*)(\p{Nd}(?:.*\p{Nd})?)(\P{Nd}*)$/su.exec(text) ?? []
  if (whole === undefined || /[\p{L}]/u.test(digits!)) return undefined
  const read = Number(Array.from(digits!.matchAll(/\p{Nd}/gu), ([digit]) => readDigit(digit)).join(''))
  // Decimal separators differ between languages. Three digits after the last separator may also be a group.
  const [, { length: behindMark } = ''] = /\P{Nd}(\p{Nd}+)$/u.exec(digits!) ?? []
  const errorOf = (shown: number) => {
    const errors = (behindMark === 3 ? [0, 3] : [behindMark]).flatMap(decimals => {
      const units = Math.abs(Math.abs(shown) * 10 ** decimals - read)
      // The text may be rounded, and a half may have been rounded either way.
      return units <= 0.5 + Math.abs(shown) * 1e-6 ? units / 10 ** decimals : []
    })
    return errors.length ? Math.min(...errors) : undefined
  }
  // "1.500M" stands for 1,500,000.
  const [suffix] = /^\p{L}(?!\p{L})/u.exec(after!) ?? []
  const scale = SCALES.find(scale => scale.suffix === suffix)
  const scaledError = scale && errorOf(value / scale.divisor)
  // "0.000M" does not have the sign of -400, so a longer form would be wrong.
  if (scale && scaledError !== undefined && (read || value >= 0)) {
    return { before: before!, value, after: after!.slice(1), error: scaledError * scale.divisor }
  }
  const shown = (/[%٪]/.test(text) ? [value * 100, value] : [value]).find(
    value => errorOf(value) !== undefined,
  )
  if (shown === undefined) return undefined
  return { before: before!, value: shown, after: after!, error: errorOf(shown)! * (value / shown || 1) }
}

/** The digits of a script are ten successive code points, which start at 0 or 6 within a block of 16. */
function readDigit(digit: string): number {
  const code = digit.codePointAt(0)!
  const column = code - (code % 16)
  return code - column - (/\p{Nd}/u.test(String.fromCodePoint(column)) ? 0 : 6)
}

/** Returns how far texts may differ from their values. The smallest difference between ticks must stay visible. */
function findTolerances(values: readonly number[], rangeLength?: number): number[] {
  const sorted = [...new Set(values)].sort((one, other) => one - other)
  if (rangeLength !== undefined || sorted.length < 2) {
    const sizes = values.filter(value => value).map(Math.abs)
    const least = sizes.length ? Math.min(...sizes, rangeLength ?? Number.POSITIVE_INFINITY) : 0
    return TOLERANCES.map(share => share * least)
  }
  const gaps = sorted.slice(1).map((value, index) => value - sorted[index]!)
  return [Math.min(...gaps) / 100]
}

function findDecimals(values: readonly number[], divisor: number, tolerance: number): number {
  const isNear = (decimals: number) =>
    values.every(value => {
      const rounded = Number((value / divisor).toFixed(decimals)) * divisor
      return Math.abs(rounded - value) <= tolerance
    })
  let decimals = 0
  while (decimals < 20 && !isNear(decimals)) decimals++
  return decimals
}
