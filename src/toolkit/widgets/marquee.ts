import { KroObj } from '../core/obj.ts'
import type { KroContainer } from '../display/container.ts'
import type { KroContext } from '../display/context.ts'
import { KroRect } from '../display/shapes.ts'
import { KroSolidStroke } from '../draw/strokes.ts'
import { KroPoint, KroRectangle } from '../draw/values.ts'
import type { LogicalObject } from '../interaction/logical-object.ts'

/**
 * Draws a rubber band while the mouse is dragged across an area of a component. The event manager passes it every
 * press, move and release, with the position on the stage. Subclasses define what happens with the final band.
 */
export class KroMarqueeHandler extends KroObj {
  /** The band follows the pointer in both directions, or is always as high or as wide as the area. */
  static readonly PANEL_BEHAVIOR_BOTH = 0
  static readonly PANEL_BEHAVIOR_HORIZ = 1
  static readonly PANEL_BEHAVIOR_VERT = 2

  declare _context: KroContext
  declare _rootDisplayable: KroContainer
  declare _panelBehavior: number
  declare _isEnabled: boolean
  declare m_iBandWidth: number
  declare m_iBandColor: string
  /** The area in which a band can be drawn. */
  declare x: number
  declare y: number
  declare m_w: number
  declare m_h: number
  /** The pointer, and the position where it was pressed, relative to the area. */
  declare m_mouseX: number
  declare m_mouseY: number
  declare m_bMouseDown: boolean
  declare _start: KroPoint
  /** The band, relative to the area. */
  declare _coords: KroRectangle
  declare _panel: KroRect

  constructor(
    context?: KroContext,
    rootDisplayable?: KroContainer,
    bounds?: KroRectangle,
    panelBehavior?: number,
  ) {
    super()
    if (new.target === KroMarqueeHandler) this.Init(context!, rootDisplayable!, bounds!, panelBehavior)
  }

  Init(
    context: KroContext,
    rootDisplayable: KroContainer,
    bounds: KroRectangle,
    panelBehavior: number = KroMarqueeHandler.PANEL_BEHAVIOR_BOTH,
  ): void {
    this._context = context
    this._rootDisplayable = rootDisplayable
    this._panelBehavior = panelBehavior
    this._isEnabled = true
    this.m_iBandWidth = 1
    this.m_iBandColor = '#c0c0c0'
    this.x = bounds.x
    this.y = bounds.y
    this.m_w = bounds.w
    this.m_h = bounds.h
    this.m_mouseX = 0
    this.m_mouseY = 0
    this.m_bMouseDown = false
    this._start = new KroPoint()
    this._coords = new KroRectangle()
    this.InitMarqueePanel()
  }

  InitMarqueePanel(): void {
    this._panel = new KroRect(this._context, 0, 0, 0, 0)
    this._panel.setStroke(new KroSolidStroke(this.m_iBandColor, 1, this.m_iBandWidth))
    this._panel.setMouseEnabled(false)
    this._panel.setVisible(false)
    this._rootDisplayable.addChild(this._panel)
  }

  isMarqueeEnabled(): boolean {
    return this._isEnabled
  }

  enableMarquee(enabled: boolean): void {
    this._isEnabled = enabled
  }

  isMarqueeHappening(): boolean {
    return this.m_bMouseDown
  }

  isInBounds(_target?: LogicalObject): boolean {
    return new KroRectangle(0, 0, this.m_w, this.m_h).containsPoint(this.m_mouseX, this.m_mouseY)
  }

  cancelMarqueeZoom(): void {
    this.removeCursor()
    this.m_bMouseDown = false
    this._panel.setVisible(false)
  }

  /** Returns whether the press starts a band. */
  processDragStart(relPos: KroPoint, startObj?: LogicalObject): boolean {
    this._recordPointer(relPos)
    if (!this._isEnabled || !this.isInBounds(startObj)) return false
    this.m_bMouseDown = true
    this._start = new KroPoint(this.m_mouseX, this.m_mouseY)
    return true
  }

  processDragMove(relPos: KroPoint): boolean {
    this._recordPointer(relPos)
    return this._isEnabled && this.handleMarqueeMove()
  }

  handleMarqueeMove(): boolean {
    this.updateCursor()
    if (!this.m_bMouseDown) return false
    this.calcMarqueeCoords()
    const { x, y, w, h } = this._coords
    this._panel.setRect(new KroRectangle(this.x + x, this.y + y, w, h))
    this._panel.setVisible(true)
    return true
  }

  processDragEnd(relPos: KroPoint): void {
    this._recordPointer(relPos)
    if (!this.m_bMouseDown) return
    this.m_bMouseDown = false
    if (this._isEnabled) this.handleMarqueeEnd()
  }

  handleMarqueeEnd(): void {
    this.removeCursor()
    this.calcMarqueeCoords()
    this.HandleMarqueeDone()
  }

  /** Called with the final band. Subclasses act on it, and hide it with `cancelMarqueeZoom`. */
  HandleMarqueeDone(): void {}

  calcMarqueeCoords(): void {
    const { _start: start, m_w: w, m_h: h } = this
    const x = Math.max(0, Math.min(this.m_mouseX, w))
    const y = Math.max(0, Math.min(this.m_mouseY, h))
    const coords = new KroRectangle(0, 0, w, h)
    if (this._panelBehavior !== KroMarqueeHandler.PANEL_BEHAVIOR_VERT) {
      coords.x = Math.min(start.x, x - 1)
      coords.w = Math.abs(x - start.x)
    }
    if (this._panelBehavior !== KroMarqueeHandler.PANEL_BEHAVIOR_HORIZ) {
      coords.y = Math.min(start.y, y - 1)
      coords.h = Math.abs(y - start.y)
    }
    this._coords = coords
  }

  updateCursor(): void {}

  removeCursor(): void {}

  _recordPointer({ x, y }: KroPoint): void {
    this.m_mouseX = x - this.x
    this.m_mouseY = y - this.y
  }
}
KroObj.createSubclass(KroMarqueeHandler, KroObj, 'KroMarqueeHandler')

/** A marquee that zooms in, or out while the shift key is down. */
export class KroMarqueeZoomHandler extends KroMarqueeHandler {
  static readonly ZOOM_OFF = 0
  static readonly ZOOM_ON = 1
  /** On while the control key is down. The owner calls `enableMarquee` when that changes. */
  static readonly ZOOM_AUTO = 2

  declare m_bZoomIn: boolean

  constructor(
    context?: KroContext,
    rootDisplayable?: KroContainer,
    bounds?: KroRectangle,
    zoomMode?: number,
    panelBehavior?: number,
  ) {
    super()
    if (new.target === KroMarqueeZoomHandler) {
      this.InitZoom(context!, rootDisplayable!, bounds!, zoomMode, panelBehavior)
    }
  }

  InitZoom(
    context: KroContext,
    rootDisplayable: KroContainer,
    bounds: KroRectangle,
    zoomMode: number = KroMarqueeZoomHandler.ZOOM_ON,
    panelBehavior?: number,
  ): void {
    this.Init(context, rootDisplayable, bounds, panelBehavior)
    this.m_bZoomIn = true
    this.enableMarquee(zoomMode === KroMarqueeZoomHandler.ZOOM_ON)
    if (this.isMarqueeEnabled()) this.updateCursor()
  }

  processShiftZoom(isKeyDown: boolean): void {
    if (this.m_bZoomIn !== isKeyDown) return
    this.m_bZoomIn = !isKeyDown
    this.updateCursor()
  }
}
KroObj.createSubclass(KroMarqueeZoomHandler, KroMarqueeHandler, 'KroMarqueeZoomHandler')
