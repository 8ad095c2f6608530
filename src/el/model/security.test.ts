import { afterEach, expect, test, vi } from 'vitest'
import { namespace, publish } from '#base'
import { Framework, level } from '../core/logging.ts'
import { JavaScriptContext } from './context.ts'

afterEach(() => {
  delete namespace('container')['internal']
  vi.restoreAllMocks()
  Framework.init(level.SEVERE)
})

test('each command calls its operation of the native service with the right arguments', () => {
  const calls: unknown[][] = []
  const record =
    (name: string) =>
    (...args: unknown[]) =>
      calls.push([name, ...args])
  const operations = ['cancelLogin', 'featureLogin', 'featureLogout', 'featureGetMultiTenantUsername']
  publish('container.internal.device.integration', {
    Security: Object.fromEntries(operations.map(name => [name, record(name)])),
  })
  const context = new JavaScriptContext()
  const callback = () => {}
  context.invokeSecurityMethod('login', 'ada', 'frperg', '')
  context.invokeSecurityMethod('logout', 'ignored')
  context.invokeSecurityMethod('cancelLogin')
  context.invokeSecurityMethod('getMultiTenantUsername', callback)
  expect(calls).toEqual([
    ['featureLogin', 'ada', 'frperg', ''],
    ['featureLogout'],
    ['cancelLogin'],
    ['featureGetMultiTenantUsername', callback],
  ])
  expect(() => context.invokeSecurityMethod('unknown')).toThrow()
  context.setFunction('Security', 'login', record('replaced'))
  context.invokeSecurityMethod('login', 'ada', 'frperg', '')
  expect(calls.at(-1)).toEqual(['replaced', 'ada', 'frperg', ''])
})

test('without the native service a command is logged without the password', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  const context = new JavaScriptContext()
  context.invokeSecurityMethod('cancelLogin')
  context.invokeSecurityMethod('login', 'ada', 'frperg', '')
  expect(log.mock.calls).toEqual([['tavoqv - invoking the Security command ']])
  Framework.init(level.FINE)
  context.invokeSecurityMethod('login', 'ada', 'frperg', '')
  expect(log).toHaveBeenCalledTimes(2)
  expect(String(log.mock.lastCall)).not.toContain('frperg')
})
