import { parseDate } from './iso-date.ts'
import { userLocale } from './locales.ts'

/**
 * Reads a date from a value of the model: an ISO 8601 text or the record of a Java date. Returns null for anything
 * else, even for texts that the browser's lenient parser would accept.
 */
export function readDate(value: any): Date | null {
  if (isDate(value)) return new Date(value instanceof Date ? value : value.time)
  const [text, year, month = '01', day = '01'] = ISO_DATE.exec(value) ?? []
  const date = `${year}-${month}-${day}`
  if (!text || !isDay(date)) return null
  // Browsers read a date without a time as midnight UTC, which is the day before in America.
  const instant = parseDate(isWithoutTime(value) ? `${date}T00:00` : value)
  return Number.isNaN(instant) ? null : new Date(instant)
}

/** Whether a value is a date object: the record of a Java date, or the result of a converter. */
export function isDate(value: unknown): value is Date | { time: number } {
  if (typeof value !== 'object' || value === null) return false
  return value instanceof Date || (value as { '.type'?: unknown })['.type'] === 'java.util.Date'
}

/** Whether a value of the model is a date without a time, which is the same day in every time zone. */
export function isWithoutTime(value: unknown): boolean {
  return typeof value === 'string' && ISO_DATE.exec(value)?.[0] === value
}

const ISO_DATE = /^(\d{4})(?:-?(\d\d)(?:-?(\d\d))?)?(?=T|$)/

/** Whether the calendar has this date. Browsers read 30 February as a day in March. */
function isDay(date: string): boolean {
  const midnight = new Date(`${date}T00:00Z`)
  return !Number.isNaN(midnight.getTime()) && midnight.toISOString().startsWith(date)
}

/** The formats of each locale. Creating one takes far longer than using it. */
const formats = new Map<string, { day: Intl.DateTimeFormat; year: Intl.NumberFormat }>()

/** Writes the day of a date in the short format of the user's locale. No other day has this text: charts group by it. */
export function writeDate(date: Date): string {
  const locale = userLocale()
  let format = formats.get(locale)
  if (!format) {
    format = {
      day: new Intl.DateTimeFormat(locale, { dateStyle: 'short', calendar: 'gregory', timeZone: 'UTC' }),
      year: new Intl.NumberFormat(locale, { useGrouping: false }),
    }
    formats.set(locale, format)
  }
  const year = date.getFullYear()
  // The cached format is in UTC, because the phone's time zone may have changed since it was created.
  const day = new Date(0).setUTCFullYear(year, date.getMonth(), date.getDate())
  if (Number.isNaN(day)) return ''
  if (hasShortForm(year)) return format.day.format(day)
  const inFull = format.year.format(year)
  const parts = format.day.formatToParts(day)
  return parts.map(({ type, value }) => (type === 'year' ? inFull : value)).join('')
}

/** Completes a two-digit year, which lies between 80 years ago and 19 years ahead. */
export function fullYear(digits: number): number {
  const first = new Date().getFullYear() - 80
  return first + ((digits - (first % 100) + 100) % 100)
}

/** Whether the last two digits identify a year. If not, it is written in full. */
export function hasShortForm(year: number): boolean {
  return fullYear(year % 100) === year
}
