import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { publish } from '#base'
import { type Container, startContainer, ValidationException } from '../../container/index.ts'
import '../publish.ts'
import {
  addBatchDataChangeListener,
  addDataChangeListeners,
  addErrorHandler,
  addVariable,
  getLocalValue,
  invoke,
  invokeMethod,
  removeBatchDataChangeListener,
  removeErrorHandler,
  removeVariable,
  setValue,
} from './index.ts'
import { answer, captureLog } from './test-support.ts'

let container: Container
let log: string[]

class Account {
  #pin = 1

  get pin() {
    return this.#pin
  }

  set pin(pin: number) {
    if (pin < 0) throw new ValidationException('No pin is negative.')
    this.#pin = pin
  }
}

beforeEach(() => {
  log = captureLog()
  container = startContainer({ beans: { stock: { A: 1, B: 2 }, key: 'B', account: new Account() } })
})

afterEach(() => vi.restoreAllMocks())

const write = (name: string, value: unknown) =>
  answer((done, failed) => setValue({ name, value }, done, failed))

test('writing an indexed value changes only that value', async () => {
  addVariable('stock', { A: 1, B: 2 })
  addVariable('key', 'B')
  const written = write('#{stock[key]}', 9)
  expect([getLocalValue('#{stock}'), getLocalValue('#{key}')]).toEqual([{ A: 1, B: 9 }, 'B'])
  await written
  expect([container.read('#{stock}'), container.read('#{key}')]).toEqual([{ A: 1, B: 9 }, 'B'])
})

test('a value is written even if only the Java layer can find its place', async () => {
  removeVariable('key')
  await write('#{stock[key]}', 8)
  expect(container.read('#{stock}')).toEqual({ A: 1, B: 8 })
})

test.for(['#{1 + key}', '#{key + 1}', '#{-key}', 'key', '#{key}x'])('%s cannot be written', async name => {
  await expect(write(name, 9)).rejects.toMatchObject({ name: 'PropertyNotWritableException' })
  expect(container.requests).toEqual([])
})

test('a value that the Java layer refuses is reported to the error handlers', async () => {
  const handler = vi.fn()
  addErrorHandler(handler)
  await write('#{account.pin}', -1)
  expect(handler).toHaveBeenCalledWith(
    '#{account.pin}',
    expect.objectContaining({ message: 'No pin is negative.' }),
  )
  removeErrorHandler(handler)
})

test.for([
  ['in the bean', '#{account.pin}', 1],
  ['on the way', '#{stock.A}', 1],
  ['where nothing was cached', '#{account.pin}', undefined],
] as const)('a value that is refused %s does not stay in the cache', async ([_where, name, cached]) => {
  addVariable('stock', { A: 1 })
  addVariable('account', cached && { pin: cached })
  if (name === '#{stock.A}') container.failNext('setValue')
  const written = write(name, -1).catch(() => {})
  expect(getLocalValue(name)).toBe(-1)
  await written
  expect(getLocalValue(name)).toBe(cached)
})

test('a refused value does not stay in a record that has been replaced in the cache', async () => {
  const shown = { A: 1 }
  addVariable('stock', shown)
  container.failNext('setValue')
  const written = write('#{stock.A}', -1).catch(() => {})
  addVariable('stock', { A: 2 })
  await written
  expect([shown.A, getLocalValue('#{stock.A}')]).toEqual([1, 2])
})

test('the log never shows values that were written or passed to a method', async () => {
  for (const method of ['setValue', 'evaluateMethodExpression', 'signIn']) container.failNext(method)
  const failure = { '.exception': true }
  await expect(write('#{account.pin}', 4711)).rejects.toMatchObject(failure)
  await expect(
    answer((done, failed) => invoke('#{account.check}', [4711], null, ['int'], done, failed)),
  ).rejects.toMatchObject(failure)
  await expect(
    answer((done, failed) => invokeMethod('shop.Users', 'signIn', 4711, done, failed)),
  ).rejects.toMatchObject(failure)
  for (const name of ['#{account.pin}', '#{account.check}', 'signIn']) expect(log.join()).toContain(name)
  expect(log.join()).not.toContain('4711')
})

test('without the Java layer the value is cached, and the listeners are notified', () => {
  publish('container', { internal: undefined })
  const events: unknown[] = []
  const listener = (names: string[]) => events.push(names)
  addBatchDataChangeListener(listener)
  addDataChangeListeners('#{door.open ? 1 : 2}', expression => events.push(expression))
  const pairs = [{ name: '#{door.open}', value: true }]
  setValue(pairs, [(...args) => events.push(args)], undefined)
  expect(events).toEqual(['#{door.open ? 1 : 2}', ['door.open'], [pairs, pairs]])
  expect(getLocalValue('#{door.open}')).toBe(true)
  removeBatchDataChangeListener(listener)
})
