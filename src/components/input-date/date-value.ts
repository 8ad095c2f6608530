import { fullYear, isWithoutTime } from '#el'
import {
  extractDateFromDateObject,
  extractTimeFromDateObject,
  NULL_MARKER,
  updateDate,
  updateTime,
  type ZovNode,
} from '#page'

/** The parts of a date that a field shows and changes, in the user's time zone. */
export type DateKind = 'date' | 'time' | 'datetime'

export function getKind(node: ZovNode): DateKind {
  const kind = node.getAttribute('inputType')
  return kind === 'time' || kind === 'datetime' ? kind : 'date'
}

/** Converts a date for the model. If the former value was a day without a time, so is the new one, in any time zone. */
export function toModel(date: Date | null, former: unknown, kind: DateKind): unknown {
  if (!date) return NULL_MARKER
  return kind === 'date' && isWithoutTime(former) ? extractDateFromDateObject(date) : date.toISOString()
}

/** Formats a date as the value of a browser's date or time field. */
export function toFieldText(date: Date | null, kind: DateKind): string {
  if (!date) return ''
  // Date fields have no year 0. Placeholders of the year 1 lie there in Java's old calendar, and for users in America.
  if (kind !== 'time' && date.getFullYear() < 1) return ''
  const day = extractDateFromDateObject(date)
  const time = extractTimeFromDateObject(date)
  if (kind === 'datetime') return `${day}T${time.slice(0, 5)}`
  return kind === 'date' ? day : time
}

/** Applies a text to a date and keeps the rest of it. Without a date, the rest is that of the current minute. */
export function changeDate(before: Date | null, text: string, kind: DateKind): Date | null {
  if (!text) return null
  const date = new Date(before ?? Date.now())
  const [day, time] = kind === 'datetime' ? text.split('T') : [text, text]
  if (!before) date.setSeconds(0, 0)
  if (kind !== 'time') updateDate(date, day)
  const year = date.getFullYear()
  // Browsers read a typed "26" as the year 26. Systems without null dates use the year 1, which is kept.
  if (year < 100 && year !== before?.getFullYear()) date.setFullYear(fullYear(year))
  if (kind !== 'date') updateTime(date, time)
  return date
}
