import { addPadding, DateTimeConverter, datePattern, userText } from '#page'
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
  const texts = { date: toDateText(date), time: toTimeText(date) }
  return kind === 'datetime' ? `${texts.date} ${texts.time}` : texts[kind]
}

function toDateText(date: Date): string {
  return new DateTimeConverter(datePattern('medium')).getAsString(date)
}

function toTimeText(date: Date): string {
  const hour = date.getHours()
  return `${to12Hours(hour)}:${addPadding(date.getMinutes(), 2)} ${getHalf(hour)}`
}

/** What the picker's column shows of a month, from 0 for January. */
export function getMonthName(month: number): string {
  return userText(`zov_inputDate_LABEL_${MONTHS[month]!}_ABBREVIATION`)
}

export function to12Hours(hour: number): number {
  return hour % 12 || 12
}

export function getHalf(hour: number): string {
  return hour < 12 ? 'AM' : 'PM'
}
