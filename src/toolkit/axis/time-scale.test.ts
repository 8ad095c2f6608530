import { expect, test } from 'vitest'
import { stepsFor, TIME_UNITS, tickText, turnsBetween, unitOfTimes } from './time-scale.ts'

const { SECOND, HOUR, DAY, MONTH, YEAR } = TIME_UNITS
const time = (...parts: [number, number, number?, number?, number?]) => {
  const [year, month, day = 1, hours = 0, minutes = 0] = parts
  return new Date(year, month - 1, day, hours, minutes).getTime()
}
const inRow = (count: number, at: (i: number) => number) => Array.from({ length: count }, (_, i) => at(i))

test.each([
  ['days, also where the clocks change', inRow(400, i => time(2026, 1, 1 + i)), DAY],
  ['days at noon', inRow(60, i => time(2026, 2, 1 + i, 12)), DAY],
  ['half days', inRow(60, i => time(2026, 2, 1, 12 * i)), HOUR],
  ['weeks', inRow(9, i => time(2026, 2, 1 + 7 * i)), DAY],
  ['months', inRow(14, i => time(2026, 1 + i)), MONTH],
  ['the ends of months', inRow(14, i => time(2026, 2 + i, 0)), MONTH],
  ['four weeks each, two of which may lie in one month', inRow(14, i => time(2026, 1, 1 + 28 * i)), DAY],
  ['years', inRow(5, i => time(2024 + i, 7)), YEAR],
  ['the last month of a year and the first of the next', [time(2026, 12), time(2027, 1)], MONTH],
  ['a lone day', [time(2026, 2, 3), time(2026, 2, 3)], DAY],
  ['a lone minute', [time(2026, 2, 3, 8, 5)], SECOND],
  ['no time', [], SECOND],
])('times differ in %s', (_, times, unit) => {
  expect(unitOfTimes(times)).toBe(unit)
})

test.each([
  [time(2026, 1, 31), time(2026, 4, 2), DAY, 70, 'one of 62, first 31 Jan'],
  [time(2026, 1, 31), time(2026, 4, 2), DAY, 8, '01 Feb,11 Feb,21 Feb,01 Mar,11 Mar,21 Mar,01 Apr'],
  [time(2026, 1, 31), time(2026, 4, 2), DAY, 5, '01 Feb,16 Feb,01 Mar,16 Mar,01 Apr'],
  [
    time(2026, 12, 1, 5),
    time(2026, 12, 2, 20),
    SECOND,
    8,
    '06:00:00,12:00:00,18:00:00,02 Dec,06:00:00,12:00:00,18:00:00',
  ],
  // Fewer than two days begin between the ends.
  [time(2026, 12, 1, 10), time(2026, 12, 2, 10), DAY, 8, '12:00:00,02 Dec'],
  [time(1999, 5), time(2026, 5), YEAR, 8, '2000,2005,2010,2015,2020,2025'],
])('from %s to %s in %s, at most %s', (first, last, unit, most, expected) => {
  const [step] = stepsFor(first, last, unit, most)
  const texts = turnsBetween(first, last, step!).map(turn => tickText(turn, step!.unit, first, last))
  expect(texts.length > 50 ? `one of ${texts.length}, first ${texts[0]}` : texts.join()).toBe(expected)
})
