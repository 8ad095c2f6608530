import { KroTimeText, type TimeField } from '#toolkit'

const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
const MONTH = (365 / 12) * DAY
const YEAR = 365 * DAY

/** The units that ticks step by, in milliseconds. A month and a year are average ones. */
export const TIME_UNITS = { SECOND, MINUTE, HOUR, DAY, MONTH, YEAR }

/** From the longest on, as in the parts of a date. */
const UNITS = [YEAR, MONTH, DAY, HOUR, MINUTE, SECOND]

/** So many units lie between two ticks. */
export interface TimeStep {
  unit: number
  count: number
}

/** All that people count by, from the shortest on. Days begin anew with each month. */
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

/** The largest unit that the span holds, also by the calendar: a month of 31 days or a leap year may not be over yet. */
export function unitOfSpan(first: number, last: number): number {
  if (first === last) return unitOfLoneTime(first)
  const parts = partsOf(first)
  const isHeld = (_unit: number, level: number) => timeOf(parts.with(level, parts[level]! + 1)) <= last
  return UNITS.find(isHeld) ?? SECOND
}

/** The unit in which all neighbours among the times differ. */
export function unitOfTimes(times: readonly number[]): number {
  const sorted = [...new Set(times)].sort((one, other) => one - other)
  if (sorted.length < 2) return unitOfLoneTime(sorted[0])
  const differIn = (unit: number) =>
    sorted.every((time, index) => {
      const former = sorted[index - 1]
      // A short month, or a day on which the clocks go forward, is a tenth shorter.
      if (former === undefined || time - former < 0.9 * unit) return former === undefined
      return turnBefore(time, unit) !== turnBefore(former, unit)
    })
  return UNITS.find(differIn) ?? SECOND
}

/** The beginning of a day stands for the day. */
function unitOfLoneTime(time = Number.NaN): number {
  return turnBefore(time, DAY) === time ? DAY : SECOND
}

/**
 * The steps for an axis whose data differ in the unit, from the shortest on, with at most so many ticks. Between two
 * turns of the unit lie shorter ones, which are better than a single tick.
 */
export function stepsFor(first: number, last: number, unit: number, mostTicks: number): TimeStep[] {
  const steps = STEPS.filter(({ unit, count }) => (last - first) / (unit * count) <= mostTicks)
  let start = steps.findIndex(step => step.unit >= unit)
  while (first < last && start > 0 && turnsBetween(first, last, steps[start]!).length < 2) start--
  return steps.slice(start)
}

/** The times from the first to the last at which so many units begin, by the calendar and the clock of the device. */
export function turnsBetween(first: number, last: number, { unit, count }: TimeStep): number[] {
  const turns: number[] = []
  const level = UNITS.indexOf(unit)
  const parts = partsOf(first).slice(0, level + 1)
  parts[level]! -= parts[level]! % count
  for (;;) {
    // Days begin anew with each month, without a step that would be much shorter than the others.
    if (unit === DAY && parts[level]! >= daysOf(parts) - count / 2) parts.splice(1, 2, parts[1]! + 1, 0)
    const turn = timeOf(parts)
    if (!(turn <= last)) return turns
    // The hour that the clocks leave out is the next one.
    if (turn >= first && turn !== turns.at(-1)) turns.push(turn)
    parts[level]! += count
  }
}

function daysOf([year, month]: number[]): number {
  return Math.round((timeOf([year!, month! + 1]) - timeOf([year!, month!])) / DAY)
}

/** When the unit began that the time lies in. */
function turnBefore(time: number, unit: number): number {
  return timeOf(partsOf(time).slice(0, UNITS.indexOf(unit) + 1))
}

/** Year, month, day, hour, minute and second; months and days are counted from 0. */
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

/** Tells the time from all others of the unit between the ends. */
export function timeText(time: number, unit: number, first: number, last: number): string {
  return KroTimeText.write(new Date(time), fieldsFor(unit, first, last))
}

/** Ticks follow each other, so the day is told but once, where it begins. */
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

function isWithinDay(first: number, last: number): boolean {
  return turnBefore(first, DAY) === turnBefore(last, DAY)
}
