import { memberOf, setMember } from '../expression/members.ts'

/** A column of a collection, as the Java layer describes it: property name to value. */
export type ColumnBinding = Record<string, unknown>

/** The values of one row by attribute name. */
export type Provider = Record<string, unknown>

/** The rows of a collection: the keys of all, the values of those that have been delivered. */
export interface TreeNodeBindings {
  keys: any[]
  providers: Rows
  columnBindings?: Record<string, ColumnBinding>
}

/** Row values by key. */
export type Rows = Record<string, Provider | null>

/** A collection binding of the Java layer as the cache holds it. */
export interface CollectionModel {
  '.type'?: 'TreeBindings'
  /** The path of the collection binding, such as "bindings.products". */
  id: string
  treeNodeBindings?: Partial<TreeNodeBindings>
  [member: string]: unknown
}

/** The rows of a model: none as long as the Java layer has not sent any. */
export function bindingsOf(model: CollectionModel): TreeNodeBindings {
  model.treeNodeBindings ??= {}
  model.treeNodeBindings.keys ??= []
  model.treeNodeBindings.providers ??= {}
  return model.treeNodeBindings as TreeNodeBindings
}

/** The values of the row under a key; absent when the key is absent or the row is not cached. */
export function rowAt({ providers }: TreeNodeBindings, key: unknown): Provider | null | undefined {
  return key === undefined ? undefined : (memberOf(providers, String(key)) as Provider | null | undefined)
}

export function mergeRows({ providers }: TreeNodeBindings, rows: Rows | null | undefined): void {
  for (const [key, row] of Object.entries(rows ?? {})) setMember(providers, key, row)
}
