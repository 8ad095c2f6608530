import { userLocale } from '#el'

export type DateStyle = 'full' | 'long' | 'medium' | 'short'

/** Returns the pattern by which a locale writes dates, such as `M/d/yy`. */
export function datePattern(dateStyle: DateStyle, locale = userLocale()): string {
  return patternOf({ dateStyle }, dateStyle, locale)
}

/** Returns the pattern by which a locale writes times of day, such as `h:mm a`. */
export function timePattern(timeStyle: DateStyle, locale = userLocale()): string {
  return patternOf({ timeStyle }, timeStyle, locale)
}

const LETTERS: Partial<Record<Intl.DateTimeFormatPartTypes, string>> = {
  year: 'y',
  month: 'M',
  day: 'd',
  weekday: 'E',
  dayPeriod: 'a',
  minute: 'm',
  second: 's',
  timeZoneName: 'z',
}
const HOURS = { h11: 'K', h12: 'h', h23: 'H', h24: 'k' }

function patternOf(options: Intl.DateTimeFormatOptions, style: DateStyle, locale: string): string {
  const format = new Intl.DateTimeFormat(locale, { ...options, calendar: 'gregory', numberingSystem: 'latn' })
  const { hourCycle = 'h23' } = format.resolvedOptions()
  // All units of this date have one digit, so a leading zero means that the pattern has two letters.
  const parts = format.formatToParts(new Date(2003, 1, 4, 5, 6, 7)).map(({ type, value }) => {
    const letter = type === 'hour' ? HOURS[hourCycle] : LETTERS[type]
    if (!letter) return literal(value)
    if (/^\d+$/.test(value)) return letter.repeat(value.length)
    const inFull = style === 'full' || (style === 'long' && type !== 'timeZoneName')
    return letter.repeat(inFull ? 4 : 3)
  })
  return parts.join('')
}

/** Returns a literal part of a pattern, with ordinary spaces, as in the browser's own date texts. */
function literal(text: string): string {
  const plain = text.replaceAll('\u202F', ' ')
  return /[A-Za-z']/.test(plain) ? `'${plain.replaceAll("'", "''")}'` : plain
}
