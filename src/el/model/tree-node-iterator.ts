import { Framework, level } from '../core/logging.ts'
import { perf } from '../core/perf.ts'
import { stringify } from '../core/values.ts'
import { getLocalValue } from './cache.ts'
import { type Callbacks, callbackList } from './callbacks.ts'
import {
  bindingsOf,
  type CollectionModel,
  mergeRows,
  type Provider,
  type Rows,
  rowAt,
  type TreeNodeBindings,
} from './collection-model.ts'
import { invokeMethod } from './java-layer.ts'
import { logMessage } from './log.ts'
import { changeSaid, endRequest, startRequest, takeAnswer } from './newest.ts'
import { type ChannelRequest, ITERATOR_HANDLER, type NameValuePair } from './protocol.ts'
import { requestText } from './request-text.ts'
import { fetchKeys } from './row-changes.ts'
import { timed } from './timed.ts'
import { pathOf, TreeNode } from './tree-node.ts'

/** The callbacks of a move. The row is the value of the first pair. */
type Moved = Callbacks<{ name: any }[], NameValuePair<TreeNode>[]>
type Answered = Callbacks<ChannelRequest>

/** A cursor over the rows of a collection. It fetches rows that are not cached from the Java layer. */
export class TreeNodeIterator {
  readonly '.type' = 'TreeNodeIterator'
  readonly id: string
  /** The rows of the collection, shared by everything that reads them. */
  readonly treeNodeBindings: TreeNodeBindings
  index: number
  /** Null before the first move, undefined outside the rows. */
  currentKey: any = null

  constructor(model: CollectionModel, index: number) {
    this.id = model.id
    this.index = index
    this.treeNodeBindings = bindingsOf(model)
  }

  getCurrentIndex(): number {
    return this.index
  }

  getCurrentKey(): any {
    return this.currentKey
  }

  /** Returns the values of the current row. */
  getCurrentRow(): Provider | null | undefined {
    return rowAt(this.treeNodeBindings, this.currentKey)
  }

  hasNext(): boolean {
    return this.index < this.#last
  }

  hasPrevious(): boolean {
    return this.index > 0
  }

  setCurrentIndex(index: number): void {
    this.index = index
    this.currentKey = this.treeNodeBindings.keys[index]
  }

  /** Returns how many consecutive rows are cached from a position on. */
  getCachedRowCount(from: number): number {
    const { keys } = this.treeNodeBindings
    let end = from
    while (end in keys && rowAt(this.treeNodeBindings, keys[end])) end++
    return end - from
  }

  /** Returns how many rows the Java layer sends at a time, or 0 if that is not cached. */
  getRangeSize(): number {
    return getLocalValue(`#{${this.id}.IterBinding.RangeSize}`) || 0
  }

  localFirst(): TreeNode | undefined {
    return this.localFetch(0)
  }

