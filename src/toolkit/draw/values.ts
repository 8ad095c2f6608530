import { KroLockable } from '../core/lockable.ts'
import { copyOf, KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'

export class KroPoint extends KroObj {
  declare x: number
  declare y: number

  constructor(x?: number, y?: number) {
    super()
    if (new.target === KroPoint) this.Init(x, y)
  }

  Init(x?: number, y?: number): void {
    this.x = x || 0
    this.y = y || 0
  }
}
KroObj.createSubclass(KroPoint, KroObj, 'KroPoint')

/** An upright rectangle. It is empty if its width or height is 0. A negative size is kept. */
export class KroRectangle extends KroObj {
  declare x: number
  declare y: number
  declare w: number
  declare h: number

  constructor(x?: number, y?: number, w?: number, h?: number) {
    super()
    if (new.target === KroRectangle) this.Init(x, y, w, h)
  }

  Init(x?: number, y?: number, w?: number, h?: number): void {
    this.x = x || 0
    this.y = y || 0
    this.w = w || 0
    this.h = h || 0
  }

  static create(values: number[]): KroRectangle {
    return new KroRectangle(...values)
  }

  /** Points on the edges are inside. */
  containsPoint(x: number, y: number): boolean {
    return this.x <= x && x <= this.x + this.w && this.y <= y && y <= this.y + this.h
  }

  getCenter(): KroPoint {
    return new KroPoint(this.x + this.w / 2, this.y + this.h / 2)
  }

  /** Returns the box around both rectangles. An empty one is ignored. */
  getUnion(rect?: KroRectangle): KroRectangle {
    if (isEmpty(rect)) return new KroRectangle(this.x, this.y, this.w, this.h)
    if (isEmpty(this)) return new KroRectangle(rect.x, rect.y, rect.w, rect.h)
    const x = Math.min(this.x, rect.x)
    const y = Math.min(this.y, rect.y)
    const right = Math.max(this.x + this.w, rect.x + rect.w)
    const bottom = Math.max(this.y + this.h, rect.y + rect.h)
    return new KroRectangle(x, y, right - x, bottom - y)
  }

  /** Extends this rectangle to include the point. */
  grow(x: number, y: number): void {
    const right = Math.max(this.x + this.w, x)
    const bottom = Math.max(this.y + this.h, y)
    this.x = Math.min(this.x, x)
    this.y = Math.min(this.y, y)
    this.w = right - this.x
    this.h = bottom - this.y
  }

  /** Rectangles that touch do intersect, but empty ones never do. */
  intersects(rect?: KroRectangle): boolean {
    return (
      !isEmpty(rect) &&
      !isEmpty(this) &&
      rect.x <= this.x + this.w &&
      rect.x + rect.w >= this.x &&
      rect.y <= this.y + this.h &&
      rect.y + rect.h >= this.y
    )
  }
}
KroObj.createSubclass(KroRectangle, KroObj, 'KroRectangle')

function isEmpty(rect?: KroRectangle): rect is undefined {
  return !rect || rect.w === 0 || rect.h === 0
}

/** The parts that make up a matrix. Rotation and shear are in radians. */
export type MatrixParts = [
  translateX: number,
  translateY: number,
  rotation: number,
  shear: number,
  scaleX: number,
  scaleY: number,
]

/**
 * An affine transform, which maps (x, y) to (a x + b y + tx, c x + d y + ty). Operations are applied after the existing
 * transform.
 */
export class KroMatrix extends KroLockable {
  declare _context: KroContext | undefined
  declare _a: number
  declare _b: number
  declare _c: number
  declare _d: number
  declare _tx: number
  declare _ty: number

  constructor(
    context?: KroContext,
    a?: number,
    b?: number,
    c?: number,
    d?: number,
    tx?: number,
    ty?: number,
  ) {
    super()
    if (new.target === KroMatrix) this.Init(context, a, b, c, d, tx, ty)
  }

  /** Missing values are those of the identity. */
  Init(context?: KroContext, a?: number, b?: number, c?: number, d?: number, tx?: number, ty?: number): void {
    this._context = context
    this._set(a ?? 1, b ?? 0, c ?? 0, d ?? 1, tx ?? 0, ty ?? 0)
    super._Init()
  }

  getA(): number {
    return this._a
  }
  getB(): number {
    return this._b
  }
  getC(): number {
    return this._c
  }
  getD(): number {
    return this._d
  }
  getTx(): number {
    return this._tx
  }
  getTy(): number {
    return this._ty
  }

  /** Returns the values in the order of `matrix()` in SVG and CSS, and of the matrices of the browser. */
  _toList(): [a: number, c: number, b: number, d: number, tx: number, ty: number] {
    return [this._a, this._c, this._b, this._d, this._tx, this._ty]
  }

  override clone(): KroMatrix {
    return copyOf(this)
  }

  override mergeProps(target: KroMatrix): void {
    super.mergeProps(target)
    target._context = this._context
    target._set(this._a, this._b, this._c, this._d, this._tx, this._ty)
  }

  concat(mat: KroMatrix): void {
    this._concat(mat._a, mat._b, mat._c, mat._d, mat._tx, mat._ty)
  }

  translate(dx: number, dy: number): void {
    this._concat(1, 0, 0, 1, dx, dy)
  }

  scale(sx: number, sy: number): void {
    this._concat(sx, 0, 0, sy, 0, 0)
  }

  /** A positive angle turns clockwise on the screen. */
  rotate(rads: number): void {
    const cos = Math.cos(rads)
    const sin = Math.sin(rads)
    this._concat(cos, -sin, sin, cos, 0, 0)
  }

  skew(xRads: number, yRads: number): void {
    this._concat(1, Math.tan(xRads), Math.tan(yRads), 1, 0, 0)
  }

  /** A matrix that cannot be inverted gets infinite values or `NaN`. */
  invert(): void {
    if (this.isLocked()) return
    const { _a: a, _b: b, _c: c, _d: d, _tx: tx, _ty: ty } = this
    const det = a * d - b * c
    this._set(d / det, -b / det, -c / det, a / det, (b * ty - tx * d) / det, (tx * c - a * ty) / det)
  }

  /** Returns the parts from which `_recompose` can rebuild this matrix, or undefined if a scale is 0. */
  _decompose(): MatrixParts | undefined {
    let { _a: a, _b: b, _c: c, _d: d } = this
    if (a * d - b * c === 0) return undefined
    const scaleX = Math.sqrt(a * a + c * c)
    a /= scaleX
    c /= scaleX
    let shear = a * b + c * d
    b -= a * shear
    d -= c * shear
    let scaleY = Math.sqrt(b * b + d * d)
    shear /= scaleY
    if (a * d - b * c < 0) {
      shear = 0 - shear
      scaleY = -scaleY
    }
    return [this._tx, this._ty, Math.atan2(c, a), Math.atan(shear), scaleX, scaleY]
  }

  _recompose([translateX, translateY, rotation, shear, scaleX, scaleY]: MatrixParts): void {
    if (this.isLocked()) return
    this._set(1, 0, 0, 1, 0, 0)
    this.scale(scaleX, scaleY)
    this.skew(shear, 0)
    this.rotate(rotation)
    this.translate(translateX, translateY)
  }

  equals(mat?: KroMatrix): boolean {
    return (
      !!mat &&
      this._a === mat._a &&
      this._b === mat._b &&
      this._c === mat._c &&
      this._d === mat._d &&
      this._tx === mat._tx &&
      this._ty === mat._ty
    )
  }

  transformPoint({ x, y }: { x: number; y: number }): KroPoint {
    return new KroPoint(this._a * x + this._b * y + this._tx, this._c * x + this._d * y + this._ty)
  }

  isIdentity(): boolean {
    return (
      this._a === 1 && this._b === 0 && this._c === 0 && this._d === 1 && this._tx === 0 && this._ty === 0
    )
  }

  _concat(a: number, b: number, c: number, d: number, tx: number, ty: number): void {
    if (this.isLocked()) return
    this._set(
      a * this._a + b * this._c,
      a * this._b + b * this._d,
      c * this._a + d * this._c,
      c * this._b + d * this._d,
      a * this._tx + b * this._ty + tx,
      c * this._tx + d * this._ty + ty,
    )
  }

  _set(a: number, b: number, c: number, d: number, tx: number, ty: number): void {
    this._a = a
    this._b = b
    this._c = c
    this._d = d
    this._tx = tx
    this._ty = ty
  }
}
KroObj.createSubclass(KroMatrix, KroLockable, 'KroMatrix')
