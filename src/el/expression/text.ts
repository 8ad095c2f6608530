import { isDate, readDate, writeDate } from '../core/dates.ts'
import { textOf } from '../core/debug-text.ts'
import { isNullMarker } from './members.ts'

/** Converts a value to the text that users see, alone or within other text. Null is empty, and dates have no time. */
export function toText(value: unknown): string {
  if (value === null || value === undefined || isNullMarker(value)) return ''
  if (Array.isArray(value)) return value.map(toText).join(',')
  return isDate(value) ? writeDate(readDate(value)!) : textOf(value)
}
