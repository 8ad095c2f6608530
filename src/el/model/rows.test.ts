import { beforeEach, expect, test, vi } from 'vitest'
import { Collection, type Container, startContainer } from '../../container/index.ts'
import '../publish.ts'
import { readAgain } from './get-value.ts'
import {
  addVariable,
  flushBatchRequest,
  getLocalValue,
  getValue,
  processDataChangeEvent,
  removeVariable,
  setContext,
  setValue,
  startBatchRequest,
  TreeNode,
  type TreeNodeIterator,
} from './index.ts'
import { answer, captureLog } from './test-support.ts'

interface Product {
  id: string
  price: number
}

let products: Collection<Product>
let container: Container
let rows: TreeNodeIterator

beforeEach(async () => {
  const ids = Array.from({ length: 60 }, (_, at) => (at === 30 ? "O'Neil.7]" : `r${at}`))
  products = new Collection(
    ids.map((id, price) => ({ id, price })),
    { key: 'id', rangeSize: 25 },
  )
  container = startContainer({
    bindings: { page: { products } },
    beans: { shop: { describe: (price: number) => `costs ${price}` } },
  })
  await answer((done, failed) => setContext('', done, failed))
  await answer((done, failed) => setContext('page', done, failed))
  await answer((done, failed) => getValue('#{bindings.products.collectionModel}', done, failed))
  rows = getLocalValue('#{bindings.products.collectionModel.iterator}')
  container.requests.length = 0
})

const keys = () => rows.treeNodeBindings.keys.map(String)
const ids = () => products.rows.map(({ id }) => id)
/** Returns the cached row at a position. */
const rowAt = (place: number) => rows.localFetch(place)?.getProvider()

/** Returns the row to which a move leads. */
async function moveTo(move: 'first' | 'last' | 'next' | 'previous'): Promise<TreeNode> {
  const [{ value }] = await answer((done, failed) => rows[move](done, failed))
  return value
}

test('moving past the cached rows fetches the next range once', async () => {
  expect(rows.getCachedRowCount(0)).toBe(25)
  rows.setCurrentIndex(24)
  expect(rows.localNext()).toBeUndefined()
  const row = await moveTo('next')
  expect(row.rowKey()).toBe('r25')
  expect(row.getProvider()).toEqual({ id: 'r25', price: 25 })
  for (let index = 26; index < 50; index++) expect(rows.localNext()?.index).toBe(index)
  expect(rows.localNext()).toBeUndefined()
  expect(container.requests).toMatchObject([
    { method: 'fetchSetRelativeTo', params: ['bindings.products', 'next', 'r25'] },
  ])
})

test('a write through the alias of a row changes only that row', async () => {
  rows.setCurrentIndex(29)
  const row = await moveTo('next')
  const alias = row.getAlias(true)
  expect(row.getAlias(true)).toBe(alias)
  const before = structuredClone(rows.treeNodeBindings.providers)
  await answer((done, failed) => setValue({ name: `#{${alias}.price}`, value: 7.5 }, done, failed))
  expect(getLocalValue(`#{${alias}.price}`)).toBe(7.5)
  expect(rows.treeNodeBindings.providers).toEqual({ ...before, "O'Neil.7]": { id: "O'Neil.7]", price: 7.5 } })
  expect(products.rows.filter((row, at) => row.price !== at)).toEqual([{ id: "O'Neil.7]", price: 7.5 }])
})

test('the Java layer can read a row by the names that it has on the page', async () => {
  const row = rows.localFetch(3)!
  const uncached = new TreeNode(rows, 50)
  addVariable('row', row)
  const expressions = ['#{shop.describe(row.price)}', `#{${uncached.getAlias(true)}.price}`]
  const pairs = await answer((done, failed) => getValue(expressions, done, failed))
  expect(pairs.slice(0, 2)).toMatchObject([
    { name: expressions[0], value: 'costs 3' },
    { name: expressions[1], value: 50 },
  ])
  expect(uncached.getProvider()).toBeUndefined()
})

test.for(['price', 'bindings.price.inputValue'])('a page writes its row by %s', async path => {
  addVariable('row', rows.localFetch(3))
  await answer((done, failed) => setValue({ name: `#{row.${path}}`, value: 7.5 }, done, failed))
  expect(getLocalValue(`#{row.${path}}`)).toBe(7.5)
  expect(products.rows[3]).toEqual({ id: 'r3', price: 7.5 })
})

test('a move past the last row fails, and the next move leads back', async () => {
  expect((await moveTo('last')).rowKey()).toBe('r59')
  await expect(moveTo('next')).rejects.toEqual([{ name: undefined, value: undefined }])
  expect([rows.getCurrentIndex(), rows.hasNext(), rows.localNext()]).toEqual([60, false, undefined])
  expect((await moveTo('previous')).rowKey()).toBe('r59')
  expect((await moveTo('first')).rowKey()).toBe('r0')
  expect([rows.hasPrevious(), rows.hasNext(), rows.localPrevious()]).toEqual([false, true, undefined])
})

