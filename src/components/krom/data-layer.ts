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

/** The rows that a map shows: its places and what stands there, once for each row. The map around it draws them. */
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

/** The places of the rows, in their order. */
export function findLocations(layer: ZovNode, name: string): ZovNode[] {
  return getRowKeys(layer).flatMap(key => findAllParts(layer, name, key))
}

const PICTURES = ['source', 'sourceHover', 'sourceSelected', 'sourceHoverSelected'] as const

/** The pictures that a marker has of its own, by what the user does with it. */
export function readPictures(marker: ZovNode): { [Name in (typeof PICTURES)[number]]?: string } {
  const paths = Object.entries(readTexts(marker, ...PICTURES))
  return Object.fromEntries(paths.map(([name, path]) => [name, buildRelativePath(path)]))
}
