import { KroTimer } from '../../animation/timer.ts'
import { KroObj } from '../../core/obj.ts'
import { KroContainer } from '../../display/container.ts'
import type { KroContext, PagePoint } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import { KroRect } from '../../display/shapes.ts'
import { KroSolidStroke } from '../../draw/strokes.ts'
import type { KroPoint } from '../../draw/values.ts'
import type { KroAutomationContainer } from '../../interaction/logical-object.ts'
import { keepTaps } from '../keep-taps.ts'
import { KroScrollbarArrow } from './arrow.ts'
import type { KroScrollbarGripper } from './gripper.ts'
import { KroScrollbarEvent } from './scrollbar-event.ts'
import { KroScrollbarThumb } from './thumb.ts'
import { KroScrollbarBackground } from './track.ts'

type ScrollbarArgs = [
  context?: KroContext,
  x?: number,
  y?: number,
  w?: number,
  h?: number,
  isHoriz?: boolean,
  isZoomable?: boolean,
  id?: string,
]

/** The state at the start of a drag of the thumb or of a gripper. */
interface Drag {
  pointer: number
  start: number
  end: number
}

/**
 * A scrollbar, or a zoom bar if its thumb has grippers at the ends. Its owner sets the thumb, listens to its events,
 * and moves what it shows. Positions along the bar are relative to its left or top edge, including the arrow.
 */
export class KroScrollbar extends KroContainer implements KroAutomationContainer {
  /** How far an arrow and a click beside the thumb scroll, in lengths of the thumb. */
  static readonly SMALL_SCROLL_AMOUNT = 0.2
  static readonly LARGE_SCROLL_AMOUNT = 1
  static readonly MIN_THUMB_SIZE = 30
  /** In milliseconds: how long an arrow is held before it scrolls again, and the interval after that. */
  static readonly SCROLL_TIMER_INITIAL_DELAY = 400
  static readonly SCROLL_TIMER_DELAY = 50

  /** For owners: the axis of a chart that a scrollbar moves. */
  static readonly ID_NONE = 0
  static readonly ID_X1RS = 1
  static readonly ID_Y1RS = 2
  static readonly ID_Y2RS = 3
  static readonly ID_O1RS = 4

  static readonly _TEST_ID_THIS = 0
  static readonly _TEST_ID_SCROLL_THUMB = 1
  static readonly _TEST_ID_SCROLL_BUTTON_DOWN = 2
  static readonly _TEST_ID_SCROLL_BUTTON_UP = 3

  declare _container: KroRect
  declare _isHoriz: boolean
  /** The position and length that the thumb represents, and those of the scroll area between the arrows. */
  declare _thumbStartPos: number
  declare _thumbLength: number
  declare _thumbStartMin: number
  declare _thumbLengthMax: number
  /** By the part that is dragged, as several fingers may drag at the same time. */
  declare _drags: Map<KroDisplayable, Drag>
  /** The position of the thumb at the last event. */
  declare _lastMovePos: number
  /** The arrow on the left or at the bottom, and the one on the right or at the top. */
  declare _arrowDown: KroScrollbarArrow
  declare _arrowUp: KroScrollbarArrow
  declare _thumb: KroScrollbarThumb
  declare _scrollTimer: KroTimer
  declare _initScrollTimer: KroTimer
  /** The arrow that is held. */
  declare _arrow: KroScrollbarArrow | undefined

  constructor(...args: ScrollbarArgs) {
    super()
    if (new.target === KroScrollbar) this.Init(...(args as [KroContext]))
  }

  override Init(context: KroContext, ...args: any[]): void {
    const [x, y, w, h, isHoriz, isZoomable, id] = args
    super.Init(context)
    this._isHoriz = !!isHoriz
    this._container = new KroRect(context, x, y, w, h, id)
    this._container.setStroke(new KroSolidStroke('black'))
    this._container.setPixelHinting(true)
    this._thumbStartMin = KroScrollbarArrow.WIDTH
    this._thumbStartPos = this._thumbStartMin
    this._thumbLengthMax = this._getLength() - 2 * KroScrollbarArrow.WIDTH
    this._thumbLength = this._thumbLengthMax
    this._drags = new Map()
    this._lastMovePos = this._thumbStartPos
    const { ORIENT_DOWN, ORIENT_LEFT, ORIENT_RIGHT, ORIENT_UP } = KroScrollbarArrow
    this._arrowDown = new KroScrollbarArrow(this, isHoriz ? ORIENT_LEFT : ORIENT_DOWN)
    this._arrowUp = new KroScrollbarArrow(this, isHoriz ? ORIENT_RIGHT : ORIENT_UP)
    this._thumb = new KroScrollbarThumb(this, isZoomable)
    for (const part of [new KroScrollbarBackground(this), this._arrowDown, this._arrowUp, this._thumb]) {
      this._container.addChild(part)
    }
    this.addChild(this._container)
    keepTaps(this)
    const { SCROLL_TIMER_DELAY, SCROLL_TIMER_INITIAL_DELAY } = KroScrollbar
    this._scrollTimer = new KroTimer(context, SCROLL_TIMER_DELAY, this.repeatScroll, this)
    this._initScrollTimer = new KroTimer(context, SCROLL_TIMER_INITIAL_DELAY, this.initRepeatScroll, this, 1)
  }

