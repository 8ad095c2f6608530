import type { ZovNode } from '#page'

/** The root of every page. */
export function view(node: ZovNode): HTMLElement {
  const root = document.createElement('div')
  root.append(...node.renderSubNodes())
  return root
}
