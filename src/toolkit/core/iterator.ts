import { KroObj } from './obj.ts'

/** What the walk reads of a container. */
interface Parent<Child> {
  getNumChildren(): number
  _getChildren(): readonly Child[] | undefined
}

interface Level<Child> {
  list: readonly Child[]
  position: number
}

/**
 * Walks a live child list, each object before its children. What is added to or taken from a list during the
 * walk shifts what the walk still finds there.
 */
export class KroIterator<Child extends Parent<Child>> extends KroObj {
  declare _levels: Level<Child>[]
  declare _deep: boolean

  constructor(list?: readonly Child[], deep?: boolean) {
    super()
    if (new.target === KroIterator) this._Init(list, deep)
  }

  _Init(list?: readonly Child[], deep = false): void {
    this._levels = list ? [{ list, position: -1 }] : []
    this._deep = deep
  }

  getNext(): Child | undefined {
    for (let level = this._levels.at(-1); level; level = this._levels.at(-1)) {
      const child = level.list[++level.position]
      if (!child) {
        this._levels.pop()
        continue
      }
      const children = this._deep && child.getNumChildren() > 0 && child._getChildren()
      if (children) this._levels.push({ list: children, position: -1 })
      return child
    }
    return undefined
  }
}
KroObj.createSubclass(KroIterator, KroObj, 'KroIterator')
