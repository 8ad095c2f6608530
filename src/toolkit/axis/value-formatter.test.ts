import { expect, test } from 'vitest'
import { KroChartBundle, KroLinearScaleAxisValueFormatter } from './index.ts'

test.each([
  [0, 1e4, 1000, 'thousand', [0, 1000, 1e4], '0K 1K 10K'],
  [0, 100, 10, 'thousand', [0, 10, 100], '0.00K 0.01K 0.10K'],
  [0, 2.5e6, 5e5, 'auto', [1e6, 1.5e6], '1.0M 1.5M'],
  [0, 9e5, 1.5e5, 'million', [1.5e5, 1.05e6], '0.15M 1.05M'],
  [500, 9500, 1000, 'thousand', [500, 1500], '0.5K 1.5K'],
  [0, 800, 200, undefined, [400], '400'],
  [-2e16, 0, 1e16, 'auto', [-1e16], '-10Q'],
  [0, 1, 0.25, 'none', [0.75, -0.001], '0.75 0.00'],
  [0, 100, null, 'thousand', [50], '0.050K'],
] as const)('from %s to %s by %s, scale %s: %j', (min, max, step, scale, values, texts) => {
  const formatter = new KroLinearScaleAxisValueFormatter(new KroChartBundle(), min, max, step, scale)
  expect(values.map(value => formatter.format(value)).join(' ')).toBe(texts)
})

test('without auto-precision a value keeps its digits, and other values are returned unchanged', () => {
  const format = (scale: string, value: unknown) =>
    new KroLinearScaleAxisValueFormatter(new KroChartBundle(), 0, 10, 1, scale, 'off').format(value)
  expect(format('thousand', 1500)).toBe('1.5K')
  expect(format('none', 1500)).toBe('1,500')
  expect(format('none', '')).toBe('')
})
