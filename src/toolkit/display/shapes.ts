import { KroObj } from '../core/obj.ts'
import type { PathCommands } from '../draw/path.ts'
import { type KroPoint, KroRectangle } from '../draw/values.ts'
import { KroShape } from './container.ts'
import type { KroContext } from './context.ts'
import type {
  ArcArgs,
  ArcClosure,
  ImageSize,
  PlatformArc,
  PlatformCircle,
  PlatformImage,
  PlatformLine,
  PlatformOval,
  PlatformPath,
  PlatformPolygon,
  PlatformRect,
} from './platform-types.ts'

/*
 * The simple shapes do not store their geometry. The platform object does, with its own defaults and constraints.
 * Lengths are in pixels, in the shape's own space.
 */

/** A part of an ellipse. Angles are in degrees, anticlockwise on the screen from the right. An open arc has no fill. */
export class KroArc extends KroShape {
  static readonly OPEN = 'OPEN'
  /** Closed by a straight line between the ends. */
  static readonly CHORD = 'CHORD'
  /** Closed through the centre. */
  static readonly PIE = 'PIE'

  declare _impl: PlatformArc

  constructor(context?: KroContext, ...args: ArcArgs) {
    super()
    if (new.target === KroArc) this.Init(context!, ...args)
  }

  override Init(context: KroContext, ...args: ArcArgs): void {
    this._impl ??= context.getImplFactory().newArc(...args)
    super.Init(context)
  }

  getAngleStart(): number {
    return this._impl.getAngleStart()
  }

  setAngleStart(degrees: number): void {
    this._impl.setAngleStart(degrees)
  }

  getAngleExtent(): number {
    return this._impl.getAngleExtent()
  }

  setAngleExtent(degrees: number): void {
    this._impl.setAngleExtent(degrees)
  }

  setArc(angleStart: number, angleExtent: number): void {
    this._impl.setArc(angleStart, angleExtent)
  }

  getClosure(): ArcClosure {
    return this._impl.getClosure()
  }

  setClosure(closure: ArcClosure): void {
    this._impl.setClosure(closure)
  }

  getRx(): number {
    return this._impl.getRx()
  }

  setRx(rx: number): void {
    this._impl.setRx(rx)
  }

  getRy(): number {
    return this._impl.getRy()
  }

  setRy(ry: number): void {
    this._impl.setRy(ry)
  }

  setRadius(rx: number, ry: number): void {
    this.setRx(rx)
    this.setRy(ry)
  }
}
KroObj.createSubclass(KroArc, KroShape, 'KroArc')

export class KroCircle extends KroShape {
  declare _impl: PlatformCircle

  constructor(context?: KroContext, cx?: number, cy?: number, r?: number, id?: string) {
    super()
    if (new.target === KroCircle) this.Init(context!, cx, cy, r, id)
  }

  override Init(context: KroContext, cx?: any, cy?: any, r?: any, id?: any, ..._args: any[]): void {
    this._impl ??= context.getImplFactory().newCircle(cx, cy, r, id)
    super.Init(context)
  }

  getCx(): number {
    return this._impl.getCx()
  }

  setCx(cx: number): void {
    this._impl.setCx(cx)
  }

  getCy(): number {
    return this._impl.getCy()
  }

  setCy(cy: number): void {
    this._impl.setCy(cy)
  }

  setCenter(cx: number, cy: number): void {
    this.setCx(cx)
    this.setCy(cy)
  }

  /** Undefined for an oval. */
  getRadius(): number | undefined {
    return this._impl.getRadius()
  }

  setRadius(r: number): void {
    this._impl.setRadius(r)
  }
}
KroObj.createSubclass(KroCircle, KroShape, 'KroCircle')

export class KroOval extends KroCircle {
  declare _impl: PlatformOval

  constructor(context?: KroContext, cx?: number, cy?: number, rx?: number, ry?: number, id?: string) {
    super()
    if (new.target === KroOval) this.Init(context!, cx, cy, rx, ry, id)
  }

