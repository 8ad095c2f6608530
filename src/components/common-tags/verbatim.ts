import type { ZovNode } from '#page'

/** Shows markup that the page document contains. Values of the model are never inserted into it. */
export function verbatim(node: ZovNode): HTMLElement {
  const root = document.createElement('div')
  root.innerHTML = node.getTag().getTextContent()
  return root
}
