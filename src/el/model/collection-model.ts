import { memberOf, setMember } from '../expression/members.ts'

/** The properties of a column, as the Java layer describes it. */
export type ColumnBinding = Record<string, unknown>

/** The values of one row by attribute name. */
export type Provider = Record<string, unknown>

/** The rows of a collection: the keys of all rows, and the values of those that have been fetched. */
export interface TreeNodeBindings {
  keys: any[]
  providers: Rows
  columnBindings?: Record<string, ColumnBinding>
}

/** Row values by key. */
export type Rows = Record<string, Provider | null>

/** A collection binding of the Java layer, in the form in which it is cached. */
export interface CollectionModel {
  '.type'?: 'TreeBindings'
  /** The path of the collection binding, such as "bindings.products". */
  id: string
  treeNodeBindings?: Partial<TreeNodeBindings>
  [member: string]: unknown
}

/** Returns the rows of a model, which are empty until the Java layer has sent some. */
export function bindingsOf(model: CollectionModel): TreeNodeBindings {
  model.treeNodeBindings ??= {}
  model.treeNodeBindings.keys ??= []
  model.treeNodeBindings.providers ??= {}
  return model.treeNodeBindings as TreeNodeBindings
}

/** Returns the values of the row with a key, or undefined if the key is undefined or the row is not cached. */
export function rowAt({ providers }: TreeNodeBindings, key: unknown): Provider | null | undefined {
  return key === undefined ? undefined : (memberOf(providers, String(key)) as Provider | null | undefined)
}

export function mergeRows({ providers }: TreeNodeBindings, rows: Rows | null | undefined): void {
  for (const [key, row] of Object.entries(rows ?? {})) setMember(providers, key, row)
}

/** Whether a path leads to a collection or one of its rows. Both are received without the collections in the rows. */
export function isCollectionOrRow(names: readonly string[]): boolean {
  return names.at(-1) === 'collectionModel' || names.at(-2) === 'providers'
}
