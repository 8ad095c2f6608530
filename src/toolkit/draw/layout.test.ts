import { afterEach, expect, test, vi } from 'vitest'
import { KroAgent } from '../browser/agent.ts'
import { KroRect } from '../display/shapes.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroText } from '../display/text.ts'
import { KroGeomUtils, KroLayoutUtils, KroLineUtils } from './layout.ts'
import { KroPoint, KroRectangle } from './values.ts'

const { context, calls } = testContext()

afterEach(() => {
  vi.restoreAllMocks()
})

test.each([
  ['top', 100, 20, 5, [150, 0], [0, 25, 400, 275]],
  ['bottom', 100, 20, 5, [150, 280], [0, 0, 400, 275]],
  ['left', 50, 300, 10, [0, 0], [60, 0, 340, 300]],
  ['right', 50, 300, 10, [350, 0], [0, 0, 340, 300]],
  ['left', 0, 300, 8, [0, 0], [0, 0, 400, 300]],
  ['elsewhere', 50, 300, 8, [0, 0], [0, 0, 400, 300]],
])('at the %s, %s by %s with a gap of %s', (side, w, h, gap, [x, y], [left, top, width, height]) => {
  const space = new KroRectangle(0, 0, 400, 300)
  const part = new KroRect(context)
  KroLayoutUtils.position(space, side, part, w, h, gap)
  expect([part.getTranslateX(), part.getTranslateY()]).toEqual([x, y])
  expect(space).toEqual(new KroRectangle(left, top, width, height))
})

test.each([
  [false, { start: 10, left: 10, center: 55, end: 100, right: 100, elsewhere: 0 }],
  [true, { start: 100, left: 10, center: 55, end: 10, right: 100, elsewhere: 0 }],
])('texts in a page from right to left: %s', (isR2L, positions) => {
  vi.spyOn(KroAgent.getAgent(), 'isRightToLeft').mockReturnValue(isR2L)
  for (const [align, x] of Object.entries(positions)) {
    const text = new KroText(context, 'abc', 0, 0, 't')
    KroLayoutUtils.align(new KroRectangle(10, 0, 100, 20), align, text, 10)
    expect([align, text.getX()]).toEqual([align, x])
    KroLayoutUtils.alignTextStart(text)
    expect(calls.at(-1)).toBe(isR2L ? 't.alignEnd()' : 't.alignStart()')
  }
})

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
])('the lines %j meet in %j', ([x1, y1, x2, y2, x3, y3, x4, y4], meeting) => {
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
