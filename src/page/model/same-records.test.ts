import { expect, test } from 'vitest'
import { findRecords } from './same-records.ts'

const line = (product: string, price: number, amount = 1, total = price * amount) => ({
  product,
  price,
  amount,
  total,
})
const [nails, pins, screws] = [line('Nails', 2), line('Pins', 3), line('Screws', 5)]
const glue = line('Glue', 9)

test.for([
  ['a line on top', [glue, nails, pins, screws], [-1, 0, 1, 2]],
  ['a line less', [nails, screws], [0, 2]],
  ['another order', [screws, nails, pins], [2, 0, 1]],
  ['a line twice', [nails, nails, pins, screws], [0, -1, 1, 2]],
  ['a new total', [nails, line('Pins', 3, 1, 8), screws], [0, 1, 2]],
  ['a new total beneath a new line', [glue, line('Nails', 2, 1, 8), pins, screws], [-1, 0, 1, 2]],
  ['the lines of another order', [glue, line('Rope', 4), line('Tape', 6)], [-1, -1, -1]],
  ['nothing', [], []],
] as const)('%s', ([, now, expected]) => {
  expect(findRecords(now, [nails, pins, screws])).toEqual(expected)
})

test('texts are known by themselves', () => {
  expect(findRecords(['c', null, 'a'], ['a', 'b', null])).toEqual([-1, 2, 0])
})

test('a typed amount is followed by all that is computed of it', () => {
  const before = [
    { amount: 1, total: 10, tax: 2 },
    { amount: 5, total: 20, tax: 4 },
  ]
  expect(findRecords([before[0], { amount: 5, total: 50, tax: 10 }], before)).toEqual([0, 1])
})
