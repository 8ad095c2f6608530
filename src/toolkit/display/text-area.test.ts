import { beforeEach, expect, test, vi } from 'vitest'
import { KroRectangle } from '../draw/values.ts'
import type { KroContext } from './context.ts'
import { testContext } from './test-back-end.ts'
import { KroTextArea } from './text-area.ts'
import { KroTextFormatted } from './text-formatted.ts'

let context: KroContext
let area: KroTextArea

beforeEach(() => {
  ;({ context } = testContext())
  area = new KroTextArea(context, 0, 0, 'area')
  context.getStage().addChild(area)
})

const shown = () => area.getTextString() as unknown

test.each([
  ['alpha beta gamma delta', 109, -1, ['alpha', 'beta', 'gamma', 'delta']],
  ['alpha beta gamma delta', 110, -1, ['alpha beta', 'gamma delta']],
  ['alpha beta gamma delta', 109, 2, ['alpha', 'beta...']],
  ['alpha\nbeta', 109, 2, ['alpha', 'beta']],
  ['alphabetical beta', 50, -1, ['alphabetical', 'beta']],
  ['alphabetical\nbeta', 50, -1, ['al...']],
  ['alpha\n\nbeta\n', 1e8, -1, ['alpha', '', 'beta', '']],
  ['Nordrhein-Westfalen', 120, -1, ['Nordrhein-', 'Westfalen']],
  ['about 5\u00a0kg', 80, -1, ['about', '5\u00a0kg']],
  ['an e-mail of 10-20 pages', 60, -1, ['an', 'e-mail', 'of', '10-20', 'pages']],
  // Text without spaces breaks between words. A number stays with what it counts, and a bracket with its content.
  ['東京都の売上高（2024年度）', 90, -1, ['東京都の売上高', '（2024年度）']],
  ['กรุงเทพมหานคร ภาคเหนือตอนบน', 90, -1, ['กรุงเทพมหานคร', 'ภาคเหนือ', 'ตอนบน']],
])('%j within %s pixels and %s lines', (text, width, lines, expected) => {
  area.setMaxLines(lines)
  area.setMaxWidth(width)
  area.setText(text)
  expect(shown()).toEqual(expected)
  expect([area.getNumLines(), area.getText()]).toEqual([expected.length, text])
  expect(area.isTruncated()).toBe(expected.at(-1)!.endsWith('...'))
})

test('wrapping a long text measures only a part of it at a time', () => {
  const measureText = vi.spyOn(area._impl, 'measureText')
  area.setMaxWidth(300)
  area.setText('word '.repeat(20_000))
  expect(area.getNumLines()).toBe(Math.ceil(20_000 / 6))
  const measured = measureText.mock.calls.reduce((sum, [text]) => sum + text.length, 0)
  expect(measured).toBeLessThan(2_000_000)
})

test('a text is cut where the next line would exceed the maximum height', () => {
  area.setMaxHeight(30)
  area.setMaxWidth(1e8)
  area.setText('a\nb\nc')
  expect(shown()).toEqual(['a', 'b...'])
  area.setText('a\nb')
  expect(shown()).toEqual(['a', 'b'])
})

test('the back end gets a box for each line, and an empty line is as high as a letter', () => {
  const setText = vi.spyOn(area._impl, 'setText')
  area.setMaxWidth(1e8)
  area.setText('alpha\n')
  const bounds = [new KroRectangle(0, 0, 50, 12), new KroRectangle(0, 0, 0, 12)]
  expect(setText.mock.calls).toEqual([[['alpha', ''], bounds]])
  expect([area._getMaxTextWidth(), area._getMaxTextHeight()]).toEqual([50, 12])
})

test('the maximum width applies to new texts too, and changing it wraps the text again', () => {
  area.setMaxWidth(60)
  area.setText('a b')
  area.setText('alpha beta')
  expect(shown()).toEqual(['alpha', 'beta'])
  area.setMaxLines(1)
  area.setMaxWidth(60)
  expect([shown(), area.isTruncated()]).toEqual([['alp...'], true])
  area.setMaxWidth(110)
  expect([shown(), area.isTruncated()]).toEqual([['alpha beta'], false])
})

test('without a maximum width a text is one line, and it can be cleared', () => {
  area.setText('alpha\nbeta')
  expect([shown(), area.getNumLines()]).toEqual(['alpha\nbeta', 1])
  area.setMaxWidth(100)
  area.setText('')
  expect([shown(), area.getNumLines()]).toEqual(['', 1])
})

test('without word wrap the only line is cut', () => {
  area.setWordWrap(false)
  area.setMaxWidth(60)
  area.setText('alpha beta')
  expect(shown()).toBe('alp...')
})

test('the indentation of a formatted text counts as width', () => {
  const formatted = new KroTextFormatted(context, 5, 0)
  context.getStage().addChild(formatted)
  const getDimensions = vi.spyOn(formatted.getImpl(), 'getDimensions')
  getDimensions.mockReturnValue(new KroRectangle(25, 0, 50, 12))
  expect(formatted.GetDimsForCaching()).toEqual(new KroRectangle(5, 0, 70, 12))
  getDimensions.mockReturnValue(new KroRectangle(5, 0, 50, 12))
  expect(formatted.GetDimsForCaching()).toEqual(new KroRectangle(5, 0, 50, 12))
})
