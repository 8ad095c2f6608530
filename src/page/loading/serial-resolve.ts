import type { Promised } from '#base'
import type { TreeNodeIterator } from '#el'

type Resolver = (item: any, index: number) => unknown

/** Runs a step for each item or row, the next one when the promise of the last has resolved. */
export function serialResolve(
  _items: readonly unknown[] | TreeNodeIterator,
  _resolver: Resolver,
): Promised<[unknown[]]> {
  throw new Error('not built yet')
}

export function iteratorResolve(
  _rows: TreeNodeIterator,
  _resolver: Resolver,
  _maximum?: number,
): Promised<[unknown[]]> {
  throw new Error('not built yet')
}
