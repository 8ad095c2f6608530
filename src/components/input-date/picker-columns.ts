import { userLocale } from '#el'
import { addPadding } from '#page'
import { getHalf, getHourText, getMonthName, hasHalves } from './date-text.ts'
import type { DateKind } from './date-value.ts'

/** The values of the picker's columns. The day may be beyond the end of the month until the user has chosen both. */
export interface Choice {
  year: number
  /** From 0 for January. */
  month: number
  day: number
  hour: number
  minute: number
}

export interface Column {
  /** The part of the date, as `Intl` names it. */
  field: string
  show(choice: Choice): string
  /** Steps up or down without changing the other columns. All columns except the year wrap around. */
  step(choice: Choice, by: 1 | -1): void
}

const COLUMNS: Record<'date' | 'time', [Column, Column, Column]> = {
  date: [
    {
      field: 'month',
      show: ({ month }) => getMonthName(month),
      step(choice, by) {
        choice.month = (choice.month + by + 12) % 12
      },
    },
    {
      field: 'day',
      show: ({ day }) => String(day),
      step(choice, by) {
        const last = daysInMonth(choice)
        const day = choice.day + by
        choice.day = by > 0 && day > last ? 1 : day || last
      },
    },
    {
      field: 'year',
      show: ({ year }) => String(year),
      step(choice, by) {
        choice.year = Math.max(1, choice.year + by)
      },
    },
  ],
  time: [
    {
      field: 'hour',
      show: ({ hour }) => getHourText(hour),
      step(choice, by) {
        const hours = hasHalves() ? 12 : 24
        const before = choice.hour % hours
        choice.hour += ((before + by + hours) % hours) - before
      },
    },
    {
      field: 'minute',
      show: ({ minute }) => addPadding(minute, 2),
      step(choice, by) {
        choice.minute = (choice.minute + by + 60) % 60
      },
    },
    {
      field: 'dayPeriod',
      show: ({ hour }) => getHalf(hour),
      step(choice) {
        choice.hour = (choice.hour + 12) % 24
      },
    },
  ],
}

/** Returns the columns for a time of day, or those for a date in the order that the user's country writes them. */
export function findColumns(half: 'date' | 'time'): Column[] {
  if (half === 'time') return hasHalves() ? COLUMNS.time : COLUMNS.time.slice(0, 2)
  const format = new Intl.DateTimeFormat(userLocale(), { dateStyle: 'short', calendar: 'gregory' })
  return format.formatToParts().flatMap(part => COLUMNS.date.find(({ field }) => field === part.type) ?? [])
}

export function toChoice(date: Date): Choice {
  return {
    year: date.getFullYear(),
    month: date.getMonth(),
    day: date.getDate(),
    hour: date.getHours(),
    minute: date.getMinutes(),
  }
}

/**
 * Converts a choice to a date. The day is clamped to the end of the month. What the columns do not show is kept, except
 * for the seconds of a `datetime`.
 */
export function toDate(choice: Choice, before: Date, kind: DateKind): Date {
  const { year, month, day, hour, minute } = choice
  const date = new Date(before)
  if (kind !== 'time') date.setFullYear(year, month, Math.min(day, daysInMonth(choice)))
  if (kind === 'time') date.setHours(hour, minute)
  if (kind === 'datetime') date.setHours(hour, minute, 0, 0)
  return date
}

function daysInMonth({ year, month }: Choice): number {
  const last = new Date(0)
  last.setFullYear(year, month + 1, 0)
  return last.getDate()
}
