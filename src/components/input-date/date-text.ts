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

/** What the user sees of a date where no field of the browser shows it, such as `Jan 5, 2013 9:05 AM`. */
export function toText(date: Date, kind: DateKind): string {
  const patterns = { date: datePattern('medium'), time: timePattern('short') }
  const pattern = kind === 'datetime' ? `${patterns.date} ${patterns.time}` : patterns[kind]
  return new DateTimeConverter(pattern).getAsString(date)
}

/** Whether the user's clock has twelve hours, and halves of the day. */
export function hasHalves(): boolean {
  return timePattern('short').includes('a')
}

/** What the picker's column shows of a month, from 0 for January. */
export function getMonthName(month: number): string {
  return userText(`zov_inputDate_LABEL_${MONTHS[month]!}_ABBREVIATION`)
}

/** An hour as the user's clock has it. */
export function getHourText(hour: number): string {
  return String(hasHalves() ? hour % 12 || 12 : hour)
}

/** What the half of the day is called that an hour lies in. */
export function getHalf(hour: number): string {
  return new DateTimeConverter('a').getAsString(new Date(2024, 0, 1, hour))
}
