import { getLocalValue } from './cache.ts'
import type { Callbacks } from './callbacks.ts'
import { whenAnswered } from './channel.ts'
import {
  bindingsOf,
  type CollectionModel,
  mergeRows,
  type Provider,
  type Rows,
  type TreeNodeBindings,
} from './collection-model.ts'
import { context } from './context.ts'
import { notifyDataChangeListeners } from './listeners.ts'
import { changeSaid } from './newest.ts'
import { type ChannelRequest, ITERATOR_HANDLER } from './protocol.ts'

/** What the Java layer tells of single rows of a collection, by key. */
export interface RowChanges {
  create?: Record<string, Provider> | null
  update?: Record<string, Provider> | null
  remove?: Record<string, unknown> | null
}

/** What has become of a collection since the order of its rows was asked for. */
interface Changes {
  created: Set<string>
  removed: Set<string>
  /** Whether rows have come that the answer may not know. */
  isOutdated: boolean
}

const noChanges = (): Changes => ({ created: new Set(), removed: new Set(), isOutdated: false })

const awaited = new WeakMap<TreeNodeBindings, Changes>()

/** The collections whose order could not be had, by path. */
const unordered = new Map<string, TreeNodeBindings>()

/** The Java layer is heard of: the order that it has not told is worth another try. */
export function askForOrder(): void {
  for (const [id, bindings] of [...unordered]) {
    if (!awaited.has(bindings)) awaitOrder(id, bindings, noChanges())
  }
}

/**
 * Brings a cached collection in step with its rows in the Java layer. Where a new row stands is not told, so the order
 * is asked for. Until it is there, rows that have gone stay: one that has only got another key must not leave the screen.
 */
export function changeRows(model: CollectionModel, { create, update, remove }: RowChanges): void {
  const bindings = bindingsOf(model)
  const unplaced = findUnplaced(bindings, create, update)
  mergeRows(bindings, create)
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

/** Whether rows have come or gone that the collection cannot show yet. */
export function awaitsOrder(bindings: TreeNodeBindings): boolean {
  return awaited.has(bindings)
}

/** The keys that are told of and have no place yet. A changed row that is cached has one. */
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
    // What comes after the page has given up is out of date.
    if (awaited.get(bindings) !== changes) return
    awaited.delete(bindings)
    const cached: TreeNodeBindings | undefined = getLocalValue(`#{${id}.collectionModel}`)?.treeNodeBindings
    // An older answer may have brought the collection anew, with the order that is replaced here.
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
  // Without an answer: better in the wrong place than not to be seen.
  if (!order) unordered.set(id, bindings)
  bindings.keys = order ?? [...bindings.keys, ...changes.created]
  const placed = new Set(bindings.keys.map(String))
  const created = new Set([...changes.created].filter(key => !placed.has(key)))
  // A row that came before the question and is not listed has gone again.
  if (changes.isOutdated && created.size > 0) {
    const removed = new Set([...changes.removed].filter(key => placed.has(key)))
    for (const key of removed) changes.removed.delete(key)
    awaitOrder(id, bindings, { created, removed, isOutdated: false })
  }
  removeRows(bindings, changes.removed)
}

/** Asks the Java layer for the keys of all rows, in their order. They are absent when it does not tell them. */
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
