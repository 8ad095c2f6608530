import { fullYear, hasShortForm } from '#el'
import { escapeText, foldText } from './locale.ts'

/** The parts of a date that a text specifies. */
export interface Units {
  year?: number
  month?: number
  day?: number
  hour?: number
  /** 0 before noon, 12 after. */
  half?: number
  minute?: number
  second?: number
  millisecond?: number
  /** Minutes ahead of UTC; absent for the device's local time. */
  offset?: number
}

/** A run of one pattern letter, such as `MMMM`. */
export interface Field {
  write(date: Date): string
  /** The source of a regular expression for the texts that it accepts, as `foldText` returns them. */
  takes: string
  /** Returns what an accepted text means, or `undefined` when that is out of range. */
  read(text: string): Units | undefined
}

// In UTC, so that the names stay right when the user's time zone changes.
const MONTHS = Array.from({ length: 12 }, (_, month) => new Date(Date.UTC(2024, month)))
/** Starting with Sunday. */
const WEEKDAYS = Array.from({ length: 7 }, (_, day) => new Date(Date.UTC(2023, 0, 1 + day)))

/**
 * Returns the field of a pattern letter, or `undefined` for a letter without a meaning. In a text that the user can
 * edit, a year is in full if two digits would mean another one.
 */
export function fieldOf(
  letter: string,
  width: number,
  locale: string,
  isEditable: boolean,
): Field | undefined {
  const number = (unit: keyof Units, min: number, max: number, get: (date: Date) => number): Field => {
    const { format } = new Intl.NumberFormat(locale, { useGrouping: false, minimumIntegerDigits: width })
    return {
      write: date => format(get(date)),
      // A single digit must not touch other digits: "2024115" would be ambiguous.
      takes: '\\d{2}|(?<!\\d)\\d(?!\\d)',
      read: text => (Number(text) >= min && Number(text) <= max ? { [unit]: Number(text) } : undefined),
    }
  }
  const words = (names: string[], get: (date: Date) => number, read: (index: number) => Units): Field => {
    const folded = names.map(name => foldText(name, locale))
    return {
      write: date => names[get(date)]!,
      takes: folded
        .map(escapeText)
        .sort((a, b) => b.length - a.length)
        .join('|'),
      read: text => read(folded.indexOf(text)),
    }
  }

  switch (letter) {
    case 'y':
      return {
        ...number('year', 0, 9999, date => {
          const year = date.getFullYear()
          return width === 2 && (!isEditable || hasShortForm(year)) ? year % 100 : year
        }),
        takes: '[1-9]\\d{3}|\\d{2}',
        read: text => ({ year: text.length === 2 ? fullYear(Number(text)) : Number(text) }),
      }
    case 'M':
      if (width < 3) return number('month', 1, 12, date => date.getMonth() + 1)
      return words(
        namesOf('month', width, locale, MONTHS),
        date => date.getMonth(),
        index => ({ month: index + 1 }),
      )
    case 'd':
      return number('day', 1, 31, date => date.getDate())
    case 'E':
      // Shown, but ignored when read: a user who changes the date need not look up its weekday.
      return words(
        namesOf('weekday', width, locale, WEEKDAYS),
        date => date.getDay(),
        () => ({}),
      )
    case 'a':
      return words(
        dayPeriods(locale),
        date => date.getHours(),
        hour => ({ half: hour < 12 ? 0 : 12 }),
      )
    case 'H':
      return number('hour', 0, 23, date => date.getHours())
    case 'k':
      return number('hour', 1, 24, date => date.getHours() || 24)
    case 'K':
      return number('hour', 0, 11, date => date.getHours() % 12)
    case 'h':
      return number('hour', 1, 12, date => date.getHours() % 12 || 12)
    case 'm':
      return number('minute', 0, 59, date => date.getMinutes())
    case 's':
      return number('second', 0, 59, date => date.getSeconds())
    case 'S':
      return { ...number('millisecond', 0, 999, date => date.getMilliseconds()), takes: '\\d{1,3}' }
    case 'z':
      return zone(zoneName(locale, width), locale)
    case 'Z':
      return zone(offsetText, locale)
    default:
      return undefined
  }
}

/**
 * Returns the names in the form that they have within a date. In many languages it differs from the form used alone.
 */
function namesOf(type: 'month' | 'weekday', width: number, locale: string, dates: Date[]): string[] {
  const style = width > 3 ? 'long' : 'short'
  const common = { calendar: 'gregory', timeZone: 'UTC' } as const
  const date = { year: 'numeric', month: style, day: 'numeric', weekday: style, ...common } as const
  const within = new Intl.DateTimeFormat(locale, date)
  const alone = new Intl.DateTimeFormat(locale, { [type]: style, ...common })
  return dates.map(date => {
    const name = partOf(within, type, date)
    return /\p{Nd}/u.test(name) ? alone.format(date) : name
  })
}

/** Returns the name of the day period for each hour. Some languages have more than two periods. */
function dayPeriods(locale: string): string[] {
  const format = new Intl.DateTimeFormat(locale, { timeStyle: 'short', hour12: true })
  return Array.from({ length: 24 }, (_, hour) => partOf(format, 'dayPeriod', new Date(2024, 0, 1, hour)))
}

/** A time zone. The names of the device's own zone, in summer and in winter, mean the device's local time. */
function zone(write: (date: Date) => string, locale: string): Field {
  return {
    write,
    get takes() {
      const own = [0, 6].map(month => escapeText(foldText(write(new Date(2024, month)), locale)))
      return ['(?:gmt|utc|z)?[+\\-−]\\d{1,2}:?(?:\\d{2})?', 'gmt|utc|z', ...own].join('|')
    },
    read(text) {
      const offset = /^(?:gmt|utc|z)?(?:([+\-−])(\d{1,2}):?(\d{2})?)?$/.exec(text)
      if (!offset) return {}
      const [, sign = '+', hours = 0, minutes = 0] = offset
      return { offset: (sign === '+' ? 1 : -1) * (Number(hours) * 60 + Number(minutes)) }
    },
  }
}

function zoneName(locale: string, width: number): (date: Date) => string {
  const style = { timeZoneName: width > 3 ? 'long' : 'short' } as const
  // Created each time, as a format keeps the time zone in which it was created.
  return date => partOf(new Intl.DateTimeFormat(locale, style), 'timeZoneName', date)
}

/** Returns the device's UTC offset, such as `+0200`. */
function offsetText(date: Date): string {
  const minutes = -date.getTimezoneOffset()
  const clock = Math.floor(Math.abs(minutes) / 60) * 100 + (Math.abs(minutes) % 60)
  return (minutes < 0 ? '-' : '+') + String(clock).padStart(4, '0')
}

function partOf(format: Intl.DateTimeFormat, type: Intl.DateTimeFormatPartTypes, date: Date): string {
  return format.formatToParts(date).find(part => part.type === type)?.value ?? ''
}
