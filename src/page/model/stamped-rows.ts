import { addVariable, level, TreeNode, TreeNodeIterator } from '#el'
import { hideLoadingIndicator, showLoadingIndicator } from '../display/loading-indicator.ts'
import type { VisitCallback, VisitContext } from '../node/visiting.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMessage } from '../platform/log-message.ts'
import { withVariable } from './iteration-variables.ts'
import { bulkLoadProviders, createIterator, type RowIterator } from './row-iterators.ts'

interface StampedRow {
  key: string
  position: number
  /** What the row variable stands for; made when it is needed. */
  record?: unknown
  /** What was cached of the row when its nodes read it, and a copy: rows are also written in place. */
  values: unknown
  copy: unknown
}

/** The rows that a node has children for. */
interface StampedRows {
  source: RowIterator
  rows: StampedRow[]
  byKey: Map<string, StampedRow>
  /** How many rows there were, with those that have no children. */
  total: number
}

const stampedRows = new WeakMap<ZovNode, StampedRows>()

/** Makes the children for each row, up to a limit, as far as the rows are cached. */
export function stampRows(
  node: ZovNode,
  source: RowIterator,
  limit = Number.POSITIVE_INFINITY,
  createChildren: (key: unknown) => void = key => node.createStampedChildren(key, [null]),
): void {
  stampedRows.set(node, { source, rows: [], byKey: new Map(), total: source.getTotalCount() })
  stampMoreRows(node, source, limit, createChildren)
}

/** Makes the children of the rows that have none yet, up to a higher limit. */
export function stampMoreRows(
  node: ZovNode,
  source: RowIterator,
  limit: number,
  createChildren: (key: unknown) => void = key => node.createStampedChildren(key, [null]),
): void {
  const stamped = stampedRows.get(node)!
  stamped.source = source
  const { rows, byKey } = stamped
  source.setCurrentIndex(rows.length - 1)
  while (rows.length < limit && source.hasNext()) {
    const position = rows.length
    source.setCurrentIndex(position)
    const key = findKey(source, position)
    const values = source.valuesAt(position)
    const row = { key: String(key), position, values, copy: copyOf(values) }
    rows.push(row)
    byKey.set(row.key, row)
    createChildren(key)
  }
}

/** What is null in a list has no key, and goes by its place. */
function findKey(source: RowIterator, position: number): unknown {
  return source.keyAt(position) ?? position
}

/**
 * After a change of the collection: brings the children of the rows that differ in step, and leaves the others alone.
 * False when rows have come, gone or moved; the node is to be replaced then.
 */
export function updateChangedRows(node: ZovNode): boolean {
  const stamped = stampedRows.get(node)
  const items = node.getAttribute('value')
  if (!stamped || !items) return false
  const source = createIterator(items)
  if (source.getTotalCount() !== stamped.total) return false
  const changed: StampedRow[] = []
  for (const row of stamped.rows) {
    if (String(findKey(source, row.position)) !== row.key) return false
    if (source.valuesAt(row.position) !== row.values) changed.push(row)
  }
  stamped.source = source
  for (const row of changed) {
    // A row of the same collection finds its new values by itself.
    const isCurrent = row.record instanceof TreeNode && row.record.tnb === items.treeNodeBindings
    if (!isCurrent) row.record = undefined
    row.values = source.valuesAt(row.position)
    const unchanged = findUnchanged(row.copy, row.values)
    row.copy = copyOf(row.values)
    const path = pathOf(node, recordOf(row, stamped))
    if (unchanged) node.rereadStampedChildren(row.key, new Set(unchanged.map(name => `${path}.${name}`)))
  }
  return true
}

/** How the terms begin that the nodes of a row read. */
function pathOf(node: ZovNode, record: unknown): string | undefined {
  return record instanceof TreeNode ? record.getAlias() : node.getTag().getAttribute('var')
}

function copyOf(values: unknown): unknown {
  return typeof values === 'object' && values !== null ? { ...values } : values
}

/** The names of the values that are the same; nothing when all are. */
function findUnchanged(before: unknown, now: unknown): string[] | undefined {
  const [former, current] = [Object(before), Object(now)]
  const names = Object.keys(current)
  const unchanged = names.filter(name => current[name] === former[name])
  const isSame = unchanged.length === names.length && names.length === Object.keys(former).length
  return isSame && typeof now === 'object' ? undefined : unchanged
}

/** Visits the children of the rows that lie on the way, each with its row in place. True ends the visit. */
export function visitRows(node: ZovNode, context: VisitContext, callback: VisitCallback): boolean {
  const stamped = stampedRows.get(node)
  if (!stamped) return false
  const children = context.getChildrenToWalk(node)
  const keys = children && new Set(children.map(child => String(child.getStampKey())))
  const rows = keys ? Array.from(keys, key => stamped.byKey.get(key)!).filter(Boolean) : stamped.rows
  return someRow(node, rows, ({ key }) => node.visitStampedChildren(key, null, null, context, callback))
}

/** Calls back for each row that has children, from a position on, with the row in place. */
export function forEachRow(node: ZovNode, from: number, callback: (key: string) => void): void {
  const rows = stampedRows.get(node)?.rows.slice(from) ?? []
  someRow(node, rows, ({ key }) => {
    callback(key)
    return false
  })
}

/** Does something for one row after the other, while the node's row variable is the row, until that answers true. */
function someRow(node: ZovNode, rows: StampedRow[], work: (row: StampedRow) => boolean): boolean {
  const name = node.getTag().getAttribute('var')
  if (!name) return rows.some(work)
  return withVariable(name, null, () =>
    rows.some(row => {
      addVariable(name, recordOf(row, stampedRows.get(node)!))
      return work(row)
    }),
  )
}

function recordOf(row: StampedRow, { source }: StampedRows): unknown {
  if (row.record === undefined) {
    source.setCurrentIndex(row.position - 1)
    row.record = source.next()
  }
  return row.record
}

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
      logMessage(level.SEVERE, operation, 'MSG_ITERATOR_FIRST_NEXT_ERROR', request, response)
      hideLoadingIndicator()
    },
  )
  return false
}
