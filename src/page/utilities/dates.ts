import { parseDate } from '#el'

/**
 * The date that a value of the model names: an ISO 8601 text, or the record of a Java date. Null for anything else,
 * also where the browser's lenient reading would make a date of it.
 */
export function readDate(value: any): Date | null {
  if (value?.['.type'] === 'java.util.Date') return new Date(value.time)
  const [text, year, month = '01', day = '01'] = ISO_DATE.exec(value) ?? []
  const date = `${year}-${month}-${day}`
  if (!text || !isDay(date)) return null
  // Browsers would take a day for midnight in Greenwich, which is the day before in America.
  const instant = parseDate(isWithoutTime(value) ? `${date}T00:00` : value)
  return Number.isNaN(instant) ? null : new Date(instant)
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

/** The number with zeros in front. */
export function addPadding(number: number, length: number): string {
  return String(number).padStart(length, '0')
}

/** The local calendar date as the browser's date fields write it: `2013-01-05`. */
export function extractDateFromDateObject(date: Date): string {
  return [
    addPadding(date.getFullYear(), 4),
    addPadding(date.getMonth() + 1, 2),
    addPadding(date.getDate(), 2),
  ].join('-')
}

/** The local time of day as the browser's time fields write it: `09:05:03.007`. */
export function extractTimeFromDateObject(date: Date): string {
  const clock = [date.getHours(), date.getMinutes(), date.getSeconds()]
    .map(part => addPadding(part, 2))
    .join(':')
  return `${clock}.${addPadding(date.getMilliseconds(), 3)}`
}

/** Moves a date to another calendar date and keeps its time of day. */
export function updateDate(date: Date, text: string | null | undefined): void {
  const [, year, month, day] = /^(\d{4,})-(\d+)-(\d+)$/.exec(text ?? '') ?? []
  // All three at once: a 31 January must not pass through 31 February on its way.
  if (year && text!.length >= 10) date.setFullYear(Number(year), Number(month) - 1, Number(day))
}

/** Sets hours and minutes; seconds and milliseconds stay. */
export function updateTime(date: Date, text: string | null | undefined): void {
  const [, hours, minutes] = /^(\d\d).(\d\d)/.exec(text ?? '') ?? []
  if (hours) date.setHours(Number(hours), Number(minutes))
}
