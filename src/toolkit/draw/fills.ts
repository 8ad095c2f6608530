import { KroLockable } from '../core/lockable.ts'
import { copyOf, KroObj } from '../core/obj.ts'
import { KroColorUtils } from './color.ts'
import { type GradientArgs, type GradientBounds, gradient, linear } from './gradient.ts'
import { type PatternTile, tileOf } from './pattern-tiles.ts'
import { KroMatrix, type KroRectangle } from './values.ts'

/**
 * The paint of the inside of a shape. It is locked once a shape uses it, and can be shared by several shapes. The id is
 * that of its definition in the drawing.
 */
export class KroFill extends KroLockable {
  static readonly NONE = 0
  static readonly COLOR = 1
  static readonly GRADIENT = 2
  static readonly PATTERN = 3
  static readonly IMAGE = 4

  declare _id: string | undefined

  constructor() {
    super()
    if (new.target === KroFill) this._Init()
  }

  getId(): string | undefined {
    return this._id
  }

  /** Also works for a locked fill. */
  setId(id: string | undefined): void {
    this._id = id
  }
}
KroObj.createSubclass(KroFill, KroLockable, 'KroFill')

export class KroSolidFill extends KroFill {
  declare _color: string
  declare _alpha: number

  constructor(color?: string, alpha?: number) {
    super()
    if (new.target === KroSolidFill) this._Init(color, alpha)
  }

  /** Without `alpha`, the alpha of the colour is separated from the colour. */
  override _Init(color?: string, alpha?: number): void {
    super._Init()
    const text = color || 'none'
    this._color = alpha == null ? KroColorUtils.getRGB(text) : text
    this._alpha = alpha ?? KroColorUtils.getAlpha(text)
  }

  getColor(): string {
    return this._color
  }

  setColor(color: string): void {
    if (!this.isLocked()) this._color = color
  }

  /** Multiplied with the alpha of the colour, if the colour still has one. */
  getAlpha(): number {
    return this._alpha
  }

  setAlpha(alpha: number): void {
    if (!this.isLocked()) this._alpha = alpha
  }

  override mergeProps(target: KroSolidFill): void {
    super.mergeProps(target)
    target._color = this._color
    target._alpha = this._alpha
  }

  override clone(): this {
    return copyOf(this)
  }
}
KroObj.createSubclass(KroSolidFill, KroFill, 'KroSolidFill')

export class KroGradientFill extends gradient(KroFill) {
  constructor(...args: GradientArgs) {
    super()
    if (new.target === KroGradientFill) this._Init(...args)
  }
}
KroObj.createSubclass(KroGradientFill, KroFill, 'KroGradientFill')

export class KroLinearGradientFill extends linear(KroGradientFill) {
  constructor(angle?: number, ...args: GradientArgs) {
    super()
    if (new.target === KroLinearGradientFill) this._Init(angle, ...args)
  }
}
KroObj.createSubclass(KroLinearGradientFill, KroGradientFill, 'KroLinearGradientFill')

type RadialArgs = [
  colors?: string[],
  alphas?: number[],
  stops?: number[],
  cx?: number,
  cy?: number,
  radius?: number,
  bounds?: GradientBounds,
]

/** Centre and radius only apply if there are bounds. Otherwise the gradient fills the box of the shape. */
export class KroRadialGradientFill extends KroGradientFill {
  declare _cx: number | undefined
  declare _cy: number | undefined
  declare _radius: number | undefined

  constructor(...args: RadialArgs) {
    super()
    if (new.target === KroRadialGradientFill) this._Init(...args)
  }

  override _Init(...[colors, alphas, stops, cx, cy, radius, bounds]: RadialArgs): void {
    super._Init(colors, alphas, stops, bounds)
    this._cx = cx
    this._cy = cy
    this._radius = radius
  }

  getCx(): number | undefined {
    return this._cx
  }

  getCy(): number | undefined {
    return this._cy
  }

  getRadius(): number | undefined {
    return this._radius
  }

