import { expect, test } from 'vitest'
import { layoutSlices, orderForRendering } from './pie-layout.ts'

test.each([
  ['clockwise from noon', [25, 50, 25], 90, [0, 90, 180, 180, 90, 90]],
  ['a whole', [7], 90, [90, 360]],
  ['nothing at all', [0, 0], 90, [90, 0, 90, 0]],
  ['from another place', [1, 1], -30, [150, 180, 330, 180]],
])('slices lie %s', (_, values, anchor, angles) => {
  expect(layoutSlices(values, anchor).flatMap(({ start, extent }) => [start, extent])).toEqual(angles)
})

test.each([
  ['the largest lies below', [25, 50, 25], 90, [0, 2, 1]],
  ['halves', [1, 1], 90, [0, 1]],
  ['a whole', [7], 90, [0]],
  ['nothing at all', [0, 0, 0], 90, [0, 1, 2]],
  ['down the right side, then down the left', [1, 1, 1, 1, 1, 1, 1], 90, [0, 1, 2, 6, 5, 4, 3]],
  ['the first lies below', [4, 1, 1, 1], 300, [1, 2, 3, 0]],
])('slices are drawn from back to front: %s', (_, values, anchor, order) => {
  expect(orderForRendering(layoutSlices(values, anchor))).toEqual(order)
})
