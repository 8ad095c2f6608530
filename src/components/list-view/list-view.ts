import $ from 'jquery'
import {
  createBlock,
  createIterator,
  elementOf,
  forEachRow,
  getClientState,
  getScrollPosition,
  hasOnlyChanged,
  isValueTrue,
  readLimit,
  readPageSize,
  restoreScrollPosition,
  setClientState,
  stampRows,
  type TypeHandler,
  updateChangedRows,
  visitRows,
  type ZovNode,
  ZovNodeChangeResult,
} from '#page'
import { addToGroup, beginGroup, enableFolding, forgetGroup } from './dividers.ts'
import { markSelectedRow, ROW_KEY } from './list-item.ts'
import { createLoadMoreItem, showRowsUpTo } from './load-more.ts'
import { enableReordering, isReordered, switchEditMode } from './reordering.ts'
import { enableRowTaps } from './row-taps.ts'
import { createRows } from './rows.ts'

/** A list of any length: one row for each row of a collection, or the children that the page document writes out. */
export const listView: TypeHandler = {
  createChildrenNodes(node) {
    const pageSize = readPageSize(node)
    const limit = getClientState(node.getId())?.maxRows ?? readLimit(node, pageSize)
    node.setAttributeResolvedValue('fetchSize', pageSize)
    node.setAttributeResolvedValue('maxRows', limit)
    return createRows(node, limit, rows => {
      node.createStampedChildren(null, ['header', 'footer'])
      stampRows(node, createIterator(rows), limit)
    })
  },

  updateChildren(node, changes) {
    if (changes.hasChanged('value') && !updateChangedRows(node)) return ZovNodeChangeResult.REPLACE
    if (hasOnlyChanged(changes, 'maxRows')) showRowsUpTo(node, changes.getOldValue('maxRows') as number)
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
      forgetGroup(node)
      node.setAttributeResolvedValue('_shownRows', 0)
      renderRows(node, list, null)
      if (hasMoreRows(node)) list.append(createLoadMoreItem(node))
    } else list.append(...renderStaticRows(node))
    appendFacet(node, 'footer', list)

    if (isValueTrue(node.getAttribute('editMode'))) switchEditMode(list, true)
    enableRowTaps(list)
    enableFolding(list)
    enableReordering(node, list)
    return list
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
    // The rows that have changed are rendered by themselves, but they may belong elsewhere now.
    const mayStay = !node.getAttribute('dividerAttribute') && !isReordered(list)
    if (hasOnlyChanged(changes, 'value') && mayStay) return true
    if (!hasOnlyChanged(changes, 'maxRows')) {
      storeState(list, node)
      return false
    }
    setClientState(node.getId(), { ...getClientState(node.getId()), maxRows: node.getAttribute('maxRows') })
    const end = findEndOfRows(list)
    renderRows(node, list, end)
    if (!hasMoreRows(node)) $(list).children('.zov-listItem-moreRows').remove()
    return true
  },

  preDestroy([list], node) {
    storeState(list!, node)
  },
}

/** Keeps what the user sees for the next rendering, and for his return to the view. */
function storeState(list: HTMLElement, node: ZovNode): void {
  setClientState(node.getId(), { ...getScrollPosition(list), maxRows: node.getAttribute('maxRows') })
}

function hasMoreRows(node: ZovNode): boolean {
  const rows = node.getAttribute('value')
  return rows !== null && createIterator(rows).getTotalCount() > node.getAttribute('maxRows')
}

/** Renders the rows that have no element yet, with the dividers of their groups. */
function renderRows(node: ZovNode, list: HTMLElement, end: Element | null): void {
  let shown: number = node.getAttribute('_shownRows')
  forEachRow(node, shown, key => {
    shown++
    const divider = beginGroup(node)
    if (divider) list.insertBefore(divider, end)
    const item = node
      .getChildren(null, key)
      .find(child => child.getTag().getPrefixedName() === 'zov:listItem')
    const row = item?.renderElements()[0]
    if (!item || !row) return
    // The first selection event tells of the first row as the one before.
    if ((node.getAttribute('_oldValue') ?? null) === null) {
      node.setAttributeResolvedValue('_oldValue', item.getStampKey())
    }
    addToGroup(node, row)
    list.insertBefore(row, end)
  })
  node.setAttributeResolvedValue('_shownRows', shown)
}

/** Rows without a collection are known by their position. */
function renderStaticRows(node: ZovNode): HTMLElement[] {
  const rows = node.renderSubNodes().get()
  rows.forEach((row, position) => {
    row.setAttribute(ROW_KEY, String(position))
    markSelectedRow(row, node.getId())
  })
  return rows
}

/** What stands behind the rows: the load-more item or the footer. */
function findEndOfRows(list: HTMLElement): Element | null {
  let end: Element | null = null
  let last = list.lastElementChild
  while (last?.matches('.zov-listItem-moreRows, .zov-listView-footer')) {
    end = last
    last = last.previousElementSibling
  }
  return end
}

function appendFacet(node: ZovNode, name: 'header' | 'footer', list: HTMLElement): void {
  const children = node.renderSubNodes(name)
  if (children.length === 0) return
  list.append(createBlock(`zov-listView-${name}`, createBlock(`zov-listView-facet-${name}`, ...children)))
}
