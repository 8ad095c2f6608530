import { NumberParser } from '@internationalized/number'
import { userLocale } from '#el'
import { unreadable } from './converter-exception.ts'
import { escapeText } from './locale.ts'

export interface NumberSettings {
  type?: 'number' | 'currency' | 'percent'
  groupingUsed?: boolean
  /** An ISO 4217 code such as "EUR". */
  currencyCode?: string
  /** Shown instead of the currency's own symbol. */
  currencySymbol?: string
  maxFractionDigits?: number
  maxIntegerDigits?: number
  minFractionDigits?: number
  minIntegerDigits?: number
}

/**
 * Formats and parses numbers, amounts and percentages by the conventions of the user's locale. Parsing is strict:
 * separators must be in the right places, and there may not be more digits than the settings allow.
 */
export class NumberConverter {
  readonly #settings: NumberSettings
  readonly #locale: string
  readonly #style: Intl.NumberFormatOptions
  readonly #format: Intl.NumberFormat
  readonly #parser: NumberParser

  constructor(settings: NumberSettings, locale = userLocale()) {
    const { type = 'number', currencyCode = 'XXX', minFractionDigits = 0, maxFractionDigits } = settings
    const style = { style: type === 'number' ? 'decimal' : type, currency: currencyCode } as const
    this.#style = style
    this.#settings = settings
    this.#locale = locale
    this.#format = new Intl.NumberFormat(locale, {
      ...style,
      useGrouping: settings.groupingUsed ?? true,
      minimumIntegerDigits: settings.minIntegerDigits || 1,
      minimumFractionDigits: settings.minFractionDigits,
      maximumFractionDigits:
        maxFractionDigits === undefined ? undefined : Math.max(minFractionDigits, maxFractionDigits),
      signDisplay: 'negative', // unlike "auto", not on what is rounded to zero
    })
    this.#parser = new NumberParser(locale, { ...style, maximumFractionDigits: 15 })
  }

  getAsString(value: number): string {
    const { type, currencyCode, currencySymbol = currencyCode ? undefined : '' } = this.#settings
    if (type !== 'currency' || currencySymbol === undefined) return this.#format.format(value)
    const parts = this.#format.formatToParts(value)
    return parts
      .map(part => (part.type === 'currency' ? currencySymbol : part.value))
      .join('')
      .trim()
  }

  /** Parses a text; a blank one becomes null. Error messages name the field by its label. */
  getAsObject(text: string, label?: string): number | null {
    if (!text.trim()) return null
    const { type, currencyCode = '', currencySymbol = '' } = this.#settings
    // Users who do not find "€" on the keyboard type "EUR".
    const entered = useKeyboardCharacters(text)
    const amount =
      type === 'currency' ? entered.replace(currencySymbol.trim(), '').replace(currencyCode, '') : entered
    const value = this.#parser.parse(amount)
    if (!Number.isNaN(value) && this.#isWellFormed(amount) && this.#isWithinLimits(value)) return value
    throw unreadable('MSG_INVALID_NUMBER', text, this.getAsString(this.#example()), label)
  }

  /** Removes the group separators from a text. They are misplaced once a digit has been added or removed. */
  ungroup(text: string): string {
    const { group } = this.#findSeparators(text)
    return text.replace(new RegExp(`(?<=\\p{Nd})${group}+|(?<!${group})${group}+(?=\\p{Nd})`, 'gu'), '')
  }

  /**
   * Whether the separators are in the right places. The parser ignores that: it reads an English "1.234,5" as 1.2345.
   */
  #isWellFormed(text: string): boolean {
    // The parser reads "%" as 0.
    if (!/[\p{L}\p{N}]/u.test(text)) return false
    // Nobody writes such a long number, and the search below could take minutes.
    if (text.length > 1000) return false
    const { group, decimal } = this.#findSeparators(text)
    const digit = '\\p{Nd}'
    const whole = `(${digit}{1,3}(${group}${digit}{2,3})*${group}${digit}{3}|${digit}*)`
    // A group needs digits before it: a German ".5" is not 5. A space does not, as it may also follow a sign.
    const start = group === '\\s' ? '' : `(?<!${group})`
    return new RegExp(`^\\P{Nd}*${start}${whole}(${decimal}${digit}*)?\\P{Nd}*$`, 'u').test(text)
  }

  /** Returns the separators that such a text uses, as sources of regular expressions. */
  #findSeparators(text: string): { group: string; decimal: string } {
    const options = {
      ...this.#style,
      numberingSystem: this.#parser.getNumberingSystem(text),
      minimumFractionDigits: 1,
    }
    const parts = new Intl.NumberFormat(this.#locale, options).formatToParts(1234567.8)
    const find = (type: string) => {
      const value = parts.find(part => part.type === type)?.value ?? ''
      return ALIKE.find(alike => alike.test(value))?.source ?? escapeText(value)
    }
    return { group: find('group'), decimal: find('decimal') }
  }

  #isWithinLimits(value: number): boolean {
    const { maxIntegerDigits = Number.POSITIVE_INFINITY, maxFractionDigits } = this.#settings
    // JavaScript would silently change the last digits of larger numbers.
    if (Math.abs(value) >= Math.min(10 ** maxIntegerDigits, Number.MAX_SAFE_INTEGER)) return false
    return maxFractionDigits === undefined || this.#parser.parse(this.#format.format(value)) === value
  }

  #example(): number {
    const { type, maxIntegerDigits = 4 } = this.#settings
    return type === 'percent' ? 0.12 : 1234.5 % 10 ** maxIntegerDigits
  }
}

/** Replaces the minus signs of typeset texts, and the wide characters of East Asian keyboards. */
function useKeyboardCharacters(text: string): string {
  return text
    .replace(/[\u2010-\u2015\u2212]/g, '-')
    .replace(/[\uFF01-\uFF5E]/g, wide => wide.normalize('NFKC'))
}

/** Separators that keyboards lack, with the characters that people type instead. */
const ALIKE = [/\s/u, /['’]/u, /[٫,،]/u]
