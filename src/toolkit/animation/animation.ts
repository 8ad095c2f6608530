import { callBack } from '../core/callback.ts'
import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { type KroMatrix, KroPoint, type KroRectangle } from '../draw/values.ts'
import { KroAnimator } from './animator.ts'
import { type Easing, KroEasing } from './easing.ts'
import { KroPlayable } from './playable.ts'

type Entry = KroDisplayable | null | undefined

/** One display object or a list of them. Missing ones are skipped. */
export type Animated = Entry | readonly Entry[]

export type Timing = [duration?: number, delay?: number]
export type AnimationArgs = [context?: KroContext, objects?: Animated, ...Timing]

type AnimatedNumber = 'Alpha' | 'TranslateX' | 'TranslateY' | 'ScaleX' | 'ScaleY' | 'Rotation'

/**
 * The base of the predefined effects, which animate display objects with a single animator. The first `play` determines
 * the end state of all objects before it puts any of them into its start state.
 *
 * `Init` creates the animator. So effects set the fields that `CreateAnimator` needs before they call `super.Init`, and
 * `_restoresMatrices` and `_hidesObjectsOnEnd` after it.
 */
export class KroBaseAnimation extends KroPlayable {
  static readonly EASING_LINEAR = 1
  static readonly EASING_CUBIC_IN_OUT = 2
  static readonly EASING_CUBIC_IN = 3
  static readonly EASING_CUBIC_OUT = 4
  static readonly EASING_QUADRATIC_IN_OUT = 5
  static readonly EASING_QUADRATIC_IN = 6
  static readonly EASING_QUADRATIC_OUT = 7
  static readonly EASING_BOUNCE_IN = 8
  static readonly EASING_BOUNCE_OUT = 9
  static readonly EASING_ELASTIC_IN = 10
  static readonly EASING_ELASTIC_OUT = 11

  static readonly DIR_C = 1
  static readonly DIR_N = 2
  static readonly DIR_NE = 3
  static readonly DIR_E = 4
  static readonly DIR_SE = 5
  static readonly DIR_S = 6
  static readonly DIR_SW = 7
  static readonly DIR_W = 8
  static readonly DIR_NW = 9

  static readonly AXIS_X = 1
  static readonly AXIS_Y = 2

  static readonly ROT_DIR_CLOCKWISE = 1
  static readonly ROT_DIR_COUNTERCLOCKWISE = 2

  declare _objects: readonly Entry[]
  declare _duration: number
  declare _delay: number
  declare _easing: number
  declare _animator: KroAnimator
  declare _initialized: boolean
  /** Whether all objects get their original matrices back at the end. */
  declare _restoresMatrices: boolean
  declare _hidesObjectsOnEnd: boolean
  declare _savedMatrices: Map<KroDisplayable, KroMatrix>

  constructor(...args: AnimationArgs) {
    super()
    if (new.target === KroBaseAnimation) this.Init(...args)
  }

  override Init(
    context?: KroContext,
    objects?: Animated,
    duration?: any,
    delay?: any,
    ..._args: any[]
  ): void {
    super.Init(context)
    this._objects = isList(objects) ? objects : [objects]
    this._duration = duration || 0.5
    this._delay = delay || 0
    this._easing = KroBaseAnimation.EASING_CUBIC_IN_OUT
    this._initialized = false
    this._restoresMatrices = false
    this._hidesObjectsOnEnd = false
    this._savedMatrices = new Map()
    this.CreateAnimator(context)
  }

  GetContext(): KroContext | undefined {
    return this.Context
  }

  getDuration(): number {
    return this._duration
  }

  setDuration(seconds: number | undefined): void {
    this._duration = seconds || 0
    this._animator.setDuration(seconds)
  }

  getDelay(): number {
    return this._delay
  }

  setDelay(seconds: number | undefined): void {
    this._delay = seconds || 0
    this._animator.setDelay(seconds)
  }

  getEasing(): number {
    return this._easing
  }

  setEasing(code: number): void {
    this._easing = code
    this._animator.setEasing(KroBaseAnimation.GetEasingFunction(code))
  }

  override play(): void {
    if (!this._initialized) this._initialize()
    this._initialized = true
    this._animator.play()
  }

  override stop(jumpToEnd?: boolean): void {
    this._animator.stop(jumpToEnd)
  }

  override pause(): void {
    this._animator.pause()
  }

  /** The methods below are hooks for effects. An override of `CreateAnimator` calls the base method first. */
  CreateAnimator(context?: KroContext): void {
    const easing = KroBaseAnimation.GetEasingFunction(this._easing)
    this._animator = new KroAnimator(context, this._duration, this._delay, easing)
    this._animator.setOnEnd(this.OnAnimEnd, this)
  }

