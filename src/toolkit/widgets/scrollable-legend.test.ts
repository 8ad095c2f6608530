import { beforeEach, expect, test } from 'vitest'
import { testContext } from '../display/test-back-end.ts'
import { KroRectangle } from '../draw/values.ts'
import { KroHandle } from './handle.ts'
import { KroScrollableLegend } from './scrollable-legend.ts'

let handle: KroHandle
let legend: KroScrollableLegend

/** The legend is 100 pixels high, 68 of them between the buttons, and has ten items of 20 pixels. */
beforeEach(() => {
  const { context } = testContext()
  handle = new KroHandle(context, 'handle', [0, 0, 80, 100], new KroRectangle(0, 0, 80, 100), 'clip')
  legend = new KroScrollableLegend(context, 0, 0, 80, 100, 200, handle, 10)
})

const click = (button: KroScrollableLegend['_top']['button']) =>
  button.FireListener({ type: 'click', preventDefault() {} } as { type: string })
const disabled = () => [legend.isTopScrollerDisabled(), legend.isBottomScrollerDisabled()]

test('each click scrolls by one item, but never past the end', () => {
  expect([handle.getY(), disabled()]).toEqual([16, [true, false]])
  const offsets = Array.from({ length: 8 }, () => {
    click(legend._bottom.button)
    return handle.getY()
  })
  expect(offsets).toEqual([-4, -24, -44, -64, -84, -104, -116, -116])
  expect(disabled()).toEqual([false, true])
  click(legend._top.button)
  expect([handle.getY(), disabled()]).toEqual([-96, [false, false]])
})

test.each([
  [16, 9, -116],
  [16, 4, -16],
  [16, 3, 16],
  [16, 2, 16],
  [-116, 0, 16],
  [-116, 5, -84],
  [-116, -1, -116],
])('from %s, item %s scrolls into view at %s', (from, index, to) => {
  legend.scrollLegend(from - handle.getY())
  legend.scrollIntoView(index)
  expect(handle.getY()).toBe(to)
})

test('the window of the handle does not move with the items', () => {
  const around = [...handle.getBoundingPoints()!]
  legend.scrollLegend(-40)
  expect(handle.getClipRect()).toMatchObject({ x: 0, y: 16, w: 80, h: 68 })
  expect(handle.getBoundingPoints()).toEqual([0, around[1]! - 40, 80, around[3]! - 40])
  expect(handle.getTranslateY()).toBe(-24)
  handle.setClipRect(new KroRectangle(10, 20, -5, -8))
  expect(handle.getClipRect()).toMatchObject({ x: 5, y: 12, w: 5, h: 8 })
})
