/** A column of a collection, as the Java layer describes it: property name to value. */
export type ColumnBinding = Record<string, unknown>

/** The values of one row by attribute name. */
export type Provider = Record<string, unknown>

/** The rows of a collection: the keys of all, the values of those that have been delivered. */
export interface TreeNodeBindings {
  keys?: unknown[]
  providers?: Record<string, Provider | null | undefined>
  columnBindings?: Record<string, ColumnBinding>
}

/** A collection binding of the Java layer as the cache holds it. */
export interface CollectionModel {
  '.type'?: 'TreeBindings'
  /** The path of the collection binding, such as "bindings.products". */
  id: string
  treeNodeBindings?: TreeNodeBindings
  [member: string]: unknown
}
