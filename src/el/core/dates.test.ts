import { expect, test, vi } from 'vitest'
import { readDate, writeDate } from './dates.ts'

test.each(['America/New_York', 'Pacific/Auckland'])('a date without a time is the same day in %s', zone => {
  vi.stubEnv('TZ', zone)
  const days = ['2026-01-31', '20260131', '2026-01', '2026-01-31T12:00Z'].map(text => {
    const date = readDate(text)!
    return [date.getMonth() + 1, date.getDate()]
  })
  const noon = zone === 'Pacific/Auckland' ? [2, 1] : [1, 31]
  expect(days).toEqual([[1, 31], [1, 31], [1, 1], noon])
  vi.unstubAllEnvs()
})

test('writes old dates, too, whose time zone had an offset with seconds', () => {
  vi.stubEnv('TZ', 'Europe/Paris')
  expect(writeDate(new Date(1900, 0, 1))).toBe('1/1/1900')
  vi.unstubAllEnvs()
})
