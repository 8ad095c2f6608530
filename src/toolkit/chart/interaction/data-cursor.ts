import {
  KroContainer,
  type KroContext,
  KroFont,
  KroGeomUtils,
  KroObj,
  type KroPoint,
  KroRect,
  KroRectangle,
  KroSolidFill,
  KroSolidStroke,
  KroTextArea,
  KroTextUtils,
} from '#toolkit'

const LINE_WIDTH = 2
const BORDER_WIDTH = 2
const TEXT_PADDING = 2
/** How far the box extends beyond the plot area. */
const OVERHANG = 15
/** The minimum distance between the box and the edge of the chart. */
const MARGIN = 5

/**
 * Marks a position in the plot area by a line from edge to edge, with a text box at its end. Coordinates are those of
 * its parent. It ignores mouse and touch.
 */
export abstract class KroDataCursor extends KroContainer {
  /** The line jumps from item to item. */
  static readonly BEHAVIOR_SNAP = 'SNAP'
  /** The line follows the pointer. */
  static readonly BEHAVIOR_SMOOTH = 'SMOOTH'

  declare _behavior: string
  /** The plot area. */
  declare _bounds: KroRectangle
  /** The area that the box has to stay in. It starts at 0, 0. */
  declare _dataCursorBounds: KroRectangle
  declare _currentPoint: KroPoint
  declare _tooltipText: string
  declare _borderColor: string

  declare _line: KroRect
  declare _box: KroRect
  declare _text: KroTextArea

  override Init(context: KroContext): void {
    super.Init(context, 'dc')
    this._behavior = KroDataCursor.BEHAVIOR_SNAP
    this._dataCursorBounds = new KroRectangle(0, 0, 1000, 1000)
    this.setMouseEnabled(false)

    this._line = new KroRect(context)
    this._line.setFill(new KroSolidFill('black'))
    this._box = new KroRect(context)
    this._box.setFill(new KroSolidFill('#ffffff'))
    this._text = new KroTextArea(context, 0, 0)
    KroTextUtils.applyFont(this._text, FONT)
    this._text.alignMiddle()
    for (const part of [this._line, this._box, this._text]) this.addChild(part)
  }

  getBehavior(): string {
    return this._behavior
  }

  setBehavior(behavior: string): void {
    this._behavior = behavior
  }

  setBounds(bounds: KroRectangle): void {
    this._bounds = bounds
  }

  setDataCursorBounds(bounds: KroRectangle): void {
    this._dataCursorBounds = bounds
  }

  setCurrentPoint(point: KroPoint): void {
    this._currentPoint = point
  }

  setText(text: string): void {
    this._tooltipText = text
  }

  setBorderColor(color: string): void {
    this._borderColor = color
  }

  getCursorLineBounds(): KroRectangle {
    return new KroRectangle(
      this._line.getX(),
      this._line.getY(),
      this._line.getWidth(),
      this._line.getHeight(),
    )
  }

  /** Applies the text, the colour and the position that have been set. */
  Render(): void {
    const frame = 2 * TEXT_PADDING + BORDER_WIDTH
    // Long names wrap.
    this._text.setMaxWidth(this._dataCursorBounds.w - 2 * MARGIN - BORDER_WIDTH - frame)
    this._text.setText(this._tooltipText)
    const { w, h } = this._text.getDimensions() ?? new KroRectangle()
    const box = this._fitInBounds(this._placeBox(w + frame, h + frame))
    this._box.setRect(box)
    this._box.setStroke(new KroSolidStroke(this._borderColor, 1, BORDER_WIDTH))
    this._text.setX(box.x + box.w / 2)
    this._text.setY(box.y + FONT.getSize() + TEXT_PADDING + BORDER_WIDTH / 2)
    this._line.setRect(this._placeLine(box))
  }

  abstract _placeBox(width: number, height: number): KroRectangle
  abstract _placeLine(box: KroRectangle): KroRectangle

  /** Keeps the box and its border away from the edges of the chart. */
  _fitInBounds(box: KroRectangle): KroRectangle {
    const outline = KroGeomUtils.getPaddedRectangle(box, BORDER_WIDTH / 2)
    const { offsetX, offsetY } = KroGeomUtils.GetOffsetValues(outline, this._dataCursorBounds, MARGIN)
    return new KroRectangle(box.x + offsetX, box.y + offsetY, box.w, box.h)
  }
}
KroObj.createSubclass(KroDataCursor, KroContainer, 'KroDataCursor')

const FONT = new KroFont()

/** The cursor of charts with vertical values. Its box extends beyond the top of the plot area. */
export class KroDataCursorVertical extends KroDataCursor {
  constructor(context?: KroContext) {
    super()
    if (new.target === KroDataCursorVertical) this.Init(context!)
  }

  _placeBox(width: number, height: number): KroRectangle {
    const top = this._bounds.y - OVERHANG + 1
    return new KroRectangle(this._currentPoint.x - width / 2, top, width, height)
  }

  _placeLine(box: KroRectangle): KroRectangle {
    const top = box.y + box.h + 1
    const length = Math.max(0, this._bounds.y + this._bounds.h - top)
    return new KroRectangle(this._currentPoint.x - LINE_WIDTH / 2, top, LINE_WIDTH, length)
  }
}
KroObj.createSubclass(KroDataCursorVertical, KroDataCursor, 'KroDataCursorVertical')

/** The cursor of horizontal bars. Its box extends beyond the right edge of the plot area. */
export class KroDataCursorHorizontal extends KroDataCursor {
  constructor(context?: KroContext) {
    super()
    if (new.target === KroDataCursorHorizontal) this.Init(context!)
  }

  _placeBox(width: number, height: number): KroRectangle {
    const left = this._bounds.x + this._bounds.w - width + OVERHANG
    return new KroRectangle(left, this._currentPoint.y - height / 2, width, height)
  }

  _placeLine(box: KroRectangle): KroRectangle {
    const length = Math.max(0, box.x - 1 - this._bounds.x)
    return new KroRectangle(this._bounds.x, this._currentPoint.y - LINE_WIDTH / 2, length, LINE_WIDTH)
  }
}
KroObj.createSubclass(KroDataCursorHorizontal, KroDataCursor, 'KroDataCursorHorizontal')
