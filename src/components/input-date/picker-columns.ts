import { userLocale } from '#el'
import { addPadding } from '#page'
import { getHalf, getHourText, getMonthName, hasHalves } from './date-text.ts'
import type { DateKind } from './date-value.ts'

/** What the picker's columns hold. A day may lie beyond the month's end until the user has chosen both. */
export interface Choice {
  year: number
  /** From 0 for January. */
  month: number
  day: number
  hour: number
  minute: number
}

export interface Column {
  /** A field of a date, as `Intl` names them. */
  field: string
  show(choice: Choice): string
  /** Goes one up or down, and round at the ends. The other columns stay. */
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

/** The columns for a date in the order in which the user writes one, or those for a time of day. */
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

/** The chosen date: its day is the month's last one at most. What the columns do not show stays as it was before. */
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