  /** Adds the animated properties and their destinations to the animator. */
  InitEndState(_obj: KroDisplayable): void {}
  InitStartState(_obj: KroDisplayable): void {}
  InitializePlay(): void {}

  OnAnimEnd(): void {
    if (this._hidesObjectsOnEnd) this.SetObjectsVisible(false)
    for (const [obj, matrix] of this._savedMatrices) obj.setMatrix(matrix)
    this._savedMatrices.clear()
    callBack(this._onEnd)
  }

  SetObjectsVisible(visible: boolean): void {
    for (const obj of this._objects) obj?.setVisible(visible)
  }

  /** Animates a numeric property of an object. */
  _animateNumber(
    obj: KroDisplayable,
    name: AnimatedNumber,
    destination: number,
    animator: KroAnimator = this._animator,
  ): void {
    animator.addProp(KroAnimator.TYPE_NUMBER, obj, obj[`get${name}`], obj[`set${name}`], destination)
  }

  _animateMatrix(obj: KroDisplayable, destination: KroMatrix, animator: KroAnimator = this._animator): void {
    animator.addProp(KroAnimator.TYPE_MATRIX, obj, obj.getMatrix, obj.setMatrix, destination)
  }

  _initialize(): void {
    const objects = this._objects.filter(obj => !!obj)
    for (const obj of objects) this.InitEndState(obj)
    for (const obj of objects) {
      if (this._restoresMatrices) this._savedMatrices.set(obj, obj.getMatrix().clone())
      this.InitStartState(obj)
    }
    this.InitializePlay()
  }

  /** There is no bounce easing. Its codes, like unknown ones, result in the default easing. */
  static GetEasingFunction(code: number): Easing {
    return EASINGS.get(code) ?? KroEasing.cubicInOut
  }

  static GetCompassPoint(bounds: KroRectangle, direction: number): KroPoint {
    const [right, down] = COMPASS.get(direction) ?? CENTER
    return new KroPoint(bounds.x + right * bounds.w, bounds.y + down * bounds.h)
  }

  /** Returns the top left corner of a box that is aligned with a compass point inside the bounds. */
  static GetAlignCompassPoint(box: KroRectangle, bounds: KroRectangle, direction: number): KroPoint {
    const point = KroBaseAnimation.GetCompassPoint(bounds, direction)
    const [right, down] = COMPASS.get(direction) ?? CENTER
    return new KroPoint(point.x - right * box.w, point.y - down * box.h)
  }
}
KroObj.createSubclass(KroBaseAnimation, KroPlayable, 'KroBaseAnimation')

const EASINGS = new Map<number, Easing>([
  [KroBaseAnimation.EASING_LINEAR, KroEasing.linear],
  [KroBaseAnimation.EASING_CUBIC_IN_OUT, KroEasing.cubicInOut],
  [KroBaseAnimation.EASING_CUBIC_IN, KroEasing.cubicIn],
  [KroBaseAnimation.EASING_CUBIC_OUT, KroEasing.cubicOut],
  [KroBaseAnimation.EASING_QUADRATIC_IN_OUT, KroEasing.quadraticInOut],
  [KroBaseAnimation.EASING_QUADRATIC_IN, KroEasing.quadraticIn],
  [KroBaseAnimation.EASING_QUADRATIC_OUT, KroEasing.quadraticOut],
  [KroBaseAnimation.EASING_ELASTIC_IN, KroEasing.elasticIn],
  [KroBaseAnimation.EASING_ELASTIC_OUT, KroEasing.elasticOut],
])

/** The positions of the compass points in a box, as shares of its width and height. */
const CENTER = [0.5, 0.5] as const
const COMPASS = new Map<number, readonly [right: number, down: number]>([
  [KroBaseAnimation.DIR_N, [0.5, 0]],
  [KroBaseAnimation.DIR_NE, [1, 0]],
  [KroBaseAnimation.DIR_E, [1, 0.5]],
  [KroBaseAnimation.DIR_SE, [1, 1]],
  [KroBaseAnimation.DIR_S, [0.5, 1]],
  [KroBaseAnimation.DIR_SW, [0, 1]],
  [KroBaseAnimation.DIR_W, [0, 0.5]],
  [KroBaseAnimation.DIR_NW, [0, 0]],
])

function isList(objects: Animated): objects is readonly Entry[] {
  return Array.isArray(objects)
}

/** An animation without an effect of its own. The caller adds properties to its animator. */
export class KroCustomAnimation extends KroBaseAnimation {
  constructor(...args: AnimationArgs) {
    super()
    if (new.target === KroCustomAnimation) this.Init(...args)
  }

  getAnimator(): KroAnimator {
    return this._animator
  }
}
KroObj.createSubclass(KroCustomAnimation, KroBaseAnimation, 'KroCustomAnimation')
