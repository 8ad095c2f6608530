import { getTextValue, type ZovNode } from '#page'

/** The selects read their items and never show them; elsewhere an item is but its label. */
export function selectItem(node: ZovNode): HTMLElement {
  const root = document.createElement('label')
  root.htmlFor = getTextValue(node.getAttribute('value'))
  root.textContent = getTextValue(node.getAttribute('label'))
  return root
}
