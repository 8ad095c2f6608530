import {
  addVariable,
  awaitsOrder,
  forgetRow,
  getLocalValue,
  level,
  parse,
  TreeNode,
  TreeNodeIterator,
} from '#el'
import { type ZovNodeChange, ZovNodeChangeResult } from '../node/node-states.ts'
import type { VisitCallback, VisitContext } from '../node/visiting.ts'
import type { ZovNode } from '../node/zov-node.ts'
import { logMessage } from '../platform/log-message.ts'
import { withVariable } from './iteration-variables.ts'
import { requireRowsOf } from './require-rows.ts'
import { createIterator, type RowIterator } from './row-iterators.ts'
import { findRecords, findRenamed, type KeyedRecord } from './same-records.ts'

type Items = readonly unknown[] | TreeNodeIterator

interface StampedRow {
  key: string
  position: number
  /** The value of the row variable, created when it is needed. */
  record?: unknown
  /** The cached values of the row when its nodes read them, and a copy, as rows are also modified in place. */
  values: unknown
  copy: unknown
}

/** The rows that a node has children for. */
interface StampedRows {
  items: Items
  source: RowIterator
  /** The keys of all rows of a collection when the nodes were last updated. */
  keys: readonly unknown[]
  rows: StampedRow[]
  byKey: Map<string, StampedRow>
  /** The maximum number of rows that have children. */
  limit: number
  unmoved: UnmovedRows
  createChildren(key: unknown): void
}

/** How many rows at the beginning and at the end kept their keys and places in the last update. */
export interface UnmovedRows {
  first: number
  last: number
}

const stampedRows = new WeakMap<ZovNode, StampedRows>()

/** Creates the children of each cached row, up to a limit. */
export function stampRows(
  node: ZovNode,
  items: Items,
  limit = Number.POSITIVE_INFINITY,
  createChildren: (key: unknown) => void = key => node.createStampedChildren(key, [null]),
): void {
  if (!Array.isArray(items) && !(items instanceof TreeNodeIterator)) {
    const reason = '"value" has rows only together with "var".'
    logMessage(level.SEVERE, 'stampRows', 'MSG_CREATE_FAILED', node.getTag().getPrefixedName(), reason)
  }
  const source = createIterator(items)
  const keys = keysOf(items)
  const unmoved = { first: 0, last: 0 }
  stampedRows.set(node, { items, source, keys, rows: [], byKey: new Map(), limit, unmoved, createChildren })
  stampMoreRows(node, limit)
}

/**
 * Creates the children of the rows that have none yet, up to a higher limit. Returns false if the model has added,
 * removed or moved rows since the last update: the caller then has to call {@link updateRows}, which also applies the
 * limit.
 */
export function stampMoreRows(node: ZovNode, limit: number): boolean {
  const stamped = stampedRows.get(node)!
  const { items, source, keys, rows, byKey } = stamped
  stamped.limit = limit
  if (keysOf(items) !== keys) return false
  source.setCurrentIndex(rows.length - 1)
  while (rows.length < limit && source.hasNext()) {
    const row = createRow(source, rows.length)
    source.setCurrentIndex(row.position)
    rows.push(row)
    byKey.set(row.key, row)
    stamped.createChildren(findKey(source, row.position))
  }
  return true
}

/** Forgets the rows that a node had while it was last visible, as their children are gone. */
export function forgetRows(node: ZovNode): void {
  stampedRows.delete(node)
}

function createRow(source: RowIterator, position: number): StampedRow {
  const values = source.valuesAt(position)
  return { key: String(findKey(source, position)), position, values, copy: copyOf(values) }
}

/** Returns the key of a row. A null in a list has no key, so its index is used. */
function findKey(source: RowIterator, position: number): unknown {
  return source.keyAt(position) ?? position
}

/**
 * Updates the children after the collection has changed. Rows that still exist keep their nodes, wherever they are now;
 * only the nodes that read a changed value read it again. Returns REFRESH when the rows are the same, RERENDER when
 * some were added, removed or moved, and REPLACE when the node shows another collection now.
 */
