import { KroLockable } from '../core/lockable.ts'
import { copyOf, KroObj } from '../core/obj.ts'
import { evenStops, type GradientArgs, gradient, linear } from './gradient.ts'
import { KroMath } from './math.ts'

/**
 * The paint and style of an outline. A stroke stays locked once a shape uses it; to change it, change a copy and set
 * that. A dash pattern is a list of the lengths of dashes and gaps: "5,3,9,2".
 */
export abstract class KroStroke extends KroLockable {
  static readonly SOLID = 0
  static readonly DASHED = 1
  static readonly DOTTED = 2
  static readonly DASHED_DOTTED = 3

  static readonly DASH = '6'
  static readonly DOT = '3'
  static readonly DASH_DOT = '6,4,3,4'

  /** Line joins (round, bevel and miter) and line ends (butt, round and square). */
  static readonly SQUARE = 'square'
  static readonly ROUND = 'round'
  static readonly BEVEL = 'bevel'
  static readonly MITER = 'miter'
  static readonly BUTT = 'butt'

  declare _id: string | undefined
  declare _width: number
  declare _type: number | undefined
  declare _dash: string | undefined
  declare _lineJoin: string | undefined
  declare _lineEnd: string | undefined
  declare _miterLimit: number | undefined

  override _Init(width?: any): void {
    super._Init()
    this._width = KroMath.numberIn(width) ?? 1
  }

  /** Any other text means a solid line. */
  static convertTypeString(text?: string): number {
    if (text === 'dashed') return KroStroke.DASHED
    return text === 'dotted' ? KroStroke.DOTTED : KroStroke.SOLID
  }

  abstract getAlpha(): number

  getId(): string | undefined {
    return this._id
  }

  /** Also works for a locked stroke. */
  setId(id: string | undefined): void {
    this._id = id
  }

  getWidth(): number {
    return this._width
  }

  setWidth(width: number): void {
    if (!this.isLocked()) this._width = width
  }

  getType(): number | undefined {
    return this._type
  }

  getDash(): string | undefined {
    return this._dash
  }

  /** A solid line has no dashes. */
  setType(type: number, dash?: string): void {
    if (this.isLocked()) return
    this._type = type
    this._dash = type === KroStroke.SOLID ? undefined : dash || DEFAULT_DASHES[type] || dash
  }

  /** Keeps the join, end and miter limit if none is given. Unlike `setType`, also accepts dashes for a solid line. */
  setStyle(type?: number, dash?: string, lineJoin?: string, lineEnd?: string, miterLimit?: number): void {
    if (this.isLocked()) return
    this._type = type
    this._dash = dash || DEFAULT_DASHES[type ?? 0] || dash
    if (lineJoin) this._lineJoin = lineJoin
    if (lineEnd) this._lineEnd = lineEnd
    if (miterLimit) this._miterLimit = miterLimit
  }

  getLineJoin(): string | undefined {
    return this._lineJoin
  }

  setLineJoin(lineJoin: string | undefined): void {
    if (!this.isLocked()) this._lineJoin = lineJoin
  }

  getLineEnd(): string | undefined {
    return this._lineEnd
  }

  setLineEnd(lineEnd: string | undefined): void {
    if (!this.isLocked()) this._lineEnd = lineEnd
  }

  getMiterLimit(): number | undefined {
    return this._miterLimit
  }

  setMiterLimit(miterLimit: number | undefined): void {
    if (!this.isLocked()) this._miterLimit = miterLimit
  }

  override mergeProps(target: KroStroke): void {
    super.mergeProps(target)
    target._width = this._width
    target._type = this._type
    target._dash = this._dash
    target._lineJoin = this._lineJoin
    target._lineEnd = this._lineEnd
    target._miterLimit = this._miterLimit
  }
}
KroObj.createSubclass(KroStroke, KroLockable, 'KroStroke')

const DEFAULT_DASHES: Record<number, string> = {
  [KroStroke.DASHED]: KroStroke.DASH,
  [KroStroke.DOTTED]: KroStroke.DOT,
  [KroStroke.DASHED_DOTTED]: KroStroke.DASH_DOT,
}

export class KroSolidStroke extends KroStroke {
  declare _color: string | undefined
  declare _alpha: number | undefined

  constructor(color?: string, alpha?: number, width?: number) {
    super()
    if (new.target === KroSolidStroke) this._Init(color, alpha, width)
  }

  override _Init(color?: any, alpha?: any, width?: any): void {
    super._Init(width)
    this._color = color
    this._alpha = alpha
    this._type = KroStroke.SOLID
  }

  getColor(): string | undefined {
    return this._color
  }

  setColor(color: string): void {
    if (!this.isLocked()) this._color = color
  }

  getAlpha(): number {
    return this._alpha ?? 1
  }

  setAlpha(alpha: number | undefined): void {
    if (!this.isLocked()) this._alpha = alpha
  }

  override mergeProps(target: KroSolidStroke): void {
    super.mergeProps(target)
    target._color = this._color
    target._alpha = this._alpha
  }

  override clone(): this {
    return copyOf(this)
  }
}
KroObj.createSubclass(KroSolidStroke, KroStroke, 'KroSolidStroke')

type GradientStrokeArgs = [...GradientArgs, width?: number]

export class KroGradientStroke extends gradient(KroStroke) {
  constructor(...args: GradientStrokeArgs) {
    super()
    if (new.target === KroGradientStroke) this._Init(...args)
  }

  static createDefaultAlphas(size: number): number[] | undefined {
    return size < 0 ? undefined : new Array(size).fill(1)
  }

  /** Takes the number of steps between the colours. */
  static createDefaultStops(steps: number): number[] {
    return evenStops(steps)
  }

  /** A gradient has an alpha for each colour instead. */
  getAlpha(): number {
    return 1
  }
}
KroObj.createSubclass(KroGradientStroke, KroStroke, 'KroGradientStroke')

export class KroLinearGradientStroke extends linear(KroGradientStroke) {
  constructor(angle?: number, ...args: GradientStrokeArgs) {
    super()
    if (new.target === KroLinearGradientStroke) this._Init(angle, ...args)
  }
}
KroObj.createSubclass(KroLinearGradientStroke, KroGradientStroke, 'KroLinearGradientStroke')
