import { expect, test } from 'vitest'
import { KroPoint, KroRectangle } from '#toolkit'
import { testContext } from '../../display/test-back-end.ts'
import { KroDataCursorHorizontal, KroDataCursorVertical } from './data-cursor.ts'

/** Renders a cursor for a plot area of 300 by 200 at 50, 40 in a chart of 400 by 300. The default text is 50 by 12. */
function cursorAt(
  Cursor: typeof KroDataCursorVertical | typeof KroDataCursorHorizontal,
  x: number,
  y: number,
  text = '12345',
) {
  const { context } = testContext()
  const cursor = new Cursor(context)
  context.getStage().addChild(cursor)
  cursor.setBounds(new KroRectangle(50, 40, 300, 200))
  cursor.setDataCursorBounds(new KroRectangle(0, 0, 400, 300))
  cursor.setCurrentPoint(new KroPoint(x, y))
  cursor.setText(text)
  cursor.setBorderColor('#003366')
  cursor.Render()
  const { _box: box } = cursor
  const { x: left, y: top, w, h } = cursor.getCursorLineBounds()
  return { box: [box.getX(), box.getY(), box.getWidth(), box.getHeight()], line: [left, top, w, h] }
}

test('the box is at the top of the plot area, and the line runs from it to the bottom', () => {
  expect(cursorAt(KroDataCursorVertical, 200, 100)).toEqual({
    box: [172, 26, 56, 18],
    line: [199, 45, 2, 195],
  })
})

test('the box stays inside the chart while the line stays at the pointer', () => {
  expect(cursorAt(KroDataCursorVertical, 20, 100)).toMatchObject({
    box: [6, 26, 56, 18],
    line: [19, 45, 2, 195],
  })
  expect(cursorAt(KroDataCursorVertical, 395, 100).box).toEqual([338, 26, 56, 18])
})

test.each([KroDataCursorVertical, KroDataCursorHorizontal])(
  'long text wraps to stay inside the chart',
  Cursor => {
    const { box } = cursorAt(Cursor, 380, 290, `Series: ${'Long names '.repeat(8)}\nValue: 5`)
    const [left, top, width, height] = box as [number, number, number, number]
    expect(Math.min(left, top)).toBeGreaterThan(5)
    expect(left + width).toBeLessThan(395)
    expect(top + height).toBeLessThan(295)
    expect(height).toBeGreaterThan(3 * 12)
  },
)

test('for horizontal bars, the box is at the right end of the line', () => {
  expect(cursorAt(KroDataCursorHorizontal, 200, 100)).toEqual({
    box: [309, 91, 56, 18],
    line: [50, 99, 258, 2],
  })
})
