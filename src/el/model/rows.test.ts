import { beforeEach, expect, test } from 'vitest'
import { Collection, type Container, startContainer } from '../../container/index.ts'
import '../publish.ts'
import { addVariable, getLocalValue, getValue, setContext, setValue, type TreeNodeIterator } from './index.ts'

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
  container = startContainer({ bindings: { page: { products } } })
  await answer((done, failed) => setContext('', done, failed))
  await answer((done, failed) => setContext('page', done, failed))
  await answer((done, failed) => getValue('#{bindings.products.collectionModel}', done, failed))
  rows = getLocalValue('#{bindings.products.collectionModel.iterator}')
  container.requests.length = 0
})

type Callback = (request: any, response: any) => void

function answer(ask: (done: Callback, failed: Callback) => void): Promise<any> {
  return new Promise((resolve, reject) =>
    ask(
      (_, response) => resolve(response),
      (_, error) => reject(error),
    ),
  )
}

test('moving past the delivered rows fetches the next range once', async () => {
  expect(rows.getCachedRowCount(0)).toBe(25)
  rows.setCurrentIndex(24)
  expect(rows.localNext()).toBeUndefined()
  const [{ value: row }] = await answer((done, failed) => rows.next(done, failed))
  expect(row.rowKey()).toBe('r25')
  expect(row.getProvider()).toEqual({ id: 'r25', price: 25 })
  for (let index = 26; index < 50; index++) expect(rows.localNext()?.index).toBe(index)
  expect(rows.localNext()).toBeUndefined()
  expect(container.requests).toMatchObject([
    { method: 'fetchSetRelativeTo', params: ['bindings.products', 'next', 'r25'] },
  ])
})

test('a write through the alias of a row changes that row alone', async () => {
  rows.setCurrentIndex(29)
  const [{ value: row }] = await answer((done, failed) => rows.next(done, failed))
  const alias = row.getAlias(true)
  expect(row.getAlias(true)).toBe(alias)
  const before = structuredClone(rows.treeNodeBindings.providers)
  await answer((done, failed) => setValue({ name: `#{${alias}.price}`, value: 7.5 }, done, failed))
  expect(getLocalValue(`#{${alias}.price}`)).toBe(7.5)
  expect(rows.treeNodeBindings.providers).toEqual({ ...before, "O'Neil.7]": { id: "O'Neil.7]", price: 7.5 } })
  expect(products.rows.filter((row, at) => row.price !== at)).toEqual([{ id: "O'Neil.7]", price: 7.5 }])
})

test.for(['price', 'bindings.price.inputValue'])('a page writes its row by %s', async path => {
  addVariable('row', rows.localFetch(3))
  await answer((done, failed) => setValue({ name: `#{row.${path}}`, value: 7.5 }, done, failed))
  expect(getLocalValue(`#{row.${path}}`)).toBe(7.5)
  expect(products.rows[3]).toEqual({ id: 'r3', price: 7.5 })
})
