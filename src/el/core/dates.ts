import { parseDate } from './iso-date.ts'
import { userLocale } from './locales.ts'

/**
 * The date that a value of the model names: an ISO 8601 text, or the record of a Java date. Null for anything else,
 * also where the browser's lenient reading would make a date of it.
 */
export function readDate(value: any): Date | null {
  if (isDate(value)) return new Date(value instanceof Date ? value : value.time)
  const [text, year, month = '01', day = '01'] = ISO_DATE.exec(value) ?? []
  const date = `${year}-${month}-${day}`
  if (!text || !isDay(date)) return null
  // Browsers would take a day for midnight in Greenwich, which is the day before in America.
  const instant = parseDate(isWithoutTime(value) ? `${date}T00:00` : value)
  return Number.isNaN(instant) ? null : new Date(instant)
}

/** Whether a value is a date and nothing else: the record of a Java date, or what a converter has read. */
export function isDate(value: unknown): value is Date | { time: number } {
  if (typeof value !== 'object' || value === null) return false
  return value instanceof Date || (value as { '.type'?: unknown })['.type'] === 'java.util.Date'
}

/** Whether a value of the model names a day as such, wherever the phone is. */
export function isWithoutTime(value: unknown): boolean {
  return typeof value === 'string' && ISO_DATE.exec(value)?.[0] === value
}

const ISO_DATE = /^(\d{4})(?:-?(\d\d)(?:-?(\d\d))?)?(?=T|$)/

/** Not a 30 February, which browsers take for a day in March. */
function isDay(date: string): boolean {
  const midnight = new Date(`${date}T00:00Z`)
  return !Number.isNaN(midnight.getTime()) && midnight.toISOString().startsWith(date)
}

/** The format of each locale: making one takes far longer than using it. */
const formats = new Map<string, Intl.DateTimeFormat>()

/** The day of a date, as the user's country writes it in short. */
export function writeDate(date: Date): string {
  const locale = userLocale()
  let format = formats.get(locale)
  if (!format) {
    format = new Intl.DateTimeFormat(locale, { dateStyle: 'short', calendar: 'gregory', timeZone: 'UTC' })
    formats.set(locale, format)
  }
  const time = date.getTime()
  // The format is older than the time zone in which the phone is now.
  return Number.isNaN(time) ? '' : format.format(time - date.getTimezoneOffset() * 60_000)
}
