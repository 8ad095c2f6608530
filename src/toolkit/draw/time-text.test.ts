import { afterEach, expect, test, vi } from 'vitest'
import { KroTimeText, type TimeField } from './time-text.ts'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
})

const time = new Date(2026, 2, 1, 9, 5)

test.each<[string, TimeField[], string]>([
  ['en', ['day', 'month'], '01 Mar'],
  ['en-US', ['day', 'month', 'year', 'clock'], '01 Mar 2026 09:05:00'],
  ['de', ['day', 'month'], '1. März'],
  ['de', ['month', 'year'], 'März 2026'],
  ['ja', ['day', 'month', 'clock'], '3月1日 09:05:00'],
  ['ar-EG', ['day', 'month'], '١ مارس'],
  ['fa', ['year'], '۲۰۲۶'],
  ['no language', ['clock'], '09:05:00'],
])('in %s %j is formatted as %s', (lang, fields, text) => {
  vi.stubGlobal('document', { documentElement: { lang } })
  expect(KroTimeText.write(time, fields)).toBe(text)
})

test('times are in the current time zone of the device', () => {
  const midnight = ['Asia/Tokyo', 'America/New_York', 'Asia/Tokyo'].map(zone => {
    vi.stubEnv('TZ', zone)
    return KroTimeText.write(new Date(2026, 4, 1), ['day', 'month', 'clock'])
  })
  expect(new Set(midnight)).toEqual(new Set(['01 May 00:00:00']))
})

test('old dates are right although the offset of their time zone had seconds', () => {
  vi.stubEnv('TZ', 'Europe/Paris')
  expect(KroTimeText.write(new Date(1900, 0, 1), ['day', 'month', 'year', 'clock'])).toBe(
    '01 Jan 1900 00:00:00',
  )
})

test('a number that is too large for a time has no text', () => {
  expect(KroTimeText.write(new Date(1e18), ['year'])).toBe('')
})
