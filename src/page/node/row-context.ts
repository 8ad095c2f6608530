import { getPageRootNode } from './page-root.ts'
import { VisitContext, VisitResult } from './visiting.ts'
import type { ZovNode } from './zov-node.ts'

/** Does something while the variables of the node's row are in place. For a node that has left the page, nothing. */
export function withinRow<Result>(node: ZovNode, work: () => Result): Result | undefined {
  let result: Result | undefined
  getPageRootNode()?.visit(new VisitContext({ zovNodes: [node] }), () => {
    result = work()
    return VisitResult.COMPLETE
  })
  return result
}

/** Whether the node is still part of the page, where a data change may have put another in its place. */
export function isInPage(node: ZovNode): boolean {
  return withinRow(node, () => true) ?? false
}
