import { TreeNodeIterator } from '#el'
import { hideLoadingIndicator, showLoadingIndicator } from '../display/loading-indicator.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMissingRows } from '../platform/log-message.ts'
import { markNodeForUpdate } from '../update/update-nodes.ts'
import { bulkLoadProviders } from './row-iterators.ts'

/**
 * Whether the first `wanted` rows are cached, or all rows if there are fewer. If not, they are fetched: `goOn` runs
 * when they have arrived, `giveUp` when that fails. The first `known` rows are cached for sure and not counted.
 */
export function requireRows(
  items: readonly unknown[] | TreeNodeIterator,
  wanted: number,
  operation: string,
  goOn: () => void,
  known = 0,
  giveUp = () => {},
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
    // Also called when `goOn` has failed.
    (request, response) => {
      logMissingRows(operation, request, response)
      giveUp()
      hideLoadingIndicator()
    },
  )
  return false
}

/** The nodes whose rows could not all be fetched, until they are updated to show the rows that are cached. */
const incomplete = new WeakSet<ZovNode>()

/** The nodes that show nothing rather than some of their rows. */
const whole = new WeakSet<ZovNode>()

/** Makes a node show nothing unless all its rows are loaded: a chart of some of them would be misleading. */
export function showAllRowsOrNone(node: ZovNode): void {
  whole.add(node)
}

/**
 * Like {@link requireRows}, for a node that shows up to `limit` rows of its "value". Returns "all" when they are
 * cached. Otherwise, the node is updated when they have arrived, or when some of them cannot be fetched: the next call
 * then returns "some".
 */
export function requireRowsOf(
  node: ZovNode,
  items: readonly unknown[] | TreeNodeIterator,
  limit: number,
  operation: string,
): 'all' | 'some' | undefined {
  if (incomplete.delete(node)) return 'some'
  const update = () => markNodeForUpdate(node, { value: true })
  const areThere = requireRows(items, limit, operation, update, 0, () => {
    if (whole.has(node)) return
    incomplete.add(node)
    update()
  })
  return areThere ? 'all' : undefined
}
