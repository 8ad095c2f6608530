import { Framework, level } from '../core/logging.ts'
import { stringify } from '../core/values.ts'
import { isNullMarker, memberOf } from '../expression/members.ts'
import { parse } from '../expression/parser.ts'
import { findPlace, getLocalValue, writePair } from './cache.ts'
import { type CollectionModel, isCollectionOrRow } from './collection-model.ts'
import { context } from './context.ts'
import { readAgain } from './get-value.ts'
import { keepCollections, readKeptCollections } from './kept-collections.ts'
import { notifyDataChangeListeners } from './listeners.ts'
import { logMessage } from './log.ts'
import { forgetAnswers } from './missing-terms.ts'
import { changeSaid, isAwaitingAnswers, noteTold } from './newest.ts'
import { askForOrder, changeRows, type RowChanges } from './row-changes.ts'
import { timed } from './timed.ts'
import { pathOf } from './tree-node.ts'

/** What the Java layer has changed in its model. */
export interface DataChangeEvent {
  /** Values by name. A name is a path without "#{" and "}". */
  variableChanges?: Values | null
  /** Changes of collections by the path of the collection binding. */
  providerChanges?: Record<string, ProviderChange> | null
}

export interface ProviderChange {
  /** Attributes of the collection as a whole. */
  columnAttributes?: Values | null
  providers?: RowChanges | null
}

type Values = Record<string, unknown>

const PROCESS = 'tavo.qv.api.processDataChangeEvent'

/** Applies changes from the Java layer to the cache and notifies the listeners. Called by the native container. */
export function processDataChangeEvent(event: DataChangeEvent): void {
  timed(PROCESS, undefined, () => {
    try {
      const { variableChanges, providerChanges } = event
      if (Framework.isLoggable(level.FINE)) {
        const names = [variableChanges, providerChanges].map(changes => Object.keys(changes ?? {}))
        trace(`processing a data change event with ${stringify(names)}`)
      }
      askForOrder()
      for (const [expression, { pending }] of rereads)
        if (pending.length === 0) readCollectionAgain(expression)
      const changed = [...forgetAnswers(), ...changeVariables(variableChanges ?? {})]
      if (providerChanges) {
        timed(PROCESS, 'handling provider changes', () => {
          for (const [id, change] of Object.entries(providerChanges)) {
            try {
              updateGenericCacheElement(change.columnAttributes)
              changeSaid(() => {
                if (!changeProvider(id, change)) return
                changed.push(`${id}.collectionModel`)
                noteRows(id, change)
              })
            } catch (error) {
              logMessage(level.WARNING, PROCESS, 'MSG_ERROR_PROCESSING_PROVIDER_CHANGES', error)
            }
          }
        })
      }
      notifyDataChangeListeners(changed)
      readKeptCollections()
    } catch (error) {
      logMessage(level.SEVERE, PROCESS, 'MSG_ERROR_PROCESSING_DATA_CHANGE_EVENT', error)
    }
  })
  trace('process data change event done')
}

/** Caches changed values. Returns their names, each followed by its short form if an alias covers it. */
function changeVariables(changes: Values): string[] {
  updateGenericCacheElement(changes, false)
  return Object.keys(changes).flatMap(name => {
    const short = context.getWeakReference(name)
    return short === undefined ? [name] : [name, short]
  })
}

/** Collections that are being read again because a change has been ignored. What the cache has of them lacks it. */
interface Reread {
  /** The requests on their way, in order. */
  pending: symbol[]
  /** Whether another change has been ignored since the last request. */
  isOutdated: boolean
}

const rereads = new Map<string, Reread>()

