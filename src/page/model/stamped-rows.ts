import { addVariable, awaitsOrder, forgetRow, level, parse, TreeNode, TreeNodeIterator } from '#el'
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
  /** What the row variable stands for; made when it is needed. */
  record?: unknown
  /** What was cached of the row when its nodes read it, and a copy: rows are also written in place. */
  values: unknown
  copy: unknown
}

/** The rows that a node has children for. */
interface StampedRows {
  items: Items
  source: RowIterator
  /** The keys of all rows of a collection, as they were when the nodes were last in step with it. */
  keys: readonly unknown[]
  rows: StampedRow[]
  byKey: Map<string, StampedRow>
  /** How many rows have children at most. */
  limit: number
  unmoved: UnmovedRows
  createChildren(key: unknown): void
}

/** How many rows at the beginning and at the end have kept their keys and their places there in the last update. */
export interface UnmovedRows {
  first: number
  last: number
}

const stampedRows = new WeakMap<ZovNode, StampedRows>()

/** Makes the children for each row, up to a limit, as far as the rows are cached. */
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

/** Makes the children of the rows that have none yet, up to a higher limit. */
export function stampMoreRows(node: ZovNode, limit: number): void {
  const stamped = stampedRows.get(node)!
  const { source, rows, byKey } = stamped
  stamped.limit = limit
  source.setCurrentIndex(rows.length - 1)
  while (rows.length < limit && source.hasNext()) {
    const row = createRow(source, rows.length)
    source.setCurrentIndex(row.position)
    rows.push(row)
    byKey.set(row.key, row)
    stamped.createChildren(findKey(source, row.position))
  }
}

function createRow(source: RowIterator, position: number): StampedRow {
  const values = source.valuesAt(position)
  return { key: String(findKey(source, position)), position, values, copy: copyOf(values) }
}

/** What is null in a list has no key, and goes by its place. */
function findKey(source: RowIterator, position: number): unknown {
  return source.keyAt(position) ?? position
}

/**
 * After a change of the collection: brings the children in step with it. A row that is still there keeps its nodes,
 * wherever it is now, and only those that read a changed value read it again. The answer is REFRESH when the rows are the
 * same, RERENDER when some have come, gone or moved, and REPLACE when the node shows another collection now.
 */
export function updateRows(node: ZovNode): ZovNodeChange {
  const stamped = stampedRows.get(node)
  const items: Items | null = node.getAttribute('value')
  if (!stamped || !items || idOf(items) !== idOf(stamped.items)) return ZovNodeChangeResult.REPLACE
  // What is on screen stays until the rows that are missing have come.
  const there = requireRowsOf(node, items, stamped.limit, 'updateRows')
  if (!there) return ZovNodeChangeResult.REFRESH

  const source = createIterator(items)
  // Counting what is cached takes long in a long list.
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

function keysOf(items: Items): readonly unknown[] {
  return items instanceof TreeNodeIterator ? items.treeNodeBindings.keys : []
}

type FoundRow = StampedRow | undefined

/** What stands in each place now: a row that has been there before, or nothing for a new one. */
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
  // Beyond the limit, rows have come into sight or left it that are neither new nor lost.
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

/** What the last update has left as it was. */
export function getUnmovedRows(node: ZovNode): UnmovedRows {
  return stampedRows.get(node)!.unmoved
}

/** Puts the rows in their new order, drops those that have gone, and makes the children of new ones. */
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

/** Has the nodes of a row read again what has changed in it. */
function updateValues(node: ZovNode, stamped: StampedRows, row: StampedRow): void {
  const values = stamped.source.valuesAt(row.position)
  if (values === row.values) return
  row.values = values
  // A row of the same collection finds its new values by itself.
  const { treeNodeBindings } = stamped.items as Partial<TreeNodeIterator>
  if (!(row.record instanceof TreeNode && row.record.tnb === treeNodeBindings)) row.record = undefined
  const unchanged = findUnchanged(row.copy, values)
  if (!unchanged) return
  row.copy = copyOf(values)
  const record = recordOf(row, stamped)
  const path = record instanceof TreeNode ? record.getAlias() : placeOf(row, findListPath(node))
  node.rereadStampedChildren(row.key, path, unchanged)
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

/** Whether rows that the node has to show are still on their way. */
export function awaitsRows(node: ZovNode): boolean {
  const stamped = stampedRows.get(node)
  const items = stamped && node.getAttribute('value')
  if (!(items instanceof TreeNodeIterator)) return false
  const { treeNodeBindings: bindings } = items
  return awaitsOrder(bindings) || items.getCachedRowCount(0) < Math.min(stamped!.limit, bindings.keys.length)
}

/** The keys of the rows that have children, in their order. */
export function getRowKeys(node: ZovNode): string[] {
  return stampedRows.get(node)?.rows.map(row => row.key) ?? []
}

/** Calls back for rows that have children, with the row in place. */
export function forEachRow(node: ZovNode, keys: readonly string[], callback: (key: string) => void): void {
  const byKey = stampedRows.get(node)?.byKey
  if (!byKey) return
  const rows = keys.map(key => byKey.get(key)!)
  someRow(node, rows, ({ key }) => {
    callback(key)
    return false
  })
}

/** Does something for one row after the other, while the node's row variable is the row, until that answers true. */
function someRow(node: ZovNode, rows: StampedRow[], work: (row: StampedRow) => boolean): boolean {
  const name = node.getTag().getAttribute('var')
  if (!name) return rows.some(work)
  const stamped = stampedRows.get(node)!
  const path = findListPath(node)
  return withVariable(name, null, () =>
    rows.some(row => {
      const record = recordOf(row, stamped)
      // Its nodes are about to go, too.
      if (record === undefined) return false
      addVariable(name, record, placeOf(row, path))
      return work(row)
    }),
  )
}

/** Where the model has the list that a node shows. The rows of a collection know it themselves. */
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
 * What the row variable stands for; nothing when the row has gone. The record of a collection's row is known by its place,
 * and others may have come or gone that the nodes do not know of yet.
 */
function recordOf(row: StampedRow, { source }: StampedRows): unknown {
  if (row.record === undefined) {
    source.setCurrentIndex(row.position - 1)
    row.record = source.next()
  }
  const { record } = row
  if (record instanceof TreeNode && String(record.getKey()) !== row.key) {
    const place = record.tnb.keys.findIndex(key => String(key) === row.key)
    row.record = place < 0 ? undefined : new TreeNode(record, place)
  }
  return row.record
}
