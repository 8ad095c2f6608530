import { afterEach, expect, test, vi } from 'vitest'
import { publish } from '#base'
import { startContainer } from '../../container/index.ts'
import '../publish.ts'
import { addErrorHandler, addVariable, getLocalValue, getValue, removeErrorHandler } from './index.ts'
import { answer, captureLog } from './test-support.ts'

afterEach(() => vi.restoreAllMocks())

async function read(...expressions: string[]): Promise<unknown[]> {
  const pairs = await answer((done, failed) => getValue(expressions, done, failed))
  return expressions.map((_, index) => pairs[index].value)
}

test('values that are not cached are fetched in one request, and cached', async () => {
  const container = startContainer({ beans: { a: 2, b: 3 } })
  await read('#{a}')
  container.requests.length = 0
  expect(await read('#{a}', '#{b}')).toEqual([2, 3])
  expect(container.requests).toMatchObject([
    { method: 'getValue', params: [['#{a}', '#{b}', '#{a}', '#{b}']] },
  ])
  const success = vi.fn()
  getValue('#{a * b + 1}', success)
  expect(success).toHaveBeenCalledWith(['#{a * b + 1}'], [{ name: '#{a * b + 1}', value: 7 }])
  expect(container.requests).toHaveLength(1)
})

test('any number of reads can be pending', async () => {
  const names = Array.from({ length: 40 }, (_, at) => `bean${at}`)
  startContainer({ beans: Object.fromEntries(names.map((name, at) => [name, at])) })
  const values = await Promise.all(names.map(name => read(`#{${name}}`)))
  expect(values.flat()).toEqual(names.map((_, at) => at))
  expect(getLocalValue('#{bean39}')).toBe(39)
})

test('a value that cannot be read is reported to the error handlers once, and is not cached', async () => {
  captureLog()
  startContainer({ beans: { ship: { name: 'Vega' } } })
  const handler = vi.fn()
  addErrorHandler(handler)
  const exception = expect.objectContaining({ '.exception': true, message: expect.stringContaining('dock') })
  expect(await read('#{dock.name}', '#{ship.name}')).toEqual([exception, 'Vega'])
  expect(handler.mock.calls).toEqual([['#{dock.name}', exception]])
  expect(getLocalValue('#{dock.name}')).toBeUndefined()
  expect(getLocalValue('#{ship.name}')).toBe('Vega')
  await answer((done, failed) => getValue('#{dock.name}', done, failed, true))
  expect(handler).toHaveBeenCalledOnce()
  removeErrorHandler(handler)
})

test('without a channel a read fails, and the error handlers are called first', () => {
  captureLog()
  publish('container', { internal: undefined })
  const told: string[] = []
  const handler = (_: unknown, error: Error) => told.push(`handler: ${error.message}`)
  addErrorHandler(handler)
  getValue('#{far.away}', null, [null, (_, error) => told.push(`caller: ${error}`)])
  removeErrorHandler(handler)
  const message = 'Operation not supported in the current environment'
  expect(told).toEqual([`handler: ${message}`, `caller: NoChannelAvailableException: ${message}`])
})

test('callbacks may be lists or left out, and one that throws does not stop the others', () => {
  const log = captureLog()
  addVariable('five', 5)
  const success = vi.fn()
  const broken = () => {
    throw new Error('broken')
  }
  getValue('#{five}', [broken, null, success])
  expect(success).toHaveBeenCalledOnce()
  expect(log.join()).toContain('get value 0th success callback errored - Error: broken')
  expect(getValue('#{five}', undefined)).toBeUndefined()
  expect(getValue({ five: 6 }, 'five')).toBe(6)
  expect(() => (getValue as (text: string) => void)('#{five}')).toThrow('Wrong number of arguments')
})

test('a read fails if the text cannot be parsed', () => {
  const log = captureLog()
  const failed = vi.fn()
  getValue(['#{a b}'], null, failed)
  expect(failed).toHaveBeenCalledWith(['#{a b}'], expect.objectContaining({ name: 'ELException' }))
  expect(log.join()).toContain('when trying to resolve: #{a b}')
})
