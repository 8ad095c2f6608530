import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  addBatchDataChangeListener,
  addDataChangeListeners,
  addVariable,
  context,
  getLocalValue,
  processDataChangeEvent,
  removeBatchDataChangeListener,
  removeDataChangeListeners,
  setLocalValue,
} from './index.ts'
import { captureLog } from './test-support.ts'

let log: string[]
let told: string[][]
const listener = (names: string[]) => told.push(names)

beforeEach(() => {
  log = captureLog()
  told = []
  addBatchDataChangeListener(listener)
})

afterEach(() => {
  removeBatchDataChangeListener(listener)
  context.clearWeakReferences()
  vi.restoreAllMocks()
})

function cacheProducts(providers: Record<string, object>): void {
  const value = {
    '.type': 'TreeBindings',
    id: 'bindings.products',
    treeNodeBindings: { keys: ['a', 'b'], providers },
  }
  setLocalValue({ name: '#{bindings.products.collectionModel}', value }, null, null)
}

test('changed values are cached, and also reported by their short name if the row has an alias', () => {
  const alias = context.addCompressedReference('bindings.a')
  processDataChangeEvent({ variableChanges: { 'bindings.a.name': 'Ada', 'bindings.ab': 1, i: null } })
  expect(told).toEqual([['bindings.a.name', `${alias}.name`, 'bindings.ab', 'i']])
  expect(getLocalValue('#{bindings.a.name}')).toBe('Ada')
  expect(getLocalValue('#{i}')).toBeNull()
})

test('a value that cannot be cached does not affect the others', () => {
  processDataChangeEvent({ variableChanges: { x: 1, 'not a name': 2, y: 3 } })
  expect([getLocalValue('#{x}'), getLocalValue('#{y}')]).toEqual([1, 3])
  expect(log.join()).toContain('unable to set data change event values')
})

test('rows are created, updated and removed in the cached collection', () => {
  const providers = { a: { price: 1 }, b: { price: 2 } }
  cacheProducts(providers)
  const rows = JSON.parse('{ "create": { "c": { "price": 3 }, "__proto__": { "price": 4 } } }')
  processDataChangeEvent({
    providerChanges: {
      'bindings.unknown': { providers: { remove: { a: null } } },
      'bindings.products': {
        columnAttributes: { 'bindings.products.title': 'Products' },
        providers: { ...rows, update: { a: { price: 5 } }, remove: { b: null } },
      },
    },
  })
  expect(Object.entries(providers)).toEqual([
    ['a', { price: 5 }],
    ['c', { price: 3 }],
    ['__proto__', { price: 4 }],
  ])
  // There is no Java layer to ask for the position of new rows, so they come last.
  const keys = getLocalValue('#{bindings.products.collectionModel.treeNodeBindings.keys}')
  expect(keys).toEqual(['a', 'c', '__proto__'])
  expect(told).toEqual([
    ['bindings.products.title'],
    ['bindings.products.collectionModel'],
    ['bindings.products.collectionModel'],
  ])
  expect(getLocalValue('#{bindings.products.title}')).toBe('Products')
})

test('a member that is missing from a new record is not cached as null', () => {
  const nothing = { '.null': true }
  addVariable('sizes', { S: 1, L: 2 })
  processDataChangeEvent({ variableChanges: { sizes: { S: 1 }, 'sizes.S': 1, 'sizes.L': nothing } })
  expect(getLocalValue('#{sizes}')).toEqual({ S: 1 })
  expect(told).toEqual([['sizes', 'sizes.S', 'sizes.L']])
})

test('a variable that becomes null is no member of another one whose name is a letter shorter', () => {
  const nothing = { '.null': true }
  addVariable('orders', [1])
  processDataChangeEvent({ variableChanges: { order: { id: 2 }, orders: nothing } })
  expect(getLocalValue('#{orders}')).toEqual(nothing)
})

test('a value that was looked up by a changed key is cached under the new key, in whatever order they arrive', () => {
  addVariable('shop', { article: 'tea', prices: { tea: 3, jam: 4 } })
  processDataChangeEvent({ variableChanges: { 'shop.prices[shop.article]': 4, 'shop.article': 'jam' } })
  expect(getLocalValue('#{shop.prices}')).toEqual({ tea: 3, jam: 4 })
})

test('a value that was looked up by a row that is gone changes no other value, and does not affect the others', () => {
  addVariable('shop', { rows: [], titles: { a: 'Tea' }, names: { a: 'Tea' } })
  processDataChangeEvent({
    variableChanges: {
      'shop.names[shop.rows[0].kind]': 'Jam',
      'shop.titles[shop.rows[0].kind]': 'Jam',
      'shop.titles[viewScope.kind]': 'Jam',
    },
  })
  expect(getLocalValue('#{shop}')).toEqual({ rows: [], titles: { a: 'Tea' }, names: { a: 'Tea' } })
  expect(told).toHaveLength(1)
})

test('a value of an element that a list has lost does not add an element to the list', () => {
  addVariable('order', { lines: [{ name: 'Tea' }] })
  const gone = { '.null': true }
  processDataChangeEvent({
    variableChanges: {
      'order.lines': [],
      'order.lines[0].name': gone,
      'order.lines[0]["name"]': gone,
      'order.lines[0]': gone,
    },
  })
  expect(getLocalValue('#{order.lines}')).toEqual([])
})

test('every callback of a name is called with every expression registered for that name', () => {
  const heard: string[] = []
  const first = (expression: string) => heard.push(`first ${expression}`)
  const second = (expression: string) => heard.push(`second ${expression}`)
  addDataChangeListeners('#{p + q}', first)
  addDataChangeListeners('#{p}', second)
  processDataChangeEvent({ variableChanges: { p: 1 } })
  expect(heard).toEqual(['first #{p + q}', 'first #{p}', 'second #{p + q}', 'second #{p}'])
  removeDataChangeListeners('#{p}')
  processDataChangeEvent({ variableChanges: { p: 2 } })
  expect(heard.slice(4)).toEqual(['first #{p + q}', 'second #{p + q}'])
  removeDataChangeListeners('#{p + q}')
  processDataChangeEvent({ variableChanges: { p: 2 } })
  expect(heard).toHaveLength(6)
})

test('the next listener is called even if one throws or removes itself', () => {
  const heard: string[] = []
  const leaving = () => removeBatchDataChangeListener(leaving)
  const broken = () => {
    throw new Error('broken')
  }
  const last = () => heard.push('last')
  for (const listener of [leaving, broken, last]) addBatchDataChangeListener(listener)
  addDataChangeListeners('#{z}', broken)
  processDataChangeEvent({ variableChanges: { z: 1 } })
  expect(heard).toEqual(['last'])
  expect(log.filter(line => line.includes('broken'))).toHaveLength(2)
  for (const listener of [broken, last]) removeBatchDataChangeListener(listener)
  removeDataChangeListeners('#{z}')
})

test('listeners are also called for an event without changes', () => {
  addVariable('k', 1)
  processDataChangeEvent({})
  expect(told).toEqual([[]])
})
