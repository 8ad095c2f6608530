import { expect, test } from 'vitest'
import { type KroDisplayable, KroPoint, KroRectangle } from '#toolkit'
import { getClosestMatch, type Match, type Neighbours } from './closest-item.ts'

/** Creates the match of a data item. The box is x, y, width and height. */
const item = (sidx: number, gidx: number, ...box: [number, number, number, number]): Match => ({
  obj: {} as KroDisplayable,
  matchRegion: new KroRectangle(...box),
  sidx,
  gidx,
})

function find(matches: Match[], x: number, y: number, neighbours: Neighbours, isHorizontal = false) {
  const match = getClosestMatch(matches, new KroPoint(x, y), isHorizontal, neighbours)
  return match && [match.sidx, match.gidx]
}

test('among bars side by side the nearest wins, in a stack the one level with the pointer', () => {
  const clustered = [item(0, 0, 0, 50, 20, 50), item(1, 0, 20, 20, 20, 80), item(0, 1, 60, 80, 20, 20)]
  expect(find(clustered, 46, 90, 'span')).toEqual([1, 0])
  expect(find(clustered, 55, 0, 'span')).toEqual([0, 1])
  const stacked = [item(0, 0, 0, 60, 20, 40), item(1, 0, 0, 20, 20, 40)]
  expect(find(stacked, 90, 30, 'span')).toEqual([1, 0])
})

test('on lines, the nearest point of the nearest group wins, and the first series when two are equally near', () => {
  const points = [
    item(0, 0, 0, 10, 8, 8),
    item(0, 1, 50, 40, 8, 8),
    item(1, 0, 0, 30, 8, 8),
    item(1, 1, 50, 60, 8, 8),
  ]
  expect(find(points, 20, 36, 'group')).toEqual([1, 0])
  expect(find(points, 20, 24, 'group')).toEqual([0, 0])
})

test('without groups, the horizontally nearest point wins', () => {
  const points = [item(0, 0, 10, 90, 8, 8), item(0, 1, 18, 10, 8, 8)]
  expect(find(points, 13, 14, 'none')).toEqual([0, 0])
})

test('horizontal bars are compared vertically, and an empty chart has no match', () => {
  const bars = [item(0, 0, 0, 0, 90, 20), item(0, 1, 0, 40, 10, 20)]
  expect(find(bars, 80, 42, 'span', true)).toEqual([0, 1])
  expect(find([], 0, 0, 'span')).toBeUndefined()
})
