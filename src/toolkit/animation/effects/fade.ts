import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import { KroRectangle } from '../../draw/values.ts'
import { type Animated, type AnimationArgs, KroBaseAnimation, type Timing } from '../animation.ts'

export class KroAnimFadeIn extends KroBaseAnimation {
  constructor(...args: AnimationArgs) {
    super()
    if (new.target === KroAnimFadeIn) this.Init(...args)
  }

  override InitEndState(obj: KroDisplayable): void {
    this._animateNumber(obj, 'Alpha', 1)
  }

  override InitStartState(obj: KroDisplayable): void {
    obj.setAlpha(0)
  }
}
KroObj.createSubclass(KroAnimFadeIn, KroBaseAnimation, 'KroAnimFadeIn')

/** The objects become fully transparent, but are not hidden. */
export class KroAnimFadeOut extends KroBaseAnimation {
  constructor(...args: AnimationArgs) {
    super()
    if (new.target === KroAnimFadeOut) this.Init(...args)
  }

  override InitEndState(obj: KroDisplayable): void {
    this._animateNumber(obj, 'Alpha', 0)
  }
}
KroObj.createSubclass(KroAnimFadeOut, KroBaseAnimation, 'KroAnimFadeOut')

type ScaleFadeArgs = [
  context?: KroContext,
  objects?: Animated,
  boundsRect?: KroRectangle,
  direction?: number,
  minScale?: number,
  ...Timing,
]

/** The objects fade in and grow, while they move from a compass point of the bounds to their positions. */
export class KroAnimScaleFadeIn extends KroAnimFadeIn {
  declare _boundsRect: KroRectangle
  declare _direction: number
  declare _minScale: number

  constructor(...args: ScaleFadeArgs) {
    super()
    if (new.target === KroAnimScaleFadeIn) this.Init(...args)
  }

  override Init(
    ...[context, objects, boundsRect, direction, minScale, duration, delay]: ScaleFadeArgs
  ): void {
    this._boundsRect = boundsRect!
    this._direction = direction || KroBaseAnimation.DIR_NW
    this._minScale = minScale || 0.5
    super.Init(context, objects, duration, delay)
    this._restoresMatrices = true
  }

  override InitEndState(obj: KroDisplayable): void {
    super.InitEndState(obj)
    this._animateMatrix(obj, obj.getMatrix().clone())
  }

  override InitStartState(obj: KroDisplayable): void {
    super.InitStartState(obj)
    const small = shrunk(obj, this._minScale, this._boundsRect, this._direction)
    obj.setTranslateX(small.x)
    obj.setTranslateY(small.y)
    obj.setScaleX(small.scaleX)
    obj.setScaleY(small.scaleY)
  }
}
KroObj.createSubclass(KroAnimScaleFadeIn, KroAnimFadeIn, 'KroAnimScaleFadeIn')

/** The reverse. At the end the objects are transparent, and back at their positions. */
export class KroAnimScaleFadeOut extends KroAnimFadeOut {
  declare _boundsRect: KroRectangle
  declare _direction: number
  declare _minScale: number

  constructor(...args: ScaleFadeArgs) {
    super()
    if (new.target === KroAnimScaleFadeOut) this.Init(...args)
  }

  override Init(
    ...[context, objects, boundsRect, direction, minScale, duration, delay]: ScaleFadeArgs
  ): void {
    this._boundsRect = boundsRect!
    this._direction = direction || KroBaseAnimation.DIR_NE
    this._minScale = minScale || 0.5
    super.Init(context, objects, duration, delay)
    this._restoresMatrices = true
  }

  override InitEndState(obj: KroDisplayable): void {
    super.InitEndState(obj)
    const small = shrunk(obj, this._minScale, this._boundsRect, this._direction)
    this._animateNumber(obj, 'ScaleX', small.scaleX)
    this._animateNumber(obj, 'ScaleY', small.scaleY)
    this._animateNumber(obj, 'TranslateX', small.x)
    this._animateNumber(obj, 'TranslateY', small.y)
  }
}
KroObj.createSubclass(KroAnimScaleFadeOut, KroAnimFadeOut, 'KroAnimScaleFadeOut')

/** Returns the scales of an object that is shrunk, and its position at the compass point inside the bounds. */
function shrunk(obj: KroDisplayable, minScale: number, bounds: KroRectangle, direction: number) {
  const scaleX = minScale * obj.getScaleX()
  const scaleY = minScale * obj.getScaleY()
  const { w, h } = obj.getDimensions() ?? new KroRectangle()
  const box = new KroRectangle(0, 0, scaleX * w, scaleY * h)
  const { x, y } = KroBaseAnimation.GetAlignCompassPoint(box, bounds, direction)
  return { x, y, scaleX, scaleY }
}
