import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { namespace } from '#base'
import { Collection, type Container, type Json, startContainer } from '../../container/index.ts'
import '../publish.ts'
import {
  addBatchDataChangeListener,
  addErrorHandler,
  addVariable,
  flushGetValueBatchRequest,
  getLocalValue,
  getValue,
  removeBatchDataChangeListener,
  removeErrorHandler,
  removeVariable,
  setContext,
  startGetValueBatchRequest,
} from './index.ts'
import { answer, captureLog } from './test-support.ts'

const order = { total: 120, lines: [{ price: 12.5 }], in: (currency: string) => `${order.total} ${currency}` }
let container: Container
let told: string[][]
const listener = (names: string[]) => told.push(names)

beforeEach(() => {
  captureLog()
  told = []
  container = startContainer({ beans: { a: 1, b: 2, order } })
  addBatchDataChangeListener(listener)
})

afterEach(() => {
  vi.restoreAllMocks()
  removeBatchDataChangeListener(listener)
  for (const name of ['a', 'b', 'order', 'cart', 'guest']) removeVariable(name)
})

/** Reads expressions as the page runtime does while it builds or updates a page. */
function readInBatch(...expressions: string[]): unknown[] {
  startGetValueBatchRequest()
  const values = expressions.map(expression => getLocalValue(expression))
  flushGetValueBatchRequest()
  return values
}

test('values that are not cached are fetched in one request, then the listeners are notified', async () => {
  expect(readInBatch('#{b + a}', '#{order.total}', '#{a}', 'text')).toEqual([
    undefined,
    undefined,
    undefined,
    'text',
  ])
  await vi.waitFor(() => expect(told).toEqual([['a', 'b', 'order.total']]))
  expect(container.requests).toHaveLength(1)
  expect(readInBatch('#{b + a}', '#{order.total}')).toEqual([3, 120])
  expect(container.requests).toHaveLength(1)
})

test('null stays empty when its members are read, too', async () => {
  const cart: { chosen: { name: string } | null } = { chosen: null }
  container = startContainer({ beans: { cart } })
  const read = () => readInBatch('#{empty cart.chosen}', '#{cart.chosen.name}')
  read()
  await vi.waitFor(() => expect(told).toHaveLength(1))
  expect(read()).toEqual([true, { '.null': true }])
  container.change(() => (cart.chosen = { name: 'Ann' }))
  expect(read()).toEqual([false, 'Ann'])
  container.change(() => (cart.chosen = null))
  expect(read()).toEqual([true, { '.null': true }])
})

test('the cached members of a record do not hide the others', async () => {
  const cart = { lines: [{ price: 1 }, { price: 2 }], buyer: null }
  container = startContainer({ beans: { cart } })
  const read = async (expression: string) => {
    const heard = told.length
    if (readInBatch(expression)[0] === undefined) {
      await vi.waitFor(() => expect(told.length).toBeGreaterThan(heard))
    }
    return readInBatch(expression)[0]
  }
  expect(await read('#{cart.lines.length}')).toBe(2)
  expect(await read('#{cart.lines[1].price}')).toBe(2)
  expect(await read('#{cart.buyer.name}')).toEqual({ '.null': true })
  expect(await read('#{empty cart.buyer}')).toBe(true)
  container.change(() => cart.lines.pop())
  expect(await read('#{cart.lines.length}')).toBe(1)
})

test('only the members of a scope that have been read are cached, and the others are requested', async () => {
  const preferences = { theme: 'dark', size: 12 }
  container = startContainer({ preferences })
  const expressions = ["#{preferenceScope['theme'] == 'dark' ? 1 : 2}", '#{preferenceScope.size}']
  readInBatch(...expressions)
  await vi.waitFor(() => expect(told).toEqual([['preferenceScope.size', 'preferenceScope["theme"]']]))
  expect(readInBatch(...expressions)).toEqual([1, 12])
  container.change(() => (preferences.theme = 'light'))
  expect(readInBatch(...expressions)).toEqual([2, 12])

  // The same applies after an event has replaced the scope.
  container.push({ variableChanges: { preferenceScope: {} } })
  expect(getLocalValue("#{preferenceScope['size']}")).toBeUndefined()
  const [whole] = await answer((done, failed) => getValue('#{preferenceScope}', done, failed))
  expect(whole.value).toMatchObject(preferences)
})

test('scripts can see the open batch and the batch listeners', async () => {
  const internal = namespace('tavo.qv.internal') as any
  startGetValueBatchRequest()
  expect(internal.el.getValueBatch).toEqual([])
  getLocalValue('#{b + a}')
  expect(internal.el.getValueBatch).toEqual(['#{a}', '#{b}'])
  flushGetValueBatchRequest()
  expect(internal.el.getValueBatch).toBeUndefined()
  expect(internal.batchDataChangeListeners).toEqual([listener])
  await vi.waitFor(() => expect(told).toHaveLength(1))
})

test('an indexed value is fetched with the list that holds it', async () => {
  readInBatch('#{order.lines[0].price}')
  await vi.waitFor(() => expect(told).toHaveLength(1))
  expect(readInBatch('#{order.lines[0].price}', '#{order.lines.length}')).toEqual([12.5, 1])
})