  localLast(): TreeNode | undefined {
    return this.localFetch(this.#last)
  }

  localNext(): TreeNode | undefined {
    return this.localFetch(this.index + 1)
  }

  localPrevious(): TreeNode | undefined {
    return this.localFetch(this.index - 1)
  }

  /** Moves to a row if it is cached. Otherwise stays where it is and returns undefined. */
  localFetch(index: number): TreeNode | undefined {
    const before = this.index
    this.setCurrentIndex(index)
    const row = this.getCurrentRow()
    if (row === undefined) {
      this.setCurrentIndex(before)
      return undefined
    }
    this.#traceRow('localFetch', row)
    return new TreeNode(this, index)
  }

  first(success: Moved, failed: Moved): void {
    this.fetch(0, success, failed)
  }

  last(success: Moved, failed: Moved): void {
    this.fetch(this.#last, success, failed)
  }

  next(success: Moved, failed: Moved): void {
    this.fetch(this.index + 1, success, failed)
  }

  previous(success: Moved, failed: Moved): void {
    this.fetch(this.index - 1, success, failed)
  }

  /** Moves to a row and passes it to the callbacks. If it is cached, they run before the method returns. */
  fetch(index: number, success: Moved, failed: Moved): void {
    this.setCurrentIndex(index)
    const key = this.currentKey
    const row = this.getCurrentRow()
    if (key === undefined) {
      trace('fetch', 'no element found')
      this.returnProvider(key, undefined, failed)
    } else if (row === undefined) {
      trace('fetch', `no provider present for the key ${key} need to fetch the value.`)
      this.fetchProviderByKey(key, index, success, failed)
    } else {
      this.#traceRow('fetch', row)
      this.returnProvider(key, new TreeNode(this, index), success)
    }
  }

  nextSet(success: Answered, failed: Answered): void {
    this.fetchSet('next', this.index, success, failed)
  }

  previousSet(success: Answered, failed: Answered): void {
    this.fetchSet('previous', this.index, success, failed)
  }

  refresh(success: Answered, failed: Answered): void {
    this.nextSet(success, failed)
  }

  /** Fetches and caches the rows from a position on, or up to it. The Java layer decides how many. */
  fetchSet(direction: 'next' | 'previous', index: number, success: Answered, failed: Answered): void {
    const operation = `${ITERATOR_HANDLER}:fetchSetRelativeTo`
    const since = startRequest()
    const merge = (_request: ChannelRequest, rows: Rows) => {
      perf.stop(operation)
      if (!rows?.['.deferred']) {
        timed('tavo.qv.el.TreeNodeIterator.updateProviders', undefined, () => this.#merge(rows, since))
      }
      endRequest(since)
    }
    const report = (request: ChannelRequest, error: unknown) => {
      perf.stop(operation)
      endRequest(since)
      const texts = requestText(request) + stringify(error)
      logMessage(level.WARNING, 'TreeNodeIterator.fetchSet', 'MSG_UNABLE_TO_FETCH_SET', texts)
    }
    perf.start(operation)
    invokeMethod(
      ITERATOR_HANDLER,
      'fetchSetRelativeTo',
      this.id,
      direction,
      this.treeNodeBindings.keys[index],
      [merge, ...callbackList(success)],
      [report, ...callbackList(failed)],
    )
  }

  fetchProviderByKey(key: unknown, index: number, success: Moved, failed: Moved): void {
    const handOut = () => this.returnProvider(key, new TreeNode(this, index), success)
    this.fetchSet('next', index, handOut, failed as Answered)
  }

  /** Calls the callbacks of a move. */
  returnProvider(key: unknown, row: TreeNode | undefined, callbacks: Moved): void {
    for (const callback of callbackList(callbacks)) callback([{ name: key }], [{ name: key, value: row }])
  }

  /** Requests a new row from the Java layer. It arrives with a data-change event. */
  createRow(values: Provider, insert: boolean, success: Answered, failed: Answered): void {
    invokeMethod(ITERATOR_HANDLER, 'create', this.id, this.currentKey, values, insert, success, failed)
  }

  /** Removes the current row. The next row becomes current, or the last one if there is no next row. */
  removeCurrentRow(success: Answered, failed: Answered): void {
    const { keys } = this.treeNodeBindings
    const removed = this.currentKey
    const wasLast = this.index === this.#last
    const position = keys.indexOf(removed)
    if (position >= 0) this.treeNodeBindings.keys = keys.toSpliced(position, 1)
    this.setCurrentIndex(wasLast ? this.#last : this.index)
    const putBack = () => {
      const now = this.treeNodeBindings.keys
      if (position >= 0 && !now.includes(removed)) {
        this.treeNodeBindings.keys = now.toSpliced(position, 0, removed)
      }
    }
    const onFailure = [putBack, ...callbackList(failed)]
    invokeMethod(ITERATOR_HANDLER, 'removeRowWithKey', this.id, removed, success, onFailure)
  }

  /** Makes a row current here and in the Java layer. Does nothing if there is no row with this key. */
  setCurrentRowWithKey(key: unknown, success: Answered, failed: Answered): void {
    const index = this.treeNodeBindings.keys.indexOf(key)
    if (index < 0) {
      trace('setCurrentRowWithKey', 'unable to find the key to set the current row to.')
      return
    }
    this.setCurrentIndex(index)
    invokeMethod(ITERATOR_HANDLER, 'setCurrentRowWithKey', this.id, key, success, failed)
  }

  /** Updates the list of keys from the Java layer. */
  getKeys(success: Answered, failed: Answered): void {
    fetchKeys(this.id, keys => keys && this.updateKeys(keys), success, failed)
  }

  updateKeys(keys: unknown[]): void {
    const model = this.#cachedModel()
    if (model) bindingsOf(model).keys = keys
    else {
      const problem = `${this.id}.collectionModel is not cached`
      const operation = 'TreeNodeIterator.updateKeys'
      logMessage(level.SEVERE, operation, 'MSG_ERROR_TREENODEITERATOR_UPDATE_KEYS', this.id, problem)
    }
  }

  updateProviders(model: CollectionModel | null | undefined, rows: Rows | null | undefined): void {
    if (model) mergeRows(bindingsOf(model), rows)
    else {
      const operation = 'TreeNodeIterator.updateProviders'
      logMessage(level.SEVERE, operation, 'MSG_ERROR_TREENODEITERATOR_UPDATE_PROVIDERS')
    }
  }

  get #last(): number {
    return this.treeNodeBindings.keys.length - 1
  }

  /** Caches the rows of a response, except for newer values that are already known. */
  #merge(rows: Rows, since: number): void {
    const model = this.#cachedModel()
    changeSaid(() => {
      for (const [key, row] of Object.entries(rows ?? {})) {
        takeAnswer(`#{${pathOf(this.id, key)}}`, since, () => {
          this.updateProviders(model, { [key]: row })
          // A caller that loads until rows appear must see them even if the cached collection has been replaced.
          if (model?.treeNodeBindings !== this.treeNodeBindings)
            mergeRows(this.treeNodeBindings, { [key]: row })
        })
      }
    })
  }

  #cachedModel(): CollectionModel | null | undefined {
    return getLocalValue(`#{${this.id}.collectionModel}`)
  }

  #traceRow(method: string, row: Provider | null): void {
    if (!Framework.isLoggable(level.FINE)) return
    trace(method, `we have a provider for key ${this.currentKey} = ${stringify(row)}`)
  }
}

function trace(method: string, message: string): void {
  Framework.logp(level.FINE, 'TreeNodeIterator', method, message)
}
