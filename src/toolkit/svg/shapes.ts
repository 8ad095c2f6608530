import {
  type ArcArgs,
  type KroCSSStyle,
  KroFigures,
  KroObj,
  KroPlatformObject,
  KroPolygonUtils,
  KroRectangle,
  type PathCommands,
} from '#toolkit'
import { cssColor, linkElement, setAttribute, setAttributes } from './elements.ts'
import { KroSvgShape } from './shape.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

export class KroSvgRect extends KroFigures.rect(KroSvgShape) {
  constructor(x?: number, y?: number, w?: number, h?: number, id?: string) {
    super()
    if (new.target === KroSvgRect) this._Init(x, y, w, h, id)
  }

  /** Also applies the box of the style. A fill or stroke that is set later overrides it. */
  override setCSSStyle(style: KroCSSStyle | undefined): void {
    super.setCSSStyle(style)
    if (!style) return
    const [fill, stroke, width, radius] = BOX_STYLES.map(name => style.getStyle(name))
    if (fill) this._write('fill', cssColor(fill))
    if (stroke) this._write('stroke', cssColor(stroke))
    if (width) this._write('stroke-width', width)
    const [rx, ry] = radius?.trim().split(' ') ?? []
    if (rx) this._set('rx', rx)
    if (ry) this._set('ry', ry)
  }
}
KroObj.createSubclass(KroSvgRect, KroSvgShape, 'KroSvgRect')

const BOX_STYLES = ['background-color', 'border-color', 'border-width', 'border-radius']

export class KroSvgCircle extends KroFigures.circle(KroSvgShape) {
  constructor(cx?: number, cy?: number, r?: number, id?: string) {
    super()
    if (new.target === KroSvgCircle) this._Init(cx, cy, r, id)
  }
}
KroObj.createSubclass(KroSvgCircle, KroSvgShape, 'KroSvgCircle')

export class KroSvgOval extends KroFigures.oval(KroSvgShape) {
  constructor(cx?: number, cy?: number, rx?: number, ry?: number, id?: string) {
    super()
    if (new.target === KroSvgOval) this._Init(cx, cy, rx, ry, id)
  }
}
KroObj.createSubclass(KroSvgOval, KroSvgShape, 'KroSvgOval')

export class KroSvgImage extends KroFigures.image(KroSvgShape) {
  constructor(src?: string, x?: number, y?: number, w?: number, h?: number, id?: string) {
    super()
    if (new.target === KroSvgImage) this._Init(src, x, y, w, h, id)
  }

  override _Init(...args: any[]): void {
    super._Init(...args)
    this._set('preserveAspectRatio', 'none')
  }

  /** An image that the browser cannot measure has the size that was set. */
  override getDimensions(): KroRectangle {
    const box = super.getDimensions()
    if (box.w && box.h) return box
    return new KroRectangle(box.x, box.y, this.getWidth(), this.getHeight())
  }
}
KroObj.createSubclass(KroSvgImage, KroSvgShape, 'KroSvgImage')

export class KroSvgLine extends KroFigures.line(KroSvgShape) {
  /** The element of the line while a square replaces it. */
  declare _origElem: SVGGraphicsElement | undefined

  constructor(x1?: number, y1?: number, x2?: number, y2?: number, id?: string) {
    super()
    if (new.target === KroSvgLine) this._Init(x1, y1, x2, y2, id)
  }

  /** Toggles between the line and an outlined square. For legends, whose lines run from left to right. */
  override setHollow(): void {
    const shown = this._elem
    this._elem = this._origElem ?? this._createSquare()
    this._origElem = this._origElem ? undefined : shown
    this._bHollow = !this._bHollow
    shown.replaceWith(this._elem)
    if (this._childGroupElem) return
    this._handOver(shown, this._elem, this.GetAttributesTransferableToGroup())
  }

  /** Keeps the line up to date while the square replaces it. */
  override _set(name: string, value: any): void {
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
      'fill-opacity': KroPlatformObject.HOLLOW_ALPHA,
      'shape-rendering': 'crispEdges',
    })
    return square
  }
}
KroObj.createSubclass(KroSvgLine, KroSvgShape, 'KroSvgLine')

export class KroSvgPath extends KroFigures.path(KroSvgShape) {
  constructor(cmds?: string | PathCommands, id?: string) {
    super()
    if (new.target === KroSvgPath) this._Init(cmds, id)
  }
}
KroObj.createSubclass(KroSvgPath, KroSvgShape, 'KroSvgPath')

export class KroSvgPolygon extends KroFigures.polygon(KroSvgShape) {
  constructor(points?: number[], id?: string) {
    super()
    if (new.target === KroSvgPolygon) this._Init(points, id)
  }

  override _set(name: string, value: any): void {
    super._set(name, name === 'points' ? KroPolygonUtils.withoutGaps(value).join(' ') : value)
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

export class KroSvgArc extends KroFigures.arc(KroSvgShape) {
  constructor(...args: ArcArgs) {
    super()
    if (new.target === KroSvgArc) this._Init(...args)
  }
}
KroObj.createSubclass(KroSvgArc, KroSvgShape, 'KroSvgArc')
