import {
  type KroDisplayable,
  KroEventManager,
  type KroKeyboardEvent,
  type KroMouseEvent,
  KroObj,
  type KroTouch,
  type KroTouchEvent,
  type LogicalObject,
  type PagePoint,
} from '#toolkit'
import type { KroGauge } from './gauge.ts'

/** How far a finger has to move before its direction is clear, in pixels. Browsers start to scroll only later. */
const SLACK = 5

/** Lets the user drag the value of a gauge that is not read-only. On any other gauge, a press is handled as usual. */
export class KroGaugeEventManager extends KroEventManager {
  declare _gauge: KroGauge
  /** The touch that drags the value. Other touches are ignored meanwhile. */
  declare _touchId: number | undefined
  /** Where the touch started on a bar, until it is clear that it drags the value and does not scroll the page. */
  declare _touchStart: PagePoint | undefined

  constructor(gauge?: KroGauge) {
    super()
    if (new.target === KroGaugeEventManager) this.Init(gauge)
  }

  override Init(gauge: any): void {
    super.Init(gauge.getContext(), gauge.__dispatchEvent, gauge)
    this._gauge = gauge
    this._touchId = undefined
    this._touchStart = undefined
  }

  /** Adds the listeners only when they are needed, as most gauges have neither a tooltip nor a value to drag. */
  override associate(displayable: KroDisplayable | undefined, obj: LogicalObject): void {
    if (!this._listened.size) this.addListeners(this._gauge)
    super.associate(displayable, obj)
  }

  /** Returns whether there is a value to drag. */
  _startDrag(pointer: PagePoint): boolean {
    if (!this._gauge.__processValueChangeStart(...this._placeOf(pointer))) return false
    this.hideTooltip()
    return true
  }

  _placeOf(pointer: PagePoint): [x: number, y: number] {
    const { x, y } = this._gauge.stageToLocal(this._context.getPointerPosition(pointer))
    return [x, y]
  }

  override OnMouseDown(event: KroMouseEvent): void {
    if (event.button !== 0 || !this._startDrag(event)) {
      super.OnMouseDown(event)
      return
    }
    // Keeps the browser from selecting text, and the surrounding page from recognizing a gesture.
    event.preventDefault()
    this.FollowMouse(
      move => {
        move.preventDefault()
        this._gauge.__processValueChangeMove(...this._placeOf(move))
      },
      release => this._gauge.__processValueChangeEnd(...this._placeOf(release)),
    )
  }

  override OnMouseMove(event: KroMouseEvent): void {
    if (!this._gauge._editedBy) super.OnMouseMove(event)
  }

  override OnMouseOver(event: KroMouseEvent): void {
    if (!this._gauge._editedBy) super.OnMouseOver(event)
  }

  override OnTouchStartCapture(event: KroTouchEvent): void {
    const isDragging = !!this._findTouch(event.touches)
    if (!isDragging) {
      const touch = event.changedTouches[0]!
      if (!this._startDrag(touch)) {
        super.OnTouchStartCapture(event)
        return
      }
      this._touchId = touch.identifier
      this._touchStart = this._gauge.isDraggedSideways() ? touch : undefined
    }
    // Keeps the page from scrolling and zooming.
    if (!this._touchStart) event.preventDefault()
  }

  override OnTouchMoveCapture(event: KroTouchEvent): void {
    if (this._touchId === undefined) {
      super.OnTouchMoveCapture(event)
      return
    }
    const touch = this._findTouch(event.changedTouches)
    if (touch && this._touchStart) this._findDirection(touch, this._touchStart)
    if (this._touchStart) return
    event.preventDefault()
    if (touch) this._gauge.__processValueChangeMove(...this._placeOf(touch))
  }

  /** Restores the value if the finger moves up or down on a bar, as it then scrolls the page. */
  _findDirection(touch: KroTouch, start: PagePoint): void {
    const [along, across] = [Math.abs(touch.pageX - start.pageX), Math.abs(touch.pageY - start.pageY)]
    if (!this._gauge._editedBy || Math.max(along, across) < SLACK) return
    if (across > along) this._gauge.__processValueChangeCancel()
    else this._touchStart = undefined
  }

  override OnTouchEndCapture(event: KroTouchEvent): void {
    if (this._touchId === undefined) {
      super.OnTouchEndCapture(event)
      return
    }
    event.preventDefault()
    const touch = this._findTouch(event.changedTouches)
    if (!touch) return
    this._touchId = undefined
    if (!this._gauge._editedBy) return
    if (event.isCancelled()) this._gauge.__processValueChangeCancel()
    else this._gauge.__processValueChangeEnd(...this._placeOf(touch))
  }

  override OnKeyDown(event: KroKeyboardEvent): void {
    if (this._gauge.__processKeyDown(event.keyCode)) event.preventDefault()
    else super.OnKeyDown(event)
  }

  override OnKeyUp(): void {
    this._gauge.__processKeysEnd()
  }

  override OnBlur(): void {
    super.OnBlur()
    this._gauge.__processKeysEnd()
  }

  _findTouch(touches: KroTouch[]): KroTouch | undefined {
    return touches.find(touch => touch.identifier === this._touchId)
  }
}
KroObj.createSubclass(KroGaugeEventManager, KroEventManager, 'KroGaugeEventManager')
