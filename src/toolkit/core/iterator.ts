import { KroObj } from './obj.ts'

/** The part of a container that the iterator needs. */
interface Parent<Child> {
  getNumChildren(): number
  _getChildren(): readonly Child[] | undefined
}

interface Level<Child> {
  list: readonly Child[]
  position: number
}

/**
 * Iterates over a live child list, each object before its children. The lists are not copied: adding or removing
 * children during the iteration can repeat or skip some.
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
