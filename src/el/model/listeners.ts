/** Hears of a change of any value that one expression depends on. */
export type DataChangeListener = (expression: string) => void

/** Hears of all the names that changed together. */
export type BatchDataChangeListener = (names: string[]) => void

export function addDataChangeListeners(_expression: string, _listener: DataChangeListener): void {
  throw new Error('not built yet')
}

export function removeDataChangeListeners(_expression: string): void {
  throw new Error('not built yet')
}

export function addBatchDataChangeListener(_listener: BatchDataChangeListener): void {
  throw new Error('not built yet')
}

export function removeBatchDataChangeListener(_listener: BatchDataChangeListener): void {
  throw new Error('not built yet')
}

/** Tells the listeners of single expressions, then the batch listeners. */
export function notifyDataChangeListeners(_names: string | string[]): void {
  throw new Error('not built yet')
}
