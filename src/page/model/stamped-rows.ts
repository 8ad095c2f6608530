import { level, TreeNode, type TreeNodeIterator } from '#el'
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
  /** A copy of the values that its nodes have read: rows are also written in place. */
  values: unknown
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
    source.setCurrentIndex(rows.length)
    const key = source.getRowKey()
    const row = { key: String(key), position: rows.length, values: copyOf(source.getRowValues()) }
    rows.push(row)
    byKey.set(row.key, row)
    createChildren(key)
  }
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
  for (const { key, position } of stamped.rows) {
    source.setCurrentIndex(position)
    if (String(source.getRowKey()) !== key) return false
  }
  stamped.source = source
  for (const row of stamped.rows) {
    source.setCurrentIndex(row.position)
    row.record = undefined
    const before = row.values
    const values = source.getRowValues()
    if (areSame(values, before)) continue
    row.values = copyOf(values)
    const path = pathOf(node, recordOf(row, stamped))
    const unchanged = Object.keys(Object(values)).filter(
      name => Object(values)[name] === Object(before)[name],
    )
    node.rereadStampedChildren(row.key, new Set(unchanged.map(name => `${path}.${name}`)))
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

function areSame(one: unknown, other: unknown): boolean {
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return one === other
  const [before, now] = [one, other] as Record<string, unknown>[]
  for (const name in now) if (now[name] !== before![name]) return false
  return Object.keys(one).length === Object.keys(other).length
}

/** Visits the children of the rows that lie on the way, each with its row in place. True ends the visit. */
export function visitRows(node: ZovNode, context: VisitContext, callback: VisitCallback): boolean {
  const stamped = stampedRows.get(node)
  if (!stamped) return false
  const children = context.getChildrenToWalk(node)
  const keys = children && new Set(children.map(child => String(child.getStampKey())))
  for (const row of keys ? Array.from(keys, key => stamped.byKey.get(key)) : stamped.rows) {
    const visit = () => node.visitStampedChildren(row!.key, null, null, context, callback)
    if (row && withRow(node, recordOf(row, stamped), visit)) return true
  }
  return false
}

/** Calls back for each row that has children, from a position on, with the row in place. */
export function forEachRow(node: ZovNode, from: number, callback: (key: string) => void): void {
  const stamped = stampedRows.get(node)
  for (const row of stamped?.rows.slice(from) ?? []) {
    withRow(node, recordOf(row, stamped!), () => callback(row.key))
  }
}

function recordOf(row: StampedRow, { source }: StampedRows): unknown {
  if (row.record === undefined) {
    source.setCurrentIndex(row.position - 1)
    row.record = source.next()
  }
  return row.record
}

/** Does something while the node's row variable is the row. */
function withRow<Result>(node: ZovNode, row: unknown, work: () => Result): Result {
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
