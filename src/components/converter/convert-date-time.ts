import { isWithoutTime, readDate, userLocale } from '#el'
import {
  type Converter,
  type DateStyle,
  DateTimeConverter,
  datePattern,
  extractDateFromDateObject,
  timePattern,
  type ZovTag,
} from '#page'
import { createConverter } from './conversion.ts'
import { readText, shared } from './tag-settings.ts'

/** Creates a converter that formats and parses dates and times. Errors start with the label. */
export function createDateTimeConverter(tag: ZovTag, label?: string): Converter {
  const dates = createDates(readSettings(tag))
  /** Whether the model has a day without a time. What the user enters is then one, too, in any time zone. */
  let hasDay = false
  return createConverter('zov.createDateTimeConverter', tag, {
    write(value) {
      hasDay = isWithoutTime(value)
      const date = typeof value === 'number' ? null : readDate(value)
      return date ? dates.getAsString(date) : value
    },
    read(text, field = label) {
      const date = dates.getAsObject(text, field)
      const day = date && extractDateFromDateObject(date)
      return hasDay && readDate(day)?.getTime() === date?.getTime() ? day : date
    },
  })
}

interface Settings {
  pattern: string | undefined
  type: string | undefined
  dateStyle: string | undefined
  timeStyle: string | undefined
  isEditable: boolean
}

function readSettings(tag: ZovTag): Settings {
  return {
    pattern: readText(tag, 'pattern'),
    type: readText(tag, 'type'),
    dateStyle: readText(tag, 'dateStyle'),
    timeStyle: readText(tag, 'timeStyle'),
    isEditable: tag.getParent()?.getName() === 'inputText',
  }
}

const createDates = shared(
  (settings: Settings) => new DateTimeConverter(choosePattern(settings), userLocale(), settings.isEditable),
)

/** Returns the pattern that the page document specifies, or that of the user's country. */
function choosePattern({ pattern, type, dateStyle, timeStyle }: Settings): string {
  if (pattern) return pattern
  const date = datePattern(toStyle(dateStyle))
  const time = timePattern(toStyle(timeStyle))
  if (type === 'both') return `${date} ${time}`
  return type === 'time' ? time : date
}

function toStyle(name = 'default'): DateStyle {
  if (name === 'default') return 'short'
  return name === 'full' || name === 'long' || name === 'short' ? name : 'medium'
}
