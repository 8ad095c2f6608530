import { isDate, readDate, writeDate } from '../core/dates.ts'
import { textOf } from '../core/debug-text.ts'
import { isNullMarker } from './members.ts'

/** What users read of a value, in an expression as on its own: nothing of null, and of a date the day. */
export function toText(value: unknown): string {
  if (value === null || value === undefined || isNullMarker(value)) return ''
  if (Array.isArray(value)) return value.map(toText).join(',')
  return isDate(value) ? writeDate(readDate(value)!) : textOf(value)
}