  override destroy(): void {
    super.destroy()
    this._clearTimers()
  }

  isHorizontal(): boolean {
    return this._isHoriz
  }

  getX(): number {
    return this._container.getX()
  }

  getY(): number {
    return this._container.getY()
  }

  getWidth(): number {
    return this._container.getWidth()
  }

  getHeight(): number {
    return this._container.getHeight()
  }

  getScrollbarThumb(): KroScrollbarThumb {
    return this._thumb
  }

  getThumbStart(): number {
    return this._thumbStartMin + (this._thumbStartPos - this._thumbStartMin) / this._getStretch()
  }

  /** Returns the length of the thumb on the screen. It stays large enough for a finger, even if it represents less. */
  getThumbLength(): number {
    return Math.max(this._thumbLength, Math.min(KroScrollbar.MIN_THUMB_SIZE, this._thumbLengthMax))
  }

  /**
   * Returns how far the represented position moves for each pixel that the thumb moves. This is more than 1 if the
   * thumb is larger than what it represents.
   */
  _getStretch(): number {
    const way = this._thumbLengthMax - this.getThumbLength()
    return way > 0 ? (this._thumbLengthMax - this._thumbLength) / way : 1
  }

  getScrollAreaStart(): number {
    return this._thumbStartMin
  }

  getScrollAreaLength(): number {
    return this._thumbLengthMax
  }

  /** For the owner, whose values are relative to the whole bar, as if there were no arrows. Fires no event. */
  setThumbStartAndLength(start: number, length: number): void {
    const scale = this._thumbLengthMax / this._getLength()
    const size = length * scale
    this._placeThumb(this._round(this._thumbStartMin + start * scale, size), this._round(size, size))
  }

  moveTo(pos: number): void {
    const end = this._thumbStartMin + this._thumbLengthMax
    this._placeThumb(Math.min(Math.max(pos, this._thumbStartMin), end - this._thumbLength), this._thumbLength)
  }

  /** Moves the start of the thumb, and keeps its end. */
  moveStart(pos: number): void {
    const end = this.getThumbStart() + this.getThumbLength()
    const start = Math.min(Math.max(pos, this._thumbStartMin), end - KroScrollbar.MIN_THUMB_SIZE)
    this._placeThumb(start, end - start)
  }

  moveEnd(pos: number): void {
    const start = this.getThumbStart()
    const least = start + KroScrollbar.MIN_THUMB_SIZE
    const end = Math.min(Math.max(pos, least), this._thumbStartMin + this._thumbLengthMax)
    this._placeThumb(start, end - start)
  }

  /** Scrolls by a part of the thumb's length. */
  doScroll(delta: number): void {
    this.moveTo(this._round(this._thumbStartPos + this._thumbLength * delta, this._thumbLength))
  }

  /**
   * Rounds a position to whole pixels, unless the thumb is larger than what it represents: then each pixel counts for
   * many.
   */
  _round(place: number, length: number): number {
    return length < KroScrollbar.MIN_THUMB_SIZE ? place : Math.round(place)
  }

  /** Moves the thumb by a part of the scroll area, from -100 to 100 percent. */
  move(offsetPct: number, dispatchEvent: boolean, complete: boolean): void {
    this.moveSliderPercent(offsetPct)
    if (dispatchEvent) this._fireMoveEvent(complete)
  }

  moveSliderPercent(offsetPct: number): void {
    if (Math.abs(offsetPct) <= 100) this.moveSlider((offsetPct / 100) * this._thumbLengthMax)
  }

  moveSlider(delta: number): void {
    this.moveTo(this._thumbStartPos + delta)
  }

  processArrowDown(arrow: KroScrollbarArrow): void {
    this._arrow = arrow
    this.arrowScroll()
    this._initScrollTimer.reset()
    this._initScrollTimer.start()
  }

  initRepeatScroll(): void {
    this._scrollTimer.reset()
    this._scrollTimer.start()
  }

  /** Pauses while the mouse is outside the arrow. */
  repeatScroll(): void {
    if (!this._arrow?.isDisabled()) this.arrowScroll()
  }

