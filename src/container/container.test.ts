import { beforeEach, expect, test, vi } from 'vitest'
import { namespace, publish } from '#base'
import {
  Collection,
  type Container,
  type DataChangeEvent,
  startContainer,
  ValidationException,
} from './index.ts'

const MODEL = 'quorix.tavoqv.framework.api.Model'
const ROWS = 'quorix.tavoqv.bindings.iterator.IteratorHandler'

/** The data-change events and responses that the web view has received, in order. */
let received: unknown[]

beforeEach(() => {
  received = []
  publish('tavo.qv.api', { processDataChangeEvent: (event: DataChangeEvent) => received.push(event) })
})

function ask(method: string, ...params: unknown[]): Promise<any> {
  return call(MODEL, method, ...params)
}

function call(classname: string, method: string, ...params: unknown[]): Promise<any> {
  const { vmchannel } = namespace('container.internal.device.integration') as {
    vmchannel: Container['channel']
  }
  return new Promise((resolve, reject) => {
    const settle = (end: (answer: unknown) => void) => (_: unknown, answer: unknown) => {
      received.push(answer)
      end(answer)
    }
    vmchannel.invoke(10_000, { classname, method, params } as never, [settle(resolve)], [settle(reject)])
  })
}

async function read(...expressions: string[]): Promise<unknown[]> {
  return (await ask('getValue', expressions)).map((pair: { value: unknown }) => pair.value)
}

const set = (name: string, value: unknown) => ask('setValue', [{ name, value }])

const NULL = { '.null': true }

class Order {
  #amount = 1
  customer: { name: string } | null = null
  ordered = new Date(0)

  get qty(): number {
    return this.#amount
  }

  set qty(amount: number) {
    if (amount < 1) throw new ValidationException('Order one or more.')
    this.#amount = amount
  }

  get total(): number {
    return this.#amount * 4
  }

  double(event: { '.type': string }): string {
    this.#amount *= 2
    return event['.type']
  }

  fail(): void {
    this.#amount = 7
    throw new Error('Out of stock.')
  }
}

test('evaluates expressions as the web view does', async () => {
  const lines = [
    { sku: 'A-1', price: 12.5 },
    { sku: 'B.2', price: 7 },
  ]
  startContainer({
    beans: { order: { total: 120, qty: 3, lines }, i: 1, stock: { 'B.2': { left: 0 } }, g: 95 },
  })
  const cases: [string, unknown][] = [
    ['#{order.lines[i].price * order.qty - -order.lines[0].price}', 33.5],
    ['#{stock[order.lines[i].sku].left + order.lines.length}', 2],
    ['Total: #{order.total div 4} of #{order.qty}', 'Total: 30 of 3'],
    ["#{g >= 90 ? 'A' : g >= 80 ? 'B' : 'C'}", 'A'],
    ["#{'10' lt '9' and not (10 lt '9')}", true],
    ["#{empty order.note ? 'it\\'s } C:\\\\' : order.note.x}", "it's } C:\\"],
    ['#{2}#{3}', '23'],
    ['#{order.constructor}', NULL],
    ['#{order.customer.name}', NULL],
  ]
  expect(await read(...cases.map(([text]) => text))).toEqual(cases.map(([, value]) => value))
})

test('sends the response later, after the changes that the call made', async () => {
  const container = startContainer({ beans: { order: new Order() } })
  await read('#{order.qty}', '#{order.total}', '#{order.ordered}')
  received = []
  const answer = set('#{order.qty}', 3)
  expect(received).toEqual([])
  await answer
  expect(received).toEqual([
    { variableChanges: { 'order.qty': 3, 'order.total': 12 } },
    [expect.objectContaining({ name: '#{order.qty}', value: 3 })],
  ])
  container.write('#{order.customer}', { name: 'Ada' })
  expect(received).toHaveLength(2)
  expect(await read('#{order}')).toEqual([
    { customer: { name: 'Ada' }, ordered: { '.type': 'java.util.Date', time: 0 }, qty: 3, total: 12 },
  ])
})

