import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { Easing } from './easing.ts'
import { KroInterpolator } from './interpolator.ts'
import { KroScheduled } from './scheduler.ts'

type Getter = (this: any) => unknown
type Setter = (this: any, value: any) => void

interface AnimatedProp {
  type: string
  obj: object
  getter: Getter
  setter: Setter
  start?: unknown
  destination: unknown
}

/**
 * Animates properties of objects from their values at the first `play` to their destinations. A property is identified
 * by its object and its getter.
 */
export class KroAnimator extends KroScheduled {
  static readonly TYPE_NUMBER = 'typeNumber'
  static readonly TYPE_MATRIX = 'typeMatrix'
  static readonly TYPE_NUMBER_ARRAY = 'typeNumberArray'
  static readonly TYPE_COLOR = 'typeColor'
  static readonly TYPE_COLOR_ARRAY = 'typeColorArray'
  /** A polyline or path that is drawn bit by bit, starting with its first point. */
  static readonly TYPE_GROW_POLYLINE = 'typeGrowPolyline'
  static readonly TYPE_GROW_PATH = 'typeGrowPath'
  static readonly TYPE_RECTANGLE = 'typeRectangle'
  static readonly TYPE_POINT = 'typePoint'
  static readonly TYPE_PATH = 'typePath'
  static readonly TYPE_POLYLINE = 'typePolyline'
  static readonly TYPE_FILL = 'typeFill'

  declare _context: KroContext | undefined
  declare _props: Set<AnimatedProp>
  /** The same properties by their object. */
  declare _propsOf: Map<object, AnimatedProp[]>

  constructor(context?: KroContext, duration?: number, delay?: number, easing?: Easing) {
    super()
    if (new.target === KroAnimator) this.Init(context, duration, delay, easing)
  }

  override Init(context?: KroContext, duration?: number, delay?: number, easing?: any): void {
    super.Init(context, context?.getScheduler(), duration, delay, easing)
    this._context = context
    this._props = new Set()
    this._propsOf = new Map()
  }

  addProp<Obj extends object, Value>(
    type: string,
    obj: Obj,
    getter: (this: Obj) => Value,
    setter: (this: Obj, value: any) => void,
    destination: NonNullable<Value>,
  ): void {
    const known = this._find(obj, getter)
    if (known) {
      known.destination = destination
      return
    }
    const prop = { type, obj, getter, setter, destination }
    this._props.add(prop)
    const props = this._propsOf.get(obj)
    if (props) props.push(prop)
    else this._propsOf.set(obj, [prop])
  }

  /** Returns the destination of the removed property. */
  removeProp(obj: object, getter: Getter): unknown {
    const prop = this._find(obj, getter)
    if (!prop) return undefined
    this._props.delete(prop)
    const others = this._propsOf.get(obj)!.filter(other => other !== prop)
    this._propsOf.set(obj, others)
    return prop.destination
  }

  getDestVal(obj: object, getter: Getter): unknown {
    return this._find(obj, getter)?.destination
  }

  override Initialize(): void {
    for (const prop of this._props) prop.start = prop.getter.call(prop.obj)
  }

  override Step(progress: number): void {
    for (const prop of this._props) {
      // The property was added after the start, or the animator was never played.
      if (!('start' in prop)) prop.start = prop.getter.call(prop.obj)
      const { type, obj, setter, start, destination } = prop
      setter.call(obj, KroInterpolator.interpolate(this._context, type, start, destination, progress))
    }
  }

  _find(obj: object, getter: Getter): AnimatedProp | undefined {
    return this._propsOf.get(obj)?.find(prop => prop.getter === getter)
  }
}
KroObj.createSubclass(KroAnimator, KroScheduled, 'KroAnimator')