export function updateRows(node: ZovNode): ZovNodeChange {
  const stamped = stampedRows.get(node)
  const items: Items | null = node.getAttribute('value')
  if (!stamped || !items || idOf(items) !== idOf(stamped.items)) return ZovNodeChangeResult.REPLACE
  // The rows on screen stay until the missing ones have arrived.
  const there = requireRowsOf(node, items, stamped.limit, 'updateRows')
  if (!there) return ZovNodeChangeResult.REFRESH

  const source = createIterator(items)
  // Counting the cached rows of a long list is slow.
  const count = there === 'all' ? source.getTotalCount() : source.getAvailableCount()
  const rows = findRows(stamped, items, source, Math.min(stamped.limit, count))
  stamped.unmoved = countUnmoved(stamped.rows, rows, source)
  const isSame = rows.length === stamped.rows.length && rows.length === stamped.unmoved.first
  stamped.items = items
  stamped.source = source
  stamped.keys = keysOf(items)
  if (!isSame) replaceRows(node, stamped, rows)
  for (const row of stamped.rows) updateValues(node, stamped, row)
  return isSame ? ZovNodeChangeResult.REFRESH : ZovNodeChangeResult.RERENDER
}

function idOf(items: Items): string | undefined {
  return items instanceof TreeNodeIterator ? items.id : undefined
}

const NO_KEYS: readonly unknown[] = []

function keysOf(items: Items): readonly unknown[] {
  return items instanceof TreeNodeIterator ? items.treeNodeBindings.keys : NO_KEYS
}

type FoundRow = StampedRow | undefined

/** Returns the previous row for each position, or `undefined` for a new one. */
function findRows(stamped: StampedRows, items: Items, source: RowIterator, count: number): FoundRow[] {
  const { rows, source: before } = stamped
  if (items instanceof TreeNodeIterator) return findByKey(stamped, source, count)
  const records = rows.map(row => before.valuesAt(row.position))
  const received = rows.map(({ copy }) => copy)
  return findRecords(items.slice(0, count), records, received).map(at => rows[at])
}

function findByKey({ rows, byKey, keys }: StampedRows, source: RowIterator, count: number): FoundRow[] {
  const records = Array.from({ length: count }, (_, at) => String(findKey(source, at)))
  const found = records.map(key => byKey.get(key))
  const kept = found.filter(Boolean).length
  if (kept === found.length || kept === rows.length) return found
  // A row that has merely crossed the limit is neither new nor removed.
  const before = new Set(keys.map(String))
  const now = new Set(Array.from({ length: source.getTotalCount() }, (_, at) => String(source.keyAt(at))))
  const places = found.map(row => row?.position ?? -1)
  findRenamed(
    places,
    records.map((key, at): KeyedRecord => ({ key, values: source.valuesAt(at) })),
    rows,
    ({ key }) => !before.has(key),
    ({ key }) => !now.has(key),
  )
  return places.map(place => rows[place])
}

function countUnmoved(
  before: readonly StampedRow[],
  now: readonly FoundRow[],
  source: RowIterator,
): UnmovedRows {
  const shift = before.length - now.length
  const isUnmoved = (at: number, former: number) =>
    now[at] !== undefined && now[at] === before[former] && now[at].key === String(findKey(source, at))
  let first = 0
  while (first < now.length && isUnmoved(first, first)) first++
  let end = now.length
  while (end > first && isUnmoved(end - 1, end - 1 + shift)) end--
  return { first, last: now.length - end }
}

/** Returns which rows the last update has left in place. */
export function getUnmovedRows(node: ZovNode): UnmovedRows {
  return stampedRows.get(node)!.unmoved
}

/** Puts the rows in their new order, removes the children of removed rows and creates those of new ones. */
function replaceRows(node: ZovNode, stamped: StampedRows, found: readonly FoundRow[]): void {
  const { source, createChildren } = stamped
  const keys = new Map<string, unknown>(stamped.rows.map(row => [row.key, null]))
  const created: unknown[] = []
  stamped.rows = found.map((row, position) => {
    const key = findKey(source, position)
    if (!row) {
      created.push(key)
      return createRow(source, position)
    }
    if (row.key === String(key)) keys.delete(row.key)
    else keys.set(row.key, key)
    if (row.position !== position) row.record = undefined
    row.position = position
    row.key = String(key)
    return row
  })
  stamped.byKey = new Map(stamped.rows.map(row => [row.key, row]))
  const id = idOf(stamped.items)
  if (id) for (const key of keys.keys()) forgetRow(id, key)
  node.rekeyStampedChildren(keys, () => created.forEach(createChildren))
}

/** Makes the nodes of a row read its changed values again. */
function updateValues(node: ZovNode, stamped: StampedRows, row: StampedRow): void {
  const values = stamped.source.valuesAt(row.position)
  if (values === row.values) return
  // Collections in the row have been cached there since. The new record is received without them.
  const before = typeof row.copy === 'object' ? { ...Object(row.values), ...row.copy } : row.copy
  row.values = values
  // A record of the same collection finds its new values by itself.
  const { treeNodeBindings } = stamped.items as Partial<TreeNodeIterator>
  if (!(row.record instanceof TreeNode && row.record.tnb === treeNodeBindings)) row.record = undefined
  const unchanged = findUnchanged(before, values)
  if (!unchanged) return
  row.copy = copyOf(values)
  const record = recordOf(row, stamped)
  const path = record instanceof TreeNode ? record.getAlias() : placeOf(row, findListPath(node))
  node.rereadStampedChildren(row.key, path, unchanged)
}

