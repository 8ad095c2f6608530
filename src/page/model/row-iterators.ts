import { rowAt, type TreeNode, TreeNodeIterator } from '#el'

/** Iterates over the available rows of a list or of a model collection. */
export interface RowIterator {
  next(): any
  hasNext(): boolean
  isTreeNodeIterator(): boolean
  /** Returns how many rows are available, counted from the first. */
  getAvailableCount(): number
  getTotalCount(): number
  /** Returns the key of the current row; null before the first. */
  getRowKey(): any
  /** Return the key and the cached values of any row, without creating the record that {@link next} returns. */
  keyAt(index: number): unknown
  valuesAt(index: number): unknown
  /** Sets the current row. The next row is the one after it, so -1 starts over. */
  setCurrentIndex(index: number): void
}

export function createIterator(items: readonly unknown[] | TreeNodeIterator): RowIterator {
  return items instanceof TreeNodeIterator ? new CollectionRows(items) : new ListRows(items)
}

class ListRows implements RowIterator {
  readonly #items: readonly unknown[]
  #index = -1

  constructor(items: readonly unknown[]) {
    this.#items = items
  }

  next(): unknown {
    return this.hasNext() ? this.#items[++this.#index] : undefined
  }

  hasNext(): boolean {
    return this.#index + 1 < this.#items.length
  }

  isTreeNodeIterator(): boolean {
    return false
  }

  getAvailableCount(): number {
    return this.#items.length
  }

  getTotalCount(): number {
    return this.#items.length
  }

  getRowKey(): unknown {
    return this.keyAt(this.#index)
  }

  keyAt(index: number): unknown {
    const item = this.#items[index] as { rowKey?(): unknown } | null | undefined
    if (item === undefined || item === null) return null
    return typeof item.rowKey === 'function' ? item.rowKey() : index
  }

  valuesAt(index: number): unknown {
    return this.#items[index]
  }

  setCurrentIndex(index: number): void {
    this.#index = index
  }
}

class CollectionRows implements RowIterator {
  readonly #rows: TreeNodeIterator
  #started = false

  constructor(rows: TreeNodeIterator) {
    this.#rows = rows
  }

  next(): TreeNode | undefined {
    const row = this.#started ? this.#rows.localNext() : this.#rows.localFirst()
    this.#started = true
    return row
  }

  hasNext(): boolean {
    const { treeNodeBindings: rows } = this.#rows
    const next = this.#started ? this.#rows.getCurrentIndex() + 1 : 0
    return Boolean(rowAt(rows, rows.keys[next]))
  }

  isTreeNodeIterator(): boolean {
    return true
  }

  getAvailableCount(): number {
    return this.#rows.getCachedRowCount(0)
  }

  getTotalCount(): number {
    return this.#rows.treeNodeBindings.keys.length
  }

  getRowKey(): unknown {
    return this.#started ? this.#rows.getCurrentKey() : null
  }

  keyAt(index: number): unknown {
    return this.#rows.treeNodeBindings.keys[index]
  }

  valuesAt(index: number): unknown {
    return rowAt(this.#rows.treeNodeBindings, this.keyAt(index))
  }

  setCurrentIndex(index: number): void {
    this.#rows.setCurrentIndex(index)
    this.#started = index !== -1
  }
}

/**
 * How many ranges are requested at a time. The Java layer processes requests one after the other: with more of them,
 * the last ones might time out, and whatever the user does next would have to wait.
 */
const PARALLEL_RANGES = 10

/**
 * Fetches rows until the first `numberOfRows` are cached; -1 means all rows. The first response shows how many rows
 * arrive at a time (`rangeSize`). From then on, several ranges are requested at once.
 */
export function bulkLoadProviders(
  rows: TreeNodeIterator,
  startingPoint: number,
  numberOfRows: number,
  success: (request: unknown, response: unknown) => void,
  failed: (request: unknown, response: unknown) => void,
  rangeSize = 0,
): void {
  const total = rows.treeNodeBindings.keys.length
  const wanted = numberOfRows === -1 ? total : Math.min(numberOfRows, total)
  const next = Math.max(0, startingPoint + rows.getCachedRowCount(startingPoint))
  if (next >= wanted) {
    try {
      success(null, null)
    } catch (error) {
      failed(error, null)
    }
    return
  }

  const starts = [next]
  while (rangeSize > 0 && starts.length < PARALLEL_RANGES) {
    const end = starts.at(-1)! + rangeSize
    const start = end + rows.getCachedRowCount(end)
    if (start >= wanted) break
    starts.push(start)
  }

  let pending = starts.length
  let failure: [request: unknown, response: unknown] | undefined
  const finish = (request: unknown, response: unknown) => {
    if (--pending > 0) return
    // Gives up when no rows have arrived, instead of requesting them forever. Removed rows are no reason to give up.
    const isMissing = next < rows.treeNodeBindings.keys.length && rows.getCachedRowCount(next) === 0
    if (failure || isMissing) failed(...(failure ?? [request, response]))
    else bulkLoadProviders(rows, next, wanted, success, failed, rangeSize)
  }
  const loaded = (request: unknown, response: unknown) => {
    rangeSize = Math.max(rangeSize, Object.keys(Object(response)).length)
    finish(request, response)
  }
  const notLoaded = (request: unknown, response: unknown) => {
    failure ??= [request, response]
    finish(request, response)
  }
  for (const start of starts) {
    rows.setCurrentIndex(start)
    rows.nextSet(loaded, notLoaded)
  }
}
