import { expect, test } from 'vitest'
import { extractDateFromDateObject, extractTimeFromDateObject, updateDate, updateTime } from './dates.ts'

const lastOfJanuary = () => new Date(2012, 0, 31, 10, 15, 3, 7)
const textOf = (date: Date) => `${extractDateFromDateObject(date)} ${extractTimeFromDateObject(date)}`

test.each([
  ['2012-02-15', '2012-02-15 10:15:03.007'],
  ['12-02-2015', '2012-01-31 10:15:03.007'],
  [null, '2012-01-31 10:15:03.007'],
])('the date text %s changes the date to %s', (text, changed) => {
  const date = lastOfJanuary()
  updateDate(date, text)
  expect(textOf(date)).toBe(changed)
})

test.each([
  ['09:30', '2012-01-31 09:30:03.007'],
  ['9:30', '2012-01-31 10:15:03.007'],
  [undefined, '2012-01-31 10:15:03.007'],
])('the time text %s changes the date to %s', (text, changed) => {
  const date = lastOfJanuary()
  updateTime(date, text)
  expect(textOf(date)).toBe(changed)
})