function copyOf(values: unknown): unknown {
  return typeof values === 'object' && values !== null ? { ...values } : values
}

/** Returns the names of the values that are the same, or `undefined` when all are. */
function findUnchanged(before: unknown, now: unknown): string[] | undefined {
  const [former, current] = [Object(before), Object(now)]
  const names = Object.keys(current)
  const unchanged = names.filter(name => current[name] === former[name])
  const isSame = unchanged.length === names.length && names.length === Object.keys(former).length
  return isSame && typeof now === 'object' ? undefined : unchanged
}

/** Visits the children of the rows that the visit leads to, with the row variable defined. True ends the visit. */
export function visitRows(node: ZovNode, context: VisitContext, callback: VisitCallback): boolean {
  const stamped = stampedRows.get(node)
  if (!stamped) return false
  const children = context.getChildrenToWalk(node)
  const keys = children && new Set(children.map(child => String(child.getStampKey())))
  const rows = keys ? Array.from(keys, key => stamped.byKey.get(key)!).filter(Boolean) : stamped.rows
  return someRow(node, rows, ({ key }) => node.visitStampedChildren(key, null, null, context, callback))
}

/** Whether rows that the node has to show are still being loaded. */
export function awaitsRows(node: ZovNode): boolean {
  const stamped = stampedRows.get(node)
  const items = stamped && node.getAttribute('value')
  if (!(items instanceof TreeNodeIterator)) return false
  const { treeNodeBindings: bindings } = items
  return awaitsOrder(bindings) || items.getCachedRowCount(0) < Math.min(stamped!.limit, bindings.keys.length)
}

/** Returns the keys of the rows that have children, in order. */
export function getRowKeys(node: ZovNode): string[] {
  return stampedRows.get(node)?.rows.map(row => row.key) ?? []
}

/** Calls back for each of these rows, with the row variable defined. */
export function forEachRow(node: ZovNode, keys: readonly string[], callback: (key: string) => void): void {
  const byKey = stampedRows.get(node)?.byKey
  if (!byKey) return
  const rows = keys.map(key => byKey.get(key)!)
  someRow(node, rows, ({ key }) => {
    callback(key)
    return false
  })
}

/** Calls a function for one row after the other, with the node's row variable defined, until it returns true. */
function someRow(node: ZovNode, rows: StampedRow[], work: (row: StampedRow) => boolean): boolean {
  const name = node.getTag().getAttribute('var')
  if (!name) return rows.some(work)
  const stamped = stampedRows.get(node)!
  const path = findListPath(node)
  return withVariable(name, null, () =>
    rows.some(row => {
      const record = recordOf(row, stamped)
      // The row's nodes are about to be removed, too.
      if (record === undefined) return false
      addVariable(name, record, placeOf(row, path))
      return work(row)
    }),
  )
}

/** Returns the path of the list that a node shows. The rows of a collection know their own paths. */
function findListPath(node: ZovNode): string | undefined {
  const text = node.getTag().getAttribute('value')
  if (!text || stampedRows.get(node)!.items instanceof TreeNodeIterator) return undefined
  const expression = parse(text)
  return expression.isPath() ? expression.toContextFreeExpression().slice(2, -1) : undefined
}

function placeOf({ position }: StampedRow, listPath: string | undefined): string | undefined {
  return listPath && `${listPath}[${position}]`
}

/**
 * Returns the value of the row variable, or `undefined` when the row has gone. The record of a collection's row refers
 * to its index, which may have changed since the nodes were updated.
 */
function recordOf(row: StampedRow, { items, source }: StampedRows): unknown {
  if (row.record === undefined) {
    source.setCurrentIndex(row.position - 1)
    row.record = source.next()
  }
  const { record } = row
  if (record instanceof TreeNode && String(record.getKey()) !== row.key) {
    // While the collection is being read again, the cache has no rows, but the node still does.
    const isMissing = getLocalValue(`#{${record.id}.collectionModel}`) === undefined
    const rows = isMissing && items instanceof TreeNodeIterator ? items.treeNodeBindings : record.tnb
    const place = rows.keys.findIndex(key => String(key) === row.key)
    row.record = place < 0 ? undefined : new TreeNode(record, place, rows)
  }
  return row.record
}
