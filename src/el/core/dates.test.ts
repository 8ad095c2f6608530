import { expect, test, vi } from 'vitest'
import { readDate } from './dates.ts'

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
