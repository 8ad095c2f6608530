import { type ArcArgs, KroFigures, KroObj, type PathCommands } from '#toolkit'
import { KroCanvasDrawUtils, sharpenerFor } from './draw-utils.ts'
import { KroCanvasShape } from './shape.ts'

/** Most drawings are made of many of these; the surface is quicker with them than with outlines. */
export class KroCanvasRect extends KroFigures.rect(KroCanvasShape) {
  constructor(x?: number, y?: number, w?: number, h?: number, id?: string) {
    super()
    if (new.target === KroCanvasRect) this._Init(x, y, w, h, id)
  }

  override _createOutline(): Path2D {
    const outline = new Path2D()
    const [x, y, w, h] = [this.getX(), this.getY(), this.getWidth(), this.getHeight()]
    KroCanvasDrawUtils.drawRect(outline, x, y, w, h, this.getRx() ?? this.getRy(), this.getRy())
    return outline
  }

  /** One that ends before it begins draws nothing. */
  override RenderSelf(surface: CanvasRenderingContext2D): void {
    if (this.getWidth() >= 0 && this.getHeight() >= 0) super.RenderSelf(surface)
  }

  _isRounded(): boolean {
    return !!(this.getRx() || this.getRy())
  }

  override _fillFigure(surface: CanvasRenderingContext2D): void {
    if (this._isRounded()) super._fillFigure(surface)
    else surface.fillRect(this.getX(), this.getY(), this.getWidth(), this.getHeight())
  }

  /** Square corners are sharp. */
  override _strokeFigure(surface: CanvasRenderingContext2D): void {
    if (this._isRounded()) {
      super._strokeFigure(surface)
      return
    }
    const sharpen = sharpenerFor(surface, this._pixelHinting)
    const [left, top] = [sharpen(this.getX(), 'x'), sharpen(this.getY(), 'y')]
    const right = sharpen(this.getX() + this.getWidth(), 'x')
    const bottom = sharpen(this.getY() + this.getHeight(), 'y')
    surface.strokeRect(left, top, right - left, bottom - top)
  }
}
KroObj.createSubclass(KroCanvasRect, KroCanvasShape, 'KroCanvasRect')

export class KroCanvasCircle extends KroFigures.circle(KroCanvasShape) {
  constructor(cx?: number, cy?: number, r?: number, id?: string) {
    super()
    if (new.target === KroCanvasCircle) this._Init(cx, cy, r, id)
  }

  override _createOutline(): Path2D {
    const outline = new Path2D()
    KroCanvasDrawUtils.drawEllipse(outline, this.getCx(), this.getCy(), this.getRadius()!)
    return outline
  }

  override _fillFigure(surface: CanvasRenderingContext2D): void {
    surface.beginPath()
    KroCanvasDrawUtils.drawEllipse(surface, this.getCx(), this.getCy(), this.getRadius()!)
    surface.fill()
  }
}
KroObj.createSubclass(KroCanvasCircle, KroCanvasShape, 'KroCanvasCircle')

export class KroCanvasOval extends KroFigures.oval(KroCanvasShape) {
  constructor(cx?: number, cy?: number, rx?: number, ry?: number, id?: string) {
    super()
    if (new.target === KroCanvasOval) this._Init(cx, cy, rx, ry, id)
  }

  override _createOutline(): Path2D {
    const outline = new Path2D()
    KroCanvasDrawUtils.drawEllipse(outline, this.getCx(), this.getCy(), this.getRx(), this.getRy())
    return outline
  }
}
KroObj.createSubclass(KroCanvasOval, KroCanvasShape, 'KroCanvasOval')

export class KroCanvasImage extends KroFigures.image(KroCanvasShape) {
  constructor(src?: string, x?: number, y?: number, w?: number, h?: number, id?: string) {
    super()
    if (new.target === KroCanvasImage) this._Init(src, x, y, w, h, id)
  }

  /** A picture has neither fill nor stroke. */
  override RenderSelf(surface: CanvasRenderingContext2D): void {
    this._paintPicture(surface, this.getX(), this.getY(), this.getWidth(), this.getHeight())
  }
}
KroObj.createSubclass(KroCanvasImage, KroCanvasShape, 'KroCanvasImage')

export class KroCanvasLine extends KroFigures.line(KroCanvasShape) {
  constructor(x1?: number, y1?: number, x2?: number, y2?: number, id?: string) {
    super()
    if (new.target === KroCanvasLine) this._Init(x1, y1, x2, y2, id)
  }

  override setHollow(): void {
    this._bHollow = !this._bHollow
  }

  /** A hollow line, which runs from left to right in a legend, is an outlined square. */
  override RenderSelf(surface: CanvasRenderingContext2D): void {
    if (!KroCanvasDrawUtils.applyStroke(surface, this._stroke, this)) return
    const [x1, y1, x2, y2] = [this.getX1(), this.getY1(), this.getX2(), this.getY2()]
    if (this._bHollow) {
      const size = x2 - x1
      surface.lineWidth = 1
      surface.setLineDash([])
      surface.strokeRect(x1 + 0.5, y1 - size / 2 + 0.5, size, size)
    } else {
      surface.beginPath()
      KroCanvasDrawUtils.drawLine(surface, x1, y1, x2, y2, sharpenerFor(surface, this._pixelHinting))
      surface.stroke()
    }
  }
}
KroObj.createSubclass(KroCanvasLine, KroCanvasShape, 'KroCanvasLine')

export class KroCanvasPath extends KroFigures.path(KroCanvasShape) {
  constructor(cmds?: string | PathCommands, id?: string) {
    super()
    if (new.target === KroCanvasPath) this._Init(cmds, id)
  }
}
KroObj.createSubclass(KroCanvasPath, KroCanvasShape, 'KroCanvasPath')

export class KroCanvasPolygon extends KroFigures.polygon(KroCanvasShape) {
  constructor(points?: number[], id?: string) {
    super()
    if (new.target === KroCanvasPolygon) this._Init(points, id)
  }

  override _createOutline(): Path2D {
    const outline = new Path2D()
    KroCanvasDrawUtils.drawPolygon(outline, this.getPoints())
    return outline
  }
}
KroObj.createSubclass(KroCanvasPolygon, KroCanvasShape, 'KroCanvasPolygon')

export class KroCanvasPolyline extends KroFigures.polygon(KroCanvasShape) {
  constructor(points?: number[], id?: string) {
    super()
    if (new.target === KroCanvasPolyline) this._Init(points, id)
  }

  override _createOutline(): Path2D {
    const outline = new Path2D()
    KroCanvasDrawUtils.drawPolyline(outline, this.getPoints())
    return outline
  }
}
KroObj.createSubclass(KroCanvasPolyline, KroCanvasShape, 'KroCanvasPolyline')

export class KroCanvasArc extends KroFigures.arc(KroCanvasShape) {
  constructor(...args: ArcArgs) {
    super()
    if (new.target === KroCanvasArc) this._Init(...args)
  }
}
KroObj.createSubclass(KroCanvasArc, KroCanvasShape, 'KroCanvasArc')
