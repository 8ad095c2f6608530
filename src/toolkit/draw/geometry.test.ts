import { expect, test } from 'vitest'
import { KroGeomUtils, KroLineUtils } from './geometry.ts'
import { KroPoint, KroRectangle } from './values.ts'

test.each([
  [-3, 10, 8, 0],
  [90, 90, -15, -15],
  [10, 10, 0, 0],
])('a box of 20 at %s, %s moves by %s, %s', (x, y, offsetX, offsetY) => {
  const container = new KroRectangle(50, 50, 100, 100)
  expect(KroGeomUtils.GetOffsetValues(new KroRectangle(x, y, 20, 20), container, 5)).toEqual({
    offsetX,
    offsetY,
  })
})

test('padding', () => {
  const box = new KroRectangle(10, 10, 20, 20)
  expect(KroGeomUtils.getSpecificPaddedRectangle(box, 1, 2, 3, 4)).toEqual(new KroRectangle(7, 9, 27, 23))
  expect(KroGeomUtils.getPaddedRectangle(box, -1)).toEqual(new KroRectangle(11, 11, 18, 18))
})

test.each([
  [
    [0, 0, 10, 10, 10, 0, 0, 10],
    [5, 5],
  ],
  [[0, 0, 10, 0, 10, 5, 0, 5], undefined],
  [
    [3, 0, 3, 9, 9, 9, 0, 0],
    [3, 3],
  ],
  [
    [0, 0, 9, 9, 3, 9, 3, 0],
    [3, 3],
  ],
  [[3, 0, 3, 9, 4, 9, 4, 0], undefined],
])('the lines %j intersect at %j', ([x1, y1, x2, y2, x3, y3, x4, y4], meeting) => {
  const points = [
    new KroPoint(x1, y1),
    new KroPoint(x2, y2),
    new KroPoint(x3, y3),
    new KroPoint(x4, y4),
  ] as const
  const target = new KroPoint()
  const found = KroLineUtils.intersect2Lines(...points, target)
  expect(found && [found.x, found.y]).toEqual(meeting)
  if (found) expect(found).toBe(target)
})
