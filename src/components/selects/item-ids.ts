import type { ZovNode } from '#page'
import { getKeys, type LabelValue, textOf } from './item-list.ts'

/** The number of each value that a select has offered, by its text. */
const numbers = new WeakMap<ZovNode, Map<string, number>>()

/**
 * Returns an id for the element of each item. It stays the same while other items come and go, so that a press and the
 * focus stay with the item.
 */
export function createItemIds(select: ZovNode, items: readonly LabelValue[]): string[] {
  const known = numbers.get(select) ?? new Map<string, number>()
  numbers.set(select, known)
  const ids = new Set<string>()
  for (const [at, text] of getKeys(items).map(textOf).entries()) {
    if (!known.has(text)) known.set(text, known.size)
    const id = `${select.getId()}:${known.get(text)}`
    ids.add(ids.has(id) ? `${id}:${at}` : id)
  }
  return [...ids]
}
