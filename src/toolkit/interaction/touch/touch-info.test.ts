import { expect, test } from 'vitest'
import { panDeltaOf, type TouchInfo, zoomDeltaOf } from './touch-info.ts'

/** A finger that started at x and moved by `way`; `dy` is its last vertical step. */
const finger = (x: number, way: [x: number, y: number], dy = 0) =>
  ({ origx: x, origy: 100, x: x + way[0], y: 100 + way[1], dx: way[0], dy }) as TouchInfo

const WIDTH = 400

test.each<[string, TouchInfo, TouchInfo, number | undefined]>([
  ['fingers that close', finger(100, [40, 0], -20), finger(200, [-40, 0]), -2],
  ['fingers that open', finger(100, [-40, 0], 20), finger(200, [40, 0]), 2],
  ['fingers that part upwards and downwards', finger(100, [0, -40], 20), finger(200, [0, 40]), undefined],
  ['fingers that go the same way', finger(100, [40, 0], 20), finger(200, [40, 20]), undefined],
  ['a finger that has hardly moved', finger(100, [3, 0], 20), finger(200, [-40, 0]), undefined],
  ['neighbouring diagonals', finger(100, [-40, -40], 20), finger(200, [40, -40]), 2],
])('%s zoom by %4$s', (_name, first, second, expected) => {
  expect(zoomDeltaOf(first, second, WIDTH)).toBe(expected)
})

test('two fingers pan only if their first movement was a scroll', () => {
  const [first, second] = [finger(100, [10, 0], 4), finger(200, [20, 4], 8)]
  expect(panDeltaOf([first, second], WIDTH)).toEqual({ deltaX: 15, deltaY: 6 })
  second.x = 100
  expect(panDeltaOf([first, second], WIDTH)).toEqual({ deltaX: 15, deltaY: 6 })
  expect(panDeltaOf([finger(100, [40, 0]), finger(200, [-40, 0])], WIDTH)).toBeUndefined()
  expect(panDeltaOf([finger(100, [10, 0], 4)], WIDTH)).toEqual({ deltaX: 10, deltaY: 4 })
  expect(panDeltaOf([], WIDTH)).toBeUndefined()
})
