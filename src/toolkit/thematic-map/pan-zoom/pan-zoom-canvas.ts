import {
  KroAgent,
  type KroContext,
  KroFollowMouse,
  type KroMouseEvent,
  KroObj,
  KroPanEvent,
  type KroPoint,
  KroZoomEvent,
  type PagePoint,
} from '#toolkit'
import { PanZoomPane } from './pan-zoom-pane.ts'

/** How far the mouse may move during a click, in pixels. */
const SLOP = 3

/**
 * A pane that the user moves and zooms with the mouse and its wheel. Event managers and keyboard handlers call its
 * methods for touches and keys.
 */
export class KroPanZoomCanvas extends PanZoomPane {
  /** In pixels, for each press of a key. */
  static readonly DEFAULT_PAN_INCREMENT = 15
  /** The share by which the content is enlarged with each press of a key and each notch of the wheel. */
  static readonly DEFAULT_ZOOM_INCREMENT = 0.2
  /** The delta of one notch of the wheel. */
  static readonly #NOTCH = 3

  /** Where the mouse button went down, and where the mouse was last. */
  declare _pressed: KroPoint
  declare _last: KroPoint
  /** Whether the mouse has dragged since then. */
  declare _hasDragged: boolean
  declare _stopFollowing: (() => void) | undefined
  declare _bPanning: boolean
  declare _bZooming: boolean

  constructor(context?: KroContext, width?: number, height?: number) {
    super()
    if (new.target === KroPanZoomCanvas) this.Init(context!, width, height)
  }

  override Init(context: KroContext, width?: number, height?: number): void {
    super.Init(context, width, height)
    this._hasDragged = false
    this._bPanning = false
    this._bZooming = false
    this.addEventListener('mousedown', this.HandleMouseDown, false, this)
    this.addEventListener('click', this.HandleClick, true, this)
    const wheel = KroAgent.getAgent().isGecko() ? 'DOMMouseScroll' : 'mousewheel'
    this.addEventListener(wheel, this.HandleMouseWheel, false, this)
  }

  /** Follows the mouse, also outside of the pane. */
  HandleMouseDown(event: KroMouseEvent): void {
    if (event.button !== 0) return
    this._hasDragged = false
    this._pressed = this.GetRelativeMousePosition(event)
    this._last = this._pressed
    this._stopFollowing?.()
    this._stopFollowing = KroFollowMouse(
      move => this.HandleMouseMove(move),
      () => this.HandleMouseUp(),
    )
  }

  /** Moves the content or, with the control key, zooms it by the vertical movement. */
  HandleMouseMove(event: MouseEvent): void {
    const { _pressed, _last } = this
    const point = this.GetRelativeMousePosition(event)
    this._hasDragged ||= Math.hypot(point.x - _pressed.x, point.y - _pressed.y) > SLOP
    if (!this._hasDragged) return
    this._last = point
    if (event.ctrlKey || event.metaKey) {
      this._beginZoom()
      this._zoomAt(1 + (_last.y - point.y) / 100, _pressed)
    } else this.handleTouchPanMove(point.x - _last.x, point.y - _last.y)
  }

  HandleMouseUp(): void {
    this.handleTouchPanEnd()
    this.handleTouchZoomEnd()
  }

  /** The click event at the end of a drag is not passed on. */
  HandleClick(event: KroMouseEvent): void {
    if (this._hasDragged) event.stopPropagation()
    this._hasDragged = false
  }

  /** If the content cannot be zoomed, the page scrolls. */
  HandleMouseWheel(event: KroMouseEvent & { wheelDelta?: number }): void {
    if (!this.isZoomingEnabled()) return
    event.stopPropagation()
    const away = KroAgent.getAgent().isGecko() ? -1 : 1
    const notches = (away * (event.wheelDelta ?? 0)) / KroPanZoomCanvas.#NOTCH
    const factor = (1 + KroPanZoomCanvas.DEFAULT_ZOOM_INCREMENT) ** notches
    this._zoomAt(factor, this.GetRelativeMousePosition(event))
  }

  /** Content that cannot be moved is zoomed about the centre. */
  _zoomAt(factor: number, { x, y }: KroPoint): void {
    if (this.isPanningEnabled()) this.zoomBy(factor, x, y)
    else this.zoomBy(factor)
  }

  GetRelativeMousePosition(pointer: PagePoint): KroPoint {
    return this.stageToLocal(this.getContext().getPointerPosition(pointer))
  }

  handleTouchPanMove(dx: number, dy: number): void {
    if (!this._bPanning) {
      this._bPanning = true
      this.FireListener(new KroPanEvent(KroPanEvent.SUBTYPE_DRAG_PAN_BEGIN))
    }
    this.panBy(dx, dy)
  }

  handleTouchPanEnd(): void {
    if (!this._bPanning) return
    this._bPanning = false
    this.FireListener(new KroPanEvent(KroPanEvent.SUBTYPE_DRAG_PAN_END))
  }

  /** Whether a zoom gesture is in progress, so that more steps may follow. */
  isZooming(): boolean {
    return this._bZooming
  }

  /**
   * A negative delta means that the fingers move together. The point between them, in page coordinates, stays in place.
   */
  handleTouchZoomMove(delta: number, middle?: PagePoint): void {
    this._beginZoom()
    if (middle) this._zoomAt(1 + delta / 10, this.GetRelativeMousePosition(middle))
    else this.zoomBy(1 + delta / 10)
  }

  _beginZoom(): void {
    if (this._bZooming) return
    this._bZooming = true
    this.FireListener(new KroZoomEvent(KroZoomEvent.SUBTYPE_DRAG_ZOOM_BEGIN))
  }

  handleTouchZoomEnd(): void {
    if (!this._bZooming) return
    this._bZooming = false
    this.FireListener(new KroZoomEvent(KroZoomEvent.SUBTYPE_DRAG_ZOOM_END))
  }

  override destroy(): void {
    this._stopFollowing?.()
    super.destroy()
  }
}
KroObj.createSubclass(KroPanZoomCanvas, PanZoomPane, 'KroPanZoomCanvas')
