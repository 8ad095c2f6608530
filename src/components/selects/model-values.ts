import { getValue, reportChange } from '#common-tags'
import type { ZovNode } from '#page'
import { type LabelValue, numberOf, textOf, toValueList } from './item-list.ts'

/** An earlier value of each select. If the items only have texts, it shows which type the model expects. */
const examples = new WeakMap<ZovNode, unknown>()

/** Tells the model which item is chosen now, and which one was chosen before. */
export function reportItem(select: ZovNode, before: LabelValue | undefined, item: LabelValue): void {
  const write = createWriter(select)
  reportChange(select, before && write(before.value), write(item.value))
}

/**
 * Tells the model which items of a multiple select are chosen now. Undefined means that the user has changed nothing,
 * so that even values without an item are kept.
 */
export function reportItems(select: ZovNode, chosen: readonly LabelValue[] | undefined): void {
  const before = getValue(select)
  // Several items may stand for the same value.
  const values = chosen && new Map(chosen.map(({ key, value }) => [key, value])).values()
  const after = values ? Array.from(values, createWriter(select)) : [...toValueList(before)]
  reportChange(select, before, after)
}

/** Returns a function that converts texts to the model's type, since page documents have no numbers or Booleans. */
function createWriter(select: ZovNode): (value: unknown) => unknown {
  const [example] = toValueList(getValue(select))
  if (example !== undefined) examples.set(select, example)
  const type = typeof examples.get(select)
  return value => {
    if (typeof value !== 'string') return value
    const text = textOf(value)
    if (type === 'boolean' && ['0', '1'].includes(text)) return text === '1'
    return type === 'number' ? (numberOf(value) ?? value) : value
  }
}