/** Changes the rows of a collection. Returns whether it did: changes to a collection that is not cached are ignored. */
function changeProvider(id: string, { providers }: ProviderChange): boolean {
  if (!providers) return false
  const expression = `#{${id}.collectionModel}`
  const model: CollectionModel | null | undefined = getLocalValue(expression)
  if (!model || rereads.has(expression)) {
    trace(`Warning: received a data change event before ${expression} has been cached.  Ignoring the change.`)
    // A response may be on its way that has the collection as it was before the change.
    if (isAwaitingAnswers()) readCollectionAgain(expression)
    return false
  }
  changeRows(model, providers)
  return true
}

/**
 * Of a collection that changes faster than the Java layer responds, each response leads to the next request. One for
 * each change would hold up all others.
 */
function readCollectionAgain(expression: string): void {
  const reread = rereads.get(expression) ?? { pending: [], isOutdated: false }
  const { pending } = reread
  rereads.set(expression, reread)
  // Two, since the container may lose one.
  reread.isOutdated = pending.length === 2
  if (reread.isOutdated) return
  const request = Symbol(expression)
  pending.push(request)
  readAgain([expression], isAnswered => {
    // The outcome of a later request may be known already. The earlier ones no longer matter.
    if (!pending.includes(request)) return
    pending.splice(0, pending.indexOf(request) + 1)
    if (reread.isOutdated) readCollectionAgain(expression)
    // After a failure, the next event leads to another attempt.
    else if (isAnswered && pending.length === 0) rereads.delete(expression)
  })
}

function noteRows(id: string, { providers }: ProviderChange): void {
  const { create, update, remove } = providers ?? {}
  for (const key of Object.keys({ ...create, ...update, ...remove })) noteTold(`#{${pathOf(id, key)}}`)
  if (create || remove) noteTold(`#{${id}.collectionModel.treeNodeBindings.keys}`)
}

/** Caches values by path, skipping those that cannot be written. Notifies the listeners unless `notify` is false. */
export function updateGenericCacheElement(values: Values | null | undefined, notify = true): void {
  const operation = 'tavo.qv.internal.api.updateGenericCacheElement'
  const names = Object.keys(values ?? {})
  if (!values || names.length === 0) return
  changeSaid(() => {
    for (const name of names.toSorted((one, other) => countLookups(one) - countLookups(other))) {
      if (hasGone(name, values)) continue
      try {
        if (countLookups(name) > 0 && !hasPlace(name)) continue
        const path = parse(`#{${name}}`).placeKeys(context) ?? []
        if (isCollectionOrRow(path)) keepCollections(findPlace(path)?.read(), values[name])
        writePair({ name: `#{${name}}`, value: values[name] })
        noteTold(`#{${name}}`)
      } catch (exception) {
        logMessage(level.SEVERE, operation, 'MSG_UNABLE_TO_SET_DATA_CHANGE_VALS', exception)
      }
    }
  })
  if (notify) notifyDataChangeListeners(names)
}

/**
 * Returns how many keys in a path are values of the model, like the one in `stock[order.sku]`. They determine where the
 * value belongs, so they have to be cached first.
 */
function countLookups(path: string): number {
  return path.match(/\[(?!['"\d])/g)?.length ?? 0
}

/** Whether a value like `titles[row.kind]` has a place. If the row is not cached, it is unknown which title it is. */
function hasPlace(name: string): boolean {
  const paths = parse(`#{${name}}`).dependencies()
  return paths.every(path => findPlace(parse(`#{${path}}`).placeKeys(context) ?? []))
}

/** Whether a null only reports that a member is missing from the new record, which is part of the same event. */
function hasGone(name: string, values: Values): boolean {
  const dot = name.lastIndexOf('.')
  const holder = dot < 0 ? undefined : values[name.slice(0, dot)]
  return isNullMarker(values[name]) && isRecord(holder) && memberOf(holder, name.slice(dot + 1)) === undefined
}

function isRecord(value: unknown): value is object {
  return typeof value === 'object' && value !== null
}

function trace(message: string): void {
  Framework.logp(level.FINE, 'tavo.qv.api', 'processDataChangeEvent', message)
}
