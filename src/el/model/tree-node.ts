import { Framework, level } from '../core/logging.ts'
import { escapeText } from '../expression/quoting.ts'
import { getLocalValue } from './cache.ts'
import {
  bindingsOf,
  type CollectionModel,
  type ColumnBinding,
  type Provider,
  rowAt,
  type TreeNodeBindings,
} from './collection-model.ts'
import { context } from './context.ts'

/** One row of a collection, addressed by its position. */
export class TreeNode {
  readonly '.type' = 'quorix.tavoqv.bindings.dbf.TreeNode'
  readonly id: string
  readonly index: number
  /** The rows of the collection that was cached when this object was created, unless others were passed. */
  readonly tnb: TreeNodeBindings
  key: any
  provider: Provider | null | undefined
  #path: { key: unknown; text: string } | undefined

  constructor({ id }: Pick<CollectionModel, 'id'>, index: number, rows?: TreeNodeBindings) {
    this.id = id
    this.index = index
    this.tnb = rows ?? this.getTreeNodeBindings()
    this.getProvider()
  }

  getKey(): any {
    this.key = this.tnb.keys[this.index]
    return this.key
  }

  rowKey(): any {
    return this.getKey()
  }

  /** Returns the values of the row if it is cached. */
  getProvider(): Provider | null | undefined {
    this.provider = rowAt(this.tnb, this.getKey())
    return this.provider
  }

  getBindings(): Record<string, ColumnBinding> | undefined {
    return this.tnb.columnBindings
  }

  /** Returns the rows of the collection as it is cached now. */
  getTreeNodeBindings(): TreeNodeBindings {
    const model = getLocalValue(`#{${this.id}.collectionModel}`)
    return model ? bindingsOf(model) : { keys: [], providers: {} }
  }

  /** Returns the path of the row, which works without a row variable, or its short alias if `compressed`. */
  getAlias(compressed = false): string {
    const path = this.#getPath()
    const alias = compressed ? context.addCompressedReference(path) : path
    if (Framework.isLoggable(level.FINE)) {
      Framework.logp(level.FINE, 'TreeNode', 'getAlias', `alias=${alias} expanded=${path}`)
    }
    return alias
  }

  /** Returns the path of the row. It is cached, because every expression of every row needs it. */
  #getPath(): string {
    const key = this.getKey()
    if (!this.#path || this.#path.key !== key) this.#path = { key, text: pathOf(this.id, key) }
    return this.#path.text
  }
}

export function pathOf(id: string, key: unknown): string {
  return `${id}.collectionModel.treeNodeBindings.providers['${escapeText(String(key))}']`
}

/** Removes the alias of a row that is no longer in its collection. */
export function forgetRow(id: string, key: unknown): void {
  context.removeCompressedReference(pathOf(id, key))
}
