import { parse } from '../expression/parser.ts'
import { findPlace, getLocalValue } from './cache.ts'
import type { Callbacks } from './callbacks.ts'
import { whenAnswered } from './channel.ts'
import {
  bindingsOf,
  type CollectionModel,
  mergeRows,
  type Provider,
  type Rows,
  rowAt,
  type TreeNodeBindings,
} from './collection-model.ts'
import { context } from './context.ts'
import { keepCollections } from './kept-collections.ts'
import { notifyDataChangeListeners } from './listeners.ts'
import { changeSaid } from './newest.ts'
import { type ChannelRequest, ITERATOR_HANDLER } from './protocol.ts'

/** The changes to single rows of a collection that the Java layer reports, by key. */
export interface RowChanges {
  create?: Record<string, Provider> | null
  update?: Record<string, Provider> | null
  remove?: Record<string, unknown> | null
}

/** The changes to a collection since the order of its rows was requested. */
interface Changes {
  created: Set<string>
  removed: Set<string>
  /** Whether rows have been added that the response may not include. */
  isOutdated: boolean
}

const noChanges = (): Changes => ({ created: new Set(), removed: new Set(), isOutdated: false })

const awaited = new WeakMap<TreeNodeBindings, Changes>()

/** The collections whose order could not be fetched, by path. */
const unordered = new Map<string, TreeNodeBindings>()

/** Called when the Java layer has sent something. Requests the orders that could not be fetched before. */
export function askForOrder(): void {
  for (const [id, bindings] of [...unordered]) {
    if (!awaited.has(bindings)) awaitOrder(id, bindings, noChanges())
  }
}

/**
 * Applies changes from the Java layer to a cached collection. The positions of new rows are not reported, so the order
 * of the rows is requested. Until it arrives, removed rows are kept, because a row that has only been given another key
 * must not disappear from the screen.
 */
export function changeRows(model: CollectionModel, { create, update, remove }: RowChanges): void {
  const bindings = bindingsOf(model)
  const unplaced = findUnplaced(bindings, create, update)
  mergeRows(bindings, create)
  for (const [key, row] of Object.entries(update ?? {})) keepCollections(rowAt(bindings, key), row)
  mergeRows(bindings, update)
  const order = awaited.get(bindings)
  const changes = order ?? noChanges()
  for (const key of unplaced) changes.created.add(key)
  for (const key of Object.keys(create ?? {})) changes.removed.delete(key)
  for (const key of Object.keys(remove ?? {})) changes.removed.add(key)
  if (order) order.isOutdated ||= unplaced.length > 0
  else if (unplaced.length > 0) awaitOrder(model.id, bindings, changes)
  else removeRows(bindings, changes.removed)
}

/** Whether rows have been added or removed that the collection cannot show yet. */
export function awaitsOrder(bindings: TreeNodeBindings): boolean {
  return awaited.has(bindings)
}

/** Whether a path leads to a removed row of a cached collection. The row may still be on screen. */
export function isRemovedRow(path: string): boolean {
  const keys = keysOf(path)
  const at = keys.indexOf('treeNodeBindings')
  const key = keys[at + 2]
  if (at < 1 || keys[at + 1] !== 'providers' || key === undefined) return false
  const bindings = findPlace(keys.slice(0, at + 1))?.read() as TreeNodeBindings | undefined
  // The records around a single value have no list of keys.
  if (!bindings?.keys) return false
  return !bindings.keys.map(String).includes(key) || awaited.get(bindings)?.removed.has(key) === true
}

/** Returns the keys of a path, or none if one of them is a value that is not cached. */
function keysOf(path: string): string[] {
  try {
    return parse(`#{${path}}`).placeKeys(context) ?? []
  } catch {
    return []
  }
}

/** Returns the reported keys that have no position yet. A changed row that is cached has one. */
function findUnplaced({ keys, providers }: TreeNodeBindings, create?: Rows | null, update?: Rows | null) {
  const told = Object.keys(update ?? {}).filter(key => !Object.hasOwn(providers, key))
  told.unshift(...Object.keys(create ?? {}))
  if (told.length === 0) return told
  const placed = new Set(keys.map(String))
  return told.filter(key => !placed.has(key))
}

function removeRows(bindings: TreeNodeBindings, removed: ReadonlySet<string>): void {
  if (removed.size === 0) return
  bindings.keys = bindings.keys.filter(key => !removed.has(String(key)))
  for (const key of removed) delete bindings.providers[key]
}

function awaitOrder(id: string, bindings: TreeNodeBindings, changes: Changes): void {
  unordered.delete(id)
  awaited.set(bindings, changes)
  fetchKeys(id, answer => {
    // A response that arrives after the page has given up is outdated.
    if (awaited.get(bindings) !== changes) return
    awaited.delete(bindings)
    const cached: TreeNodeBindings | undefined = getLocalValue(`#{${id}.collectionModel}`)?.treeNodeBindings
    // An older response may have replaced the cached collection, except for its list of keys, which is newer.
    const current = cached?.keys === bindings.keys ? cached : bindings
    changeSaid(() => placeRows(id, current, answer, changes))
    const isChanged = answer || changes.created.size > 0 || changes.removed.size > 0
    if (current === cached && isChanged) notifyDataChangeListeners([`${id}.collectionModel`])
  })
}

function placeRows(
  id: string,
  bindings: TreeNodeBindings,
  order: unknown[] | undefined,
  changes: Changes,
): void {
  // Without a response, new rows come last: a wrong position is better than not being shown.
  if (!order) unordered.set(id, bindings)
  bindings.keys = order ?? [...bindings.keys, ...changes.created]
  const placed = new Set(bindings.keys.map(String))
  const created = new Set([...changes.created].filter(key => !placed.has(key)))
  // A row that was added before the request and is not listed has been removed again.
  if (changes.isOutdated && created.size > 0) {
    const removed = new Set([...changes.removed].filter(key => placed.has(key)))
    for (const key of removed) changes.removed.delete(key)
    awaitOrder(id, bindings, { created, removed, isOutdated: false })
  }
  removeRows(bindings, changes.removed)
}

/** Requests the keys of all rows in their order. `take` is called with undefined if there is no list of keys. */
export function fetchKeys(
  id: string,
  take: (keys: unknown[] | undefined) => void,
  success?: Callbacks<ChannelRequest>,
  failed?: Callbacks<ChannelRequest>,
): void {
  const request = { classname: ITERATOR_HANDLER, method: 'getKeys', params: [id] }
  whenAnswered(request, answer => take(Array.isArray(answer) ? answer : undefined))
  context.invokeJavaMethod(request, success, failed)
}