  override Init(context: KroContext, cx?: any, cy?: any, rx?: any, ry?: any, id?: string): void {
    this._impl ??= context.getImplFactory().newOval(cx, cy, rx, ry, id)
    super.Init(context)
  }

  getRx(): number {
    return this._impl.getRx()
  }

  setRx(rx: number): void {
    this._impl.setRx(rx)
  }

  getRy(): number {
    return this._impl.getRy()
  }

  setRy(ry: number): void {
    this._impl.setRy(ry)
  }

  override setRadius(rx: number, ry = rx): void {
    this.setRx(rx)
    this.setRy(ry)
  }
}
KroObj.createSubclass(KroOval, KroCircle, 'KroOval')

/** An image, stretched to its box. */
export class KroImage extends KroShape {
  declare _impl: PlatformImage

  constructor(
    context?: KroContext,
    src?: string,
    x?: number,
    y?: number,
    w?: number,
    h?: number,
    id?: string,
  ) {
    super()
    if (new.target === KroImage) this.Init(context!, src, x, y, w, h, id)
  }

  override Init(context: KroContext, src?: any, x?: any, y?: any, w?: any, h?: any, id?: string): void {
    this._impl ??= context.getImplFactory().newImage(src, x, y, w, h, id)
    super.Init(context)
  }

  setSrc(src: string): void {
    this._impl.setSrc(src)
  }

  getX(): number {
    return this._impl.getX()
  }

  setX(x: number): void {
    this._impl.setX(x)
  }

  getY(): number {
    return this._impl.getY()
  }

  setY(y: number): void {
    this._impl.setY(y)
  }

  getPos(): KroPoint {
    return this._impl.getPos()
  }

  setPos(x: number, y: number): void {
    this.setX(x)
    this.setY(y)
  }

  getWidth(): number {
    return this._impl.getWidth()
  }

  setWidth(width: number): void {
    this._impl.setWidth(width)
  }

  getHeight(): number {
    return this._impl.getHeight()
  }

  setHeight(height: number): void {
    this._impl.setHeight(height)
  }

  /** Sets the size that the image loader has returned. */
  __setDimensions({ width, height }: ImageSize): void {
    this.setWidth(width)
    this.setHeight(height)
  }
}
KroObj.createSubclass(KroImage, KroShape, 'KroImage')

export class KroLine extends KroShape {
  declare _impl: PlatformLine

  constructor(context?: KroContext, x1?: number, y1?: number, x2?: number, y2?: number, id?: string) {
    super()
    if (new.target === KroLine) this.Init(context!, x1, y1, x2, y2, id)
  }

  override Init(context: KroContext, x1?: any, y1?: any, x2?: any, y2?: any, id?: string): void {
    this._impl ??= context.getImplFactory().newLine(x1, y1, x2, y2, id)
    super.Init(context)
  }

  getX1(): number {
    return this._impl.getX1()
  }

  setX1(x1: number): void {
    this._impl.setX1(x1)
  }

  getY1(): number {
    return this._impl.getY1()
  }

  setY1(y1: number): void {
    this._impl.setY1(y1)
  }

  getX2(): number {
    return this._impl.getX2()
  }

  setX2(x2: number): void {
    this._impl.setX2(x2)
  }

  getY2(): number {
    return this._impl.getY2()
  }

  setY2(y2: number): void {
    this._impl.setY2(y2)
  }
}
KroObj.createSubclass(KroLine, KroShape, 'KroLine')

/** A path, set as SVG path data or as a list of commands. It can be read in both forms. */
export class KroPath extends KroShape {
  declare _impl: PlatformPath

  constructor(context?: KroContext, cmds?: string | PathCommands, id?: string) {
    super()
    if (new.target === KroPath) this.Init(context!, cmds, id)
  }

  override Init(context: KroContext, cmds?: string | PathCommands, id?: string): void {
    this._impl ??= context.getImplFactory().newPath(cmds, id)
    super.Init(context)
  }

