import { Deferred, type Promised } from '#base'
import { awaitsOrder, getLocalValue, type TreeNodeBindings, type TreeNodeIterator } from '#el'

type Callback = (request: unknown, response: unknown) => void
type Answer = Parameters<Callback>

/**
 * How many ranges are requested at a time, and how long they may take together, in milliseconds. The Java layer
 * processes requests one after the other: slow ones would time out, and whatever the user does next has to wait.
 */
const MOST_RANGES = 10
const LONGEST_TIME = 2000

/** The result of requesting some ranges. */
type Arrival = [
  /** The rows of the collection as it is cached now: the model may have replaced it. */
  rows: TreeNodeIterator,
  /** Whether the rows are still the same, in the same order. */
  isInOrder: boolean,
  /** The request and the response if a range could not be fetched. */
  failure?: Answer,
]

/** The loading of one collection, shared by all who wait for its rows. */
interface Loading {
  /** How many rows arrive at a time; 0 until the first ones have arrived. */
  rangeSize: number
  /** How many ranges are requested next. */
  count: number
  /** Defined while ranges are on their way. */
  arrival?: Deferred<Arrival> | undefined
}

const loadings = new WeakMap<TreeNodeBindings, Loading>()

/**
 * Fetches rows until the first `numberOfRows` are cached; -1 means all rows. Those before `startingPoint` are cached for
 * sure and not counted. Calls one of the callbacks once.
 */
export function bulkLoadProviders(
  rows: TreeNodeIterator,
  startingPoint: number,
  numberOfRows: number,
  success: Callback,
  failed: Callback,
): void {
  const load = (iterator: TreeNodeIterator, start: number, failure?: Answer) => {
    const { keys } = iterator.treeNodeBindings
    const wanted = numberOfRows === -1 ? keys.length : Math.min(numberOfRows, keys.length)
    const next = Math.max(0, start + iterator.getCachedRowCount(start))
    if (next >= wanted) {
      try {
        success(null, null)
      } catch (error) {
        failed(error, null)
      }
    } else if (failure) failed(...failure)
    else {
      fetchRanges(iterator, next, wanted).done((current, isInOrder, missing) =>
        load(current, isInOrder ? next : startingPoint, missing),
      )
    }
  }
  load(rows, startingPoint)
}

/** Requests the missing rows from `next` on, or waits for those of the same collection that are already on their way. */
function fetchRanges(rows: TreeNodeIterator, next: number, wanted: number): Promised<Arrival> {
  const bindings = rows.treeNodeBindings
  const loading: Loading = loadings.get(bindings) ?? { rangeSize: 0, count: 1 }
  if (loading.arrival) return loading.arrival
  const arrival = new Deferred<Arrival>()
  loading.arrival = arrival
  loadings.set(bindings, loading)

  const { keys } = bindings
  const starts = findStarts(rows, next, wanted, loading)
  const begin = performance.now()
  let pending = starts.length
  let failure: Answer | undefined
  const settle = (...answer: Answer) => {
    if (--pending > 0) return
    const current: TreeNodeIterator = getLocalValue(`#{${rows.id}.collectionModel.iterator}`) ?? rows
    const isInOrder = current.treeNodeBindings.keys === keys
    // Gives up when no rows have arrived, instead of requesting them forever. Removed rows have no values, but they are
    // listed until the new order is known.
    const isFinal = isInOrder && !awaitsOrder(bindings)
    if (isFinal && current.getCachedRowCount(next) === 0) failure ??= answer
    const time = (performance.now() - begin) / starts.length
    loading.count = Math.max(1, Math.min(MOST_RANGES, Math.floor(LONGEST_TIME / time)))
    loading.arrival = undefined
    arrival.resolve(current, isInOrder, failure)
  }
  const loaded = (request: unknown, response: unknown) => {
    loading.rangeSize = Math.max(loading.rangeSize, Object.keys(Object(response)).length)
    settle(request, response)
  }
  const notLoaded = (...answer: Answer) => {
    failure ??= answer
    settle(...answer)
  }
  for (const start of starts) {
    rows.setCurrentIndex(start)
    rows.nextSet(loaded, notLoaded)
  }
  return arrival
}

/** Returns where the ranges to request next begin. It is only one until the size of a range is known. */
function findStarts(
  rows: TreeNodeIterator,
  next: number,
  wanted: number,
  { rangeSize, count }: Loading,
): number[] {
  const starts = [next]
  while (rangeSize > 0 && starts.length < count) {
    const end = starts.at(-1)! + rangeSize
    const start = end + rows.getCachedRowCount(end)
    if (start >= wanted) break
    starts.push(start)
  }
  return starts
}
