import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import { type KroMatrix, KroPoint } from '../../draw/values.ts'
import { type Animated, KroBaseAnimation, type Timing } from '../animation.ts'
import { KroEasing } from '../easing.ts'

type MatrixArgs = [context?: KroContext, objects?: Animated, transformMatrix?: KroMatrix, ...Timing]

/** Applies a transform after that of the objects. */
export class KroAnimMatrixTransformBy extends KroBaseAnimation {
  declare _transformMatrix: KroMatrix

  constructor(...args: MatrixArgs) {
    super()
    if (new.target === KroAnimMatrixTransformBy) this.Init(...args)
  }

  override Init(...[context, objects, transformMatrix, duration, delay]: MatrixArgs): void {
    this._transformMatrix = transformMatrix!
    super.Init(context, objects, duration, delay)
  }

  override InitEndState(obj: KroDisplayable): void {
    const matrix = obj.getMatrix().clone()
    matrix.concat(this._transformMatrix)
    this._animateMatrix(obj, matrix)
  }
}
KroObj.createSubclass(KroAnimMatrixTransformBy, KroBaseAnimation, 'KroAnimMatrixTransformBy')

type ValueArgs<Value> = [context?: KroContext, objects?: Animated, values?: Value | Value[], ...Timing]

/** Takes a value for each object. If there are fewer values, the last one applies to all remaining objects. */
abstract class ValueAnimation<Value> extends KroBaseAnimation {
  declare _values: readonly Value[]
  declare _taken: number

  override Init(
    context?: KroContext,
    objects?: Animated,
    values?: any,
    duration?: any,
    delay?: number,
  ): void {
    this._values = Array.isArray(values) ? values : [values ?? undefined]
    this._taken = 0
    super.Init(context, objects, duration, delay)
  }

  override InitEndState(obj: KroDisplayable): void {
    this._animate(obj, this._values[this._taken++] ?? this._values.at(-1))
  }

  /** Without a value, the object is reset or stays as it is. */
  abstract _animate(obj: KroDisplayable, value?: Value): void
}

export class KroAnimMoveBy extends ValueAnimation<KroPoint> {
  constructor(...args: ValueArgs<KroPoint>) {
    super()
    if (new.target === KroAnimMoveBy) this.Init(...args)
  }

  override _animate(obj: KroDisplayable, { x, y } = new KroPoint()): void {
    this._animateNumber(obj, 'TranslateX', obj.getTranslateX() + x)
    this._animateNumber(obj, 'TranslateY', obj.getTranslateY() + y)
  }
}
KroObj.createSubclass(KroAnimMoveBy, ValueAnimation, 'KroAnimMoveBy')

export class KroAnimMoveTo extends ValueAnimation<KroPoint> {
  constructor(...args: ValueArgs<KroPoint>) {
    super()
    if (new.target === KroAnimMoveTo) this.Init(...args)
  }

  override _animate(obj: KroDisplayable, { x, y } = new KroPoint()): void {
    this._animateNumber(obj, 'TranslateX', x)
    this._animateNumber(obj, 'TranslateY', y)
  }
}
KroObj.createSubclass(KroAnimMoveTo, ValueAnimation, 'KroAnimMoveTo')

/** Angles are in radians. */
export class KroAnimRotateBy extends ValueAnimation<number> {
  constructor(...args: ValueArgs<number>) {
    super()
    if (new.target === KroAnimRotateBy) this.Init(...args)
  }

  override _animate(obj: KroDisplayable, angle = 0): void {
    this._animateNumber(obj, 'Rotation', obj.getRotation() + angle)
  }
}
KroObj.createSubclass(KroAnimRotateBy, ValueAnimation, 'KroAnimRotateBy')

/** Rotates by the difference between the two angles, even if the other way round is shorter. */
export class KroAnimRotateTo extends ValueAnimation<number> {
  constructor(...args: ValueArgs<number>) {
    super()
    if (new.target === KroAnimRotateTo) this.Init(...args)
  }

  override _animate(obj: KroDisplayable, angle = 0): void {
    this._animateNumber(obj, 'Rotation', angle)
  }
}
KroObj.createSubclass(KroAnimRotateTo, ValueAnimation, 'KroAnimRotateTo')

/** A scale is a point: its x and y are the two factors. */
export class KroAnimScaleBy extends ValueAnimation<KroPoint> {
  constructor(...args: ValueArgs<KroPoint>) {
    super()
    if (new.target === KroAnimScaleBy) this.Init(...args)
  }

  override _animate(obj: KroDisplayable, { x, y } = new KroPoint(1, 1)): void {
    this._animateNumber(obj, 'ScaleX', obj.getScaleX() * x)
    this._animateNumber(obj, 'ScaleY', obj.getScaleY() * y)
  }
}
KroObj.createSubclass(KroAnimScaleBy, ValueAnimation, 'KroAnimScaleBy')

export class KroAnimScaleTo extends ValueAnimation<KroPoint> {
  constructor(...args: ValueArgs<KroPoint>) {
    super()
    if (new.target === KroAnimScaleTo) this.Init(...args)
  }

  override _animate(obj: KroDisplayable, { x, y } = new KroPoint(1, 1)): void {
    this._animateNumber(obj, 'ScaleX', x)
    this._animateNumber(obj, 'ScaleY', y)
  }
}
KroObj.createSubclass(KroAnimScaleTo, ValueAnimation, 'KroAnimScaleTo')

/** Objects pop in from this scale and out to it, and slightly exceed their full size in between. */
const POPPED_SCALE = 0.01
const POP_OVERSHOOT = 2.5

/** `center` is ignored: objects always grow from their own origin. */
type PopArgs = [context?: KroContext, objects?: Animated, center?: boolean, ...Timing]

/** Grows the objects from almost nothing to their full size. */
export class KroAnimPopIn extends KroAnimScaleTo {
  constructor(...args: PopArgs) {
    super()
    if (new.target === KroAnimPopIn) this.Init(...args)
  }

  override Init(...[context, objects, _center, duration, delay]: PopArgs): void {
    super.Init(context, objects, new KroPoint(1, 1), duration, delay)
  }

  override CreateAnimator(context?: KroContext): void {
    super.CreateAnimator(context)
    this._animator.setEasing(progress => KroEasing.backOut(progress, POP_OVERSHOOT))
  }

  /** The easing is part of the effect, so it cannot be changed. */
  override setEasing(): void {}

  override InitStartState(obj: KroDisplayable): void {
    obj.setScaleX(POPPED_SCALE)
    obj.setScaleY(POPPED_SCALE)
    obj.setVisible(true)
  }
}
KroObj.createSubclass(KroAnimPopIn, KroAnimScaleTo, 'KroAnimPopIn')

/** The reverse. At the end the objects are hidden, and have their full size again. */
export class KroAnimPopOut extends KroAnimScaleTo {
  constructor(...args: PopArgs) {
    super()
    if (new.target === KroAnimPopOut) this.Init(...args)
  }

  override Init(...[context, objects, _center, duration, delay]: PopArgs): void {
    super.Init(context, objects, new KroPoint(POPPED_SCALE, POPPED_SCALE), duration, delay)
    this._restoresMatrices = true
    this._hidesObjectsOnEnd = true
  }

  override CreateAnimator(context?: KroContext): void {
    super.CreateAnimator(context)
    this._animator.setEasing(progress => KroEasing.backIn(progress, POP_OVERSHOOT))
  }

  override setEasing(): void {}
}
KroObj.createSubclass(KroAnimPopOut, KroAnimScaleTo, 'KroAnimPopOut')
