const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
const MONTH = (365 / 12) * DAY
const YEAR = 365 * DAY

/** The units that labels step by, in milliseconds. A month and a year are average ones. */
export const TIME_UNITS = { SECOND, MINUTE, HOUR, DAY, MONTH, YEAR }

/** The largest unit that the span holds, also by the calendar: a month of 31 days or a leap year may not be over yet. */
export function timeUnitFor(first: number, last: number): number {
  const isHeld = (unit: number) => unit <= last - first && timeAfter(first, 1, unit) <= last
  return [YEAR, MONTH, DAY, HOUR, MINUTE].find(isHeld) ?? SECOND
}

/**
 * The times from the first to the last in steps of the unit. Days, months and years go by the calendar of the
 * device; a month that lacks the day of the first time has its last day instead. Where the steps would be more than
 * `most`, which one wrong time is enough for, they are longer.
 */
export function timesBetween(first: number, last: number, unit: number, most: number): number[] {
  const times: number[] = []
  if (!isTime(first) || !isTime(last)) return times
  const step = Math.ceil((last - first) / unit / Math.max(1, most)) || 1
  for (let i = step, time = first; time <= last; i += step) {
    times.push(time)
    time = timeAfter(first, i, unit)
  }
  return times
}

/** Numbers can be larger than any time. */
function isTime(value: number): boolean {
  return !Number.isNaN(new Date(value).getTime())
}

function timeAfter(first: number, count: number, unit: number): number {
  if (unit < DAY) return first + count * unit
  const date = new Date(first)
  if (unit === DAY) return date.setDate(date.getDate() + count)
  const months = date.getMonth() + count * (unit === YEAR ? 12 : 1)
  const lastDay = new Date(date.getFullYear(), months + 1, 0).getDate()
  return date.setMonth(months, Math.min(date.getDate(), lastDay))
}

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

/** 09:05:00, 01 Dec or Dec 2026, as the unit of the labels asks for. */
export function timeText(date: Date, unit: number): string {
  const twoDigits = (part: number) => String(part).padStart(2, '0')
  if (unit < DAY) return [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':')
  const month = MONTHS[date.getMonth()]
  return unit === DAY ? `${twoDigits(date.getDate())} ${month}` : `${month} ${date.getFullYear()}`
}
