import { noteMissingRows, TreeNodeIterator } from '#el'
import { hideLoadingIndicator, showLoadingIndicator } from '../display/loading-indicator.ts'
import { getPageRootNode } from '../node/page-root.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMissingRows } from '../platform/log-message.ts'
import { held, markNodeForUpdate } from '../update/update-nodes.ts'
import { bulkLoadProviders } from './load-rows.ts'

type Items = readonly unknown[] | TreeNodeIterator

/**
 * Whether the first `wanted` rows are cached, or all rows if there are fewer. If not, they are fetched: `goOn` runs
 * when they have arrived, `giveUp` when that fails. The first `known` rows are cached for sure and not counted.
 */
export function requireRows(
  items: Items,
  wanted: number,
  operation: string,
  goOn: () => void,
  known = 0,
  giveUp = () => {},
): boolean {
  if (!lacksRows(items, wanted, known)) return true
  fetchRows(items, wanted, operation, goOn, known, giveUp)
  return false
}

function lacksRows(items: Items, wanted: number, known = 0): items is TreeNodeIterator {
  if (!(items instanceof TreeNodeIterator)) return false
  const available = known + items.getCachedRowCount(known)
  return available < Math.min(wanted, items.treeNodeBindings.keys.length)
}

function fetchRows(
  items: TreeNodeIterator,
  wanted: number,
  operation: string,
  goOn: () => void,
  known: number,
  giveUp: () => void,
): void {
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
      noteMissingRows(`${items.id}.collectionModel`)
      giveUp()
      hideLoadingIndicator()
    },
  )
}

/** The nodes that will be updated when the rows of a collection have arrived, with the id of that collection. */
const waiting = new WeakMap<ZovNode, string>()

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
  items: Items,
  limit: number,
  operation: string,
): 'all' | 'some' | undefined {
  if (incomplete.delete(node)) return 'some'
  if (!lacksRows(items, limit)) return 'all'
  if (held.page === getPageRootNode()) {
    held.names.add(`${items.id}.collectionModel`)
    return undefined
  }
  // A single update will show all changes until then.
  if (waiting.get(node) === items.id) return undefined
  waiting.set(node, items.id)
  const update = () => {
    waiting.delete(node)
    markNodeForUpdate(node, { value: true })
  }
  fetchRows(items, limit, operation, update, 0, () => {
    waiting.delete(node)
    if (whole.has(node)) return
    incomplete.add(node)
    update()
  })
  return undefined
}
