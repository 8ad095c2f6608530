import { VisitContext, VisitResult, type ZovNode } from '#page'

/**
 * Returns the nearest node with this id in the page document: in the same row, in a row around it, or anywhere on the
 * page. It can be limited to nodes of one tag.
 */
export function findNode(id: unknown, near: ZovNode, tagName?: string): ZovNode | null {
  let found: ZovNode | null = null
  const look = (_context: VisitContext, node: ZovNode) => {
    const isOther = tagName !== undefined && node.getTag().getPrefixedName() !== tagName
    if (isOther || node.getAttribute('id') !== id) return VisitResult.ACCEPT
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
