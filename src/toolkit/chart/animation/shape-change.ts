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
  /** The chart, which already shows the new data. */
  chart: KroChartImpl
  /** In seconds. */
  duration: number
  /** Holds shapes that are shown only during the animation. It is above the new drawing, and discarded at the end. */
  passing: KroContainer
}

/**
 * Animates one shape of a chart from old to new data. Each shape of the old and of the new drawing has such an object,
 * and two with the same id belong together. By default, shapes fade in and out.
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

  /** Includes the type of the shape, as an area may have been a line before. */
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

  /** Keeps showing a shape of the old drawing until the animation ends, clipped as it was there. */
  _letPass(): void {
    this._shape.setClipPath(this._shape.getParent()!.getClipPath())
    this._change.passing.addChild(this._shape)
  }

  _newAnimation(): KroCustomAnimation {
    return new KroCustomAnimation(this._change.chart.getContext(), this._shape, this._change.duration)
  }
}
KroObj.createSubclass(KroDCAbstract, KroObj, 'KroDCAbstract')
