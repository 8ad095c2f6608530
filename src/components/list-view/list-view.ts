import {
  createBlock,
  createRows,
  elementOf,
  getClientState,
  getRowKeys,
  getScrollPosition,
  getUnmovedRows,
  hasOnlyChanged,
  isValueTrue,
  readLimit,
  readPageSize,
  restoreScrollPosition,
  setClientState,
  stampRows,
  type TypeHandler,
  updateRows,
  visitRows,
  type ZovNode,
  ZovNodeChangeResult,
} from '#page'
import { enableFolding, forgetFolds, takeGroups } from './dividers.ts'
import { ROW_KEY } from './list-item.ts'
import { createLoadMoreItem, hasMoreRows, showRowsUpTo } from './load-more.ts'
import { enableReordering, switchEditMode } from './reordering.ts'
import { noteDisplacedRows, placeRows, renderRows, showMoreRows } from './row-elements.ts'
import { enableRowTaps } from './row-taps.ts'

/** A list. Its rows are those of a collection, or the children that the page document contains. */
export const listView: TypeHandler = {
  createChildrenNodes(node) {
    const pageSize = readPageSize(node)
    const limit = getClientState(node.getId())?.maxRows ?? readLimit(node, pageSize)
    node.setAttributeResolvedValue('fetchSize', pageSize)
    node.setAttributeResolvedValue('maxRows', limit)
    return createRows(node, limit, rows => {
      node.createStampedChildren(null, ['header', 'footer'])
      stampRows(node, rows, limit)
    })
  },

  updateChildren(node, changes) {
    const isOutdated =
      hasOnlyChanged(changes, 'maxRows') && !showRowsUpTo(node, changes.getOldValue('maxRows') as number)
    const result = isOutdated || changes.hasChanged('value') ? updateRows(node) : ZovNodeChangeResult.REFRESH
    if (result === ZovNodeChangeResult.REPLACE) return result
    if (result === ZovNodeChangeResult.RERENDER) noteDisplacedRows(node, getUnmovedRows(node))
    return ZovNodeChangeResult.REFRESH
  },

  visitChildren(node, context, callback) {
    return (
      node.visitStampedChildren(null, null, null, context, callback) || visitRows(node, context, callback)
    )
  },

  create(node) {
    const list = createBlock('zov-scrollable')
    list.role = 'list'
    appendFacet(node, 'header', list)
    if (node.isAttributeDefined('value')) {
      takeGroups(node)
      list.append(...renderRows(node, getRowKeys(node)))
      if (hasMoreRows(node)) list.append(createLoadMoreItem(node))
    } else list.append(...renderStaticRows(node))
    appendFacet(node, 'footer', list)

    enableRowTaps(list)
    enableFolding(list, node)
    enableReordering(node, list)
    return list
  },

  init(list, node) {
    // Existing rows are reused. They may still have their handles, or have none yet.
    if (node.isAttributeDefined('editMode')) switchEditMode(list, isValueTrue(node.getAttribute('editMode')))
  },

  postDisplay(list, node) {
    restoreScrollPosition(list, getClientState(node.getId()) ?? {})
  },

  refresh(node, changes) {
    const list = elementOf(node)!
    const isEditing = isValueTrue(node.getAttribute('editMode'))
    if (hasOnlyChanged(changes, 'editMode') && isEditing !== isValueTrue(changes.getOldValue('editMode'))) {
      switchEditMode(list, isEditing)
      return true
    }
    if (hasOnlyChanged(changes, 'maxRows')) {
      showMoreRows(node, list)
      setClientState(node.getId(), { ...getClientState(node.getId()), maxRows: node.getAttribute('maxRows') })
      return true
    }
    if (hasOnlyChanged(changes, 'value')) {
      placeRows(node, list)
      return true
    }
    storeState(list, node)
    if (changes.hasChanged('collapsedDividers')) forgetFolds(node)
    return false
  },

  preDestroy([list], node) {
    storeState(list!, node)
  },
}

/** Saves what the user sees, for the next rendering and for when they return to the view. */
function storeState(list: HTMLElement, node: ZovNode): void {
  const state = getClientState(node.getId())
  const maxRows = node.getAttribute('maxRows')
  setClientState(node.getId(), { ...state, ...getScrollPosition(list), maxRows })
}

/** Renders the rows of a list without a collection. They are identified by their position. */
function renderStaticRows(node: ZovNode): HTMLElement[] {
  const rows = node.renderSubNodes().get()
  rows.forEach((row, position) => {
    row.setAttribute(ROW_KEY, String(position))
  })
  return rows
}

function appendFacet(node: ZovNode, name: 'header' | 'footer', list: HTMLElement): void {
  const children = node.renderSubNodes(name)
  if (children.length === 0) return
  const facet = createBlock(`zov-listView-${name}`, createBlock(`zov-listView-facet-${name}`, ...children))
  facet.role = 'listitem'
  list.append(facet)
}
