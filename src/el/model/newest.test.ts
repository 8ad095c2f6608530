import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Container, type Json, startContainer, ValidationException } from '../../container/index.ts'
import '../publish.ts'
import {
  addBatchDataChangeListener,
  flushBatchRequest,
  flushGetValueBatchRequest,
  getLocalValue,
  getValue,
  holdKeptCollections,
  PATIENCE,
  removeBatchDataChangeListener,
  removeVariable,
  setValue,
  startBatchRequest,
  startGetValueBatchRequest,
} from './index.ts'
import { captureLog } from './test-support.ts'

const NAME = '#{w.a}'
const REFUSED = {
  '.type': 'quorix.tavoqv.framework.api.NameValuePair',
  name: NAME,
  '.exception': true,
  value: {},
}
const STORED = { ...REFUSED, '.exception': undefined, value: 0 }
const LOST = 'lost'

let container: Container
/** The pending requests. Each function delivers the response to one of them. */
let waiting: ((answer: unknown) => void)[]

beforeEach(() => {
  captureLog()
  container = startContainer()
  tell('w', { a: 1 })
  waiting = []
  container.channel.invoke = (_timeout, request, success, failure) => {
    let isAnswered = false
    waiting.push((answer: any) => {
      if (isAnswered) return
      isAnswered = true
      for (const callback of answer === LOST ? failure : success) callback(request, answer)
    })
  }
})

