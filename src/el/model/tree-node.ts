import type { CollectionModel, ColumnBinding, Provider, TreeNodeBindings } from './collection-model.ts'

/** One row of a collection, addressed by its position. */
export class TreeNode {
  readonly '.type' = 'quorix.tavoqv.bindings.dbf.TreeNode'
  id: string
  index: number
  tnb: TreeNodeBindings = {}
  key: unknown
  provider: Provider | null | undefined

  constructor(model: CollectionModel, index: number) {
    this.id = model.id
    this.index = index
  }

  getKey(): any {
    throw new Error('not built yet')
  }

  rowKey(): any {
    return this.getKey()
  }

  getProvider(): Provider | null | undefined {
    throw new Error('not built yet')
  }

  getBindings(): Record<string, ColumnBinding> | undefined {
    throw new Error('not built yet')
  }

  getTreeNodeBindings(): TreeNodeBindings {
    throw new Error('not built yet')
  }

  /** The path under which expressions reach the row without a variable, or the short alias of that path. */
  getAlias(_compressed = false): string {
    throw new Error('not built yet')
  }
}
