import { expect, test, vi } from 'vitest'
import { readLabelText, writeAlike } from './label-text.ts'
import { KroPieInfo, LabelPosition, LabelType } from './pie-info.ts'
import { KroSliceInfo } from './slice-info.ts'

function textOf(
  type: LabelType,
  value: number,
  total: number,
  text?: string,
  pie = new KroPieInfo(),
): string {
  const slice = new KroSliceInfo()
  slice.setValue(value)
  slice.setText(text)
  pie.setLabelType(type)
  return readLabelText(pie, slice, total).whole
}

test.each([
  [25, 100, '25.00%'],
  [1, 1, '100.0%'],
  [5, 100, '5.000%'],
  [1, 3, '33.33%'],
  [2, 3, '66.66%'],
  [29, 100, '29.00%'],
  [1, 10_000_000_001, '0.000%'],
  [0, 0, '0.000%'],
])('%s of %s is %s', (value, total, expected) => {
  expect(textOf(LabelType.PERCENT, value, total)).toBe(expected)
})

test.each([
  [LabelType.VALUE, 'Tea', '25'],
  [LabelType.TEXT, 'Tea', 'Tea'],
  [LabelType.TEXT, undefined, ''],
  [LabelType.TEXT_PERCENT, 'Tea', 'Tea, 25.00%'],
  [LabelType.TEXT_PERCENT, undefined, '25.00%'],
  [LabelType.TEXT_VALUE, 'Tea', 'Tea, 25'],
  [LabelType.CUSTOM, undefined, '?'],
  [LabelType.UNSPEC, 'Tea', '25.00%'],
])('a label of type %s for %s says %j', (type, text, expected) => {
  expect(textOf(type, 25, 100, text)).toBe(expected)
  const without = new KroPieInfo()
  without.setLabelPosition(LabelPosition.NONE)
  expect(textOf(type, 25, 100, text, without)).toBe('')
})

test('a converter gets shares as fractions, and is ignored if it is incomplete', () => {
  const pie = new KroPieInfo()
  const getAsString = vi.fn(value => `<${value}>`)
  pie.setConverter({ getAsString, getAsObject: vi.fn() })
  expect(textOf(LabelType.PERCENT, 25, 100, '', pie)).toBe('<0.25>')
  expect(textOf(LabelType.VALUE, 25, 100, '', pie)).toBe('<25>')
  pie.setConverter({ getAsString } as any)
  expect(textOf(LabelType.VALUE, 25, 100, '', pie)).toBe('25')
})

test('a label offers shorter numbers if it has one', () => {
  const slice = new KroSliceInfo()
  slice.setValue(0.1 + 0.2)
  slice.setText('Tea')
  const pie = new KroPieInfo()
  pie.setLabelType(LabelType.TEXT_VALUE)
  expect(readLabelText(pie, slice, 1)).toMatchObject({ whole: 'Tea, 0.3', words: 'Tea' })
  pie.setLabelType(LabelType.TEXT_PERCENT)
  expect(readLabelText(pie, slice, 0.9).shorten()).toEqual(['Tea, 33.3%', 'Tea, 33%'])
  // The full number is truncated to 4.248%, the shorter ones are rounded.
  expect(readLabelText(pie, slice, 7.0612).shorten()).toEqual(['Tea, 4.25%', 'Tea, 4.2%'])
  pie.setLabelType(LabelType.TEXT)
  expect(readLabelText(pie, slice, 1).shorten()).toEqual([])
})

test.each([
  [
    'a tiny one does not become 0',
    [62.4, 24.1, 9.8, 0.24],
    ['62.4% 24.1% 9.8% 0.2%', '62% 24% 10% 0.2%'],
    '62%',
  ],
  ['one that has another beside it does not become 100%', [99.96, 0.04], [], undefined],
])('shares are rounded alike, except that %s', (_, shares, forms, shortest) => {
  const pie = new KroPieInfo()
  pie.setLabelType(LabelType.PERCENT)
  const labels = shares.map(value => {
    const slice = new KroSliceInfo()
    slice.setValue(value)
    return readLabelText(pie, slice, 100)
  })
  expect(writeAlike(labels).map(form => labels.map(label => form.get(label)!.whole).join(' '))).toEqual(forms)
  expect(labels[0]!.shorten().at(-1)).toBe(shortest)
})
