import { expect, test, vi } from 'vitest'
import { format, formatDate, Logger, level } from './logging.ts'

const date = new Date(2012, 2, 5, 9, 4, 3, 7)

test.each([
  ['{1}-{0}', ['a', 'b'], 'b-a'],
  ['{0} {01} {1}', ['x'], 'x undefined undefined'],
  ['{0}', ['{0}'], '{0}'],
  ["''{0}''", [null], "''null''"],
  ['{0}', [Object.create(null)], '[object Object]'],
])('format fills %s with %j', (text, args, filled) => {
  expect(format(text, ...args)).toBe(filled)
})

test('a logger writes the messages at or above its level, in its pattern', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  vi.useFakeTimers({ now: date })
  const logger = new Logger('shop')
  logger.logp(level.WARNING, 'Cart', 'add', 'too quiet')
  logger.logp(level.SEVERE, 'Cart', 'add', 'no {0} left')
  logger.init(level.ALL, '%TIME% %LEVEL% %LEVEL% %MESSAGE%')
  logger.logp(level.FINEST, 'Cart', 'add', 'done')
  expect(log.mock.calls).toEqual([
    ['[SEVERE - shop - Cart - add] no {0} left'],
    ['2012-03-05 09:04:03.007 FINEST %LEVEL% done'],
  ])
  logger.init(level.INFO)
  expect([logger.isLoggable(level.INFO), logger.isLoggable(level.FINE)]).toEqual([true, false])
  expect(logger.pattern).toContain('{2}')
  vi.useRealTimers()
})

test('a date shows the local time to the millisecond', () => {
  expect(formatDate(date)).toBe('2012-03-05 09:04:03.007')
})
