import { expect, test } from 'vitest'
import { ConverterException } from './converter-exception.ts'
import { NumberConverter, type NumberSettings } from './number-converter.ts'

const MONEY: NumberSettings = { type: 'currency', currencyCode: 'EUR' }

test.each<[locale: string, settings: NumberSettings, value: number, text: string]>([
  ['en-US', {}, 1234.5678, '1,234.568'],
  ['de-DE', MONEY, -1234.5, '-1.234,50 €'],
  ['de-DE', MONEY, 0.3 - 0.2 - 0.1, '0,00 €'],
  ['en-US', { ...MONEY, currencySymbol: 'Euro ' }, 12, 'Euro 12.00'],
  ['en-US', { type: 'currency' }, 12, '12.00'],
  ['en-US', { type: 'percent' }, 0.256, '26%'],
  ['en-US', { groupingUsed: false, minIntegerDigits: 6 }, 1234, '001234'],
  ['en-US', { minFractionDigits: 2, maxFractionDigits: 0 }, 1.5, '1.50'],
])('%s with %o writes %d as "%s"', (locale, settings, value, text) => {
  expect(new NumberConverter(settings, locale).getAsString(value).replace(/\s/g, ' ')).toBe(text)
})

test.each<[locale: string, settings: NumberSettings, text: string, value: number | null]>([
  ['de-DE', {}, '1.234,5', 1234.5],
  ['de-DE', MONEY, '1234,50 EUR', 1234.5],
  ['fr-FR', MONEY, '-1 234,50 €', -1234.5],
  ['fr-FR', { ...MONEY, currencySymbol: 'Euro ' }, '1 234,50 Euro', 1234.5],
  ['de-CH', {}, "1'234.5", 1234.5],
  ['en-IN', {}, '12,34,567', 1234567],
  ['ar-EG', {}, '١٬٢٣٤٫٥', 1234.5],
  ['ar-EG', {}, '1234.5', 1234.5],
  ['en-US', { type: 'percent' }, '12.5%', 0.125],
  ['en-US', { type: 'percent' }, '12.5', 0.125],
  ['en-US', { groupingUsed: false }, '1,234', 1234],
  ['en-US', {}, '\u22125', -5],
  ['sv-SE', {}, '\u20135', -5],
  ['ja-JP', {}, '－１，２３４．５', -1234.5],
  ['ja-JP', {}, '一二三', 123],
  ['en-US', {}, '  ', null],
])('%s with %o reads "%s" as %d', (locale, settings, text, value) => {
  expect(new NumberConverter(settings, locale).getAsObject(text)).toBe(value)
})

test.each<[locale: string, settings: NumberSettings, text: string]>([
  ['en-US', {}, '12x'],
  ['en-US', {}, '1.234,5'],
  ['en-US', {}, '1,23'],
  ['en-US', {}, '1.2.3'],
  ['en-US', {}, '1 2'],
  ['en-US', {}, '12%'],
  ['en-US', {}, '-'],
  ['en-US', { type: 'percent' }, '%'],
  ['de-DE', {}, '1.5'],
  ['de-DE', {}, '.5'],
  ['en-US', { maxFractionDigits: 0 }, '1.5'],
  ['en-US', { maxIntegerDigits: 3 }, '1234'],
  ['en-US', {}, '1234567890123456789'],
])('%s with %o refuses "%s"', (locale, settings, text) => {
  expect(() => new NumberConverter(settings, locale).getAsObject(text)).toThrow(ConverterException)
})

test('the error message names the field and gives an example', () => {
  const converter = new NumberConverter({ ...MONEY, maxIntegerDigits: 3 }, 'en-US')
  expect(() => converter.getAsObject('abc', 'Price')).toThrow(
    expect.objectContaining({
      severity: 'error',
      detail: 'Price: "abc" is not a valid number. Example: €234.50',
    }),
  )
})