test('lists the members of a record when it is set and when it is removed', async () => {
  const order = new Order()
  const container = startContainer({ beans: { order } })
  await read('#{order.customer}')
  received = []
  container.change(() => (order.customer = { name: 'Ada' }))
  container.change(() => (order.customer = null))
  expect(received).toEqual([
    { variableChanges: { 'order.customer': { name: 'Ada' }, 'order.customer.name': 'Ada' } },
    { variableChanges: { 'order.customer': NULL, 'order.customer.name': NULL } },
  ])
})

test('passes event records to methods, and fails the call when they throw', async () => {
  startContainer({ beans: { order: new Order() } })
  await read('#{order.qty}')
  const event = { '.type': 'quorix.tavoqv.zov.event.ActionEvent' }
  expect(await ask('evaluateMethodExpression', '#{order.double}', [event], 'void', [event['.type']])).toBe(
    event['.type'],
  )
  received = []
  await expect(ask('evaluateMethodExpression', '#{order.fail}', [], 'void', [])).rejects.toMatchObject({
    '.exception': true,
    message: 'Out of stock.',
  })
  expect(received[0]).toEqual({ variableChanges: { 'order.qty': 7 } })
})

test('returns the other values of a call when one of them fails', async () => {
  startContainer({ beans: { order: new Order() } })
  const pairs = await ask('getValue', ['#{odrer.qty}', '#{order.qty}', '#{order.}'])
  expect(pairs).toMatchObject([{ '.exception': true }, { value: 1 }, { '.exception': true }])
})

test('lists a rejected value as invalid until a valid one is written, or the model changes it', async () => {
  const order = new Order()
  const container = startContainer({ beans: { order } })
  await read('#{order.qty}', '#{order.customer}')
  expect(await read('#{validationScope.unsetList}', '#{validationScope.invalidList}')).toEqual([
    ['#{order.qty}'],
    {},
  ])
  expect(await set('#{order.qty}', 0)).toMatchObject([
    { '.exception': true, value: { name: 'ValidationException', severity: 'ERROR' } },
  ])
  const invalid = { '#{order.qty}': [{ name: 'ERROR', value: 'Order one or more.' }] }
  expect(received.at(-2)).toMatchObject({
    variableChanges: { 'validationScope.unsetList': [], 'validationScope.invalidList': invalid },
  })
  await set('#{order.qty}', 2)
  expect(await read('#{validationScope.invalidList}')).toEqual([{}])
  await set('#{order.qty}', 0)
  container.change(() => (order.qty = 3))
  expect(await read('#{validationScope.invalidList}')).toEqual([{}])
})

test('sends the rows of a collection in ranges, and each change of a row', async () => {
  const rows = Array.from({ length: 60 }, (_, at) => ({ id: `r${at}`, price: at }))
  rows[30]!.id = "O'Neil.7]"
  const products = new Collection(rows, { key: 'id' })
  const container = startContainer({ bindings: { '/products.xml': { products } } })
  await ask('setContext', 'products.xml')
  const [model] = await read('#{bindings.products.collectionModel}')
  expect(model).toMatchObject({ '.type': 'TreeBindings', id: 'bindings.products' })
  const { keys, providers } = (model as any).treeNodeBindings
  expect([keys.length, Object.keys(providers).length]).toEqual([60, 25])

  const next = await call(ROWS, 'fetchSetRelativeTo', 'bindings.products', 'next', "O'Neil.7]")
  expect(Object.keys(next)).toHaveLength(25)
  const price = `#{bindings.products.collectionModel.treeNodeBindings.providers['O\\'Neil.7]'].price}`
  await set(price, 99)
  expect(rows.filter(row => row.price === 99)).toEqual([rows[30]])
  received = []
  container.change(() => {
    rows[31]!.price = 5
    rows[58]!.price = 5 // was never sent
  })
  const update = { r31: { id: 'r31', price: 5 } }
  expect(received).toEqual([{ providerChanges: { 'bindings.products': { providers: { update } } } }])

  received = []
  container.change(() => {
    rows[32]!.price = 6
    rows.splice(20, 1, { id: 'new', price: 7 })
  })
  const changes = {
    create: { new: { id: 'new', price: 7 } },
    update: { r32: { id: 'r32', price: 6 } },
    remove: { r20: null },
  }
  expect(received).toEqual([{ providerChanges: { 'bindings.products': { providers: changes } } }])
  expect(await call(ROWS, 'getKeys', 'bindings.products')).toEqual(products.rows.map(({ id }) => id))

  received = []
  container.change(() => rows.push(rows.shift()!))
  const [event] = received as DataChangeEvent[]
  const changed = event!.variableChanges!['bindings.products.collectionModel'] as any
  expect(changed.treeNodeBindings.keys).toEqual(products.rows.map(({ id }) => id))
  expect(changed.treeNodeBindings.providers).toHaveProperty('r54')
})

