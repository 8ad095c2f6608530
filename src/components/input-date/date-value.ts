import { isWithoutTime } from '#el'
import {
  extractDateFromDateObject,
  extractTimeFromDateObject,
  fullYear,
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

/** What the model gets for a date in place of its former value. A day stays a day, the same one in all time zones. */
export function toModel(date: Date | null, former: unknown, kind: DateKind): unknown {
  if (!date) return NULL_MARKER
  return kind === 'date' && isWithoutTime(former) ? extractDateFromDateObject(date) : date.toISOString()
}

/** A date as the browser's fields write it. */
export function toFieldText(date: Date | null, kind: DateKind): string {
  if (!date) return ''
  const day = extractDateFromDateObject(date)
  const time = extractTimeFromDateObject(date)
  if (kind === 'datetime') return `${day}T${time.slice(0, 5)}`
  return kind === 'date' ? day : time
}

/** The date after the user has changed a field's text. What the field does not show stays as it was, or is now. */
export function changeDate(before: Date | null, text: string, kind: DateKind): Date | null {
  if (!text) return null
  const date = new Date(before ?? Date.now())
  const [day, time] = kind === 'datetime' ? text.split('T') : [text, text]
  if (kind !== 'date' && !before) date.setSeconds(0, 0)
  if (kind !== 'time') updateDate(date, day)
  // Browsers take a typed "26" for the time of the Romans.
  const year = date.getFullYear()
  if (year < 100) date.setFullYear(fullYear(year))
  if (kind !== 'date') updateTime(date, time)
  return date
}