test('the current row is removed here and in the Java layer, and the next one becomes current', async () => {
  rows.setCurrentIndex(1)
  await answer((done, failed) => rows.removeCurrentRow(done, failed))
  expect([rows.getCurrentIndex(), rows.getCurrentKey()]).toEqual([1, 'r2'])
  expect(products.rows).toHaveLength(59)
  await moveTo('last')
  await answer((done, failed) => rows.removeCurrentRow(done, failed))
  expect([rows.getCurrentIndex(), rows.getCurrentKey()]).toEqual([57, 'r58'])
  expect(products.rows.at(-1)?.id).toBe('r58')
})

test('a row stays if the Java layer does not remove it', async () => {
  captureLog()
  container.failNext('removeRowWithKey')
  rows.setCurrentIndex(1)
  await expect(answer((done, failed) => rows.removeCurrentRow(done, failed))).rejects.toBeDefined()
  expect(keys()).toEqual(ids())
})

test('a row is selected by its key, and an unknown key selects none', async () => {
  await answer((done, failed) => rows.setCurrentRowWithKey("O'Neil.7]", done, failed))
  expect(rows.getCurrentIndex()).toBe(30)
  expect(products.currentRow?.price).toBe(30)
  rows.setCurrentRowWithKey('nobody', null, null)
  expect(container.requests).toHaveLength(1)
})

test('a created row arrives with the list of keys', async () => {
  const created = { id: 'new', price: 0 }
  rows.setCurrentIndex(0)
  await answer((done, failed) => rows.createRow(created, true, done, failed))
  await answer((done, failed) => rows.getKeys(done, failed))
  const current = getLocalValue('#{bindings.products.collectionModel.iterator}')
  expect(current.localFirst().getProvider()).toEqual(created)
})

test('a cached collection follows every row that is removed, changed or added', async () => {
  container.change(() => products.rows.splice(1, 1))
  expect([keys(), rowAt(1)]).toEqual([ids(), { id: 'r2', price: 2 }])
  container.change(() => (products.rows[1]!.price = 20))
  expect(rowAt(1)).toEqual({ id: 'r2', price: 20 })
  container.change(() => products.rows.splice(1, 0, { id: 'new', price: 7 }))
  await vi.waitFor(() => expect(keys()).toEqual(ids()))
  expect(rowAt(1)).toEqual({ id: 'new', price: 7 })
  expect(container.requests).toMatchObject([{ method: 'getKeys' }])
})

test('the order is correct in the end if rows are added and removed while it is requested', async () => {
  container.lag = () => 20
  container.change(() => products.rows.unshift({ id: 'first', price: 0 }))
  await vi.waitFor(() => expect(container.requests).toHaveLength(1))
  await new Promise(resolve => setTimeout(resolve, 10))
  container.change(() => products.rows.splice(2, 1))
  container.change(() => products.rows.splice(3, 0, { id: 'second', price: 0 }))
  container.change(() => products.rows.shift())
  await vi.waitFor(() => expect(keys()).toEqual(ids()))
  expect(rows.getCachedRowCount(0)).toBeGreaterThan(20)
  expect(container.requests.map(({ method }) => method)).toEqual(['getKeys', 'getKeys'])
})

test.for([
  ['for the first time', true],
  ['again', false],
] as const)('rows added or removed while a collection is read %s are not missed', async ([, isFirst]) => {
  const model = '#{bindings.products.collectionModel}'
  if (isFirst) removeVariable('bindings')
  container.lag = () => 30
  readAgain([model])
  await new Promise(resolve => setTimeout(resolve, 10))
  container.change(() => products.rows.unshift({ id: 'new', price: 7 }))
  container.change(() => products.rows.splice(3, 1))
  const cached = () => getLocalValue(model)?.treeNodeBindings
  await vi.waitFor(() => expect(cached()?.keys).toEqual(ids()))
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(cached().keys).toEqual(ids())
  expect(cached().providers.new).toEqual({ id: 'new', price: 7 })
})

test('a new row with an unknown position comes last, until the next event', async () => {
  container.failNext('getKeys')
  captureLog()
  container.change(() => products.rows.splice(0, 1, { id: 'new', price: 7 }))
  await vi.waitFor(() => expect(keys()).toEqual([...ids().slice(1), 'new']))
  processDataChangeEvent({ variableChanges: { other: 1 } })
  await vi.waitFor(() => expect(keys()).toEqual(ids()))
})

test('a new row gets its position even if the order is requested in a batch', async () => {
  startBatchRequest()
  container.change(() => products.rows.unshift({ id: 'new', price: 7 }))
  flushBatchRequest(false, null)
  await vi.waitFor(() => expect(keys()).toEqual(ids()))
})

test('an iterator receives fetched rows even if its collection has been replaced in the cache', async () => {
  const model = getLocalValue('#{bindings.products.collectionModel}')
  processDataChangeEvent({
    variableChanges: { 'bindings.products.collectionModel': structuredClone(model) },
  })
  rows.setCurrentIndex(25)
  await answer((done, failed) => rows.nextSet(done, failed))
  expect(rows.getCachedRowCount(0)).toBe(50)
  expect(getLocalValue('#{bindings.products.collectionModel.iterator}').getCachedRowCount(0)).toBe(50)
})

test('a move fails if the rows cannot be fetched', async () => {
  const log = captureLog()
  container.failNext('fetchSetRelativeTo', new Error('No network.'))
  await expect(moveTo('last')).rejects.toMatchObject({ message: 'No network.' })
  expect(log.join()).toContain('No network.')
})
