import {
  type Converter,
  type DateStyle,
  DateTimeConverter,
  datePattern,
  readDate,
  timePattern,
  type ZovTag,
} from '#page'
import { createConverter } from './conversion.ts'
import { readText } from './tag-settings.ts'

/** Makes what shows dates and times, and reads them back. Messages begin with the label. */
export function createDateTimeConverter(tag: ZovTag, label?: string): Converter {
  const dates = new DateTimeConverter(choosePattern(tag))
  return createConverter('zov.createDateTimeConverter', {
    write(value) {
      const date = value instanceof Date ? value : typeof value === 'number' ? null : readDate(value)
      return date ? dates.getAsString(date) : value
    },
    read: text => dates.getAsObject(text, label),
  })
}

/** The pattern that the page document gives, or that of the user's country. */
function choosePattern(tag: ZovTag): string {
  const pattern = readText(tag, 'pattern')
  if (pattern) return pattern
  const type = readText(tag, 'type')
  const date = datePattern(toStyle(readText(tag, 'dateStyle')))
  const time = timePattern(toStyle(readText(tag, 'timeStyle')))
  if (type === 'both') return `${date} ${time}`
  return type === 'time' ? time : date
}

function toStyle(name = 'default'): DateStyle {
  if (name === 'default') return 'short'
  return name === 'full' || name === 'long' || name === 'short' ? name : 'medium'
}
