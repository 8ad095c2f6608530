import type { CollectionModel, Provider, TreeNodeBindings } from './collection-model.ts'
import type { Callbacks, ChannelRequest, NameValuePair } from './protocol.ts'
import type { TreeNode } from './tree-node.ts'

type Moved = Callbacks<{ name: any }[], NameValuePair<TreeNode>[]>
type Answered = Callbacks<ChannelRequest, any>

/** A cursor over the rows of a collection, which fetches from the Java layer what the cache lacks. */
export class TreeNodeIterator {
  readonly '.type' = 'TreeNodeIterator'
  id: string
  treeNodeBindings: TreeNodeBindings & Required<Pick<TreeNodeBindings, 'keys' | 'providers'>>
  index: number
  currentKey: any = null

  constructor(model: CollectionModel, index: number) {
    this.id = model.id
    this.index = index
    this.treeNodeBindings = { keys: [], providers: {}, ...model.treeNodeBindings }
  }

  getCurrentIndex(): number {
    return this.index
  }

  getCurrentKey(): any {
    return this.currentKey
  }

  getCurrentRow(): Provider | null | undefined {
    throw new Error('not built yet')
  }

  hasNext(): boolean {
    throw new Error('not built yet')
  }

  hasPrevious(): boolean {
    throw new Error('not built yet')
  }

  setCurrentIndex(_index: number): void {
    throw new Error('not built yet')
  }

  /** How many rows without a gap are cached from this position on. */
  getCachedRowCount(_from: number): number {
    throw new Error('not built yet')
  }

  getRangeSize(): number {
    throw new Error('not built yet')
  }

  localFirst(): TreeNode | undefined {
    throw new Error('not built yet')
  }

  localLast(): TreeNode | undefined {
    throw new Error('not built yet')
  }

  localNext(): TreeNode | undefined {
    throw new Error('not built yet')
  }

  localPrevious(): TreeNode | undefined {
    throw new Error('not built yet')
  }

  localFetch(_index: number): TreeNode | undefined {
    throw new Error('not built yet')
  }

  first(_success: Moved, _failed: Moved): void {
    throw new Error('not built yet')
  }

  last(_success: Moved, _failed: Moved): void {
    throw new Error('not built yet')
  }

  next(_success: Moved, _failed: Moved): void {
    throw new Error('not built yet')
  }

  previous(_success: Moved, _failed: Moved): void {
    throw new Error('not built yet')
  }

  fetch(_index: number, _success: Moved, _failed: Moved): void {
    throw new Error('not built yet')
  }

  nextSet(_success: Answered, _failed: Answered): void {
    throw new Error('not built yet')
  }

  previousSet(_success: Answered, _failed: Answered): void {
    throw new Error('not built yet')
  }

  refresh(_success: Answered, _failed: Answered): void {
    throw new Error('not built yet')
  }

  createRow(_provider: Provider, _insert: boolean, _success: Answered, _failed: Answered): void {
    throw new Error('not built yet')
  }

  removeCurrentRow(_success: Answered, _failed: Answered): void {
    throw new Error('not built yet')
  }

  setCurrentRowWithKey(_key: unknown, _success: Answered, _failed: Answered): void {
    throw new Error('not built yet')
  }

  getKeys(_success: Answered, _failed: Answered): void {
    throw new Error('not built yet')
  }
}
