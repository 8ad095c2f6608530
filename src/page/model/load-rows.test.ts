import { beforeEach, expect, test, vi } from 'vitest'
import { Collection, type Container, startContainer } from '#container'
import { getLocalValue, getValue, removeVariable, type TreeNodeIterator } from '#el'
import '../../el/publish.ts'
import { bulkLoadProviders } from './load-rows.ts'

const RANGE = 10
const MODEL = '#{shop.products.collectionModel}'

let products: Collection<{ id: string }>
let container: Container
let rows: TreeNodeIterator

const iterate = (): TreeNodeIterator => getLocalValue(MODEL.replace('}', '.iterator}'))

/** Starts with 250 rows, of which the first 10 are cached. */
beforeEach(async () => {
  vi.restoreAllMocks()
  removeVariable('shop')
  products = new Collection(
    Array.from({ length: 250 }, (_, at) => ({ id: `p${at}` })),
    { key: 'id', rangeSize: RANGE },
  )
  container = startContainer({ beans: { shop: { products } } })
  await new Promise((resolve, reject) => getValue(MODEL, resolve, reject))
  rows = iterate()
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

test.for([
  ['several ranges at once when their size is known', 0, 11],
  ['slow ranges one after the other, before they time out', 3000, 2],
] as const)('requests %s', async ([_, time, requests]) => {
  let now = 0
  vi.spyOn(performance, 'now').mockImplementation(() => now)
  container.lag = () => {
    now += time
    return container.requests.length > 1 ? 1e6 : 0
  }
  void loadAll()
  await vi.waitFor(() => expect(container.requests.length).toBeGreaterThan(1))
  expect(container.requests).toHaveLength(requests)
})

test('all who wait for the rows of a collection share the requests', async () => {
  expect(await Promise.all([loadAll(), loadAll(), loadAll()])).toEqual(['loaded', 'loaded', 'loaded'])
  expect(container.requests).toHaveLength(24)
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
  [
    'continues when the model sorts the rows meanwhile',
    () => onResponse(4, () => container.change(() => products.rows.reverse())),
    'loaded',
    250,
    30,
  ],
])('%s', async ([_, prepare, outcome, cached, requests]) => {
  prepare()
  expect(await loadAll()).toBe(outcome)
  expect([iterate().getCachedRowCount(0), container.requests.length]).toEqual([cached, requests])
})

test('continues when the next row is replaced, even if the new order arrives late', async () => {
  onResponse(11, () => {
    const lags = [20]
    container.lag = () => lags.shift() ?? 0
    container.change(() => products.rows.splice(120, 1, { id: 'new' }))
  })
  expect(await loadAll()).toBe('loaded')
  expect(iterate().getCachedRowCount(0)).toBe(250)
})
