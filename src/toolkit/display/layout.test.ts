import { afterEach, expect, test, vi } from 'vitest'
import { KroAgent } from '../browser/agent.ts'
import { KroRectangle } from '../draw/values.ts'
import { KroLayoutUtils } from './layout.ts'
import { KroRect } from './shapes.ts'
import { testContext } from './test-back-end.ts'
import { KroText } from './text.ts'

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
])('aligns texts in a page from right to left: %s', (isR2L, positions) => {
  vi.spyOn(KroAgent.getAgent(), 'isRightToLeft').mockReturnValue(isR2L)
  for (const [align, x] of Object.entries(positions)) {
    const text = new KroText(context, 'abc', 0, 0, 't')
    KroLayoutUtils.align(new KroRectangle(10, 0, 100, 20), align, text, 10)
    expect([align, text.getX()]).toEqual([align, x])
    KroLayoutUtils.alignTextStart(text)
    expect(calls.at(-1)).toBe(isR2L ? 't.alignEnd()' : 't.alignStart()')
  }
})
