import { expect, test } from 'vitest'
import { findRecords, findRenamed } from './same-records.ts'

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

test('finds plain texts by their values', () => {
  expect(findRecords(['c', null, 'a'], ['a', 'b', null])).toEqual([-1, 2, 0])
})

test('a collection that has been cached in a record since does not distinguish it from the new one', () => {
  const cached = { collectionModel: { id: 'lines' } }
  const before = [1, 2, 3].map(() => ({ kind: 'A', lines: cached, total: { lines: cached } }))
  const now = [1, 2, 3].map(() => ({ kind: 'A', total: {} }))
  expect(findRecords([{ kind: 'B', total: {} }, ...now], before)).toEqual([-1, 0, 1, 2])
})

interface Item {
  name?: string
  amount: number | string
  total: number
  state?: string
}

test.for<[what: string, before: Item[], now: Item[], expected: number[]]>([
  [
    'a typed amount is followed by all that is computed of it',
    [
      { amount: 1, total: 10 },
      { amount: '5', total: 20 },
    ],
    [
      { amount: 1, total: 10 },
      { amount: 5, total: 50 },
    ],
    [0, 1],
  ],
  [
    'and the list sorts itself by that',
    [
      { name: 'Nails', amount: 9, total: 10 },
      { name: 'Pins', amount: 5, total: 20 },
      { name: 'Glue', amount: 5, total: 30 },
    ],
    [
      { name: 'Pins', amount: 5, total: 20 },
      { name: 'Glue', amount: 5, total: 30 },
      { name: 'Nails', amount: 9, total: 90 },
    ],
    [1, 2, 0],
  ],
  [
    'a line becomes like the next one',
    [
      { name: 'Nails', amount: 2, total: 10 },
      { name: 'Nails', amount: 2, total: 20 },
    ],
    [
      { name: 'Nails', amount: 2, total: 20 },
      { name: 'Nails', amount: 2, total: 20 },
    ],
    [0, 1],
  ],
  [
    'nothing of its own is left, but its place',
    [
      { name: 'Nails', amount: 1, total: 10 },
      { name: 'Nails', amount: 1, total: 11 },
      { name: 'Nails', amount: 1, total: 12 },
    ],
    [
      { name: 'Nails', amount: 1, total: 10 },
      { name: 'Nails', amount: 1, total: 90 },
      { name: 'Nails', amount: 1, total: 12 },
    ],
    [0, 1, 2],
  ],
  [
    'states change places, the lines do not',
    [
      { state: 'late', name: 'Nails', amount: 1, total: 1 },
      { state: 'paid', name: 'Pins', amount: 1, total: 1 },
    ],
    [
      { state: 'paid', name: 'Nails', amount: 1, total: 1 },
      { state: 'late', name: 'Pins', amount: 1, total: 1 },
    ],
    [0, 1],
  ],
  [
    'another line in the place of one',
    [
      { name: 'Nails', state: 'new', amount: 1, total: 10 },
      { name: 'Pins', state: 'new', amount: 1, total: 10 },
    ],
    [
      { name: 'Nails', state: 'new', amount: 1, total: 10 },
      { name: 'Rope', state: 'new', amount: 1, total: 10 },
    ],
    [0, -1],
  ],
  [
    'the one line of another order',
    [{ name: 'Nails', amount: 1, total: 9 }],
    [{ name: 'Pins', amount: 1, total: 9 }],
    [-1],
  ],
])('%s', ([, before, now, expected]) => {
  expect(findRecords(now, before)).toEqual(expected)
})

test.for([
  ['a number', { amount: 1, state: 'in stock' }, { amount: 7 }, { amount: 7, state: 'sold out' }, 0],
  [
    'a text that is stored in other words',
    { code: '', total: 0 },
    { code: 'a-1' },
    { code: 'A1', total: 5 },
    0,
  ],
  ['nothing', { amount: 1, state: 'in stock' }, {}, { amount: 7, state: 'sold out' }, -1],
] as const)(
  'finds a record by what the user has entered, even if everything else is new: %s',
  ([, received, entered, now, place]) => {
    expect(findRecords([now], [{ ...received, ...entered }], [received])).toEqual([place])
  },
)

test('finds records that have keys by their keys alone', () => {
  const record = (key: string) => ({ rowKey: () => key, total: 1 })
  const [a, b, c, d] = ['a', 'b', 'c', 'd'].map(record)
  expect(findRecords([a, d, c], [a, b, c])).toEqual([0, -1, 2])
})

const [ann, bob] = [
  { id: 'a', name: 'Ann', city: 'Bern' },
  { id: 'b', name: 'Bob', city: 'Bern' },
]
const blank = { id: '-1', name: '', city: '' }
const cid = { id: '0', name: 'Cid', city: 'Bern', total: 0 }

test.for([
  ['a blank record is stored', [ann, blank], [ann, { ...blank, id: '17' }], [0, 1]],
  [
    'a record is stored, and completed',
    [ann, { ...cid, id: 'tmp-1' }],
    [ann, { ...cid, id: 'O-17', total: 5, state: 'new' }],
    [0, 1],
  ],
  [
    'it is stored while others come and go',
    [ann, bob, cid],
    [{ ...cid, id: '17' }, ann, { ...blank, id: '18' }],
    [2, 0, -1],
  ],
  ['another record in the same place', [ann, bob], [ann, { ...cid, id: '17' }], [0, -1]],
  [
    'another record that looks the same',
    [ann, { ...cid, id: 'ZH-90' }],
    [ann, { ...cid, id: 'B-123' }],
    [0, -1],
  ],
  [
    'another record whose name is its key',
    [ann, { id: 'Bob', name: 'Bob' }],
    [ann, { id: 'CID', name: 'CID' }],
    [0, -1],
  ],
] as const)('rows with other keys: %s', ([, before, now, expected]) => {
  const toRows = (records: readonly { id: string }[]) => records.map(values => ({ key: values.id, values }))
  const keys = (records: readonly { id: string }[]) => records.map(({ id }) => id)
  const found = now.map(({ id }) => keys(before).indexOf(id))
  findRenamed(
    found,
    toRows(now),
    toRows(before),
    ({ key }) => !keys(before).includes(key),
    ({ key }) => !keys(now).includes(key),
  )
  expect(found).toEqual(expected)
})
