import { level, TreeNode, type TreeNodeIterator } from '#el'
import { hideLoadingIndicator, showLoadingIndicator } from '../display/loading-indicator.ts'
import type { VisitCallback, VisitContext } from '../node/visiting.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMessage } from '../platform/log-message.ts'
import { withVariable } from './iteration-variables.ts'
import { bulkLoadProviders, createIterator, type RowIterator } from './row-iterators.ts'

/** The rows that a node has children for, by the text of their keys, and these texts in order. */
interface StampedRows {
  keys: string[]
  rows: Map<string, unknown>
  /** What the rows held, to tell which ones have changed. */
  values: Map<string, unknown>
  /** How many rows there were, with those that have no children. */
  total: number
}

const stampedRows = new WeakMap<ZovNode, StampedRows>()
const NONE: StampedRows = { keys: [], rows: new Map(), values: new Map(), total: 0 }

/** Makes the children for each row, up to a limit, as far as the rows are cached. */
export function stampRows(
  node: ZovNode,
  rows: RowIterator,
  limit = Number.POSITIVE_INFINITY,
  createChildren: (key: unknown) => void = key => node.createStampedChildren(key, [null]),
): void {
  stampedRows.set(node, { keys: [], rows: new Map(), values: new Map(), total: rows.getTotalCount() })
  stampMoreRows(node, rows, limit, createChildren)
}

/** Makes the children of the rows that have none yet, up to a higher limit. */
export function stampMoreRows(
  node: ZovNode,
  rows: RowIterator,
  limit: number,
  createChildren: (key: unknown) => void = key => node.createStampedChildren(key, [null]),
): void {
  const stamped = stampedRows.get(node)!
  rows.setCurrentIndex(stamped.keys.length - 1)
  while (stamped.keys.length < limit && rows.hasNext()) {
    const row = rows.next()
    const key = rows.getRowKey()
    stamped.keys.push(String(key))
    stamped.rows.set(String(key), row)
    stamped.values.set(String(key), valuesOf(row))
    createChildren(key)
  }
}

/**
 * After a change of the collection: brings the children of the rows that differ in step, and leaves the others alone.
 * False when rows have come, gone or moved, or may show and hide their children; the node is to be replaced then.
 */
export function updateChangedRows(node: ZovNode): boolean {
  const stamped = stampedRows.get(node)
  const items = node.getAttribute('value')
  const mayHide = node
    .getTag()
    .getChildrenUITags()
    .some(tag => tag.evaluated.has('rendered'))
  if (!stamped || !items || mayHide) return false
  const rows = createIterator(items)
  if (rows.getTotalCount() !== stamped.total) return false
  const current = new Map<string, unknown>()
  for (const key of stamped.keys) {
    const row = rows.next()
    if (String(rows.getRowKey()) !== key) return false
    current.set(key, row)
  }
  stamped.rows = current
  for (const [key, row] of current) {
    const values = valuesOf(row)
    if (values !== stamped.values.get(key)) node.rebuildStampedChildren(key)
    stamped.values.set(key, values)
  }
  return true
}

/**
 * Equal for a row that is still the same. The Java layer sends the changed rows of a collection anew, but lists as a
 * whole; and their rows are also written in place.
 */
function valuesOf(row: unknown): unknown {
  return row instanceof TreeNode ? row.getProvider() : JSON.stringify(row)
}

/** Visits the children of the rows that lie on the way, each with its row in place. True ends the visit. */
export function visitRows(node: ZovNode, context: VisitContext, callback: VisitCallback): boolean {
  const { keys, rows } = stampedRows.get(node) ?? NONE
  const children = context.getChildrenToWalk(node)
  for (const key of children ? new Set(children.map(child => String(child.getStampKey()))) : keys) {
    const visit = () => node.visitStampedChildren(key, null, null, context, callback)
    if (rows.has(key) && withRow(node, rows.get(key), visit)) return true
  }
  return false
}

/** Calls back for each row that has children, from a position on, with the row in place. */
export function forEachRow(node: ZovNode, from: number, callback: (key: string) => void): void {
  const { keys, rows } = stampedRows.get(node) ?? NONE
  for (const key of keys.slice(from)) withRow(node, rows.get(key), () => callback(key))
}

/** Does something while the node's row variable is the row. */
export function withRow<Result>(node: ZovNode, row: unknown, work: () => Result): Result {
  const name = node.getTag().getAttribute('var')
  return name ? withVariable(name, row, work) : work()
}

/**
 * Whether as many rows as wanted are cached, counted from the first, or all that there are. If not, they are fetched;
 * the work goes on when they are there, and never when they do not come.
 */
export function requireRows(
  items: readonly unknown[] | TreeNodeIterator,
  wanted: number,
  operation: string,
  goOn: () => void,
): boolean {
  const rows = createIterator(items)
  const available = rows.getAvailableCount()
  if (available >= wanted || available >= rows.getTotalCount()) return true
  showLoadingIndicator()
  bulkLoadProviders(
    items as TreeNodeIterator,
    0,
    wanted === Number.POSITIVE_INFINITY ? -1 : wanted,
    () => {
      goOn()
      hideLoadingIndicator()
    },
    // Also called when going on has failed.
    (request, response) => {
      logMessage(level.SEVERE, operation, 'MSG_ITERATOR_FIRST_NEXT_ERROR', request, response)
      hideLoadingIndicator()
    },
  )
  return false
}
