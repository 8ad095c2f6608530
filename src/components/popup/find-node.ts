import { getPageRootNode, VisitContext, VisitResult, type ZovNode } from '#page'

/** The first node of the page with this id in the page document. In a list, that is the first row's. */
export function findNode(id: unknown): ZovNode | null {
  let found: ZovNode | null = null
  getPageRootNode()?.visit(new VisitContext(), (_context, node) => {
    if (node.getAttribute('id') !== id) return VisitResult.ACCEPT
    found = node
    return VisitResult.COMPLETE
  })
  return found
}
