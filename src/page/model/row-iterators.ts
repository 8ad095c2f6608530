import type { TreeNodeIterator } from '#el'

/** Walks the rows that can be read now, of a list or of a collection of the model. */
export interface RowIterator {
  next(): any
  hasNext(): boolean
  isTreeNodeIterator(): boolean
  /** How many rows can be read now, from the first. */
  getAvailableCount(): number
  getTotalCount(): number
  /** The key of the row that came last; null before the first. */
  getRowKey(): any
  /** The next row is the one after the index: -1 starts over. */
  setCurrentIndex(index: number): void
}

export function createIterator(_items: readonly unknown[] | TreeNodeIterator): RowIterator {
  throw new Error('not built yet')
}

/** Fetches rows until that many are cached, counted from the first; -1 means all. */
export function bulkLoadProviders(
  _rows: TreeNodeIterator,
  _startingPoint: number,
  _numberOfRows: number,
  _success: (request: unknown, response: unknown) => void,
  _failed: (request: unknown, response: unknown) => void,
): void {
  throw new Error('not built yet')
}

export function isFiniteNumber(value: unknown): boolean {
  return !Number.isNaN(Number.parseFloat(String(value))) && Number.isFinite(Number(value))
}
