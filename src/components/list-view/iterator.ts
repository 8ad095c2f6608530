import { createRows, stampRows, type TypeHandler, updateRows, visitRows, ZovNodeChangeResult } from '#page'

/** Repeats its children for each row of a collection. It has no element of its own. */
export const iterator: TypeHandler = {
  createChildrenNodes(node) {
    return createRows(node, Number.POSITIVE_INFINITY, rows => stampRows(node, rows))
  },

  updateChildren(node, changes) {
    return changes.hasChanged('value') ? updateRows(node) : ZovNodeChangeResult.REFRESH
  },

  visitChildren(node, context, callback) {
    return (
      node.visitStampedChildren(null, null, null, context, callback) || visitRows(node, context, callback)
    )
  },

  isFlattenable: () => true,
}
