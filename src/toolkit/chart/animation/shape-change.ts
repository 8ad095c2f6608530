import {
  type AnimatableObject,
  KroAnimFadeIn,
  KroAnimFadeOut,
  type KroContainer,
  KroCustomAnimation,
  type KroDataAnimationHandler,
  KroObj,
  type KroShape,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { Drawing } from '../drawing.ts'
import type { KroChartObjPeer } from '../interaction/logical-objects.ts'

/** One change of data. */
export interface DataChange {
  former: Drawing
  /** Has the new data, and shows them. */
  chart: KroChartImpl
  /** In seconds. */
  duration: number
  /** Holds what is seen only on the way. It lies above the new drawing, and is destroyed at the end. */
  passing: KroContainer
}

/**
 * Leads one shape of a chart from old data to new. There is one such object for each shape of the old drawing and of the
 * new one; two of the same id belong together. By default shapes fade in and out.
 */
export abstract class KroDCAbstract<Shape extends KroShape = KroShape>
  extends KroObj
  implements AnimatableObject
{
  declare _change: DataChange
  declare _peer: KroChartObjPeer
  declare _shape: Shape

  constructor(change: DataChange, peer: KroChartObjPeer) {
    super()
    this._change = change
    this._peer = peer
    this._shape = peer.getDisplayables()[0] as Shape
  }

  /** The kind of shape is a part of it: what is an area now may have been a line. */
  getId(): string {
    return JSON.stringify([this._shape.getTypeName(), this._peer.getSeries(), this._peer.getGroup()])
  }

  abstract animateUpdate(handler: KroDataAnimationHandler, old: KroDCAbstract): void

  animateInsert(handler: KroDataAnimationHandler): void {
    handler.add(new KroAnimFadeIn(this._change.chart.getContext(), this._shape, this._change.duration))
  }

  animateDelete(handler: KroDataAnimationHandler): void {
    this._letPass()
    handler.add(new KroAnimFadeOut(this._change.chart.getContext(), this._shape, this._change.duration))
  }

  /** Shows the shape of the old drawing until the end, cut as it was there. */
  _letPass(): void {
    this._shape.setClipPath(this._shape.getParent()!.getClipPath())
    this._change.passing.addChild(this._shape)
  }

  _newAnimation(): KroCustomAnimation {
    return new KroCustomAnimation(this._change.chart.getContext(), this._shape, this._change.duration)
  }
}
KroObj.createSubclass(KroDCAbstract, KroObj, 'KroDCAbstract')
