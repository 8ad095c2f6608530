import { TreeNodeIterator } from '#el'
import { hideLoadingIndicator, showLoadingIndicator } from '../display/loading-indicator.ts'
import { logMissingRows } from '../platform/log-message.ts'
import { bulkLoadProviders } from './row-iterators.ts'

/**
 * Whether as many rows as wanted are cached, counted from the first, or all that there are. If not, they are fetched;
 * the work goes on when they are there, and never when they do not come. So many are known to be cached already.
 */
export function requireRows(
  items: readonly unknown[] | TreeNodeIterator,
  wanted: number,
  operation: string,
  goOn: () => void,
  known = 0,
): boolean {
  if (!(items instanceof TreeNodeIterator)) return true
  const available = known + items.getCachedRowCount(known)
  if (available >= Math.min(wanted, items.treeNodeBindings.keys.length)) return true
  showLoadingIndicator()
  bulkLoadProviders(
    items,
    known,
    wanted === Number.POSITIVE_INFINITY ? -1 : wanted,
    () => {
      goOn()
      hideLoadingIndicator()
    },
    // Also called when going on has failed.
    (request, response) => {
      logMissingRows(operation, request, response)
      hideLoadingIndicator()
    },
  )
  return false
}
