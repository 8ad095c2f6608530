import {
  buildRelativePath,
  createRows,
  getRowKeys,
  showAllRowsOrNone,
  stampRows,
  type TypeHandler,
  updateRows,
  visitRows,
  type ZovNode,
  ZovNodeChangeResult,
} from '#page'
import { findAllParts, readTexts } from './attributes.ts'

const { REPLACE, RERENDER } = ZovNodeChangeResult

/** The rows of a map: its places with what is shown there, once for each row. The map around the layer draws them. */
export const dataLayerRenderer: TypeHandler = {
  createChildrenNodes(node) {
    showAllRowsOrNone(node)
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

/** Returns the places of all rows, in the order of the rows. */
export function findLocations(layer: ZovNode, name: string): ZovNode[] {
  return getRowKeys(layer).flatMap(key => findAllParts(layer, name, key))
}

const PICTURES = ['source', 'sourceHover', 'sourceSelected', 'sourceHoverSelected'] as const

/** Returns the marker's own pictures, for each state such as hovered or selected. */
export function readPictures(marker: ZovNode): { [Name in (typeof PICTURES)[number]]?: string } {
  const paths = Object.entries(readTexts(marker, ...PICTURES))
  return Object.fromEntries(paths.map(([name, path]) => [name, buildRelativePath(path)]))
}
