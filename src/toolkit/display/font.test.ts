import { expect, test } from 'vitest'
import type { KroSolidFill } from '../draw/fills.ts'
import { KroFont, KroTextUtils } from './font.ts'
import { testContext } from './test-back-end.ts'
import { KroText } from './text.ts'

test('a font is 12 pixels, black and plain by default', () => {
  expect({ ...new KroFont() }).toEqual({ ...new KroFont(12, '#000000', 1, undefined, false, false, false) })
  for (const size of [null, Number.NaN]) expect(new KroFont(size as number).size).toBe(12)
  expect(new KroFont(0).size).toBe(0)
})

test('applying a font sets the style of a text, and the colour as its fill', () => {
  const text = new KroText(testContext().context, 'abc')
  const font = new KroFont(11, 'red', 0.5, 'Arial', true)
  KroTextUtils.applyFont(text, font)
  const fill = text.getFill() as KroSolidFill
  expect([fill.getColor(), fill.getAlpha()]).toEqual(['red', 0.5])
  expect(String(text.getCSSStyle())).toBe('font-family:Arial; font-size:11; font-weight:bold; ')
  expect(font.getCSSStyle().getStyle('color')).toBe('red')
})

test.each([
  ['one\n\ntwo', 'one\ntwo'],
  ['one<br>two<br>three', 'one\ntwo\nthree'],
  ['\n\n', ''],
  [undefined, ''],
])('%j has the lines %j', (tooltip, lines) => {
  expect(KroTextUtils.formatTextString(tooltip)).toBe(lines)
})
