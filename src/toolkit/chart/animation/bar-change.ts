import {
  KroAnimator,
  type KroCustomAnimation,
  type KroDataAnimationHandler,
  KroObj,
  KroPoint,
  type KroPolygon,
} from '#toolkit'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import { UNSEEN_FILL } from '../plot/data-shapes.ts'
import { addDirectionPointer, getDirection } from './direction-pointer.ts'
import { KroDCAbstract } from './shape-change.ts'
import { flattenBar } from './start-points.ts'

/** Animates bars to their new position and size. New ones grow from their centre line, and old ones shrink to it. */
export class KroDC2DBar extends KroDCAbstract<KroPolygon> {
  animateUpdate(handler: KroDataAnimationHandler, old: KroDC2DBar): void {
    const start = old._shape.getPoints()
    let end = this._shape.getPoints()
    if (start.every((value, index) => value === end[index])) return
    let shape = this._shape
    if (shape.getFill() === UNSEEN_FILL) {
      // The new bar is invisible, so the old one shrinks in its place.
      shape = old._shape
      end = flattenBar(end, end[this._isHorizontal() ? 4 : 5]!, this._isHorizontal(), false)
      old._letPass()
    }
    const animation = this._moveTo(shape, end)
    const [from, to] = [old._peer, this._peer]
    const direction = getDirection(
      this._change,
      [from.getSeriesIndex(), from.getGroupIndex()],
      [to.getSeriesIndex(), to.getGroupIndex()],
    )
    if (direction) {
      const [first, last] = [this._getPointerPlace(start), this._getPointerPlace(end)]
      addDirectionPointer(this._change, animation.getAnimator(), direction, first, last)
    }
    shape.setPoints(start)
    handler.add(animation)
  }

  override animateInsert(handler: KroDataAnimationHandler): void {
    const end = this._shape.getPoints()
    handler.add(this._moveTo(this._shape, end, 1))
    this._shape.setPoints(this._collapse(end))
    this._shape.setAlpha(0)
  }

  override animateDelete(handler: KroDataAnimationHandler): void {
    this._letPass()
    handler.add(this._moveTo(this._shape, this._collapse(this._shape.getPoints()), 0))
  }

  _moveTo(shape: KroPolygon, points: number[], alpha?: number): KroCustomAnimation {
    const animation = this._newAnimation()
    const animator = animation.getAnimator()
    animator.addProp(KroAnimator.TYPE_NUMBER_ARRAY, shape, shape.getPoints, shape.setPoints, points)
    if (alpha !== undefined)
      animator.addProp(KroAnimator.TYPE_NUMBER, shape, shape.getAlpha, shape.setAlpha, alpha)
    return animation
  }

  /** Returns the bar with its length, but without thickness. */
  _collapse(points: number[]): number[] {
    const coordinate = this._isHorizontal() ? 1 : 0
    const middle = (points[coordinate]! + points[coordinate + 2]!) / 2
    return points.map((value, index) => (index % 2 === coordinate ? middle : value))
  }

  /** Returns the middle of a bar in a stack, or a point just beyond the value end of any other bar. */
  _getPointerPlace([x1, y1, x2, y2, x3, y3]: number[]): KroPoint {
    const [endX, endY] = [(x1! + x2!) / 2, (y1! + y2!) / 2]
    if (KroChartTypeUtils.isStacked(this._change.chart)) {
      return this._isHorizontal() ? new KroPoint((x1! + x3!) / 2, endY) : new KroPoint(endX, (y1! + y3!) / 2)
    }
    return this._isHorizontal() ? new KroPoint(endX + 8, endY) : new KroPoint(endX, endY - 10)
  }

  _isHorizontal(): boolean {
    return KroChartTypeUtils.isHorizontal(this._change.chart)
  }
}
KroObj.createSubclass(KroDC2DBar, KroDCAbstract, 'KroDC2DBar')
