import { KroIterator } from '../core/iterator.ts'
import { KroObj } from '../core/obj.ts'
import type { KroFill } from '../draw/fills.ts'
import type { KroStroke } from '../draw/strokes.ts'
import type { KroContext } from './context.ts'
import { KroDisplayable } from './displayable.ts'
import type { PlatformContainer, PlatformShape } from './platform-types.ts'

/** A display object with children, bottommost first. The platform object is told of each addition and removal first. */
export class KroContainer extends KroDisplayable {
  declare _impl: PlatformContainer
  /** Undefined rather than empty. */
  declare _arList: KroDisplayable[] | undefined

  /** `context` is optional only for subclasses, whose constructors call `super()` and then `Init`. */
  constructor(context?: KroContext, id?: string) {
    super()
    if (new.target === KroContainer) this.Init(context!, id)
  }

  override Init(context: KroContext, id?: any, ..._args: any[]): void {
    this._impl ??= context.getImplFactory().newContainer(id)
    super.Init(context)
  }

  override getImpl(): PlatformContainer {
    return this._impl
  }

  getNumChildren(): number {
    return this._arList?.length ?? 0
  }

  getChildAt(index: number): KroDisplayable | undefined {
    return this._arList?.[index]
  }

  getChildIndex(obj: KroDisplayable): number {
    return this._arList?.indexOf(obj) ?? -1
  }

  getChildAfter(obj: KroDisplayable): KroDisplayable | undefined {
    const index = this.getChildIndex(obj)
    return index < 0 ? undefined : this.getChildAt(index + 1)
  }

  getChildBefore(obj: KroDisplayable): KroDisplayable | undefined {
    return this.getChildAt(this.getChildIndex(obj) - 1)
  }

  /** Whether the object is a child or, with `deep`, any descendant. */
  contains(obj: KroDisplayable, deep?: boolean): boolean {
    if (!deep) return this.getChildIndex(obj) >= 0
    return obj !== this && obj.getPathToStage().includes(this)
  }

  getIterator(deep?: boolean): KroIterator<KroDisplayable> {
    return new KroIterator(this._arList, deep)
  }

  _getChildren(): KroDisplayable[] | undefined {
    return this._arList
  }

  /** Moves the object from its current parent to the top of this container. */
  addChild(obj?: KroDisplayable): void {
    if (!obj) return
    obj.removeFromParent()
    obj.setParent(this)
    this._impl.addChild(obj.getImpl())
    this._arList ??= []
    this._arList.push(obj)
  }

  /** The index does not count the object itself. Does nothing when the index exceeds the number of children. */
  addChildAt(obj: KroDisplayable | undefined, index: number): void {
    if (!obj || index > this.getNumChildren()) return
    obj.removeFromParent()
    obj.setParent(this)
    this._impl.addChildAt(obj.getImpl(), index)
    this._arList ??= []
    this._arList.splice(index, 0, obj)
  }

  removeChild(obj: KroDisplayable): void {
    this.removeChildAt(this.getChildIndex(obj))
  }

  removeChildAt(index: number): KroDisplayable | undefined {
    const obj = this.getChildAt(index)
    if (!obj) return undefined
    this._impl.removeChild(obj.getImpl())
    obj.setParent(undefined)
    this._arList!.splice(index, 1)
    if (this._arList!.length === 0) this._arList = undefined
    return obj
  }

  removeChildren(): void {
    while (this.removeChildAt(0));
  }

  /** Removes and destroys all children before a re-render, including their gradients, clip paths and filters. */
  destroyChildren(): void {
    for (const child of this._arList?.slice() ?? []) child.discard()
  }

  /** Swaps the positions of two children. */
  swap(first: KroDisplayable, second: KroDisplayable): void {
    const firstIndex = this.getChildIndex(first)
    const secondIndex = this.getChildIndex(second)
    if (firstIndex < 0 || secondIndex < 0) return
    this._arList![firstIndex] = second
    this._arList![secondIndex] = first
    this._impl.swap(first.getImpl(), second.getImpl())
  }

  createCopy(): KroContainer {
    return this._impl.createCopy() ?? new KroContainer(this._context, 'clonedContainer')
  }

  /** Also destroys the children, but does not remove them. */
  override destroy(): void {
    super.destroy()
    for (const child of this._arList?.slice() ?? []) child.destroy()
  }
}
KroObj.createSubclass(KroContainer, KroDisplayable, 'KroContainer')

/** The root of a drawing, created only by its context. */
export class KroStage extends KroContainer {
  constructor(context?: KroContext, root?: Element, id?: string) {
    super()
    if (new.target === KroStage) this.Init(context!, root!, id!)
  }

  override Init(context: KroContext, root?: any, id?: any): void {
    this._impl ??= context.getImplFactory().newStage(root, id)
    super.Init(context)
  }
}
KroObj.createSubclass(KroStage, KroContainer, 'KroStage')

/**
 * The base of all objects with a figure of their own, which is drawn beneath their children. A paint is locked once a
 * shape uses it, and can be shared by several shapes.
 */
export class KroShape extends KroContainer {
  declare _impl: PlatformShape

  constructor(context?: KroContext) {
    super()
    if (new.target === KroShape) this.Init(context!)
  }

  override getImpl(): PlatformShape {
    return this._impl
  }

  getFill(): KroFill | undefined {
    return this._impl.getFill()
  }

  setFill(fill?: KroFill): void {
    this._impl.setFill(fill)
    fill?.__lock()
  }

  getStroke(): KroStroke | undefined {
    return this._impl.getStroke()
  }

  setStroke(stroke?: KroStroke): void {
    this._impl.setStroke(stroke)
    stroke?.__lock()
  }

  isHollow(): boolean {
    return this._impl.isHollow()
  }

  /** Toggles the outlined look of a hidden series. */
  setHollow(color?: string): void {
    this._impl.setHollow(color)
  }

  override destroy(): void {
    super.destroy()
    if (this.getFill()) this.setFill(undefined)
    if (this.getStroke()) this.setStroke(undefined)
  }
}
KroObj.createSubclass(KroShape, KroContainer, 'KroShape')