  arrowScroll(): void {
    const orientation = this._arrow?.getOrientation()
    const isForth =
      orientation === KroScrollbarArrow.ORIENT_RIGHT || orientation === KroScrollbarArrow.ORIENT_DOWN
    this._lastMovePos = this._thumbStartPos
    this.doScroll(isForth ? KroScrollbar.SMALL_SCROLL_AMOUNT : -KroScrollbar.SMALL_SCROLL_AMOUNT)
    this._fireMoveEvent(false)
  }

  processArrowUp(): void {
    this._clearTimers()
    if (this._arrow) this._fireMoveEvent(true)
    this._arrow = undefined
  }

  _clearTimers(): void {
    this._initScrollTimer.stop()
    this._scrollTimer.stop()
  }

  /** Moves the thumb by its own length towards the point. */
  processBackgroundClick(point: KroPoint): void {
    const pos = this._getPos(point)
    const start = this.getThumbStart()
    const isAfter = pos > start + this.getThumbLength()
    if (!isAfter && pos >= start) return
    this._lastMovePos = this._thumbStartPos
    this.doScroll(isAfter ? KroScrollbar.LARGE_SCROLL_AMOUNT : -KroScrollbar.LARGE_SCROLL_AMOUNT)
    this._fireMoveEvent(false)
    this._fireMoveEvent(true)
  }

  processThumbDragStart(point: KroPoint): void {
    this._startDrag(this._thumb, point)
    this._lastMovePos = this._thumbStartPos
  }

  processThumbDragMove(point: KroPoint): void {
    const { start, pointer } = this._drags.get(this._thumb)!
    const shown = start + this._getPos(point) - pointer - this._thumbStartMin
    this.moveTo(this._thumbStartMin + shown * this._getStretch())
    this._fireMoveEvent(false)
  }

  processThumbDragEnd(point: KroPoint): void {
    if (this._getPos(point) !== this._drags.get(this._thumb)!.pointer) this._fireMoveEvent(true)
  }

  processGripDragStart(gripper: KroScrollbarGripper, point: KroPoint): void {
    this._startDrag(gripper, point)
    this._fireResizeEvent(false)
  }

  processGripDragMove(gripper: KroScrollbarGripper, point: KroPoint): void {
    const { start, end, pointer } = this._drags.get(gripper)!
    const way = this._getPos(point) - pointer
    if (gripper.isAtEnd()) this.moveEnd(end + way)
    else this.moveStart(start + way)
    this._fireResizeEvent(false)
  }

  /** A mouse that is released where it was pressed has not resized anything. */
  processGripDragEnd(gripper: KroScrollbarGripper, point?: KroPoint): void {
    if (point && this._getPos(point) === this._drags.get(gripper)!.pointer) return
    this._fireResizeEvent(true)
  }

  /** Returns the position of the mouse or a finger, in the coordinates that the bar was placed in. */
  getPointOf(pointer: PagePoint): KroPoint {
    return this.stageToLocal(this._context.getPointerPosition(pointer))
  }

  dispatchTestEvent(subId: number, type: string, params?: string): void {
    const parts = [this, this._thumb, this._arrowDown, this._arrowUp]
    parts[Math.max(0, subId)]?.dispatchDisplayableEvent(type, params)
  }

  _getLength(): number {
    return this._isHoriz ? this.getWidth() : this.getHeight()
  }

  _getPos({ x, y }: KroPoint): number {
    return this._isHoriz ? x - this.getX() : y - this.getY()
  }

  _placeThumb(start: number, length: number): void {
    this._thumbStartPos = start
    this._thumbLength = length
    this._thumb.updateSize()
  }

  _startDrag(part: KroDisplayable, point: KroPoint): void {
    const start = this.getThumbStart()
    const end = start + this.getThumbLength()
    this._drags.set(part, { pointer: this._getPos(point), start, end })
  }

  /** The last event of a move is always fired, the others only if the thumb has moved. */
  _fireMoveEvent(complete: boolean): void {
    const delta = this._thumbStartPos - this._lastMovePos
    this._lastMovePos = this._thumbStartPos
    const { SB_MOVE, SB_MOVE_COMPLETE } = KroScrollbarEvent
    if (delta || complete)
      this._fire(complete ? SB_MOVE_COMPLETE : SB_MOVE, delta, delta / this._thumbLengthMax)
  }

  _fireResizeEvent(complete: boolean): void {
    this._fire(complete ? KroScrollbarEvent.SB_RESIZE_COMPLETE : KroScrollbarEvent.SB_RESIZE)
  }

  _fire(type: string, delta?: number, scaledDelta?: number): void {
    const start = this._thumbStartPos - this._thumbStartMin
    this.FireListener(new KroScrollbarEvent(type, this, start, start + this._thumbLength, delta, scaledDelta))
  }
}
KroObj.createSubclass(KroScrollbar, KroContainer, 'KroScrollbar')
