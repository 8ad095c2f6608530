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
 * What the web view holds in its cache, by expression path, so that every change can be told to it. Its
 * "bindings" belong to the context in which it read them.
 */
export class WebViewCopy {
  /** The last value told under each path; absent when the web view has to hear of it in any case. */
  readonly #told = new Map<string, Json | undefined>()
  readonly #otherContexts = new Map<string, Map<string, Json | undefined>>()
  readonly #emptied = new Set<string>()

  noteTold(path: string, value: Json): void {
    this.#told.set(path, value)
  }

  /** A changed value goes back to the web view, whose other components may show it too. */
  noteWritten(path: string, value: Json): void {
    if (!same(this.#told.get(path), value)) this.#told.set(path, undefined)
  }

  /** The rows that the web view has of a collection. */
  rowsOf(id: string): JsonRecord {
    return rowsOf(this.#told.get(`${id}.collectionModel`))
  }

  /** The keys of a collection that the web view has not heard of. */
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

  /** Root variables that mean something else from now on: the web view drops what it has of them. */
  empty(roots: string[]): void {
    for (const root of roots) if (this.forget(root).size) this.#emptied.add(root)
  }

  forget(root: string): Map<string, Json | undefined> {
    const forgotten = new Map([...this.#told].filter(([path]) => rootOf(path) === root))
    for (const path of forgotten.keys()) this.#told.delete(path)
    return forgotten
  }

  /** Compares what the web view has, all of it or that of one root variable, with what is there now. */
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
        continue // what the path begins with is out of scope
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
 * The rows that have come, changed and gone, when nothing else of the collection has: the web view asks for the place of
 * a new row. In another order, or with more new rows than it gets at a time, the collection is sent as a whole.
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

/** A value may be watched by its members too, so these are named beside it, also when they went with it. */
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