afterEach(() => {
  for (const answer of waiting) answer(LOST)
  removeVariable('elsewhere')
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const write = (value: unknown) => setValue({ name: NAME, value }, undefined, undefined)
const tell = (name: string, value: Json) => container.push({ variableChanges: { [name]: value } })
const pairOf = (name: string, value: unknown) => ({ ...STORED, name: `#{${name}}`, value })

function collectionOf(id: string, providers: Record<string, Json>) {
  return { '.type': 'TreeBindings', id, treeNodeBindings: { keys: Object.keys(providers), providers } }
}

test.for([
  ['both refused', [19, 20], [[REFUSED], [REFUSED]], 1],
  ['the first refused', [19, 5], [[REFUSED], [STORED]], 5],
  ['the second refused', [5, 19], [[STORED], [REFUSED]], 5],
  ['the same value, first lost', [5, 5], [LOST, [STORED]], 5],
  ['the same value, first not answered', [5, 5], [undefined, [STORED]], 5],
] as const)('of two writes: %s', ([_name, values, answers, left]) => {
  values.forEach(write)
  for (const [index, answer] of answers.entries()) if (answer) waiting[index]!(answer)
  expect(getLocalValue(NAME)).toBe(left)
})

/** The events that arrive while the value 5 is being written, and the values shown before and after the response. */
test.for([
  ['an older value, then the new one', [{ 'w.a': 7 }, { 'w.a': 5 }], [STORED], 5, 5],
  ['what it has made of the value', [{ 'w.a': 6 }], [STORED], 5, 6],
  ['the value, and the answer is lost', [{ 'w.a': 5 }], LOST, 5, 5],
  ['another value, and refuses this one', [{ 'w.a': 7 }], [REFUSED], 5, 7],
  ['all around the value, and refuses it', [{ w: { a: 7, b: 2 } }], [REFUSED], 5, 7],
  ['all around the value', [{ w: { a: 1, b: 2 } }, { w: { a: 5, b: 2 } }], [STORED], 5, 5],
] as const)('while a value is written, the model reports %s', ([_name, events, answer, meanwhile, left]) => {
  const seen: unknown[] = []
  const look = () => seen.push(getLocalValue(NAME))
  addBatchDataChangeListener(look)
  write(5)
  for (const variableChanges of events) container.push({ variableChanges })
  expect(seen).toEqual(events.map(() => meanwhile))
  waiting[0]!(answer)
  removeBatchDataChangeListener(look)
  expect([getLocalValue(NAME), seen.at(-1)]).toEqual([left, left])
})

test.for([
  ['refused', [[REFUSED], [STORED]], 1, 2],
  ['refused, and the batch ends there', [[REFUSED]], 1, undefined],
  ['lost with its batch', LOST, 1, undefined],
] as const)('a write in a batch is %s', ([_name, answers, first, second]) => {
  startBatchRequest()
  write(19)
  setValue({ name: '#{w.b}', value: 2 }, undefined, undefined)
  flushBatchRequest(true, undefined)
  waiting[0]!(answers)
  expect([getLocalValue(NAME), getLocalValue('#{w.b}')]).toEqual([first, second])
})

test('a value that the model stores after the page has given up is read again', () => {
  vi.useFakeTimers()
  write(5)
  vi.advanceTimersByTime(PATIENCE)
  expect(getLocalValue(NAME)).toBe(1)
  waiting[0]!([STORED])
  waiting[1]!([pairOf('w.a', 5)])
  expect(getLocalValue(NAME)).toBe(5)
})

/** The page requests a value, then something changes, then the response arrives. */
test.for([
  ['an event tells', 'w.a', 10, () => tell('w.a', 3), { a: 3 }],
  ['the page writes', 'w.a', 10, () => write(3), { a: 3 }],
  ['an event tells a part', 'w', { a: 10, b: 2 }, () => tell('w.a', 3), { a: 3, b: 2 }],
  ['the page writes a part', 'w', { a: 10, b: 2 }, () => write(3), { a: 3, b: 2 }],
  ['an event tells the whole', 'w.a', 10, () => tell('w', { a: 3 }), { a: 3 }],
  ['an event tells that all has gone', 'w.a', 10, () => tell('w', {}), {}],
] as const)('a response does not replace a newer value: %s', ([_name, name, old, change, left]) => {
  let heard: unknown
  getValue([`#{${name}}`, '#{elsewhere}'], (_request, [pair]) => {
    heard = pair!.value
  })
  change()
  waiting[0]!([pairOf(name, old), pairOf('elsewhere', 1)])
  expect(getLocalValue('#{w}')).toEqual(left)
  expect(getLocalValue('#{elsewhere}')).toBe(1)
  expect(heard).toEqual(getLocalValue(`#{${name}}`))
})

test('the response to the later request wins, whichever arrives first', () => {
  for (const _ of [1, 2, 3]) getValue([NAME, '#{elsewhere}'], undefined)
  waiting[1]!([pairOf('w.a', 4)])
  waiting[0]!([pairOf('w.a', 3)])
  expect(getLocalValue(NAME)).toBe(4)
  waiting[2]!([pairOf('w.a', 5)])
  expect(getLocalValue(NAME)).toBe(5)
})

test('rows that are removed while their collection is still being read do not come back', () => {
  const rows = (...keys: string[]) => {
    const treeNodeBindings = { keys, providers: Object.fromEntries(keys.map(key => [key, {}])) }
    return [pairOf('w.rows.collectionModel', { '.type': 'TreeBindings', id: 'w.rows', treeNodeBindings })]
  }
  const remove = (key: string) =>
    container.push({ providerChanges: { 'w.rows': { providers: { remove: { [key]: null } } } } })
  getValue('#{w.rows.collectionModel}', undefined)
  remove('a')
  waiting[0]!(rows('a', 'b'))
  remove('b')
  waiting[1]!(rows('b'))
  waiting[2]?.(rows())
  expect(getLocalValue('#{w.rows.collectionModel.treeNodeBindings.keys}')).toEqual([])
})

test('a collection that changes faster than it can be read is not requested for each change', () => {
  const change = (price: number) =>
    container.push({ providerChanges: { 'w.rows': { providers: { update: { a: { price } } } } } })
  const answer = (at: number, price: number) => {
    const treeNodeBindings = { keys: ['a'], providers: { a: { price } } }
    waiting[at]!([
      pairOf('w.rows.collectionModel', { '.type': 'TreeBindings', id: 'w.rows', treeNodeBindings }),
    ])
  }
  const price = () => getLocalValue('#{w.rows.collectionModel.treeNodeBindings.providers}')?.a.price
  getValue('#{w.rows.collectionModel}', undefined)
  for (const price of [2, 3, 4, 5]) change(price)
  expect(waiting).toHaveLength(3)
  answer(0, 1)
  answer(1, 2)
  expect([price(), waiting.length]).toEqual([2, 4])
  answer(2, 4)
  waiting[3]!(LOST)
  container.push({ variableChanges: { elsewhere: 1 } })
  answer(4, 5)
  expect([price(), waiting.length]).toEqual([5, 5])
  change(6)
  expect([price(), waiting.length]).toEqual([6, 5])
})

test('a value written to an element of a list is not shown in another element that takes its place', () => {
  tell('w', { list: [{ a: 1 }] })
  const [written] = getLocalValue('#{w.list}')
  setValue({ name: '#{w.list[0].a}', value: 5 }, undefined, undefined)
  tell('w.list', [{ a: 7 }, { a: 1 }])
  expect(getLocalValue('#{w.list}')).toEqual([{ a: 7 }, { a: 1 }])
  expect(written).toEqual({ a: 5 })
})

test('fetched rows do not replace newer ones', () => {
  const rows = { keys: ['a', 'b', 'c', 'd'], providers: { a: { n: 1 } } }
  tell('w.collectionModel', { '.type': 'TreeBindings', id: 'w', treeNodeBindings: rows })
  getLocalValue('#{w.collectionModel.iterator}').nextSet(null, null)
  container.push({ providerChanges: { w: { providers: { update: { b: { n: 3 } } } } } })
  tell("w.collectionModel.treeNodeBindings.providers['c'].n", 4)
  waiting[0]!({ b: { n: 10 }, c: { n: 10, m: 10 }, d: { n: 10 } })
  const { providers } = getLocalValue('#{w.collectionModel}').treeNodeBindings
  expect(providers).toEqual({ a: { n: 1 }, b: { n: 3 }, c: { n: 4, m: 10 }, d: { n: 10 } })
})

const ROW = { providerChanges: { w: { providers: { update: { a: { n: 2 } } } } } }

test.for([
  ['the row', ROW],
  [
    'the row as a value',
    { variableChanges: { "w.collectionModel.treeNodeBindings.providers['a']": { n: 2 } } },
  ],
  ['all rows', { variableChanges: { 'w.collectionModel': collectionOf('w', { a: { n: 2 } }) } }],
  ['the row before the first response', ROW, true],
] as const)(
  'a collection inside a row stays, but is requested again, when the model changes %s',
  ([, event, isEarly]) => {
    const id = "w.collectionModel.treeNodeBindings.providers['a'].lines"
    const answer = (at: number, count: number) =>
      waiting[at]!([pairOf(`${id}.collectionModel`, collectionOf(id, { tea: { count } }))])
    const row = () => getLocalValue("#{w.collectionModel.treeNodeBindings.providers['a']}")
    const count = () => row().lines?.collectionModel.treeNodeBindings.providers.tea.count
    vi.useFakeTimers()
    tell('w.collectionModel', collectionOf('w', { a: { n: 1 } }))
    startGetValueBatchRequest()
    getLocalValue(`#{${id}.collectionModel}`)
    flushGetValueBatchRequest()
    if (isEarly) container.push(event)
    answer(0, 1)
    if (!isEarly) container.push(event)
    expect([row().n, count(), waiting.length]).toEqual([2, 1, 2])
    for (let change = 0; change < 3; change++) container.push(event)
    answer(1, 2)
    expect([count(), waiting.length]).toEqual([2, 2])
    vi.advanceTimersByTime(1000)
    expect(waiting.length).toBe(3)
    waiting[2]!(LOST)
    container.push(event)
    answer(3, 3)
    vi.advanceTimersByTime(1000)
    expect([count(), waiting.length]).toEqual([3, 4])
  },
)

test('rows that a new response lacks stay, and are requested again', () => {
  const id = "w.collectionModel.treeNodeBindings.providers['a'].lines"
  const answer = (at: number, count: number, keys: string[]) => {
    const collection = collectionOf(id, Object.fromEntries(keys.map(key => [key, { count }])))
    collection.treeNodeBindings.keys = ['tea', 'jam', 'oil', 'fig']
    waiting[at]!([pairOf(`${id}.collectionModel`, collection)])
  }
  const rows = () => getLocalValue(`#{${id}.collectionModel}`).treeNodeBindings.providers
  vi.useFakeTimers()
  tell('w.collectionModel', collectionOf('w', { a: { n: 1 } }))
  getValue(`#{${id}.collectionModel}`, undefined)
  answer(0, 1, ['tea', 'jam', 'oil'])
  const change = { providerChanges: { w: { providers: { update: { a: { n: 2 } } } } } }
  container.push(change)
  for (const key of ['jam', 'oil']) {
    const name = `#{${id}.collectionModel.treeNodeBindings.providers['${key}'].text}`
    setValue({ name, value: 'sweet' }, undefined, undefined)
  }
  waiting[3]!([STORED])
  const release = holdKeptCollections()
  answer(1, 2, ['tea'])
  const kept = { count: 1, text: 'sweet' }
  expect(rows()).toEqual({ tea: { count: 2 }, jam: kept, oil: kept })
  release()
  vi.advanceTimersByTime(1000)
  answer(4, 2, [])
  for (const [at, key] of ['tea', 'jam', 'oil'].entries()) waiting[5 + at]!({ [key]: { count: 3 } })
  expect(rows()).toEqual({ tea: { count: 3 }, jam: { count: 3, text: 'sweet' }, oil: { count: 3 } })
  vi.advanceTimersByTime(1000)
  const asked = vi.spyOn(container.channel, 'invoke')
  container.push(change)
  answer(8, 4, [])
  waiting[9]!({ tea: { count: 4 }, jam: { count: 4 } })
  // A set that began with "oil" would also have "fig", which the page did not request before.
  expect(asked.mock.lastCall![1].params).toEqual([id, 'next', 'jam'])
  vi.advanceTimersByTime(1000)
  container.push(change)
  answer(11, 5, [])
  container.push({ providerChanges: { [id]: { providers: { remove: { jam: {}, oil: {} } } } } })
  waiting[12]!({ tea: { count: 5 } })
  expect(waiting).toHaveLength(13)
})

/** A bean that refuses some values and changes others. */
class Line {
  #price: number | null = 1
  note: string | null = 'a'

  get price(): number | null {
    return this.#price
  }

  set price(price: number | null) {
    if (price === 7) throw new ValidationException('Not seven.')
    this.#price = price === 9 ? 10 : price
  }
}

const NAMES = ['o', 'o.line', 'o.line.price', 'o.line.note', 'o.count', 's']
const WRITABLE = ['o.line.price', 'o.line.note', 'o.count', 's']

/** Returns a generator of random numbers from 0 to 1 that are determined by a seed. */
function randomOf(seed: number): () => number {
  let state = seed * 7919 + 1
  return () => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff
    return (state >> 8) / 0x800000
  }
}

const textOf = (value: unknown) => JSON.stringify(value ?? null).replaceAll('{".null":true}', 'null')

/** Reads, writes and changes values at random until nothing is pending. Returns what is wrong at that point. */
async function play(seed: number): Promise<string[]> {
  const random = randomOf(seed)
  const below = (end: number) => Math.floor(random() * end)
  const pick = <Item>(items: readonly Item[]) => items[below(items.length)]!
  const model = startContainer({ beans: { o: { line: new Line(), count: 1 }, s: 's' } })

  // Events are delayed, but never overtaken by a response that was sent after them.
  const tellAtOnce = model.push.bind(model)
  let told = 0
  model.push = event => {
    told = Math.max(told, Date.now() + below(100))
    setTimeout(() => tellAtOnce(event), told - Date.now())
  }
  model.lag = () => Math.max(0, told - Date.now()) + below(300)

  const screen = new Map<string, string>()
  const show = (names: string[]) => {
    startGetValueBatchRequest()
    for (const name of names) screen.set(name, textOf(getLocalValue(`#{${name}}`)))
    flushGetValueBatchRequest()
  }
  const isInside = (name: string, outer: string) => `${name}.`.startsWith(`${outer}.`)
  const update = (changed: string[]) =>
    show(NAMES.filter(name => changed.some(other => isInside(name, other) || isInside(other, name))))
  addBatchDataChangeListener(update)

  const writeOne = () => setValue({ name: `#{${pick(WRITABLE)}}`, value: below(12) }, null, null)
  const steps: (() => void)[] = [
    writeOne,
    () => {
      startBatchRequest()
      writeOne()
      writeOne()
      flushBatchRequest(random() < 0.5, null, null)
    },
    () => show(NAMES.filter(() => random() < 0.5)),
    () => getValue([`#{${pick(NAMES)}}`, `#{${pick(NAMES)}}`], null, null),
    () => {
      const hasLine = model.read('#{o.line}') instanceof Line
      model.write(`#{${pick(hasLine ? WRITABLE : ['o.count', 's'])}}`, pick([null, 2, 3, 4]))
    },
    () => model.write('#{o.line}', pick([new Line(), new Line(), null, 'none'])),
    () => model.failNext(pick(['setValue', 'getValue'])),
    () => model.loseNext(pick(['setValue', 'getValue'])),
    () => {
      model.delay = below(200)
    },
    () => {
      // From now on, the cache has less than the model.
      const root = pick(['o', 's'])
      removeVariable(root)
      for (const name of NAMES) if (isInside(name, root)) screen.delete(name)
    },
  ]
  for (let step = 0; step < 40; step++) {
    pick(steps)()
    await vi.advanceTimersByTimeAsync(random() < 0.02 ? PATIENCE : below(150))
  }
  await vi.advanceTimersByTimeAsync(3 * PATIENCE)
  removeBatchDataChangeListener(update)

  const faults = model.requests.length > 100 ? [`${seed}: asks ${model.requests.length} times`] : []
  for (const name of NAMES) {
    const cached = getLocalValue(`#{${name}}`)
    const there = model.read(`#{${name}}`)
    const expected = textOf(there instanceof Line ? { note: there.note, price: there.price } : there)
    const shown = screen.get(name) ?? textOf(cached)
    if (shown !== textOf(cached)) faults.push(`${seed}: ${name} shows ${shown}, not ${textOf(cached)}`)
    if (cached === undefined || name === 'o' || textOf(cached) === expected) continue
    faults.push(`${seed}: ${name} is ${textOf(cached)}, not ${expected}`)
  }
  for (const root of ['o', 's']) removeVariable(root)
  return faults
}

test('when nothing is pending, the cache and the screen match the model', async () => {
  vi.useFakeTimers()
  const faults: string[] = []
  for (let seed = 0; seed < 300; seed++) faults.push(...(await play(seed)))
  expect(faults).toEqual([])
})
