import { userLocale } from '#el'
import { unreadable } from './converter-exception.ts'
import { type Field, fieldOf, type Units } from './date-fields.ts'
import { escapeText, foldText } from './locale.ts'

/**
 * Formats and parses dates by a Java date pattern, such as `d MMMM yyyy HH:mm`, with the words and digits of the user's
 * language. Parsing is strict: the text must follow the pattern and name an existing day.
 */
export class DateTimeConverter {
  readonly #parts: (Field | string)[]
  readonly #locale: string

  constructor(pattern: string, locale = userLocale(), isEditable = false) {
    this.#locale = locale
    this.#parts = Array.from(pattern.matchAll(/'((?:[^']|'')*)'|([A-Za-z])\2*|[^A-Za-z']+/g), match => {
      const [text, quoted, letter] = match
      if (quoted !== undefined) return quoted.replaceAll("''", "'") || "'"
      return (letter && fieldOf(letter, text.length, locale, isEditable)) || text
    })
  }

  getAsString(date: Date): string {
    return this.#parts.map(part => (typeof part === 'string' ? part : part.write(date))).join('')
  }

  /** Parses a text; a blank one becomes null. Error messages name the field by its label. */
  getAsObject(text: string, label?: string): Date | null {
    const folded = foldText(text, this.#locale).trim()
    if (!folded) return null
    const date = this.#read(folded)
    if (!date) throw unreadable('MSG_INVALID_DATE', text, this.getAsString(new Date()), label)
    return date
  }

  #read(text: string): Date | undefined {
    const source = this.#parts.map((part, index) => {
      if (typeof part !== 'string') return `(${part.takes})`
      const literal = escapeText(foldText(part, this.#locale)).replaceAll(' ', '\\s*')
      // Users leave out a literal that only ends a date, such as the last full stop of "5. 3. 2024.".
      return index === this.#parts.length - 1 ? `(?:${literal})?` : literal
    })
    const texts = new RegExp(`^${source.join('')}$`, 'u').exec(text)?.slice(1)
    const fields = this.#parts.filter(part => typeof part !== 'string')
    const units = texts?.map((found, index) => fields[index]!.read(found))
    return units?.every(unit => unit) ? dateOf(Object.assign({}, ...units)) : undefined
  }
}

/**
 * Returns the date that the units specify, or `undefined` if that day does not exist. A missing year is the current
 * one. A missing month or day is the first one, or today's when the text specifies nothing larger.
 */
function dateOf(units: Units): Date | undefined {
  const { hour = 0, half, minute = 0, second = 0, millisecond = 0, offset } = units
  const now = new Date()
  const isThisMonth = units.year === undefined && units.month === undefined
  const {
    year = now.getFullYear(),
    month = isThisMonth ? now.getMonth() + 1 : 1,
    day = isThisMonth ? now.getDate() : 1,
  } = units
  const time = [half === undefined ? hour % 24 : (hour % 12) + half, minute, second, millisecond] as const
  const utc = Date.UTC(year, month - 1, day, ...time)
  if (new Date(utc).getUTCDate() !== day) return undefined
  return offset === undefined ? new Date(year, month - 1, day, ...time) : new Date(utc - offset * 60_000)
}
