import { KroLockable } from '../core/lockable.ts'
import { copyOf, KroObj } from '../core/obj.ts'
import { KroMath } from './math.ts'

/**
 * A filter effect of a display object. It is locked while an object uses it, so each object needs its own copy. Back
 * ends read the fields directly, and ignore effects and settings that they do not support.
 */
export abstract class KroBaseDrawEffect extends KroLockable {
  declare _id: string | undefined
  /** A unique id, which copies keep. */
  declare _Id: string
  declare _blurX: number
  declare _blurY: number
  declare _strength: number
  /** How many times the effect should be applied. */
  declare _quality: number
  /** Whether only the effect should be shown, without the object itself. */
  declare _bKnockout: boolean

  getId(): string | undefined {
    return this._id
  }

  setId(id: string | undefined): void {
    this._id = id
  }

  override mergeProps(target: KroBaseDrawEffect): void {
    super.mergeProps(target)
    target._id = this._id
    target._Id = this._Id
    target._blurX = this._blurX
    target._blurY = this._blurY
    target._strength = this._strength
    target._quality = this._quality
    target._bKnockout = this._bKnockout
  }

  override clone(): this {
    return copyOf(this)
  }

  _setCommon(blurX: unknown, blurY: unknown, strength: unknown, quality: unknown, knockout: unknown): void {
    this._blurX = KroMath.numberIn(blurX) ?? 4
    this._blurY = KroMath.numberIn(blurY) ?? 4
    this._strength = KroMath.numberIn(strength) ?? 1
    this._quality = KroMath.numberIn(quality) ?? 1
    this._bKnockout = !!knockout
  }
}
KroObj.createSubclass(KroBaseDrawEffect, KroLockable, 'KroBaseDrawEffect')

export type BevelType = 'inner' | 'outer' | 'full'

type BevelArgs = [
  distance?: number,
  angle?: number,
  highlightColor?: string,
  shadowColor?: string,
  blurX?: number,
  blurY?: number,
  strength?: number,
  quality?: number,
  type?: BevelType,
  knockout?: boolean,
]

export class KroBevel extends KroBaseDrawEffect {
  static readonly TYPE_INNER = 'inner'
  static readonly TYPE_OUTER = 'outer'
  static readonly TYPE_FULL = 'full'
  static _uniqueId = 1

  declare _distance: number
  declare _angle: number
  declare _hilightRgba: string
  declare _shadowRgba: string
  declare _type: BevelType | undefined

  constructor(...args: BevelArgs) {
    super()
    if (new.target === KroBevel) this._Init(...args)
  }

  override _Init(
    ...[distance, angle, light, dark, blurX, blurY, strength, quality, type, knockout]: BevelArgs
  ): void {
    super._Init()
    this._setCommon(blurX, blurY, strength, quality, knockout)
    this._Id = `bv${KroBevel._uniqueId++}`
    this._distance = KroMath.numberIn(distance) ?? 4
    this._angle = KroMath.numberIn(angle) ?? 45
    this._hilightRgba = light || 'rgba(255,255,255,1)'
    this._shadowRgba = dark || 'rgba(0,0,0,1)'
    this._type = type
  }

  override mergeProps(target: KroBevel): void {
    super.mergeProps(target)
    target._distance = this._distance
    target._angle = this._angle
    target._hilightRgba = this._hilightRgba
    target._shadowRgba = this._shadowRgba
    target._type = this._type
  }
}
KroObj.createSubclass(KroBevel, KroBaseDrawEffect, 'KroBevel')

type GlowArgs = [
  color?: string,
  blurX?: number,
  blurY?: number,
  strength?: number,
  quality?: number,
  inner?: boolean,
  knockout?: boolean,
]

export class KroGlow extends KroBaseDrawEffect {
  static _uniqueId = 1

  declare _rgba: string
  /** Whether the glow is inside the edges instead of around them. */
  declare _bInner: boolean

  constructor(...args: GlowArgs) {
    super()
    if (new.target === KroGlow) this._Init(...args)
  }

  override _Init(...[color, blurX, blurY, strength, quality, inner, knockout]: GlowArgs): void {
    super._Init()
    this._setCommon(blurX, blurY, strength, quality, knockout)
    this._Id = `dg${KroGlow._uniqueId++}`
    this._rgba = color || 'rgba(255,255,255,1)'
    this._bInner = !!inner
  }

  override mergeProps(target: KroGlow): void {
    super.mergeProps(target)
    target._rgba = this._rgba
    target._bInner = this._bInner
  }
}
KroObj.createSubclass(KroGlow, KroBaseDrawEffect, 'KroGlow')

type ShadowArgs = [
  color?: string,
  distance?: number,
  blurX?: number,
  blurY?: number,
  angle?: number,
  strength?: number,
  quality?: number,
  inner?: boolean,
  knockout?: boolean,
  hide?: boolean,
]

/** The angle is clockwise from the right: at 45 degrees the shadow falls to the bottom right. */
export class KroShadow extends KroBaseDrawEffect {
  static _uniqueId = 1

  declare _rgba: string
  declare _distance: number
  declare _angle: number
  /** Whether the shadow is inside the edges instead of behind the object. */
  declare _bInner: boolean
  /** Whether only the shadow should be shown. */
  declare _bHide: boolean

  constructor(...args: ShadowArgs) {
    super()
    if (new.target === KroShadow) this._Init(...args)
  }

  override _Init(
    ...[color, distance, blurX, blurY, angle, strength, quality, inner, knockout, hide]: ShadowArgs
  ): void {
    super._Init()
    this._setCommon(blurX, blurY, strength, quality, knockout)
    this._Id = `ds${KroShadow._uniqueId++}`
    this._rgba = color || 'rgba(48,48,48,0.35)'
    this._distance = KroMath.numberIn(distance) ?? 4
    this._angle = KroMath.numberIn(angle) ?? 45
    this._bInner = !!inner
    this._bHide = !!hide
  }

  override mergeProps(target: KroShadow): void {
    super.mergeProps(target)
    target._rgba = this._rgba
    target._distance = this._distance
    target._angle = this._angle
    target._bInner = this._bInner
    target._bHide = this._bHide
  }
}
KroObj.createSubclass(KroShadow, KroBaseDrawEffect, 'KroShadow')
