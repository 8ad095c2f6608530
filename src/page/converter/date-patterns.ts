import { userLocale } from '#el'

export type DateStyle = 'full' | 'long' | 'medium' | 'short'

/** How a locale writes dates, as a pattern: `M/d/yy`. */
export function datePattern(dateStyle: DateStyle, locale = userLocale()): string {
  return patternOf({ dateStyle }, dateStyle, locale)
}

/** How a locale writes times of day, as a pattern: `h:mm a`. */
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
  // One-digit units, so that a leading zero tells of a second letter.
  const parts = format.formatToParts(new Date(2003, 1, 4, 5, 6, 7)).map(({ type, value }) => {
    const letter = type === 'hour' ? HOURS[hourCycle] : LETTERS[type]
    if (!letter) return literal(value)
    if (/^\d+$/.test(value)) return letter.repeat(value.length)
    const inFull = style === 'full' || (style === 'long' && type !== 'timeZoneName')
    return letter.repeat(inFull ? 4 : 3)
  })
  return parts.join('')
}

/** Ordinary spaces, as the browser's own date texts have them. */
function literal(text: string): string {
  const plain = text.replaceAll('\u202F', ' ')
  return /[A-Za-z']/.test(plain) ? `'${plain.replaceAll("'", "''")}'` : plain
}
