import {
  createRows,
  getRowKeys,
  modes,
  showAllRowsOrNone,
  stampRows,
  type TypeHandler,
  updateRows,
  visitRows,
  type ZovNode,
  ZovNodeChangeResult,
  ZovNodeStates,
} from '#page'

/** What a chart repeats for each row: its data items and the styles of its series. */
type StampedFacet = 'dataStamp' | 'seriesStamp'
const STAMPED: readonly StampedFacet[] = ['dataStamp', 'seriesStamp']

/** Manages the nodes of a chart: those of each row, and the axes, formats and legend, which exist only once. */
export const chartNodes: Pick<TypeHandler, 'createChildrenNodes' | 'updateChildren' | 'visitChildren'> = {
  createChildrenNodes(node) {
    // Previews show example data.
    if (!modes.dtmode) {
      showAllRowsOrNone(node)
      createRows(node, Number.POSITIVE_INFINITY, rows =>
        stampRows(node, rows, undefined, key => node.createStampedChildren(key, STAMPED)),
      )
    }
    if (node.getState() !== ZovNodeStates.INITIAL) node.createStampedChildren(null, [null])
    return true
  },

  updateChildren(node, changes) {
    const isReplaced = changes.hasChanged('value') && updateRows(node) === ZovNodeChangeResult.REPLACE
    return isReplaced ? ZovNodeChangeResult.REPLACE : ZovNodeChangeResult.REFRESH
  },

  visitChildren(node, context, callback) {
    return (
      node.visitStampedChildren(null, null, null, context, callback) || visitRows(node, context, callback)
    )
  },
}

/** Returns the nodes of a facet, row by row. Leaves out nodes that are hidden or still waiting for values. */
export function findStamped(node: ZovNode, facet: StampedFacet): ZovNode[] {
  return getRowKeys(node).flatMap(key => node.getChildren(facet, key).filter(child => child.isRendered()))
}
