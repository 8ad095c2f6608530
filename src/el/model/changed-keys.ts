import { findPlace } from './cache.ts'

/** The rows whose keys the user has changed, such as a product code. The model then reports new rows in their place. */
const changed = new WeakSet<object>()

/** Notes whether the value at a path is the key of its row. Must be called before another one is written there. */
export function noteKeyChange(names: readonly string[]): void {
  const [rows, key, member] = names.slice(-3)
  if (rows !== 'providers') return
  const row = Object(findPlace(names.slice(0, -1))?.read())
  if (String(row[member!]) === key) changed.add(row)
}

export function hasChangedKey(row: unknown): boolean {
  return changed.has(Object(row))
}
