import type { ZovNode } from '#page'

const idsInLists = new WeakMap<ZovNode, string>()
let count = 0

/**
 * Returns the id that an item has in its chart or map. The rows of a plain list have no keys, so the node of a new row
 * can get the id of one that has been removed. In the drawing, the new item would inherit the selection and the taps of
 * the old one. `stamped` is the node that exists for each row, if the item is a part of it.
 */
export function getItemId(item: ZovNode, stamped = item): string {
  if (!Array.isArray(stamped.getParent()!.getAttribute('value'))) return item.getId()
  const known = idsInLists.get(item)
  if (known) return known
  const id = `${item.getId()}#${count++}`
  idsInLists.set(item, id)
  return id
}
