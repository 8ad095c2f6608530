import { DateTimeConverter, datePattern, timePattern, userText } from '#page'
import type { DateKind } from './date-value.ts'

const MONTHS = [
  'JANUARY',
  'FEBRUARY',
  'MARCH',
  'APRIL',
  'MAY',
  'JUNE',
  'JULY',
  'AUGUST',
  'SEPTEMBER',
  'OCTOBER',
  'NOVEMBER',
  'DECEMBER',
] as const

/** Formats a date where the browser's own fields do not show it, such as `Jan 5, 2013 9:05 AM`. */
export function toText(date: Date, kind: DateKind): string {
  const patterns = { date: datePattern('medium'), time: timePattern('short') }
  const pattern = kind === 'datetime' ? `${patterns.date} ${patterns.time}` : patterns[kind]
  return new DateTimeConverter(pattern).getAsString(date)
}

/** Whether the user's country writes times with AM and PM. */
export function hasHalves(): boolean {
  return timePattern('short').includes('a')
}

/** Returns the abbreviated name of a month, from 0 for January. */
export function getMonthName(month: number): string {
  return userText(`zov_inputDate_LABEL_${MONTHS[month]!}_ABBREVIATION`)
}

/** Returns an hour as the user's country writes it, with 12 or 24 hours a day. */
export function getHourText(hour: number): string {
  return String(hasHalves() ? hour % 12 || 12 : hour)
}

/** Returns the text for AM or PM that belongs to an hour. */
export function getHalf(hour: number): string {
  return new DateTimeConverter('a').getAsString(new Date(2024, 0, 1, hour))
}
