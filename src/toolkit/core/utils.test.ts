import { expect, test } from 'vitest'
import { KroContainer } from '../display/container.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroIterator } from './iterator.ts'
import { KroArrayUtils } from './utils.ts'

const { ADD, DIV, MOD, MULT, SUB } = KroArrayUtils

test.each([
  [['0.5', '2px'], 100, MULT, [50, 200]],
  [['0.5'], 0, MULT, [0.5]],
  [['-7'], 3, MOD, [-1]],
  [['8'], '2', DIV, [4]],
  [[8, ' 9 '], 2, SUB, [6, 7]],
  [['1e2'], 'x', ADD, [100]],
  [['1'], 5, 42, [1]],
  [['x'], undefined, undefined, [Number.NaN]],
])('toFloat(%j, %j, %j) is %j', (list, factor, operation, expected) => {
  const original: unknown = list
  const result = KroArrayUtils.toFloat(list as unknown[], factor, operation)
  expect(result).toBe(original)
  expect(result).toEqual(expected)
})

test('the smallest and the largest number are found, ignoring 0', () => {
  expect(KroArrayUtils.getMinIndex([0, 4, 2, 2])).toBe(2)
  expect(KroArrayUtils.getMaxIndex([-3, -1, 0])).toBe(1)
  expect(KroArrayUtils.getMinIndex(['1', Number.NaN])).toBe(-1)
  expect(KroArrayUtils.getMaxIndex([])).toBe(-1)
})

test('indexOf matches a number with its text, but compares objects by identity', () => {
  expect(KroArrayUtils.indexOf(['3'], 3)).toBe(0)
  expect(KroArrayUtils.getIndex(['3'], 3)).toBe(-1)
  expect(KroArrayUtils.indexOf(['a,b', '[object Object]'], ['a', 'b'])).toBe(-1)
  expect(KroArrayUtils.indexOf([undefined], null)).toBe(0)
  expect(KroArrayUtils.indexOf(undefined, 1)).toBe(-1)
})

test.each([
  [undefined, undefined, true],
  [undefined, [], false],
  [[], [], true],
  [[1], ['1'], false],
  [[1], [1, 2], false],
  [[1, 'a'], [1, 'a'], true],
])('equals(%j, %j) is %j', (a, b, expected) => {
  expect(KroArrayUtils.equals(a, b)).toBe(expected)
})

test('a deep iteration visits every descendant, each before its children', () => {
  const { context } = testContext()
  const tree = (id: string, ...children: KroContainer[]) => {
    const container = new KroContainer(context, id)
    for (const child of children) container.addChild(child)
    return container
  }
  const root = tree('A', tree('B', tree('C', tree('D'))), tree('E', tree('F')))
  const walk = (deep: boolean) => {
    const iterator = new KroIterator(root._getChildren(), deep)
    const ids: (string | undefined)[] = []
    for (let node = iterator.getNext(); node; node = iterator.getNext()) ids.push(node.getId())
    return ids
  }
  expect(walk(true)).toEqual(['B', 'C', 'D', 'E', 'F'])
  expect(walk(false)).toEqual(['B', 'E'])
  expect(new KroIterator(undefined, true).getNext()).toBeUndefined()
})
