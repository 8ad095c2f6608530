import { getPageRootNode } from './page-root.ts'
import { VisitContext, VisitResult } from './visiting.ts'
import type { ZovNode } from './zov-node.ts'

/**
 * Runs a function with the variables of the node's row defined. Does nothing when the node is no longer on the page.
 */
export function withinRow<Result>(node: ZovNode, work: () => Result): Result | undefined {
  let result: Result | undefined
  getPageRootNode()?.visit(new VisitContext({ zovNodes: [node] }), () => {
    result = work()
    return VisitResult.COMPLETE
  })
  return result
}

/** Whether the node is still part of the page. A data change may have replaced it. */
export function isInPage(node: ZovNode): boolean {
  return withinRow(node, () => true) ?? false
}
