import { ZovNodeStates } from '../node/node-states.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { modes } from '../platform/modes.ts'
import { requireRowsOf } from './require-rows.ts'

/** What a preview shows in place of a collection. */
const PREVIEW = [{}, {}, {}]

/**
 * Makes the children of a node that repeats them for each row of `value`, once as many rows as it shows are cached.
 * False when the page document writes the children out, without a `value`.
 */
export function createRows(node: ZovNode, limit: number, stamp: (rows: any) => void): boolean {
  if (!node.isAttributeDefined('value')) return false
  if (modes.dtmode) node.setAttributeResolvedValue('value', PREVIEW)
  const rows = node.getAttribute('value')
  if (rows === null) return true
  const isReady = rows !== undefined && requireRowsOf(node, rows, limit, 'createChildrenNodes')
  if (isReady) stamp(rows)
  node.setState(isReady ? ZovNodeStates.ABLE_TO_RENDER : ZovNodeStates.INITIAL)
  return true
}