  override mergeProps(target: KroRadialGradientFill): void {
    super.mergeProps(target)
    target._cx = this._cx
    target._cy = this._cy
    target._radius = this._radius
  }

  override clone(): this {
    return copyOf(this)
  }
}
KroObj.createSubclass(KroRadialGradientFill, KroGradientFill, 'KroRadialGradientFill')

export type ImageRepeat = 'repeat' | 'repeat-x' | 'repeat-y' | 'no-repeat'

/** The bound is the position and size of a tile. Without it nothing is drawn. */
export class KroImageFill extends KroFill {
  declare _src: string | undefined
  declare _bound: KroRectangle | undefined
  declare _repeat: ImageRepeat | undefined

  constructor(src?: string, bound?: KroRectangle, repeat?: ImageRepeat) {
    super()
    if (new.target === KroImageFill) this._Init(src, bound, repeat)
  }

  override _Init(src?: string, bound?: KroRectangle, repeat?: ImageRepeat): void {
    super._Init()
    this._src = src
    this._bound = bound
    this._repeat = repeat
  }

  getSrc(): string | undefined {
    return this._src
  }

  getBound(): KroRectangle | undefined {
    return this._bound
  }

  getRepeat(): ImageRepeat | undefined {
    return this._repeat
  }

  override mergeProps(target: KroImageFill): void {
    super.mergeProps(target)
    target._src = this._src
    target._bound = this._bound
    target._repeat = this._repeat
  }
}
KroObj.createSubclass(KroImageFill, KroFill, 'KroImageFill')

/** The codes begin with the size of the tile: "s" for small, "l" for large. */
export class KroPatternFill extends KroFill {
  /** Parallel lines that rise to the left, or to the right. */
  static readonly SM_DIAG_UP_LT = 'sDUL'
  static readonly LG_DIAG_UP_LT = 'lDUL'
  static readonly SM_DIAG_UP_RT = 'sDUR'
  static readonly LG_DIAG_UP_RT = 'lDUR'
  static readonly SM_CROSSHATCH = 'sC'
  static readonly LG_CROSSHATCH = 'lC'
  static readonly SM_CHECK = 'sCh'
  static readonly LG_CHECK = 'lCh'
  static readonly SM_TRIANGLE_CHECK = 'sTCh'
  static readonly LG_TRIANGLE_CHECK = 'lTCh'
  static readonly SM_DIAMOND_CHECK = 'sDCh'
  static readonly LG_DIAMOND_CHECK = 'lDCh'

  declare _pattern: string
  declare _color: string
  declare _backgroundColor: string
  declare _matrix: KroMatrix | undefined

  constructor(pattern?: string, color?: string, backgroundColor?: string) {
    super()
    if (new.target === KroPatternFill) this._Init(pattern, color, backgroundColor)
  }

  override _Init(pattern?: string, color?: string, backgroundColor?: string): void {
    super._Init()
    this._pattern = pattern || KroPatternFill.SM_DIAG_UP_LT
    this._color = color || '#000000'
    this._backgroundColor = backgroundColor || '#ffffff'
  }

  getPattern(): string {
    return this._pattern
  }

  /** Returns the square that the pattern repeats. */
  getTile(): PatternTile {
    return tileOf(this)
  }

  getColor(): string {
    return this._color
  }

  getBackgroundColor(): string {
    return this._backgroundColor
  }

  /** Returns the matrix, or a new identity that is not kept. */
  getMatrix(): KroMatrix {
    return this._matrix ?? new KroMatrix()
  }

  /** Transforms the tiles, even of a locked fill. Ignores a locked matrix, since it is already in use. */
  setMatrix(matrix?: KroMatrix): void {
    if (matrix?.isLocked()) return
    this._matrix?.__unlock()
    this._matrix = matrix
    matrix?.__lock()
  }

  /** Does not copy the matrix. */
  override mergeProps(target: KroPatternFill): void {
    super.mergeProps(target)
    target._pattern = this._pattern
    target._color = this._color
    target._backgroundColor = this._backgroundColor
  }
}
KroObj.createSubclass(KroPatternFill, KroFill, 'KroPatternFill')
