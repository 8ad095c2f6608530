import { type Json, type JsonRecord, toWire } from './wire.ts'

export interface DataChangeEvent {
  /** New values by expression path. */
  variableChanges?: JsonRecord
  /** Changed rows by the id of their collection. */
  providerChanges?: Record<string, ProviderChange>
}

interface ProviderChange {
  columnAttributes?: JsonRecord
  providers?: { create?: JsonRecord; update?: JsonRecord; remove?: JsonRecord }
}

/**
 * Tracks what the web view has in its cache, by expression path, so that it can be notified of every change. Values of
 * `bindings` belong to the context in which they were read.
 */
export class WebViewCopy {
  /** The last value sent for each path; undefined when the value has to be sent again in any case. */
  readonly #told = new Map<string, Json | undefined>()
  readonly #otherContexts = new Map<string, Map<string, Json | undefined>>()
  readonly #emptied = new Set<string>()

  noteTold(path: string, value: Json): void {
    this.#told.set(path, value)
  }

  /** Records a value that the web view has written. If it is new, it is sent back: other components may show it. */
  noteWritten(path: string, value: Json): void {
    if (!same(this.#told.get(path), value)) this.#told.set(path, undefined)
  }

  /** Returns the rows of a collection that the web view has. */
  rowsOf(id: string): JsonRecord {
    return rowsOf(this.#told.get(`${id}.collectionModel`))
  }

  /** Returns the keys of a collection that the web view does not know yet. */
  newKeysOf(id: string, keys: string[]): string[] {
    const told = new Set(keysOf(this.#told.get(`${id}.collectionModel`)))
    return keys.filter(key => !told.has(key))
  }

  switchContext(from: string, to: string): void {
    this.#otherContexts.set(from, this.forget('bindings'))
    for (const [path, value] of this.#otherContexts.get(to) ?? []) this.#told.set(path, value)
  }

  forgetContexts(): void {
    this.forget('bindings')
    this.#otherContexts.clear()
  }

  /** Makes the web view discard what it has cached of these root variables, because their values were replaced. */
  empty(roots: string[]): void {
    for (const root of roots) if (this.forget(root).size) this.#emptied.add(root)
  }

  forget(root: string): Map<string, Json | undefined> {
    const forgotten = new Map([...this.#told].filter(([path]) => rootOf(path) === root))
    for (const path of forgotten.keys()) this.#told.delete(path)
    return forgotten
  }

  /** Compares the web view's values, all or those of one root variable, with the current ones. Returns the changes. */
  takeChanges(read: (path: string) => Json, root?: string): DataChangeEvent | undefined {
    const variables: JsonRecord = Object.fromEntries([...this.#emptied].map(name => [name, {}]))
    const providers: DataChangeEvent['providerChanges'] = {}
    this.#emptied.clear()
    for (const [path, told] of this.#told) {
      if (root && rootOf(path) !== root) continue
      let now: Json
      try {
        now = read(path)
      } catch {
        continue // a variable that the path starts with is out of scope
      }
      if (same(told, now)) continue
      this.#told.set(path, now)
      const rows = changedRows(told, now)
      if (rows) providers[path.replace(/\.collectionModel$/, '')] = { providers: rows }
      else collectChanges(path, told, now, variables)
    }
    const event: DataChangeEvent = {}
    if (Object.keys(variables).length) event.variableChanges = variables
    if (Object.keys(providers).length) event.providerChanges = providers
    return Object.keys(event).length ? event : undefined
  }
}

function rootOf(path: string): string {
  return /^\w*/.exec(path)![0]
}

/**
 * Returns the rows that were added, changed and removed, provided that nothing else in the collection has changed. The
 * web view requests the positions of new rows itself. If the order has changed, or more rows are new than are sent at a
 * time, the whole collection is sent instead.
 */
function changedRows(told: Json | undefined, now: Json): ProviderChange['providers'] {
  if (!isCollectionModel(told) || !isCollectionModel(now)) return undefined
  const withoutRows = (model: JsonRecord) => ({
    ...(model['treeNodeBindings'] as JsonRecord),
    keys: null,
    providers: null,
  })
  if (!same(withoutRows(told), withoutRows(now))) return undefined
  const [keysBefore, keysNow] = [new Set(keysOf(told)), new Set(keysOf(now))]
  const [before, current] = [rowsOf(told), rowsOf(now)]
  const created = [...keysNow].filter(key => !keysBefore.has(key))
  const removed = [...keysBefore].filter(key => !keysNow.has(key))
  const stayed = [...keysNow].filter(key => keysBefore.has(key))
  const isInOrder = same(
    stayed,
    [...keysBefore].filter(key => keysNow.has(key)),
  )
  if (!isInOrder || created.some(key => !(key in current))) return undefined
  const updated = stayed.filter(key => key in current && !same(before[key], current[key]))
  const changes: ProviderChange['providers'] = {}
  const pick = (keys: string[]) => Object.fromEntries(keys.map(key => [key, current[key]!]))
  if (created.length) changes.create = pick(created)
  if (updated.length) changes.update = pick(updated)
  if (removed.length) changes.remove = Object.fromEntries(removed.map(key => [key, null]))
  return changes
}

/**
 * Collects a changed value and its changed members, including those that were removed with it. The web view may be
 * watching any of them.
 */
function collectChanges(path: string, told: Json | undefined, now: Json, changes: JsonRecord): void {
  if (same(told, now)) return
  changes[path] = now
  if (isCollectionModel(told) || isCollectionModel(now)) return
  const before = membersOf(told)
  const after = membersOf(now)
  for (const key of Object.keys({ ...before, ...after })) {
    if (/^[\p{L}_][\p{L}\p{N}_]*$/u.test(key)) {
      collectChanges(`${path}.${key}`, before[key], after[key] ?? toWire(null), changes)
    }
  }
}

function membersOf(value: Json | undefined): JsonRecord {
  if (Array.isArray(value)) return { length: value.length }
  return isRecord(value) ? value : {}
}

function rowsOf(model: Json | undefined): JsonRecord {
  return isCollectionModel(model)
    ? ((model['treeNodeBindings'] as JsonRecord)['providers'] as JsonRecord)
    : {}
}

function keysOf(model: Json | undefined): string[] {
  return isCollectionModel(model) ? ((model['treeNodeBindings'] as JsonRecord)['keys'] as string[]) : []
}

function isCollectionModel(value: Json | undefined): value is JsonRecord {
  return isRecord(value) && value['.type'] === 'TreeBindings'
}

function isRecord(value: Json | undefined): value is JsonRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

function same(a: Json | undefined, b: Json | undefined): boolean {
  return JSON.stringify(a) === JSON.stringify(b)
}
