import { createBlock, type ZovNode } from '#page'

/** The root of every page. */
export function view(node: ZovNode): HTMLElement {
  return createBlock('', ...node.renderSubNodes())
}
