import { expect, test } from 'vitest'
import { KroJSONUtils } from './json.ts'

test.each([
  [
    { a: 1, b: { c: 2 } },
    { a: 9, b: { d: 3 }, e: 4 },
    { a: 1, b: { d: 3, c: 2 }, e: 4 },
  ],
  [{ list: [1] }, { list: [7, 8, 9] }, { list: [1] }],
  [{ t: { x: 1 } }, { t: 7 }, { t: { x: 1 } }],
  [{ t: null }, { t: { x: 1 } }, { t: null }],
  [undefined, { t: { x: 1 } }, { t: { x: 1 } }],
  [{ t: 1 }, undefined, { t: 1 }],
])('%j over %j is %j', (first, second, merged) => {
  expect(KroJSONUtils.merge(first, second)).toEqual(merged)
})

test('a copy shares no list and no object with its source', () => {
  const source = { list: [1, { a: [2] }, undefined], action: () => 1, at: new Date(0) }
  const copy = KroJSONUtils.clone(source)
  expect(copy).toEqual(source)
  expect(copy.list[1]).not.toBe(source.list[1])
  expect([copy.action, copy.at]).toEqual([source.action, source.at])
  expect(KroJSONUtils.clone(5)).toBeNull()
})

test('a copied instance still works', () => {
  class Converter {
    unit = 'km'
    convert(value: number) {
      return `${value} ${this.unit}`
    }
  }
  const options = KroJSONUtils.merge({ converter: new Converter() }, {})
  expect(options.converter.convert(5)).toBe('5 km')
})

test('data cannot change what an object inherits', () => {
  const data = JSON.parse('{"__proto__": {"isAdmin": true}, "constructor": {"prototype": {"isAdmin": true}}}')
  for (const tree of [KroJSONUtils.clone(data), KroJSONUtils.merge(data, {}), {}]) {
    expect(tree.isAdmin).toBeUndefined()
  }
})
