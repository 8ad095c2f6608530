import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ConverterException } from './converter-exception.ts'
import { datePattern, timePattern } from './date-patterns.ts'
import { DateTimeConverter } from './date-time-converter.ts'

beforeEach(() => {
  vi.stubEnv('TZ', 'Europe/Helsinki')
  vi.useFakeTimers({ now: new Date(2024, 5, 15, 12) })
})
afterEach(() => {
  vi.unstubAllEnvs()
  vi.useRealTimers()
})

test.each([
  ['en-US', 'M/d/yy', 'h:mm a'],
  ['en-GB', 'dd/MM/yyyy', 'HH:mm'],
  ['de-DE', 'dd.MM.yy', 'HH:mm'],
  ['fr-CA', 'yyyy-MM-dd', "HH' h 'mm"],
])('%s writes short dates as %s and times as %s', (locale, date, time) => {
  expect([datePattern('short', locale), timePattern('short', locale).replace(/a+/, 'a')]).toEqual([
    date,
    time,
  ])
})

test('reads back what it has written, in every locale and style', () => {
  const dates = [new Date(2024, 1, 29, 0, 5), new Date(2024, 11, 31, 12), new Date(1999, 4, 5, 23, 59)]
  const locales = ['ar-EG', 'bg', 'ca', 'cs', 'de', 'en-US', 'es-MX', 'fi', 'fr-CA', 'he', 'hi', 'hu', 'ja']
  for (const locale of [...locales, 'ko', 'lt', 'pl', 'pt-BR', 'ru', 'th', 'tr', 'vi', 'zh-CN', 'zh-TW']) {
    for (const style of ['full', 'long', 'medium', 'short'] as const) {
      const converter = new DateTimeConverter(
        `${datePattern(style, locale)} ${timePattern(style, locale)}`,
        locale,
      )
      expect(dates.map(date => converter.getAsObject(converter.getAsString(date)))).toEqual(dates)
    }
  }
})

test('writes a year in full if two digits would mean another one', () => {
  const converter = new DateTimeConverter('d/M/yy', 'en-GB', true)
  const dates = [new Date(1944, 1, 28), new Date(1943, 1, 28), new Date(2044, 1, 28)]
  const texts = dates.map(date => converter.getAsString(date))
  expect(texts).toEqual(['28/2/44', '28/2/1943', '28/2/2044'])
  expect(texts.map(text => converter.getAsObject(text))).toEqual(dates)
})

test('names the same month and weekday after the user has travelled west', () => {
  vi.stubEnv('TZ', 'Pacific/Honolulu')
  const date = new Date(2024, 2, 5)
  expect(new DateTimeConverter('EEEE, d MMMM', 'en-US').getAsString(date)).toBe('Tuesday, 5 March')
})

test.each([
  ['yyyy-MM-dd', '2024-2-29', '2024-02-29T00:00'],
  ['yyyyMMdd', '20240229', '2024-02-29T00:00'],
  ['dd/MM/yyyy', '05/03/24', '2024-03-05T00:00'],
  ['dd/MM/yy', '05/03/2024', '2024-03-05T00:00'],
  ['dd/MM/yy', '05/03/43', '2043-03-05T00:00'],
  ['dd/MM/yy', '05/03/44', '1944-03-05T00:00'],
  ["h 'o''clock' a", "12 O'CLOCK am", '2024-06-15T00:00'],
  ['h:mm a', '12:30 PM', '2024-06-15T12:30'],
  ['MMMM d', 'march 5', '2024-03-05T00:00'],
  ['d', '5', '2024-06-05T00:00'],
  ['EEE, MMM d, yyyy', 'Mon, Mar 5, 2024', '2024-03-05T00:00'],
  ['d.M.yyyy HH:mm:ss.SSS', '5.3.2024 09:05:03.007', '2024-03-05T09:05:03.007'],
  ['d.M.yyyy HH:mm z', '5.3.2024 09:00 GMT-5', '2024-03-05T16:00'],
  ['d.M.yyyy HH:mm Z', '5.3.2024 09:00 +0530', '2024-03-05T05:30'],
  ['d.M.yyyy HH:mm zzzz', '5.3.2024 09:00 Eastern European Summer Time', '2024-03-05T09:00'],
  ['d.M.yyyy', '  ', null],
])('%s reads "%s"', (pattern, text, date) => {
  expect(new DateTimeConverter(pattern, 'en-US').getAsObject(text)).toEqual(date && new Date(date))
})

test.each([
  ['M/d/yyyy', '2/30/2024'],
  ['M/d/yyyy', '2/29/2023'],
  ['M/d/yyyy', '13/1/2024'],
  ['M/d/yyyy', '3/5/202'],
  ['M/d/yyyy', '3/5/2024 or so'],
  ['M/d/yyyy', '2024'],
  ['yyyyMMdd', '2024115'],
  ['h:mm a', '13:00 PM'],
  ['HH:mm', '24:00'],
])('%s refuses "%s"', (pattern, text) => {
  expect(() => new DateTimeConverter(pattern, 'en-US').getAsObject(text)).toThrow(ConverterException)
})

test('the error message names the field and gives an example', () => {
  expect(() => new DateTimeConverter('M/d/yyyy', 'en-US').getAsObject('soon', 'Due')).toThrow(
    'Due: "soon" is not a valid date or time. Example: 6/15/2024',
  )
})
