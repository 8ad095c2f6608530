import { level } from '#el'
import { logMessage } from '../platform/log-message.ts'
import { ZovNodeStates } from './node-states.ts'
import { type VisitCallback, VisitContext, VisitResult } from './visiting.ts'
import type { ZovNode } from './zov-node.ts'

/**
 * Initialises a node and all nodes that this creates below it. Call it within the node's row context and a read batch.
 */
export function buildNode(node: ZovNode): void {
  node.visit(new VisitContext(), initialize)
}

/**
 * Builds the children that a handler has added to a node. A row that the model has just removed is not visited. Its
 * children are built later if it has only been given another key.
 */
export function buildNewChildren(node: ZovNode): void {
  const children = new Set(node.takeUnbuiltChildren())
  if (children.size === 0) return
  node.visitChildren(new VisitContext({ zovNodes: [...children] }), (_context, child) => {
    children.delete(child)
    buildNode(child)
    return VisitResult.REJECT
  })
  node.postponeChildren(children)
}

/** Initialises the visited nodes, including those that are created during the visit. */
export const initialize: VisitCallback = (_context, node) => {
  const { INITIAL, UNRENDERED } = ZovNodeStates
  if (node.getState() === INITIAL) tryInit(node)
  return node.getState() === INITIAL || node.getState() === UNRENDERED
    ? VisitResult.REJECT
    : VisitResult.ACCEPT
}

/** Initialises a node. If its handler fails, the page is shown without the node. */
function tryInit(node: ZovNode): void {
  try {
    node.init()
  } catch (error) {
    logMessage(level.SEVERE, 'buildNode', 'MSG_CREATE_FAILED', node.getTag().getPrefixedName(), error)
    node.setState(ZovNodeStates.UNRENDERED)
  }
}
