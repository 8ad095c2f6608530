import { TreeNodeIterator } from '#el'
import { hideLoadingIndicator, showLoadingIndicator } from '../display/loading-indicator.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMissingRows } from '../platform/log-message.ts'
import { markNodeForUpdate } from '../update/update-nodes.ts'
import { bulkLoadProviders } from './row-iterators.ts'

/**
 * Whether as many rows as wanted are cached, counted from the first, or all that there are. If not, they are fetched;
 * the work goes on when they are there, and gives up when they do not come. So many are known to be cached already.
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
    // Also called when going on has failed.
    (request, response) => {
      logMissingRows(operation, request, response)
      giveUp()
      hideLoadingIndicator()
    },
  )
  return false
}

/** The nodes whose rows could not all be fetched, until they show those that are there. */
const incomplete = new WeakSet<ZovNode>()

/** The nodes that show nothing rather than a part of their rows. */
const whole = new WeakSet<ZovNode>()

/** A part of its rows would make a chart say something else. */
export function showAllRowsOrNone(node: ZovNode): void {
  whole.add(node)
}

/**
 * The same for a node that shows so many rows of its "value". It is updated when they have come, and also when some
 * cannot be had: then it makes do with "some".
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
