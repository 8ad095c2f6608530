import {
  type ArcArgs,
  type ArcClosure,
  type KroCSSStyle,
  KroMath,
  KroObj,
  KroPathUtils,
  KroPoint,
  KroRectangle,
  type PathCommands,
  type PlatformArc,
  type PlatformCircle,
  type PlatformImage,
  type PlatformLine,
  type PlatformOval,
  type PlatformPath,
  type PlatformPolygon,
  type PlatformRect,
} from '#toolkit'
import {
  type AttributeValue,
  cssColor,
  linkElement,
  setAttribute,
  setAttributes,
  writeLink,
} from './elements.ts'
import { HOLLOW_ALPHA, KroSvgShape } from './shape.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

/**
 * A class of shapes with a getter and a setter for each attribute that is a part of the geometry. It keeps the values,
 * and writes what changes.
 */
function shapeWith<Names extends Record<string, string>>(attributes: Names) {
  type Accessors = { [Name in keyof Names & string as `get${Name}`]: () => number } & {
    [Name in keyof Names & string as `set${Name}`]: (value: number | string | undefined) => void
  }
  abstract class Shape extends KroSvgShape {}
  for (const [name, attribute] of Object.entries(attributes)) {
    const field = `_${attribute}`
    Object.assign(Shape.prototype, {
      [`get${name}`](this: any) {
        return this[field]
      },
      [`set${name}`](this: any, value: unknown) {
        if (value === this[field]) return
        this[field] = value
        this._set(attribute, value)
      },
    })
  }
  return Shape as unknown as abstract new () => KroSvgShape & Accessors
}

const BOX = { X: 'x', Y: 'y', Width: 'width', Height: 'height' }
const CENTER = { Cx: 'cx', Cy: 'cy' }
const RADII = { Rx: 'rx', Ry: 'ry' }

export class KroSvgRect extends shapeWith({ ...BOX, ...RADII }) implements PlatformRect {
  constructor(x?: number, y?: number, w?: number, h?: number, id?: string) {
    super()
    if (new.target === KroSvgRect) this._Init(x, y, w, h, id)
  }

  override _Init(x: any, y: any, w?: any, h?: any, id?: any): void {
    super._Init(id, 'rect')
    this.setX(x)
    this.setY(y)
    this.setWidth(w)
    this.setHeight(h)
  }

  /** Draws from the style too. The next fill and stroke count over it. */
  override setCSSStyle(style: KroCSSStyle | undefined): void {
    super.setCSSStyle(style)
    if (!style) return
    const [fill, stroke, width, radius] = BOX_STYLES.map(name => style.getStyle(name))
    if (fill) this._write('fill', cssColor(fill))
    if (stroke) this._write('stroke', cssColor(stroke))
    if (width) this._write('stroke-width', width)
    const [rx, ry] = radius?.trim().split(' ') ?? []
    if (rx) this.setRx(rx)
    if (ry) this.setRy(ry)
  }
}
KroObj.createSubclass(KroSvgRect, KroSvgShape, 'KroSvgRect')

const BOX_STYLES = ['background-color', 'border-color', 'border-width', 'border-radius']

export class KroSvgCircle extends shapeWith({ ...CENTER, Radius: 'r' }) implements PlatformCircle {
  constructor(cx?: number, cy?: number, r?: number, id?: string) {
    super()
    if (new.target === KroSvgCircle) this._Init(cx, cy, r, id)
  }

  override _Init(cx: any, cy: any, r?: any, id?: any, ..._args: any[]): void {
    super._Init(id, 'circle')
    this.setCx(cx)
    this.setCy(cy)
    this.setRadius(r)
  }
}
KroObj.createSubclass(KroSvgCircle, KroSvgShape, 'KroSvgCircle')

export class KroSvgOval extends shapeWith({ ...CENTER, ...RADII }) implements PlatformOval {
  constructor(cx?: number, cy?: number, rx?: number, ry?: number, id?: string) {
    super()
    if (new.target === KroSvgOval) this._Init(cx, cy, rx, ry, id)
  }

  override _Init(cx: any, cy: any, rx?: any, ry?: any, id?: any): void {
    super._Init(id, 'ellipse')
    this.setCx(cx)
    this.setCy(cy)
    this.setRx(rx)
    this.setRy(ry)
  }

  getRadius(): undefined {
    return undefined
  }

  setRadius(r: number): void {
    this.setRx(r)
    this.setRy(r)
  }
}
KroObj.createSubclass(KroSvgOval, KroSvgShape, 'KroSvgOval')