test('finds the rows of a collection by keys that are numbers', () => {
  const lines = new Collection([{ id: 1 }, { id: 2 }, { id: 3 }], { key: 'id' })
  lines.remove(2)
  lines.setCurrentRow(3)
  expect([lines.rows, lines.currentRow]).toEqual([[{ id: 1 }, { id: 3 }], { id: 3 }])
})

test('says why rows are hidden that have no key of their own', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const members = new Collection([{ name: 'Li' }, { name: 'Li' }, { name: 'Ann' }], { key: 'name' })
  startContainer({ beans: { club: { members } } })
  await read('#{club.members.collectionModel}')
  expect(log).toHaveBeenCalledWith('1 rows are hidden, because others have the same "name".')
  log.mockRestore()
})

test('keeps the beans of a page flow as long as the flow', async () => {
  startContainer({ classes: { 'app.Order': Order } })
  const props = [{ name: 'qty', type: 'java.lang.Integer', value: '5' }]
  const definitions = [{ beanName: 'order', fqnClassname: 'app.Order', scope: 'pageFlow', props }]
  await ask('setBeanDefinitions', definitions)
  expect(await read('#{pageFlowScope.order.total}', '#{pageFlowScope.id}')).toEqual([20, NULL])
  await set('#{order.qty}', 6)
  await set('#{pageFlowScope.id}', 1)
  received = []
  await ask('pushPageFlowScope')
  expect(received).toEqual([{ variableChanges: { pageFlowScope: {}, order: {} } }, null])
  await ask('setBeanDefinitions', definitions)
  expect(await read('#{order.total}', '#{pageFlowScope.id}')).toEqual([20, NULL])
  await ask('popPageFlowScope')
  expect(await read('#{order.total}', '#{pageFlowScope.id}')).toEqual([24, 1])
})

test('notifies a page of changes in its own bindings only', async () => {
  const bindings = { a: { note: { inputValue: 'a' } }, b: { note: { inputValue: 'b' } } }
  const container = startContainer({ bindings })
  await ask('setContext', 'a')
  await read('#{bindings.note.inputValue}')
  received = []
  await ask('setContext', 'b')
  expect(received).toEqual([null])
  container.change(() => (bindings.a.note.inputValue = 'changed'))
  expect(received).toEqual([null])
  await ask('setContext', 'a')
  expect(received[1]).toEqual({ variableChanges: { 'bindings.note.inputValue': 'changed' } })
  expect(await ask('getContextId')).toBe('a')
})

