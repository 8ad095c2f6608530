import { KroAgent } from '../../browser/agent.ts'
import { followMouse } from '../../browser/mouse-release.ts'
import { KroObj } from '../../core/obj.ts'
import { KroContainer } from '../../display/container.ts'
import { KroRect } from '../../display/shapes.ts'
import { KroSolidFill } from '../../draw/fills.ts'
import { KroRectangle } from '../../draw/values.ts'
import type { KroMouseEvent, KroTouch, KroTouchEvent } from '../../events/input-events.ts'
import type { TouchWidget } from '../../interaction/touch/claims.ts'
import { followFingers } from '../follow-fingers.ts'
import { gradientLook, type Look, wear } from './looks.ts'
import type { KroScrollbarThumb } from './thumb.ts'

/** Sizes along the bar: of the part to grab, and of the strip at the outer edge of the thumb. */
const SIZE_GRIPPY = 6
const SIZE_NAIL = 2
/** The size of the area that reacts to a finger. */
const TOUCH_WIDTH = 28
const TOUCH_HEIGHT = 25

type GripperLook = [nail: Look, grippy: Look]

/** Resizes the thumb of a scrollbar at one end. */
export class KroScrollbarGripper extends KroContainer implements TouchWidget {
  declare _thumb: KroScrollbarThumb
  declare _isAtEnd: boolean
  declare _container: KroRect
  declare _grippy: KroRect
  declare _touchArea: KroRect | undefined
  declare _looks: Record<'up' | 'touch' | 'down', GripperLook>

  constructor(thumb?: KroScrollbarThumb, isAtEnd?: boolean) {
    super()
    if (new.target === KroScrollbarGripper) this.Init(thumb, isAtEnd)
  }

  override Init(thumb: any, isAtEnd?: any): void {
    super.Init(thumb.getContext())
    this._thumb = thumb
    this._isAtEnd = isAtEnd
    const isHoriz = thumb.getScrollbar().isHorizontal()
    const look = (border: string, nail: [string, string], grippy: [string, string]): GripperLook => [
      gradientLook(border, nail, isHoriz ? 90 : 180),
      gradientLook(border, grippy, isHoriz ? 270 : 0),
    ]
    this._looks = {
      up: look('#097bf8', ['#1280f8', '#c1ddfc'], ['#0477f8', '#68befe']),
      touch: look('#c2cadb', ['#ffffff', '#c2cadb'], ['#ffffff', '#c2cadb']),
      down: look('#097bf8', ['#ffffff', '#bfdefd'], ['#3595fe', '#034ea0']),
    }
    this._container = new KroRect(this._context, 0, 0, 0, 0)
    this._container.setPixelHinting(true)
    const isTouchDevice = KroAgent.getAgent().isTouchDevice()
    if (isTouchDevice) {
      this._touchArea = new KroRect(this._context, 0, 0, TOUCH_WIDTH, TOUCH_HEIGHT)
      this._touchArea.setFill(new KroSolidFill('white', 0.001))
      this._container.addChild(this._touchArea)
    }
    this._grippy = new KroRect(this._context, 0, 0, 0, 0)
    this._grippy.setPixelHinting(true)
    this._grippy.setMouseEnabled(false)
    this._container.addChild(this._grippy)
    this._container.setCursor(isHoriz ? 'e-resize' : 'n-resize')
    this.addChild(this._container)
    this._draw(isTouchDevice ? 'touch' : 'up')
    followFingers(this, this)
    this.addEventListener('mousedown', this._mouseDownHandler, false, this)
  }

  /** Whether the gripper is on the right or at the bottom. */
  isAtEnd(): boolean {
    return this._isAtEnd
  }

  updatePosition(): void {
    const thumb = this._thumb
    const isHoriz = thumb.getScrollbar().isHorizontal()
    const size = SIZE_GRIPPY + SIZE_NAIL
    const nail = new KroRectangle(thumb.getX(), thumb.getY(), thumb.getWidth(), thumb.getHeight())
    if (this._isAtEnd) {
      if (isHoriz) nail.x += nail.w - size
      else nail.y += nail.h - size
    }
    if (isHoriz) nail.w = size
    else nail.h = size
    this._container.setRect(nail)

    const inset = this._isAtEnd ? 0 : SIZE_NAIL
    const grippy = isHoriz
      ? new KroRectangle(nail.x + inset, nail.y, SIZE_GRIPPY, nail.h)
      : new KroRectangle(nail.x, nail.y + inset, nail.w, SIZE_GRIPPY)
    this._grippy.setRect(grippy)
    const { x, y } = grippy.getCenter()
    this._touchArea?.setPos(x - TOUCH_WIDTH / 2, y - TOUCH_HEIGHT / 2)
  }

  drawHighlightState(): void {
    this._draw('up')
  }

  drawPlainState(): void {
    this._draw('touch')
  }

  _draw(state: keyof typeof this._looks): void {
    const [nail, grippy] = this._looks[state]
    wear(this._container, nail)
    wear(this._grippy, grippy)
  }

  /** Stops the event, so that the thumb underneath is not dragged. */
  _mouseDownHandler(event: KroMouseEvent): void {
    const sb = this._thumb.getScrollbar()
    sb.processGripDragStart(this, sb.getPointOf(event))
    this._draw('down')
    followMouse(
      move => sb.processGripDragMove(this, sb.getPointOf(move)),
      end => {
        this._draw('up')
        sb.processGripDragEnd(this, sb.getPointOf(end))
      },
    )
    event.stopPropagation()
  }

  immediateTouchAttempted(event: KroTouchEvent, touch: KroTouch): void {
    const sb = this._thumb.getScrollbar()
    sb.processGripDragStart(this, sb.getPointOf(touch))
    this._thumb.claimFinger(event, touch, this, this._container, 'gripper')
  }

  immediateTouchMoved(event: KroTouchEvent, touch: KroTouch): void {
    const sb = this._thumb.getScrollbar()
    sb.processGripDragMove(this, sb.getPointOf(touch))
    event.preventDefault()
  }

  immediateTouchEnded(): void {
    this._thumb.releaseFinger()
    this._thumb.getScrollbar().processGripDragEnd(this)
  }
}
KroObj.createSubclass(KroScrollbarGripper, KroContainer, 'KroScrollbarGripper')
