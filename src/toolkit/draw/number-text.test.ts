import { expect, test } from 'vitest'
import { KroNumberText } from './number-text.ts'

test.each([
  [[12345.6], ['€12,345.60'], ['€12,346', '€12.3K', '€12K']],
  [[6_000_000], ['6.000.000,00 €'], ['6,000,000 €', '6M €']],
  [[0.15], ['15.00 %'], ['15 %']],
  [[-1500], ['-1,500'], ['-1.5K']],
  [[0], ['0.00'], ['0']],
  [[98.6], ['98.6'], ['99']],
  [[1234], ['١٬٢٣٤'], ['1.2K']],
  [[15], ['15.00 %'], ['15 %']],
  // The number may already be scaled.
  [[1_500_000], ['1.500M'], ['1.5M']],
  [[4000], ['4.000K'], ['4,000', '4K']],
  [[0, 10], ['0.000K', '0.010K'], ['0 10']],
  // Ticks stay exact, and distinct.
  [[0, 500_000, 1_000_000], ['0', '500,000', '1,000,000'], ['0 0.5M 1.0M']],
  [[12_000_000, 12_250_000], ['12,000,000', '12,250,000'], ['12.00M 12.25M']],
  // A text that says anything other than its number is not shortened.
  [[3], ['3 of 10'], []],
  [[3], ['Level 7'], []],
  [[3], ['three'], []],
  [[-400], ['0.000M'], []],
])('%j, shown as %j, can be shortened', (values, texts, shorter) => {
  expect(KroNumberText.shorten(values, texts).map(form => form.join(' '))).toEqual(shorter)
})

test('a number that rounds to 0 has no minus sign', () => {
  expect([KroNumberText.write(-0.001, 2), KroNumberText.write(1234.5, 1)]).toEqual(['0.00', '1,234.5'])
})

test.each([
  ['2 €', 1.5, false],
  ['2 €', 2, true],
  ['33.3', 100 / 3, true],
  ['15 %', 0.15, true],
  ['15 %', 0.154, false],
  ['1,235', 1234.6, true],
  ['low', 3, true],
])('%j is right for %s: %s', (text, value, isRight) => {
  expect(KroNumberText.isRight(text, value, value / 300)).toBe(isRight)
})

test.each([
  [0.1 + 0.2, '0.3'],
  [1 / 3, '0.333'],
  [0.000_123_45, '0.000123'],
  [1_234_567.89, '1,234,567.89'],
  [0, '0'],
])('%s is formatted as %s', (value, text) => expect(KroNumberText.writePlain(value)).toBe(text))

test.each([
  [60, '12,346', 1],
  [48, '12,346', 0.8],
  [44, '12.3K', 0.88],
  [24, '12K', 0.8],
  [20, undefined, undefined],
])('in a space of %d a number is shown in full, smaller, shorter or not at all', (room, text, scale) => {
  const forms = KroNumberText.formsOf(12_346, '12,346', 20_000)
  expect(KroNumberText.fit(forms, form => room / (10 * form.length))).toEqual(text && { text, scale })
})

test('a number on a short range keeps its significant digits', () => {
  expect([...KroNumberText.formsOf(98.6, '98.60', 7)]).toEqual(['98.60', '98.6'])
  expect([...KroNumberText.formsOf(0.986, '98.600 %', 0.01)]).toEqual(['98.600 %', '98.6 %'])
})