test('responds to each request of a batch, in order', async () => {
  startContainer({ beans: { a: 1 }, bundles: { texts: { HELLO: 'Hello' } } })
  const request = (method: string, ...params: unknown[]) => ({ classname: MODEL, method, params })
  const requests = [request('nothing'), request('getValue', ['#{a}']), request('loadBundle', 'texts', 'msg')]
  const answers = await ask('processBatchRequests', false, requests)
  expect(answers).toMatchObject([{ '.exception': true }, [{ value: 1 }], null])
  expect(received[0]).toEqual({ variableChanges: { msg: { HELLO: 'Hello' }, 'msg.HELLO': 'Hello' } })
  expect(await ask('processBatchRequests', true, requests)).toHaveLength(1)
})

test('can delay a response beyond its timeout, and make a call fail', async () => {
  vi.useFakeTimers()
  try {
    const container = startContainer({ beans: { a: 1 } })
    container.failNext('getValue', new Error('No network.'))
    const failed = expect(read('#{a}')).rejects.toMatchObject({ message: 'No network.' })
    await vi.runAllTimersAsync()
    await failed
    container.delay = 20_000
    const late = expect(read('#{a}')).rejects.toMatchObject({ '.exception': true })
    await vi.advanceTimersByTimeAsync(9_999)
    expect(received).toHaveLength(1)
    await vi.advanceTimersByTimeAsync(1)
    await late
    expect(container.requests).toHaveLength(2)
  } finally {
    vi.useRealTimers()
  }
})

test('lets page scripts call the features and the native classes of the container', async () => {
  const assign = vi.fn()
  vi.stubGlobal('location', { search: '?featureRoot=orders', assign })
  vi.stubGlobal('greet', { all: (name: string, times: number) => name.repeat(times) })
  const features = [
    { id: 'o', name: 'Orders', root: 'orders', file: 'a.xml' },
    { id: 's', name: 'Stock', root: 'stock', file: 'flows/s.xml#s' },
  ]
  startContainer({ features, classes: { Order } })
  const ask = (method: string, ...params: unknown[]) =>
    call('quorix.tavoqv.framework.api.TavoqvContainerUtilities', method, ...params)
  try {
    expect(await ask('getFeatures')).toMatchObject([{ id: 'o' }, { id: 's', name: 'Stock' }])
    expect(await ask('getFeatureByName', 'Stock')).toMatchObject({ id: 's' })
    await ask('gotoFeature', 's')
    await ask('sendEmail', { to: 'ada@example.com', subject: 'Q&A' })
    expect(assign.mock.calls.flat()).toEqual([
      'bootstrap.html?featureRoot=stock&file=flows%2Fs.xml%23s',
      'mailto:ada%40example.com?subject=Q%26A',
    ])
    expect(await ask('invokeContainerJavaScriptFunction', 'o', 'greet.all', ['ab', 2])).toBe('abab')
    await expect(ask('invokeContainerJavaScriptFunction', 's', 'greet.all', [])).rejects.toMatchObject({
      message: 'The feature "s" is not open.',
    })
    await expect(ask('gotoFeature', null)).rejects.toMatchObject({ '.exception': true })
  } finally {
    vi.unstubAllGlobals()
  }
})

test('can send responses late or incomplete or lose them, like a real container', async () => {
  const container = startContainer({ beans: { order: { qty: 1, note: null } } })
  await read('#{order.qty}')
  received = []
  container.isTerse = true
  container.lag = () => 20
  const late = ask('getValue', ['#{order.qty}', '#{order.note}'])
  await vi.waitFor(() => expect(container.requests).toHaveLength(2))
  setTimeout(() => container.write('#{order.qty}', 2), 5)
  expect(await late).toEqual([expect.objectContaining({ name: '#{order.qty}', value: 1 })])
  expect(received[0]).toEqual({ variableChanges: { 'order.qty': 2 } })

  container.lag = () => 0
  container.loseNext('setValue')
  const answered = vi.fn()
  set('#{order.qty}', 3).then(answered)
  await vi.waitFor(() => expect(container.read('#{order.qty}')).toBe(3))
  await read('#{order.qty}')
  expect(answered).not.toHaveBeenCalled()
})
