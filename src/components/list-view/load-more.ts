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

/** By this the user has more rows shown, and tries again where rows could not be fetched. */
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

/** Takes over a higher limit. Rows that cannot be fetched now come later. */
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

/** When the answer comes, the page reads again all that it could not have. */
function readAgain(node: ZovNode): void {
  showLoadingIndicator()
  const asked = withinRow(node, () => getElValue(node.getTag().getAttribute('value')!))
  if (asked) asked.always(hideLoadingIndicator)
  else hideLoadingIndicator()
}

/** Makes the nodes of the rows that a changed limit brings. A limit never takes back what the user has asked for. */
export function showRowsUpTo(node: ZovNode, before: number): void {
  const limit = Math.max(before, readLimit(node, before))
  node.setAttributeResolvedValue('maxRows', limit)
  stampMoreRows(node, limit)
}
