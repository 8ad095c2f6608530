import { ZovNodeStates } from '../node/node-states.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { modes } from '../platform/modes.ts'
import { requireRowsOf } from './require-rows.ts'
import { forgetRows } from './stamped-rows.ts'

/** The rows that a preview shows instead of a collection. */
const PREVIEW = [{}, {}, {}]

/**
 * Creates the children of a node that repeats them for each row of `value`, once all the rows that it shows are cached.
 * Returns false when the node has no `value`: the page document then lists the children itself.
 */
export function createRows(node: ZovNode, limit: number, stamp: (rows: any) => void): boolean {
  if (!node.isAttributeDefined('value')) return false
  if (modes.dtmode) node.setAttributeResolvedValue('value', PREVIEW)
  const rows = node.getAttribute('value')
  if (rows === null) {
    forgetRows(node)
    return true
  }
  const isReady = rows !== undefined && requireRowsOf(node, rows, limit, 'createChildrenNodes')
  if (isReady) stamp(rows)
  node.setState(isReady ? ZovNodeStates.ABLE_TO_RENDER : ZovNodeStates.INITIAL)
  return true
}
