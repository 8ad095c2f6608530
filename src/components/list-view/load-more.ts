import $ from 'jquery'
import { isUnread } from '#el'
import {
  createBlock,
  createButton,
  createIterator,
  getElValue,
  getRowKeys,
  hideLoadingIndicator,
  markNodeForUpdate,
  readLimit,
  requireRows,
  showLoadingIndicator,
  stampMoreRows,
  userText,
  withinRow,
  type ZovNode,
} from '#page'
import { reportSelection } from './row-taps.ts'

/** Creates the item that loads more rows, or tries again after a failure. */
export function createLoadMoreItem(node: ZovNode): HTMLElement {
  const text = userText('zov_listView_MSG_LOAD_MORE_ROWS')
  const item = createButton('zov-listItem zov-listItem-moreRows', createBlock('zov-outputText', text))
  item.role = 'button listitem'
  $(item).tap(() => {
    loadMore(node)
    reportSelection(node)
  })
  return item
}

export function hasMoreRows(node: ZovNode): boolean {
  const rows = node.getAttribute('value')
  if (rows === null) return isUnread(node.getTag().getAttribute('value')!)
  return createIterator(rows).getTotalCount() > getRowKeys(node).length
}

/** Shows more rows. Those that cannot be fetched now are added later. */
function loadMore(node: ZovNode): void {
  const rows = node.getAttribute('value')
  if (rows === null) {
    readAgain(node)
    return
  }
  const shown = getRowKeys(node).length
  const before = node.getAttribute('maxRows')
  const limit = shown < before ? before : before + node.getAttribute('fetchSize')
  const show = () => {
    node.setAttributeResolvedValue('maxRows', limit)
    markNodeForUpdate(node, { maxRows: true })
  }
  if (requireRows(rows, limit, '_handleMoreRowsAction', show, shown, show)) show()
}

/** Requests the collection again. With the response, the page also reads everything else that it was missing. */
function readAgain(node: ZovNode): void {
  showLoadingIndicator()
  const asked = withinRow(node, () => getElValue(node.getTag().getAttribute('value')!))
  if (asked) asked.always(hideLoadingIndicator)
  else hideLoadingIndicator()
}

/**
 * Creates the nodes of the rows that a changed limit adds. It never removes rows that the user has loaded. Returns false
 * if all rows have to be updated first.
 */
export function showRowsUpTo(node: ZovNode, before: number): boolean {
  const limit = Math.max(before, readLimit(node, before))
  node.setAttributeResolvedValue('maxRows', limit)
  return stampMoreRows(node, limit)
}
