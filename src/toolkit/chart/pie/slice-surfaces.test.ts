import { expect, test } from 'vitest'
import { frontPieces, frontSides } from './slice-surfaces.ts'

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
])('the outer wall of a slice from %s over %s degrees is visible at the front', (start, extent, pieces) => {
  expect(frontPieces(start, extent)).toEqual(pieces)
})

test.each([
  ['at the bottom', 260, 20, []],
  ['at the right', 10, 50, [10]],
  ['at the left', 120, 40, [160]],
  ['at the back', 45, 90, [45, 135]],
  ['all around', 90, 360, []],
])('a slice %s shows the sides that face the front', (_, start, extent, sides) => {
  expect(frontSides(start, extent)).toEqual(sides)
})
