import { beforeEach, expect, test, vi } from 'vitest'
import { Collection, type Container, startContainer } from '#container'
import { getLocalValue, getValue, removeVariable, type TreeNodeIterator } from '#el'
import '../../el/publish.ts'
import { bulkLoadProviders } from './row-iterators.ts'

const RANGE = 10
const MODEL = '#{shop.products.collectionModel}'

let products: Collection<{ id: string }>
let container: Container
let rows: TreeNodeIterator

/** Starts with 250 rows, of which the first 10 are cached. */
beforeEach(async () => {
  removeVariable('shop')
  products = new Collection(
    Array.from({ length: 250 }, (_, at) => ({ id: `p${at}` })),
    { key: 'id', rangeSize: RANGE },
  )
  container = startContainer({ beans: { shop: { products } } })
  await new Promise((resolve, reject) => getValue(MODEL, resolve, reject))
  rows = getLocalValue(MODEL.replace('}', '.iterator}'))
  container.requests.length = 0
})

/** Calls `work` when the response to the n-th request is on its way. */
function onResponse(wanted: number, work: () => void): void {
  let count = 0
  container.lag = () => {
    if (++count === wanted) work()
    return 0
  }
}

const loadAll = () =>
  new Promise<string>(resolve =>
    bulkLoadProviders(
      rows,
      0,
      -1,
      () => resolve('loaded'),
      (_, error) => resolve((error as Error).message),
    ),
  )

test('requests several ranges at once when their size is known', async () => {
  container.lag = () => (container.requests.length > 1 ? 1e6 : 0)
  void loadAll()
  await vi.waitFor(() => expect(container.requests).toHaveLength(11))
})

test.for<[title: string, prepare: () => void, outcome: string, cached: number, requests: number]>([
  ['requests each range once', () => {}, 'loaded', 250, 24],
  [
    'skips cached rows',
    () => {
      const cached = products.rows.slice(55, 155).map(row => [row.id, row])
      Object.assign(rows.treeNodeBindings.providers, Object.fromEntries(cached))
    },
    'loaded',
    250,
    15,
  ],
  [
    'makes few additional requests if the first range is short',
    () => {
      const { range } = products
      products.range = (...from) =>
        range.apply(products, from).slice(0, container.requests.length > 1 ? RANGE : 1)
    },
    'loaded',
    250,
    33,
  ],
  [
    'stops after a failure',
    () => onResponse(4, () => container.failNext('fetchSetRelativeTo', new Error('No network.'))),
    'No network.',
    50,
    11,
  ],
  [
    'succeeds if the missing rows are removed meanwhile',
    () => onResponse(4, () => container.change(() => products.rows.splice(15))),
    'loaded',
    15,
    11,
  ],
])('%s', async ([_, prepare, outcome, cached, requests]) => {
  prepare()
  expect(await loadAll()).toBe(outcome)
  expect([rows.getCachedRowCount(0), container.requests.length]).toEqual([cached, requests])
})