test('an indexed value is null once its list has gone, even if an older response arrives later', async () => {
  const cart: { lines: { price: number }[] | null } = { lines: [{ price: 1 }] }
  container = startContainer({ beans: { cart } })
  const read = () => readInBatch('#{cart.lines[0].price}')
  const sent = new Promise<void>(resolve => {
    container.lag = () => {
      resolve()
      return 50
    }
  })
  read()
  await sent
  cart.lines = null
  container.push({ variableChanges: { 'cart.lines': null } })
  await vi.waitFor(() => expect(told).toHaveLength(2))
  expect(read()).toEqual([undefined])
  await vi.waitFor(() => expect(told).toHaveLength(3))
  expect(read()).toEqual([{ '.null': true }])
})

test('a value with two indexes is kept although something else has changed meanwhile', async () => {
  container = startContainer({ beans: { cart: { total: 3, buyer: { name: 'Ann' } } } })
  readInBatch('#{cart.total}')
  await vi.waitFor(() => expect(told).toHaveLength(1))
  const read = () => readInBatch("#{cart['buyer']['name']}")
  read()
  container.push({ variableChanges: { a: 2 } })
  await vi.waitFor(() => expect(told).toHaveLength(3))
  expect(read()).toEqual(['Ann'])
})

test('the result of a call is kept until something changes', async () => {
  const expressions = ["#{order.in('EUR')}", "about #{order.in('EUR')}"]
  readInBatch(...expressions)
  await vi.waitFor(() => expect(told).toHaveLength(1))
  expect(readInBatch(...expressions)).toEqual(['120 EUR', 'about 120 EUR'])
  expect(container.requests).toHaveLength(1)
  container.push({ variableChanges: { 'order.total': 7 } })
  expect(readInBatch(...expressions)).toEqual([undefined, undefined])
  await vi.waitFor(() => expect(told).toHaveLength(3))
})

test.for([
  ['until a newer one arrives', 'GBP', 200, [120, 80, 80]],
  ['but not after a newer one', 'SEK', 0, [80, 80, 80]],
] as const)(
  'changes request the result of a method only twice more while it is on its way. It is shown %s',
  async ([, currency, lag, shown]) => {
    const call = `#{order.in("${currency}")}`
    const values: number[] = []
    const follow = (names: string[]) => {
      if (names.includes(call.slice(2, -1))) values.push(Number.parseInt(String(readInBatch(call)[0]), 10))
    }
    addBatchDataChangeListener(follow)
    const lags = [200]
    container.lag = () => lags.shift() ?? lag
    readInBatch(call)
    await vi.waitFor(() => expect(lags).toHaveLength(0), { interval: 1 })
    for (const total of [100, 90, 80]) {
      order.total = total
      container.push({ variableChanges: { 'order.total': total } })
      expect(readInBatch(call)).toEqual([undefined])
    }
    await vi.waitFor(() => expect(values).toEqual(shown))
    expect(container.requests).toHaveLength(3)
    removeBatchDataChangeListener(follow)
    order.total = 120
  },
)

test('whoever waits for the result of a method does so even if an earlier request is on its way', async () => {
  const call = '#{order.in("CHF")}'
  readInBatch(call)
  startGetValueBatchRequest()
  getLocalValue(call)
  await new Promise<void>(flushGetValueBatchRequest)
  expect(readInBatch(call)).toEqual(['120 CHF'])
})

test('the result of a method is requested again if the container has lost the response', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  container.loseNext('getValue')
  for (const asked of [1, 1, 2]) {
    readInBatch('#{order.in("USD")}')
    expect(container.requests).toHaveLength(asked)
    await vi.advanceTimersByTimeAsync(5000)
  }
  expect(readInBatch('#{order.in("USD")}')).toEqual(['120 USD'])
})

test('a late result of a method is not shown for other arguments', async () => {
  const cart = { id: 1, price: (id: number) => `${id}.50` }
  container = startContainer({ beans: { cart } })
  readInBatch('#{cart.id}')
  await vi.waitFor(() => expect(told).toHaveLength(1))
  const values: unknown[] = []
  const follow = () => values.push(...readInBatch('#{cart.price(cart.id)}'))
  addBatchDataChangeListener(follow)
  const lags = [50]
  container.lag = () => lags.shift() ?? 0
  follow()
  await vi.waitFor(() => expect(lags).toHaveLength(0))
  container.change(() => (cart.id = 2))
  await vi.waitFor(() => expect(values.at(-1)).toBe('2.50'))
  expect(values).not.toContain('1.50')
  removeBatchDataChangeListener(follow)
})