  getCmds(): string | undefined {
    return this._impl.getCmds()
  }

  setCmds(cmds?: string): void {
    this._impl.setCmds(cmds)
  }

  getCommands(): PathCommands | undefined {
    return this._impl.getCommands()
  }

  setCommands(commands?: PathCommands): void {
    this._impl.setCommands(commands)
  }
}
KroObj.createSubclass(KroPath, KroShape, 'KroPath')

/** A closed polygon. Its points are a flat list of x and y. */
export class KroPolygon extends KroShape {
  declare _impl: PlatformPolygon

  constructor(context?: KroContext, points?: number[], id?: string) {
    super()
    if (new.target === KroPolygon) this.Init(context!, points, id)
  }

  override Init(context: KroContext, points?: any, id?: string): void {
    this._impl ??= context.getImplFactory().newPolygon(points, id)
    super.Init(context)
  }

  getPoints(): number[] {
    return this._impl.getPoints()
  }

  setPoints(points: number[]): void {
    this._impl.setPoints(points)
  }
}
KroObj.createSubclass(KroPolygon, KroShape, 'KroPolygon')

/** An open polyline. Its points are a flat list of x and y. */
export class KroPolyline extends KroShape {
  declare _impl: PlatformPolygon

  constructor(context?: KroContext, points?: number[], id?: string) {
    super()
    if (new.target === KroPolyline) this.Init(context!, points, id)
  }

  override Init(context: KroContext, points?: any, id?: string): void {
    this._impl ??= context.getImplFactory().newPolyline(points, id)
    super.Init(context)
  }

  getPoints(): number[] {
    return this._impl.getPoints()
  }

  setPoints(points: number[]): void {
    this._impl.setPoints(points)
  }
}
KroObj.createSubclass(KroPolyline, KroShape, 'KroPolyline')

export class KroRect extends KroShape {
  declare _impl: PlatformRect

  constructor(context?: KroContext, x?: number, y?: number, w?: number, h?: number, id?: string) {
    super()
    if (new.target === KroRect) this.Init(context!, x, y, w, h, id)
  }

  override Init(context: KroContext, x?: any, y?: any, w?: any, h?: any, id?: string): void {
    this._impl ??= context.getImplFactory().newRect(x, y, w, h, id)
    super.Init(context)
  }

  getX(): number {
    return this._impl.getX()
  }

  setX(x: number): void {
    this._impl.setX(x)
  }

  getY(): number {
    return this._impl.getY()
  }

  setY(y: number): void {
    this._impl.setY(y)
  }

  setPos(x: number, y: number): void {
    this.setX(x)
    this.setY(y)
  }

  getWidth(): number {
    return this._impl.getWidth()
  }

  setWidth(width: number): void {
    this._impl.setWidth(width)
  }

  getHeight(): number {
    return this._impl.getHeight()
  }

  setHeight(height: number): void {
    this._impl.setHeight(height)
  }

  setRect(rect: KroRectangle): void
  setRect(x: number, y: number, w: number, h: number): void
  setRect(x: KroRectangle | number, y?: number, w?: number, h?: number): void {
    const rect = x instanceof KroRectangle ? x : new KroRectangle(x, y, w, h)
    this.setPos(rect.x, rect.y)
    this.setWidth(rect.w)
    this.setHeight(rect.h)
  }

  getRx(): number | undefined {
    return this._impl.getRx()
  }

  setRx(rx?: number): void {
    this._impl.setRx(rx)
  }

  getRy(): number | undefined {
    return this._impl.getRy()
  }

  setRy(ry?: number): void {
    this._impl.setRy(ry)
  }

  /** Without `ry`, `rx` applies in both directions. */
  setCornerRadius(rx: number, ry?: number): void {
    this.setRx(rx)
    this.setRy(ry)
  }
}
KroObj.createSubclass(KroRect, KroShape, 'KroRect')
