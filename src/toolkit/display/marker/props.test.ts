import { expect, test } from 'vitest'
import { KroPropMap } from './props.ts'

test.each([
  ['12px', 12, 12, false],
  ['2.5e1', 2, 25, false],
  ['0x1f', 31, -1, false],
  ['0', -1, -1, false],
  ['none', -1, -1, false],
  ['true', -1, -1, true],
  ['TRUE', -1, -1, false],
  ['', -1, -1, undefined],
  [undefined, -1, -1, undefined],
])('%j is read as %s, %s and %s', (value, integer, float, boolean) => {
  const props = new KroPropMap()
  props.setProperty('p', value)
  expect([props.getIntegerProp('p', -1), props.getFloatProp('p', -1), props.getBooleanProp('p')]).toEqual([
    integer,
    float,
    boolean,
  ])
})

test('a stamped copy has its placeholders filled in if they have a value', () => {
  class Definition extends KroPropMap {
    constructor() {
      super()
      this.Init()
    }
  }
  const props = new Definition()
  const list = [1]
  props.setProperties([
    { name: 'size', value: '#{w}px #{h} #{w} #{}' },
    { name: '', value: 'x' },
  ])
  props.setProperty('list', list)
  const copy = props.stamp(new Map<string, unknown>([['w', 10]]))
  expect(copy).toBeInstanceOf(Definition)
  expect([...copy._props]).toEqual([
    ['size', '10px #{h} 10 #{}'],
    ['list', list],
  ])
  expect(copy.getProperty('list')).toBe(list)
  expect(props.stamp().getStringProp('size')).toBe('#{w}px #{h} #{w} #{}')
})
