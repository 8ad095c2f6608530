import {
  createIterator,
  stampRows,
  type TypeHandler,
  updateChangedRows,
  visitRows,
  ZovNodeChangeResult,
} from '#page'
import { createRows } from './rows.ts'

/** Repeats its children for each row of a collection, in its own place. */
export const iterator: TypeHandler = {
  createChildrenNodes(node) {
    return createRows(node, Number.POSITIVE_INFINITY, rows => stampRows(node, createIterator(rows)))
  },

  updateChildren(node, changes) {
    const hasOtherRows = changes.hasChanged('value') && !updateChangedRows(node)
    return hasOtherRows ? ZovNodeChangeResult.REPLACE : ZovNodeChangeResult.REFRESH
  },

  visitChildren(node, context, callback) {
    return (
      node.visitStampedChildren(null, null, null, context, callback) || visitRows(node, context, callback)
    )
  },

  isFlattenable: () => true,
}
