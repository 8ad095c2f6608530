import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import { KroMatrix, KroRectangle } from '../../draw/values.ts'
import { type Animated, KroBaseAnimation, type Timing } from '../animation.ts'
import { KroAnimator } from '../animator.ts'
import { KroEasing } from '../easing.ts'

const { DIR_E, DIR_N, DIR_W } = KroBaseAnimation

type ConveyorArgs = [context?: KroContext, objects?: Animated, direction?: number, ...Timing]

/** An effect with two stages of equal length. The second one starts when the first one ends. */
abstract class Conveyor extends KroBaseAnimation {
  declare _direction: number
  declare _secondAnimator: KroAnimator
  declare _inSecondStage: boolean

  override Init(...[context, objects, direction, duration, delay]: ConveyorArgs): void {
    this._direction = direction!
    this._inSecondStage = false
    super.Init(context, objects, duration, delay)
    this._restoresMatrices = true
  }

  override CreateAnimator(context?: KroContext): void {
    super.CreateAnimator(context)
    this.setEasing(KroBaseAnimation.EASING_CUBIC_IN)
    this._animator.setDuration(this._duration / 2)
    this._animator.setOnEnd(this.PlayEndAnim, this)
    this._secondAnimator = new KroAnimator(context, this._duration / 2, 0, KroEasing.cubicOut)
    this._secondAnimator.setOnEnd(this.OnAnimEnd, this)
  }

  override setDuration(seconds: number | undefined): void {
    super.setDuration(seconds)
    this._animator.setDuration(this._duration / 2)
    this._secondAnimator.setDuration(this._duration / 2)
  }

  override play(): void {
    if (this._inSecondStage) this._secondAnimator.play()
    else super.play()
  }

  override pause(): void {
    super.pause()
    this._secondAnimator.pause()
  }

  override stop(jumpToEnd?: boolean): void {
    if (!this._inSecondStage) super.stop(jumpToEnd)
    if (this._inSecondStage || jumpToEnd) this._secondAnimator.stop(jumpToEnd)
  }

  PlayEndAnim(): void {
    this._inSecondStage = true
    this._secondAnimator.play()
  }

  override OnAnimEnd(): void {
    this._inSecondStage = false
    super.OnAnimEnd()
  }
}

/** The objects come from the background, lying on their side, and then turn to the front. */
export class KroAnimConveyorIn extends Conveyor {
  constructor(...args: ConveyorArgs) {
    super()
    if (new.target === KroAnimConveyorIn) this.Init(...args)
  }

  override InitEndState(obj: KroDisplayable): void {
    this._animateMatrix(obj, onItsSide(obj, this._direction))
    this._animateNumber(obj, 'Alpha', 1)
    this._animateMatrix(obj, obj.getMatrix().clone(), this._secondAnimator)
  }

  override InitStartState(obj: KroDisplayable): void {
    obj.setVisible(false)
    obj.setMatrix(onItsSide(obj, this._direction, true))
    obj.setAlpha(0)
  }

  override InitializePlay(): void {
    this.SetObjectsVisible(true)
  }
}
KroObj.createSubclass(KroAnimConveyorIn, Conveyor, 'KroAnimConveyorIn')

/** The objects turn onto their side, slide to the background and fade out. At the end they are hidden. */
export class KroAnimConveyorOut extends Conveyor {
  constructor(...args: ConveyorArgs) {
    super()
    if (new.target === KroAnimConveyorOut) this.Init(...args)
  }

  override Init(...[context, objects, direction, duration, delay]: ConveyorArgs): void {
    super.Init(context, objects, direction, duration, delay)
    this._hidesObjectsOnEnd = true
  }

  override InitEndState(obj: KroDisplayable): void {
    this._animateMatrix(obj, onItsSide(obj, this._direction))
    this._animateMatrix(obj, onItsSide(obj, this._direction, true), this._secondAnimator)
    this._animateNumber(obj, 'Alpha', 0, this._secondAnimator)
  }
}
KroObj.createSubclass(KroAnimConveyorOut, Conveyor, 'KroAnimConveyorOut')

const SQUEEZE = 0.2
const SKEW = Math.PI / 12

/**
 * Returns the matrix of an object that is squeezed and skewed in the given direction, about its leading edge. With
 * `slidBack`, the object is first moved back by its own size. Any direction but north, east and west counts as south.
 */
function onItsSide(obj: KroDisplayable, direction: number, slidBack = false): KroMatrix {
  const { w, h } = obj.getDimensions() ?? new KroRectangle()
  const matrix = new KroMatrix(obj.getContext())
  const back = slidBack ? 1 : 0
  const lead = 1 - SQUEEZE
  if (direction === DIR_E) {
    matrix.translate(-w * back, 0)
    matrix.skew(0, SKEW)
    matrix.scale(SQUEEZE, 1)
    matrix.translate(lead * w, -w * Math.tan(SKEW))
  } else if (direction === DIR_W) {
    matrix.translate(w * back, 0)
    matrix.skew(0, -SKEW)
    matrix.scale(SQUEEZE, 1)
  } else if (direction === DIR_N) {
    matrix.translate(0, h * back)
    matrix.skew(SKEW, 0)
    matrix.scale(1, SQUEEZE)
  } else {
    matrix.translate(0, -h * back)
    matrix.skew(-SKEW, 0)
    matrix.scale(1, SQUEEZE)
    matrix.translate(h * Math.tan(SKEW), lead * h)
  }
  matrix.concat(obj.getMatrix())
  return matrix
}