export class KroSvgImage extends shapeWith(BOX) implements PlatformImage {
  declare _src: string | undefined

  constructor(src?: string, x?: number, y?: number, w?: number, h?: number, id?: string) {
    super()
    if (new.target === KroSvgImage) this._Init(src, x, y, w, h, id)
  }

  override _Init(src: any, x: any, y?: any, w?: any, h?: any, id?: any): void {
    super._Init(id, 'image')
    this.setImage(src, x, y, w, h)
  }

  setImage(src: string, x: number, y: number, w: number, h: number): void {
    this.setSrc(src)
    this.setPos(x, y)
    this.setWidth(w)
    this.setHeight(h)
    this._write('preserveAspectRatio', 'none')
  }

  setSrc(src: string | undefined): void {
    if (src === this._src) return
    this._src = src
    writeLink(this._elem, src ?? '')
  }

  getPos(): KroPoint {
    return new KroPoint(this.getX(), this.getY())
  }

  setPos(x: number, y: number): void {
    this.setX(x)
    this.setY(y)
  }

  /** A picture without a size in the drawing has the one that was set. */
  override getDimensions(): KroRectangle | undefined {
    const box = super.getDimensions()
    if (!box || (box.w && box.h)) return box
    return new KroRectangle(box.x, box.y, this.getWidth(), this.getHeight())
  }
}
KroObj.createSubclass(KroSvgImage, KroSvgShape, 'KroSvgImage')

export class KroSvgLine
  extends shapeWith({ X1: 'x1', Y1: 'y1', X2: 'x2', Y2: 'y2' })
  implements PlatformLine
{
  /** The line itself while a square stands for it. */
  declare _origElem: SVGGraphicsElement | undefined

  constructor(x1?: number, y1?: number, x2?: number, y2?: number, id?: string) {
    super()
    if (new.target === KroSvgLine) this._Init(x1, y1, x2, y2, id)
  }

  override _Init(x1: any, y1: any, x2?: any, y2?: any, id?: any): void {
    super._Init(id, 'line')
    this.setX1(x1)
    this.setY1(y1)
    this.setX2(x2)
    this.setY2(y2)
  }

  /** Shows the lines of legends, which run from left to right, as an outlined square. */
  override setHollow(): void {
    const shown = this._elem
    this._elem = this._origElem ?? this._createSquare()
    this._origElem = this._origElem ? undefined : shown
    this._bHollow = !this._bHollow
    shown.replaceWith(this._elem)
    if (this._childGroupElem) return
    this._handOver(shown, this._elem, this.GetAttributesTransferableToGroup())
  }

  /** Keeps the line itself up to date while the square stands for it. */
  override _set(name: string, value: AttributeValue): void {
    super._set(name, value)
    if (this._origElem) setAttribute(this._origElem, name, value)
  }

  _createSquare(): SVGRectElement {
    const square = KroSvgShapeUtils.createElement('rect')
    linkElement(square, this)
    const size = this.getX2() - this.getX1()
    setAttributes(square, {
      x: this.getX1(),
      y: this.getY1() - size / 2,
      width: size,
      height: size,
      stroke: this._elem.getAttribute('stroke'),
      'stroke-opacity': this._elem.getAttribute('stroke-opacity'),
      fill: '#ffffff',
      'fill-opacity': HOLLOW_ALPHA,
      'shape-rendering': 'crispEdges',
    })
    return square
  }
}
KroObj.createSubclass(KroSvgLine, KroSvgShape, 'KroSvgLine')

export class KroSvgPath extends KroSvgShape implements PlatformPath {
  declare _sCmds: string | undefined

  constructor(cmds?: string | PathCommands, id?: string) {
    super()
    if (new.target === KroSvgPath) this._Init(cmds, id)
  }

  override _Init(cmds: any, id: any): void {
    super._Init(id, 'path')
    if (Array.isArray(cmds)) this.setCommands(cmds)
    else this.setCmds(cmds)
  }

  getCmds(): string | undefined {
    return this._sCmds
  }

  /** Without commands the figure stays as it was. */
  setCmds(cmds: string | undefined): void {
    this._sCmds = cmds
    if (cmds) this._write('d', cmds)
  }

  getCommands(): PathCommands | undefined {
    return KroPathUtils.createPathArray(this._sCmds)
  }

  setCommands(commands: PathCommands | undefined): void {
    this.setCmds(commands && KroPathUtils.getPathString(commands))
  }
}
KroObj.createSubclass(KroSvgPath, KroSvgShape, 'KroSvgPath')

