import { type ArcArgs, KroFigures, KroObj, type PathCommands } from '#toolkit'
import { KroCanvasDrawUtils } from './draw-utils.ts'
import { joinPoints } from './outlines.ts'
import { KroCanvasShape } from './shape.ts'
import { sharpBox } from './sharpness.ts'

/** Most drawings contain many rectangles. Those with square corners are painted without an outline, which is faster. */
export class KroCanvasRect extends KroFigures.rect(KroCanvasShape) {
  constructor(x?: number, y?: number, w?: number, h?: number, id?: string) {
    super()
    if (new.target === KroCanvasRect) this._Init(x, y, w, h, id)
  }

  override _createOutline(): Path2D {
    const outline = new Path2D()
    const [x, y, w, h] = [this.getX(), this.getY(), this.getWidth(), this.getHeight()]
    KroCanvasDrawUtils.drawRoundRect(outline, x, y, w, h, this.getRx() ?? this.getRy(), this.getRy())
    return outline
  }

  /** A rectangle with a negative width or height is not drawn. */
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

  /** The outline is sharp if the corners are square. */
  override _strokeFigure(surface: CanvasRenderingContext2D): void {
    if (this._isRounded()) {
      super._strokeFigure(surface)
      return
    }
    const [x, y, w, h] = [this.getX(), this.getY(), this.getWidth(), this.getHeight()]
    const [left, top, width, height] = sharpBox(surface, x, y, w, h, this._pixelHinting)
    surface.strokeRect(left, top, width, height)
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
    // With a height of 0, `drawEllipse` would draw a circle.
    if (this.getRy() !== 0) {
      KroCanvasDrawUtils.drawEllipse(outline, this.getCx(), this.getCy(), this.getRx(), this.getRy())
    }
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

  /** A hollow line is drawn as an outlined square. It only occurs in legends, where lines run from left to right. */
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
      KroCanvasDrawUtils.drawLine(surface, x1, y1, x2, y2, undefined, this._pixelHinting)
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
    joinPoints(outline, this.getPoints())
    return outline
  }
}
KroObj.createSubclass(KroCanvasPolyline, KroCanvasShape, 'KroCanvasPolyline')

export class KroCanvasArc extends KroFigures.arc(KroCanvasShape) {
  constructor(...args: ArcArgs) {
    super()
    if (new.target === KroCanvasArc) this._Init(...args)
  }

  override _createOutline(): Path2D {
    const outline = new Path2D()
    const [cx, cy, rx, ry] = [this.getCx(), this.getCy(), this.getRx(), this.getRy()]
    const [start, extent, closure] = [this.getAngleStart(), this.getAngleExtent(), this.getClosure()]
    KroCanvasDrawUtils.drawArc(outline, cx, cy, rx, ry, start, extent, closure)
    if (closure !== 'OPEN') outline.closePath()
    return outline
  }
}
KroObj.createSubclass(KroCanvasArc, KroCanvasShape, 'KroCanvasArc')
