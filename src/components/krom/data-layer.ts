import { createRows, stampRows, type TypeHandler, updateRows, visitRows, ZovNodeChangeResult } from '#page'

const { REPLACE, RERENDER } = ZovNodeChangeResult

/** The rows that a map shows: its places and what stands there, once for each row. The map around it draws them. */
export const dataLayerRenderer: TypeHandler = {
  createChildrenNodes(node) {
    return createRows(node, Number.POSITIVE_INFINITY, rows =>
      stampRows(node, rows, undefined, key => node.createStampedChildren(key)),
    )
  },

  updateChildren(node, changes) {
    return changes.hasChanged('value') && updateRows(node) === REPLACE ? REPLACE : RERENDER
  },

  visitChildren: visitRows,

  isFlattenable: () => true,
}
