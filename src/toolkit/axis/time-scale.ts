import { KroTimeText, type TimeField } from '#toolkit'

const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
const MONTH = (365 / 12) * DAY
const YEAR = 365 * DAY

/** The units of the steps between ticks, in milliseconds. Months and years are approximate. */
export const TIME_UNITS = { SECOND, MINUTE, HOUR, DAY, MONTH, YEAR }

/** From the longest to the shortest, in the order of the parts of a date. */
const UNITS = [YEAR, MONTH, DAY, HOUR, MINUTE, SECOND]

/** The distance between two ticks, as a number of units. */
export interface TimeStep {
  unit: number
  count: number
}

/** All steps that people count in, from the shortest to the longest. Days are counted from the start of each month. */
const STEPS: TimeStep[] = (
  [
    [SECOND, 1, 5, 15, 30],
    [MINUTE, 1, 5, 15, 30],
    [HOUR, 1, 3, 6, 12],
    [DAY, 1, 2, 5, 10, 15],
    [MONTH, 1, 3, 6],
    [YEAR, ...[1, 10, 100, 1000, 10_000, 100_000].flatMap(tens => [tens, 2 * tens, 5 * tens])],
  ] as const
).flatMap(([unit, ...counts]) => counts.map(count => ({ unit, count })))

/** Returns the largest unit that fits into the span by the calendar, whose months and years differ in length. */
export function unitOfSpan(first: number, last: number): number {
  if (first === last) return unitOfLoneTime(first)
  const parts = partsOf(first)
  const isHeld = (_unit: number, level: number) => timeOf(parts.with(level, parts[level]! + 1)) <= last
  return UNITS.find(isHeld) ?? SECOND
}

/** Returns the largest unit in which all successive times differ. */
export function unitOfTimes(times: readonly number[]): number {
  const sorted = [...new Set(times)].sort((one, other) => one - other)
  if (sorted.length < 2) return unitOfLoneTime(sorted[0])
  const differIn = (unit: number) =>
    sorted.every((time, index) => {
      const former = sorted[index - 1]
      // A short month, or a day on which the clocks go forward, is up to a tenth shorter.
      if (former === undefined || time - former < 0.9 * unit) return former === undefined
      return turnBefore(time, unit) !== turnBefore(former, unit)
    })
  return UNITS.find(differIn) ?? SECOND
}

/** A single time at the start of a day stands for the whole day. */
function unitOfLoneTime(time = Number.NaN): number {
  return turnBefore(time, DAY) === time ? DAY : SECOND
}

/**
 * Returns the steps for an axis whose data differ in the given unit, from the shortest to the longest, with at most
 * `mostTicks` ticks. If that unit begins less than twice within the range, shorter steps are included.
 */
export function stepsFor(first: number, last: number, unit: number, mostTicks: number): TimeStep[] {
  const steps = STEPS.filter(({ unit, count }) => (last - first) / (unit * count) <= mostTicks)
  let start = steps.findIndex(step => step.unit >= unit)
  while (first < last && start > 0 && turnsBetween(first, last, steps[start]!).length < 2) start--
  return steps.slice(start)
}

/**
 * Returns the times between the first and the last at which a step begins, by the calendar and the clock of the device.
 */
export function turnsBetween(first: number, last: number, { unit, count }: TimeStep): number[] {
  const turns: number[] = []
  const level = UNITS.indexOf(unit)
  const parts = partsOf(first).slice(0, level + 1)
  parts[level]! -= parts[level]! % count
  for (;;) {
    // Days are counted from the start of each month. A last step that would be much shorter is skipped.
    if (unit === DAY && parts[level]! >= daysOf(parts) - count / 2) parts.splice(1, 2, parts[1]! + 1, 0)
    const turn = timeOf(parts)
    if (!(turn <= last)) return turns
    // When the clocks go forward, the skipped hour is equal to the next one.
    if (turn >= first && turn !== turns.at(-1)) turns.push(turn)
    parts[level]! += count
  }
}

function daysOf([year, month]: number[]): number {
  return Math.round((timeOf([year!, month! + 1]) - timeOf([year!, month!])) / DAY)
}

/** Returns the start of the unit that contains the time. */
function turnBefore(time: number, unit: number): number {
  return timeOf(partsOf(time).slice(0, UNITS.indexOf(unit) + 1))
}

/** Returns the year, month, day, hour, minute and second. Months and days are counted from 0. */
function partsOf(time: number): number[] {
  const date = new Date(time)
  return [
    date.getFullYear(),
    date.getMonth(),
    date.getDate() - 1,
    date.getHours(),
    date.getMinutes(),
    date.getSeconds(),
  ]
}

function timeOf([year, month = 0, day = 0, hours = 0, minutes = 0, seconds = 0]: number[]): number {
  const date = new Date(0)
  date.setFullYear(year!, month, day + 1)
  return date.setHours(hours, minutes, seconds, 0)
}

/** Formats a time so that it differs from all others of the unit between the first and the last. */
export function timeText(time: number, unit: number, first: number, last: number): string {
  return KroTimeText.write(new Date(time), fieldsFor(unit, first, last))
}

/** Formats the time of a tick. Within a day, ticks show only the time of day: the date is at the start of the day. */
export function tickText(time: number, unit: number, first: number, last: number): string {
  if (unit >= DAY || isWithinDay(first, last)) return timeText(time, unit, first, last)
  if (turnBefore(time, DAY) === time) return timeText(time, DAY, first, last)
  return KroTimeText.write(new Date(time), ['clock'])
}

function fieldsFor(unit: number, first: number, last: number): TimeField[] {
  if (unit === YEAR) return ['year']
  if (unit === MONTH) return ['month', 'year']
  const day: TimeField[] = last - first < YEAR ? ['day', 'month'] : ['day', 'month', 'year']
  if (unit === DAY) return day
  return isWithinDay(first, last) ? ['clock'] : [...day, 'clock']
}

export function isWithinDay(first: number, last: number): boolean {
  return turnBefore(first, DAY) === turnBefore(last, DAY)
}
