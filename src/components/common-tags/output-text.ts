import { getTextValue, type TypeHandler, type ZovNode } from '#page'

/** A text of the model or of the page document. */
export const outputText: TypeHandler = {
  create(node) {
    const root = document.createElement('span')
    root.textContent = getTextValue(node.getAttribute('value'))
    return root
  },

  refresh(node, changes) {
    if (!changes.hasChanged('value') || changes.getSize() > 1) return false
    findRoot(node).textContent = getTextValue(node.getAttribute('value'))
    return true
  },
}

function findRoot(node: ZovNode): HTMLElement {
  return document.getElementById(node.getId())!
}
