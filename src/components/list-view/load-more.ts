import $ from 'jquery'
import {
  createBlock,
  createButton,
  createIterator,
  markNodeForUpdate,
  readLimit,
  requireRows,
  stampMoreRows,
  userText,
  type ZovNode,
} from '#page'
import { reportSelection } from './row-taps.ts'

export function createLoadMoreItem(node: ZovNode): HTMLElement {
  const text = userText('zov_listView_MSG_LOAD_MORE_ROWS')
  const item = createButton('zov-listItem zov-listItem-moreRows', createBlock('zov-outputText', text))
  $(item).tap(() => {
    raiseLimit(node, node.getAttribute('maxRows') + node.getAttribute('fetchSize'))
    reportSelection(node)
  })
  return item
}

export function hasMoreRows(node: ZovNode): boolean {
  const rows = node.getAttribute('value')
  return rows !== null && createIterator(rows).getTotalCount() > node.getAttribute('maxRows')
}

/** Takes a higher limit over once its rows are there, so that a failed fetch can be tried again. */
function raiseLimit(node: ZovNode, limit: number): void {
  const show = () => {
    node.setAttributeResolvedValue('maxRows', limit)
    markNodeForUpdate(node, { maxRows: true })
  }
  const shown = node.getAttribute('maxRows')
  if (requireRows(node.getAttribute('value'), limit, '_handleMoreRowsAction', show, shown)) show()
}

/** Makes the nodes of the rows that a changed limit brings. A limit never takes back what the user has asked for. */
export function showRowsUpTo(node: ZovNode, before: number): void {
  const limit = Math.max(before, readLimit(node, before))
  node.setAttributeResolvedValue('maxRows', limit)
  stampMoreRows(node, limit)
}
