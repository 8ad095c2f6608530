import { getTextValue, type ZovNode } from '#page'

/** Selects read the attributes of their items but do not render them. Anywhere else, an item is shown as a label. */
export function selectItem(node: ZovNode): HTMLElement {
  const root = document.createElement('label')
  root.htmlFor = getTextValue(node.getAttribute('value'))
  root.textContent = getTextValue(node.getAttribute('label'))
  return root
}