test('a method that fails because its row has been removed is not reported', async () => {
  const handler = vi.fn()
  addErrorHandler(handler)
  const rows = new Collection([{ id: 'a' }, { id: 'b' }], { key: 'id' })
  const describe = (id: string) => {
    if (id === 'a') throw new Error('Failed')
  }
  container = startContainer({ beans: { order: { rows, describe } } })
  readInBatch('#{order.rows.collectionModel}')
  await vi.waitFor(() => expect(told).toHaveLength(1))
  const providers = 'order.rows.collectionModel.treeNodeBindings.providers'
  const readRows = () => readInBatch(...['a', 'b'].map(key => `#{order.describe(${providers}['${key}'].id)}`))
  // Until the order of the rows is known, removed rows stay on screen.
  container.change(() => (rows.rows = [{ id: 'c' }, { id: 'a' }]))
  readRows()
  await vi.waitFor(() => expect(handler).toHaveBeenCalled())
  expect(handler.mock.calls.map(([, { message }]) => message)).toEqual(['Failed'])
  removeErrorHandler(handler)
})

test('a method that fails for a row outside of its list is reported, and others have their results', async () => {
  const handler = vi.fn()
  addErrorHandler(handler)
  const cart = {
    rows: new Collection([{ id: 'a' }], { key: 'id' }),
    isOpen: () => true,
    check() {
      throw new Error('Failed')
    },
  }
  container = startContainer({ beans: { cart } })
  const read = () =>
    readInBatch(
      "#{cart.check(cart.rows.collectionModel.treeNodeBindings.providers['a'].id)}",
      '#{cart.isOpen()}',
    )
  read()
  await vi.waitFor(() => expect(told).toHaveLength(1))
  expect(handler.mock.calls.map(([, { message }]) => message)).toEqual(['Failed'])
  expect(read()).toEqual([null, true])
  removeErrorHandler(handler)
})

test('an element whose index cannot be read is null, and the error is reported', async () => {
  const handler = vi.fn()
  addErrorHandler(handler)
  const findChosen = () => {
    throw new Error('Failed')
  }
  const cart = Object.defineProperty({ lines: [{ price: 1 }] }, 'chosen', { get: findChosen })
  container = startContainer({ beans: { cart } })
  readInBatch('#{cart.lines[cart.chosen].price}')
  await vi.waitFor(() => expect(told).toHaveLength(1))
  expect(handler).toHaveBeenCalledWith('#{cart.chosen}', expect.objectContaining({ message: 'Failed' }))
  expect(readInBatch('#{cart.lines[cart.chosen].price}')).toEqual([null])
  removeErrorHandler(handler)
})

test('a value that cannot be read is null, and is not requested again in the same context', async () => {
  readInBatch('#{nobody.name}')
  await vi.waitFor(() => expect(told).toEqual([['nobody.name']]))
  expect(readInBatch('#{nobody.name}')).toEqual([null])
  expect(container.requests).toHaveLength(1)
  await answer((done, failed) => setContext('', done, failed))
  expect(readInBatch('#{nobody.name}')).toEqual([undefined])
  await vi.waitFor(() => expect(told).toHaveLength(2))
})

test.for([
  ['absent', []],
  ['vacant', [{ name: '#{vacant}' }]],
] as const)('a value missing from a response is null, and not requested again: %s', ([name, pairs]) => {
  const invoke = vi.spyOn(container.channel, 'invoke').mockImplementation((_timeout, request, success) => {
    for (const hear of success) hear(request, structuredClone<Json>([...pairs]))
  })
  readInBatch(`#{${name}}`)
  expect(readInBatch(`#{${name}}`)).toEqual([null])
  expect(invoke).toHaveBeenCalledOnce()
})

test('a response with null instead of a pair causes no error', () => {
  vi.spyOn(container.channel, 'invoke').mockImplementation((_timeout, request, success) => {
    const received = [null]
    for (const hear of success) hear(request, received)
  })
  readInBatch('#{lost}')
  expect(readInBatch('#{lost}')).toEqual([null])
})

test('a missing member does not affect the rest of a text', async () => {
  addVariable('guest', { name: 'Ann' })
  const texts = ['#{guest.name}, #{guest.town.name}', "#{guest.town == null ? 'at home' : guest.town}"]
  readInBatch(...texts)
  await vi.waitFor(() => expect(told).toHaveLength(1))
  expect(readInBatch(...texts)).toEqual(['Ann, ', 'at home'])
})

test('the listeners are notified even if the request fails', async () => {
  container.failNext('getValue')
  startGetValueBatchRequest()
  getLocalValue('#{a}')
  await new Promise<void>(flushGetValueBatchRequest)
  expect(told).toEqual([['a']])
  expect(readInBatch('#{a}')).toEqual([null])

  // The next event shows that the Java layer is available again.
  container.push({ variableChanges: { b: 3 } })
  expect(told.at(-1)).toEqual(['a', 'b'])
  readInBatch('#{a}')
  await vi.waitFor(() => expect(readInBatch('#{a}')).toEqual([1]))
})

test('a batch must be opened before it is flushed, and cannot be opened twice', () => {
  expect(flushGetValueBatchRequest).toThrow('No get value batch started.')
  startGetValueBatchRequest()
  expect(startGetValueBatchRequest).toThrow('GetValueBatchRequest already started')
  expect(getLocalValue('#{a b}')).toMatchObject({ name: 'ELException' })
  flushGetValueBatchRequest()
  expect(container.requests).toEqual([])
})
