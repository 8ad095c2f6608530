import { VisitContext, VisitResult, type ZovNode } from '#page'

/**
 * Returns the nearest node with this id in the page document: in the same row, in a row around it, or anywhere on the
 * page.
 */
export function findNode(id: unknown, near: ZovNode): ZovNode | null {
  let found: ZovNode | null = null
  const look = (_context: VisitContext, node: ZovNode) => {
    if (node.getAttribute('id') !== id) return VisitResult.ACCEPT
    found = node
    return VisitResult.COMPLETE
  }
  for (let node: ZovNode | null = near; node && !found; node = node.getParent()) {
    const parent = node.getParent()
    const key = node.getStampKey()
    if (!parent) node.visit(new VisitContext(), look)
    else if (key !== null) parent.visitStampedChildren(key, null, null, new VisitContext(), look)
  }
  return found
}
