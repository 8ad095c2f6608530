import { beforeAll, expect, test, vi } from 'vitest'
import { type Container, startContainer } from '#container'
import { context, getValue } from '../model/index.ts'
import { answer } from '../model/test-support.ts'
import { isNullMarker } from './members.ts'
import { evaluate } from './parser.ts'

/** Pages evaluate expressions against the cache, the Java layer against its beans. Both must get the same result. */

const noon = new Date(2013, 0, 5, 12)
const o = {
  price: 10,
  tax: null,
  ship: 5,
  zero: 0,
  digits: '7',
  name: 'Ann',
  blank: '',
  yes: true,
  no: 'false',
  none: [],
  lines: [{ empty: 'e', mod: 'm', div: 'd', not: 'n', tags: ['a', 'b'] }],
  due: noon,
  same: new Date(noon),
  now: new Date(2013, 0, 9),
  iso: noon.toISOString(),
  day: '2013-01-05',
}
let container: Container

beforeAll(async () => {
  vi.stubGlobal('navigator', { language: 'de' })
  container = startContainer({ beans: { o } })
  await answer((done, failed) => getValue(['#{o}'], done, failed))
})

const readHere = (text: string) => unmarked(evaluate(context, text))
const readThere = (text: string) => unmarked(container.read(text))

/** Null and dates are sent as records. */
function unmarked(value: any): unknown {
  if (value === undefined || isNullMarker(value)) return null
  return value?.['.type'] === 'java.util.Date' ? new Date(value.time) : value
}

test.each([
  ['#{o.price + o.tax + o.ship}', 15],
  ['#{o.tax + o.tax + o.price + o.ship}', 15],
  ['#{o.price + (o.tax + o.tax) + o.ship}', 15],
  ['#{o.price + (o.yes ? o.tax : 1) + (o.tax or o.tax) + o.ship}', 15],
  ['#{o.tax + o.tax}', ''],
  ["#{'Tax: ' + o.tax}", 'Tax: '],
  ['Tax: #{o.tax + o.tax}', 'Tax: '],
  ['#{o.tax}', null],
  ['#{o.yes ? o.tax : o.price}', null],
  ["#{o.tax == null and null == o.tax and o.tax == o.tax and o.tax == '' and null == ''}", true],
  ['#{o.tax != null or o.tax == 0 or o.tax == false or o.price == o.tax}', false],
  ['#{o.due lt o.now and o.now gt o.due and o.due le o.same and o.due ge o.same}', true],
  ['#{o.due ge o.now or o.due lt o.same or o.due != o.same}', false],
  ['#{o.due == o.same and o.due == o.iso and o.day lt o.due}', true],
  ['#{o.tax lt o.now or o.tax ge o.now or o.name lt o.now or o.due == null or o.due == o.name}', false],
  ['#{(o.now - o.due) div 3600000}', 84],
  ['Due #{o.due}', 'Due 05.01.13'],
  ["#{'Due ' + o.due}", 'Due 05.01.13'],
  ['#{o.due.time == o.due}', true],
  ['#{empty o.none and empty o.tax and empty o.blank and empty null}', true],
  ['#{empty o.lines or empty o.zero or empty o.due or empty o}', false],
  ['#{o.lines[0].empty}#{o.lines[0].mod}#{o.lines[0].div}#{o.lines[0].not}', 'emdn'],
  ['#{o.lines[0].tags[0]} and #{o.lines[0].tags}', 'a and a,b'],
  ['#{o.lines[3]}', null],
  ['#{o.tax[0]}', null],
])('%s is %j', (text, value) => {
  expect([readHere(text), readThere(text)]).toEqual([value, value])
})

test('every operator gives the same result on both sides, whatever its operands', () => {
  const values = ['null', '(o.tax + o.tax)', ...Object.keys(o).map(name => `o.${name}`)]
  const operators = '+ - * / % # == != < <= > >= and or'.split(' ')
  const unary = ['-', '!', 'empty '].flatMap(operator => values.map(value => `#{${operator}${value}}`))
  const binary = operators.flatMap(operator =>
    values.flatMap(left => values.map(right => `#{${left} ${operator} ${right}}`)),
  )
  const longer = binary.map(text => `#{(${text.slice(2, -1)}) + o.price}`)
  const texts = binary.map(text => `= ${text}`)
  const differing = [...unary, ...binary, ...longer, ...texts].flatMap(text => {
    const [here, there] = [readHere(text), readThere(text)]
    return isSame(here, there) ? [] : [[text, here, there]]
  })
  expect(differing).toEqual([])
})

function isSame(here: unknown, there: unknown): boolean {
  const isRecord = typeof here === 'object' && here !== null
  return isRecord ? JSON.stringify(here) === JSON.stringify(there) : Object.is(here, there)
}
