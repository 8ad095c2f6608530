import { numberFormat } from './language.ts'

/** What a number is divided by, and what stands behind it then. */
const SCALES = [
  { name: 'none', divisor: 1, suffix: '' },
  { name: 'thousand', divisor: 1e3, suffix: 'K' },
  { name: 'million', divisor: 1e6, suffix: 'M' },
  { name: 'billion', divisor: 1e9, suffix: 'B' },
  { name: 'trillion', divisor: 1e12, suffix: 'T' },
  { name: 'quadrillion', divisor: 1e15, suffix: 'Q' },
] as const

/** How far a number that stands alone may be from its value, as a share: three digits, then two. */
const TOLERANCES = [0.005, 0.05]

/** How small its letters may get before a number is written shorter. */
const LEAST_SCALE = 0.75

/** A text for its room, and the share of its size that its letters keep there. */
export interface FittedText {
  text: string
  scale: number
}

/**
 * How drawings write numbers. A number is whole, or written shorter, or not there: it is never cut as words are, since
 * what is left would be another number.
 */
export const KroNumberText = {
  /** As the language of the page writes it, with so many digits after the point. Zeros at the end may be left out. */
  write(value: number, decimals: number, leastDecimals = decimals): string {
    const digits = Math.min(decimals, 20)
    const options = { minimumFractionDigits: Math.min(leastDecimals, digits), maximumFractionDigits: digits }
    // Rounding may leave a minus without a number.
    return numberFormat(options).format(Number(value.toFixed(digits)) || 0)
  },

  /** The scale of that name, or else the one in which numbers up to the largest are short. */
  findScale(largest: number, name?: string | null): (typeof SCALES)[number] {
    const named = SCALES.find(scale => scale.name === name)
    return named ?? SCALES.findLast(({ divisor }) => divisor <= largest) ?? SCALES[0]
  },

  /** A value that nobody has a format for: two digits after the point, or as many as show three that count. */
  writePlain(value: number): string {
    const magnitude = Math.floor(Math.log10(Math.abs(value) || 1))
    return KroNumberText.write(value, Math.max(2, 2 - magnitude), 0)
  },

  /** Whether a text that a converter has written is no further from the value. It may also say something else. */
  isRight(text: string, value: number, tolerance: number): boolean {
    return !((findNumber(text, value)?.error ?? 0) > tolerance)
  },

  /** What one number may say, from the whole text to the shortest. On a range it stays as exact as that asks for. */
  *formsOf(value: number, text: string, rangeLength?: number): Iterable<string> {
    yield text
    for (const [form] of KroNumberText.shorten([value], [text], rangeLength)) yield form!
  },

  /**
   * The first of the texts that has room in letters of nearly its own size. The caller says how large each can be, as a
   * share of that. Undefined: nothing is to stand there.
   */
  fit(texts: Iterable<string>, scaleFor: (text: string) => number): FittedText | undefined {
    for (const text of texts) {
      const scale = Math.min(1, scaleFor(text))
      if (scale >= LEAST_SCALE) return { text, scale }
    }
    return undefined
  },

  /** The same texts with so many digits after the point. A small number keeps the one that tells it from 0. */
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
   * Shorter and shorter texts for numbers that stand together, such as the ticks of an axis, for a caller who has no
   * room for the texts that they have. What else those say stays: "€12,345.60" becomes "€12,346", "€12.3K" and "€12K".
   * There is none for a text that says something else than its number. Ticks that differ still do. One that stands alone,
   * and each number on a range, is as exact as its size, or the length of the range, asks for.
   */
  shorten(values: readonly number[], texts: readonly string[], rangeLength?: number): string[][] {
    const numbers = values.map((value, index) => findNumber(texts[index]!, value))
    if (!numbers.every(number => number !== undefined)) return []
    const shown = numbers.map(({ value }) => value)
    const scale = KroNumberText.findScale(Math.max(...shown.map(Math.abs)))
    // A share of 0.15 that reads "15 %" stands on a range of 100.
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
  /** As the text shows it: a share of 0.15 may read "15 %". */
  value: number
  after: string
  /** How far the value is from what the text says. */
  error: number
}

/** The number in a text, when the text says this value and no other. */
function findNumber(text: string, value: number): NumberInText | undefined {
  const [whole, before, digits, after] = /^(\P{Nd}*)(\p{Nd}(?:.*\p{Nd})?)(\P{Nd}*)$/su.exec(text) ?? []
  if (whole === undefined || /[\p{L}]/u.test(digits!)) return undefined
  const read = Number(Array.from(digits!.matchAll(/\p{Nd}/gu), ([digit]) => readDigit(digit)).join(''))
  // Languages write their points in many ways. Three digits behind the last mark may also be a group.
  const [, { length: behindMark } = ''] = /\P{Nd}(\p{Nd}+)$/u.exec(digits!) ?? []
  const errorOf = (shown: number) => {
    const errors = (behindMark === 3 ? [0, 3] : [behindMark]).flatMap(decimals => {
      const units = Math.abs(Math.abs(shown) * 10 ** decimals - read)
      // The text may be rounded, either way where its last digit is a five.
      return units <= 0.5 + Math.abs(shown) * 1e-6 ? units / 10 ** decimals : []
    })
    return errors.length ? Math.min(...errors) : undefined
  }
  const shown = (/[%٪]/.test(text) ? [value * 100, value] : [value]).find(
    value => errorOf(value) !== undefined,
  )
  if (shown === undefined) return undefined
  return { before: before!, value: shown, after: after!, error: errorOf(shown)! * (value / shown || 1) }
}

/** Digits of all scripts lie in blocks of ten, which begin at the first or the seventh place of a column. */
function readDigit(digit: string): number {
  const code = digit.codePointAt(0)!
  const column = code - (code % 16)
  return code - column - (/\p{Nd}/u.test(String.fromCodePoint(column)) ? 0 : 6)
}

/** How far the texts may be from their values: of several ticks, the least difference has to show. */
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