export class KroSvgPolygon extends KroSvgShape implements PlatformPolygon {
  declare _arPoints: number[]

  constructor(points?: number[], id?: string) {
    super()
    if (new.target === KroSvgPolygon) this._Init(points, id)
  }

  override _Init(points: any, id: any, name: 'polygon' | 'polyline' = 'polygon'): void {
    super._Init(id, name)
    this.setPoints(points ?? [])
  }

  getPoints(): number[] {
    return this._arPoints
  }

  setPoints(points: number[]): void {
    this._arPoints = points
    this._write('points', KroSvgShapeUtils.convertPointsArray(points))
  }
}
KroObj.createSubclass(KroSvgPolygon, KroSvgShape, 'KroSvgPolygon')

export class KroSvgPolyline extends KroSvgPolygon {
  constructor(points?: number[], id?: string) {
    super()
    if (new.target === KroSvgPolyline) this._Init(points, id, 'polyline')
  }
}
KroObj.createSubclass(KroSvgPolyline, KroSvgPolygon, 'KroSvgPolyline')

export class KroSvgArc extends KroSvgShape implements PlatformArc {
  declare _cx: number
  declare _cy: number
  declare _rx: number
  declare _ry: number
  /** In degrees, anticlockwise. */
  declare _sa: number
  declare _ae: number
  declare _ct: ArcClosure

  constructor(...args: ArcArgs) {
    super()
    if (new.target === KroSvgArc) this._Init(...args)
  }

  override _Init(...[cx, cy, rx, ry, start, extent, closure, id]: ArcArgs): void {
    super._Init(id, 'path')
    this._cx = cx!
    this._cy = cy!
    this._rx = rx!
    this._ry = Number.isFinite(ry) ? ry! : rx!
    this._sa = start || 0
    this._ae = drawableExtent(extent)
    this._ct = closure ?? 'OPEN'
    this._draw()
  }

  getCx(): number {
    return this._cx
  }

  setCx(cx: number): void {
    this._change({ _cx: cx })
  }

  getCy(): number {
    return this._cy
  }

  setCy(cy: number): void {
    this._change({ _cy: cy })
  }

  getRx(): number {
    return this._rx
  }

  setRx(rx: number): void {
    this._change({ _rx: rx })
  }

  getRy(): number {
    return this._ry
  }

  setRy(ry: number): void {
    this._change({ _ry: ry })
  }

  getAngleStart(): number {
    return this._sa
  }

  setAngleStart(degrees: number | undefined): void {
    this._change({ _sa: degrees || 0 })
  }

  getAngleExtent(): number {
    return this._ae
  }

  setAngleExtent(degrees: number | undefined): void {
    this._change({ _ae: drawableExtent(degrees) })
  }

  setArc(start: number | undefined, extent: number | undefined): void {
    this._change({ _sa: start || 0, _ae: drawableExtent(extent) })
  }

  getClosure(): ArcClosure {
    return this._ct
  }

  setClosure(closure: ArcClosure): void {
    this._change({ _ct: closure })
  }

  _change(values: Partial<Pick<KroSvgArc, '_cx' | '_cy' | '_rx' | '_ry' | '_sa' | '_ae' | '_ct'>>): void {
    const hasChanged = Object.entries(values).some(([name, value]) => this[name as '_cx'] !== value)
    Object.assign(this, values)
    if (hasChanged) this._draw()
  }

  /** An open arc loses its fill. */
  _draw(): void {
    const { _cx, _cy, _rx, _ry, _ae } = this
    const start = KroMath.degreesToRads(this._sa)
    const end = start + KroMath.degreesToRads(_ae)
    const [x1, y1, x2, y2] = [start, end].flatMap(angle => [
      _cx + _rx * Math.cos(angle),
      _cy - _ry * Math.sin(angle),
    ])
    const flags = `${Math.abs(_ae) > 180 ? 1 : 0},${_ae > 0 ? 0 : 1}`
    let d = `M ${x1} ${y1} A ${_rx},${_ry} 0 ${flags} ${x2},${y2}`
    if (this._ct === 'CHORD') d += ' z'
    if (this._ct === 'PIE') d += ` L ${_cx},${_cy} z`
    if (this._ct === 'OPEN') this.setFill(undefined)
    this._write('d', d)
  }
}
KroObj.createSubclass(KroSvgArc, KroSvgShape, 'KroSvgArc')

/** The ends of one arc cannot meet. */
function drawableExtent(degrees: number | undefined): number {
  return degrees === 360 ? 359.99 : degrees || 0
}
