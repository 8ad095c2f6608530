import type { ZovNode } from '#page'

/** Markup that the page document itself holds. Nothing of the model ever gets into it. */
export function verbatim(node: ZovNode): HTMLElement {
  const root = document.createElement('div')
  root.innerHTML = node.getTag().getTextContent()
  return root
}
