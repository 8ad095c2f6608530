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
