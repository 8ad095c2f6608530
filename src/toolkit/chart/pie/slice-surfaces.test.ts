import { expect, test } from 'vitest'
import { frontPieces, sortWalls } from './slice-surfaces.ts'

test.each([
  [90, 360, [[180, 360]]],
  [150, 60, [[180, 210]]],
  [300, 100, [[300, 360]]],
  [10, 100, []],
  [
    350,
    300,
    [
      [350, 360],
      [540, 650],
    ],
  ],
])('of a slice from %s over %s degrees the outer wall is seen in front', (start, extent, pieces) => {
  expect(frontPieces(start, extent)).toEqual(pieces)
})

test.each([
  ['at the bottom', 260, 20, 'left right crust'],
  ['at the right', 10, 50, 'left crust right'],
  ['at the left', 120, 40, 'right crust left'],
])('the walls of a slice %s are drawn from back to front', (_, start, extent, order) => {
  const walls = { left: ['left'], right: ['right'], crust: ['crust'] }
  expect(sortWalls(walls, start, extent).join(' ')).toBe(order)
})
