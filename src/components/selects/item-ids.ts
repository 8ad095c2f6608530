import type { ZovNode } from '#page'
import { getValues, type LabelValue } from './item-list.ts'

/** The number of each value that a select has offered. */
const numbers = new WeakMap<ZovNode, Map<unknown, number>>()

/**
 * Returns an id for the element of each item. It stays the same while other items come and go, so that a press and the
 * focus stay with the item.
 */
export function createItemIds(select: ZovNode, items: readonly LabelValue[]): string[] {
  const known = numbers.get(select) ?? new Map<unknown, number>()
  numbers.set(select, known)
  const ids = new Set<string>()
  for (const [at, value] of getValues(items).entries()) {
    if (!known.has(value)) known.set(value, known.size)
    const id = `${select.getId()}:${known.get(value)}`
    ids.add(ids.has(id) ? `${id}:${at}` : id)
  }
  return [...ids]
}
