import { getValue, reportChange } from '#common-tags'
import type { ZovNode } from '#page'
import { getValues, type LabelValue, toValueList } from './item-list.ts'

/** By select, a value that its model has had: it tells what type the model wants where the items are texts. */
const examples = new WeakMap<ZovNode, unknown>()

/** Tells the model which item is chosen now, and which was before. */
export function reportItem(select: ZovNode, before: LabelValue | undefined, item: LabelValue): void {
  const write = createWriter(select)
  reportChange(select, before && write(before.value), write(item.value))
}

/**
 * Tells the model which items of a select of many are chosen now; without them that the user has left all as it was, also
 * what no item has.
 */
export function reportItems(select: ZovNode, chosen: readonly LabelValue[] | undefined): void {
  const before = getValue(select)
  const after = chosen ? getValues(chosen).map(createWriter(select)) : [...toValueList(before)]
  reportChange(select, before, after)
}

/** Writes values as the model does: page documents have texts for its numbers and Booleans. */
function createWriter(select: ZovNode): (value: unknown) => unknown {
  const [example] = toValueList(getValue(select))
  if (example !== undefined) examples.set(select, example)
  const type = typeof examples.get(select)
  return value => {
    if (typeof value !== 'string') return value
    if (type === 'boolean' && (value === 'true' || value === 'false')) return value === 'true'
    return type === 'number' && value.trim() && !Number.isNaN(Number(value)) ? Number(value) : value
  }
}
