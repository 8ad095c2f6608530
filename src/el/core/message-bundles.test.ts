import { beforeEach, expect, test, vi } from 'vitest'
import texts from '../../resource/TAVOErrorBundle.json' with { type: 'json' }
import { Framework, level } from './logging.ts'
import {
  bundles,
  getErrorAction,
  getErrorCause,
  getErrorId,
  getInfoString,
  logAndThrowErrorResource,
  logInfoResource,
} from './message-bundles.ts'

const log = vi.spyOn(console, 'log').mockImplementation(() => {})

beforeEach(() => {
  log.mockClear()
  bundles['TAVOErrorBundle'] = texts
})

test('an error key has a text, an id, a cause and an action', () => {
  const lookup = ['TAVOErrorBundle', 'ERROR_IN_EL_PARSING'] as const
  expect(getInfoString(...lookup, '{0}')).toBe('Error while parsing EL expression.  Error: {0}')
  expect(getErrorId(...lookup)).toBe('TAVO-QV-15501')
  expect(getErrorCause(...lookup)).toBe('Error while parsing EL expression.')
  expect(getErrorAction(...lookup)).toBe('Please contact your local administrator for assistance.')
  expect(getInfoString('TAVOErrorBundle', 'quorix.core.vrnl.logging.MessageIdKeyResourceBundle')).toBe('')
  expect(log).not.toHaveBeenCalled()
})

test.each([
  ['TAVOErrorBundle', 'toString', 'Unable to find message key toString for bundle TAVOErrorBundle'],
  ['constructor', 'name', 'Unable to find message bundle constructor'],
])('looking up %s %s returns null and logs an error', (bundleName, key, message) => {
  expect(getInfoString(bundleName, key)).toBeNull()
  expect(log.mock.calls).toEqual([
    [`[SEVERE - quorix.tavoqv.framework - tavo - getResourceStringImpl] ${message}`],
  ])
})

test('a message below the level is not even looked up', () => {
  logInfoResource('Missing', level.FINE, 'save', 'KEY')
  expect(log).not.toHaveBeenCalled()
  Framework.init(level.FINE)
  logInfoResource('TAVOErrorBundle', level.FINE, 'save', 'ERROR_IN_EL_PARSING', 'x')
  Framework.init(level.SEVERE)
  expect(log.mock.lastCall?.[0]).toMatch(/^\[FINE .* - tavo - save\] Error while .* Error: x$/)
})

test('a catalog error is logged, and thrown with its id', () => {
  const raise = () => logAndThrowErrorResource('TAVOErrorBundle', 'save', 'ERROR_IN_EL_PARSING', 'x')
  expect(raise).toThrow('TAVO-QV-15501: Error while parsing EL expression.  Error: x')
  expect(log).toHaveBeenCalledOnce()
})
