import { afterEach, expect, test, vi } from 'vitest'
import { KroBundle } from './bundle.ts'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['Group {0}', 3, 'Group 3'],
  ['Group {0}', 0, 'Group 0'],
  ['Group {0}', null, 'Group {0}'],
  ['{1} of {0}{0}', ['a', 12.5], '12.5 of aa'],
  ['{0} {x} {}', '{0} $&', '{0} $& {x} {}'],
])('%j with %j is %j', (pattern, replacements, text) => {
  expect(new KroBundle().getTranslatedString(pattern, replacements)).toBe(text)
})

test('a text from the loaded catalog replaces the default text', () => {
  const read = (key: string) => new KroBundle().getRBString('Series: {0}', 'Sales', key)
  expect(read('KroChartBundle.LABEL_SERIES')).toBe('Series: Sales')
  vi.stubGlobal('KroChartBundle_RB', { 'KroChartBundle.LABEL_SERIES': 'Reihe: {0}' })
  expect(read('KroChartBundle.LABEL_SERIES')).toBe('Reihe: Sales')
  expect(read('toString')).toBe('Series: Sales')
})
