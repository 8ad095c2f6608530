import { KroTimer } from '../animation/timer.ts'
import { onMouseRelease } from '../browser/mouse-release.ts'
import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroRect } from '../display/shapes.ts'
import { KroPoint, KroRectangle } from '../draw/values.ts'
import type { KroCategoryRolloverEvent } from '../events/component-events.ts'
import type { KroBaseEvent, KroTouch, KroTouchEvent } from '../events/input-events.ts'
import type { KroAutomationContainer, LogicalObject } from '../interaction/logical-object.ts'
import type { TouchWidget } from '../interaction/touch/claims.ts'
import { followFingers, onTouch } from './follow-fingers.ts'
import type { KroHandle } from './handle.ts'
import { keepTaps } from './keep-taps.ts'
import { KroBaseScroller, KroDownScroller, KroUpScroller } from './scroller.ts'

/** The time between two steps while a button is held, in milliseconds. */
const STEP_INTERVAL = 50

/** A button and the direction in which it moves the items: the top button moves them down, the bottom one up. */
interface Direction {
  button: KroBaseScroller
  sign: 1 | -1
  timer: KroTimer
}

type ScrollableLegendArgs = [
  x?: number,
  y?: number,
  w?: number,
  h?: number,
  contentHeight?: number,
  handle?: KroHandle,
  itemCount?: number,
]

/**
 * Scrolls the items of a legend section between two buttons. The handle contains the items. They move with the buttons,
 * with a finger, and when the user points at the category of an item elsewhere. Positive distances move them down.
 */
export class KroScrollableLegend extends KroRect implements TouchWidget, KroAutomationContainer {
  static readonly VERTICAL_GAP = 4
  static readonly SCROLLER_HEIGHT = 10
  static readonly HORIZONTAL_SCROLLER_PADDING = 2
  static readonly VERTICAL_SCROLLER_PADDING = 2
  /** Velocities are in pixels per step. */
  static readonly SCROLL_ACCELERATION_PER_SECOND = 7
  static readonly MAX_SCROLL_VELOCITY_PER_SECOND = 30

  static readonly _TEST_ID_THIS = 0
  static readonly _TEST_ID_SCROLL_BUTTON_TOP = 1
  static readonly _TEST_ID_SCROLL_BUTTON_BOTTOM = 2

  declare _handle: KroHandle
  declare _top: Direction
  declare _bottom: Direction
  /** The height between the buttons. */
  declare _legendViewableHeight: number
  /** The positions of the handle that show the first and the last item. */
  declare _legendHandleMaxY: number
  declare _legendHandleMinY: number
  declare _legendItemSpace: number
  declare _peers: LogicalObject[]

  declare _currTime: number
  /** The length of the last step while a button is held. */
  declare _velocity: number
  declare _prevTouchY: number
  declare _endPress: (() => void) | undefined

  constructor(context?: KroContext, ...args: ScrollableLegendArgs) {
    super()
    if (new.target === KroScrollableLegend) this.Init(context!, ...args)
  }

  override Init(
    context: KroContext,
    x?: any,
    y?: any,
    w?: any,
    h?: any,
    contentHeight?: any,
    handle?: any,
    itemCount?: any,
  ): void {
    super.Init(context, x, y, w, h, 'scrollableLegend')
    this._handle = handle
    this._peers = []
    this._legendItemSpace = contentHeight / (itemCount || 1)

    const { VERTICAL_GAP, SCROLLER_HEIGHT, HORIZONTAL_SCROLLER_PADDING: padding } = KroScrollableLegend
    const buttonWidth = w - 2 * padding
    const newDirection = (button: KroBaseScroller, buttonY: number, sign: 1 | -1): Direction => {
      button.setTranslateX(x + padding)
      button.setTranslateY(buttonY)
      this.addChild(button)
      const timer = new KroTimer(context, STEP_INTERVAL, () => this._step(direction))
      const direction = { button, sign, timer }
      return direction
    }
    const up = new KroUpScroller(context, buttonWidth, SCROLLER_HEIGHT, 'top')
    const down = new KroDownScroller(context, buttonWidth, SCROLLER_HEIGHT, 'bottom')
    this._top = newDirection(up, y + VERTICAL_GAP, 1)
    this._bottom = newDirection(down, y + h - SCROLLER_HEIGHT - VERTICAL_GAP, -1)

    const margin = VERTICAL_GAP + SCROLLER_HEIGHT + KroScrollableLegend.VERTICAL_SCROLLER_PADDING
    this._legendViewableHeight = Math.max(0, h - 2 * margin)
    this._handle.setClipRect(new KroRectangle(x, y + margin, w, this._legendViewableHeight))
    this._handle.moveY(margin)
    this._legendHandleMaxY = this._handle.getY()
    this._legendHandleMinY = this._legendHandleMaxY - contentHeight + this._legendViewableHeight
    this._updateButtons()
    this._listen()
    keepTaps(this)
  }

  /** Adds the object of the next item. The item scrolls into view when the user points at the object's category. */
  __registerObject(obj: LogicalObject): void {
    this._peers.push(obj)
  }

  processCategoryRollover(event: KroCategoryRolloverEvent): void {
    const category = event.getCategory()
    this.scrollIntoView(this._peers.findIndex(obj => obj.getCategories?.().includes(category)))
  }

  scrollLegend(distance: number): void {
    if (!distance) return
    this._handle.moveY(distance)
    this._updateButtons()
  }

  /**
   * Scrolls no further than necessary. An item that is partly visible at the bottom may be under the pointer, and
   * stays.
   */
  scrollIntoView(index: number): void {
    if (index < 0) return
    const offsetAtTop = this._legendHandleMaxY - index * this._legendItemSpace
    const distance = offsetAtTop - this._handle.getY()
    if (distance > 0) this.scrollLegend(distance)
    else if (distance <= 1 - this._legendViewableHeight) {
      this.scrollLegend(distance + this._legendViewableHeight - this._legendItemSpace)
    }
  }

  /** Returns how far the items are scrolled up. */
  getScrollOffset(): number {
    return this._legendHandleMaxY - this._handle.getY()
  }

  /** Scrolls the items up from their first position, but not past the last one. */
  scrollFromTop(offset: number): void {
    this._move(this._bottom, offset)
  }

  isTopScrollerDisabled(): boolean {
    return this._handle.getY() >= this._legendHandleMaxY
  }

  isBottomScrollerDisabled(): boolean {
    return this._handle.getY() <= this._legendHandleMinY
  }

  /** For callers that receive presses in place of the buttons. Returns whether a button was pressed. */
  processScrollerStart(target: KroDisplayable | undefined): boolean {
    const direction = this._directionOf(target)
    if (direction) this._startScrolling(direction)
    return !!direction
  }

  processScrollerEnd(target: KroDisplayable | undefined): boolean {
    const direction = this._directionOf(target)
    if (direction) this._stopScrolling(direction)
    return !!direction
  }

  immediateTouchAttempted(_event: KroTouchEvent, touch: KroTouch): void {
    const manager = this._context.getTouchManager()
    const { x, y } = this._context.getPointerPosition(touch)
    const corner = this.localToStage(new KroPoint(this.getX(), this.getY()))
    const area = new KroRectangle(corner.x, corner.y, this.getWidth(), this.getHeight())
    if (!area.containsPoint(x, y) || manager.getTouchIdsForObj(this).length) return
    this._prevTouchY = y
    manager.saveProcessedTouchDefault(touch.identifier, this, this, TOUCH_TYPE, TOUCH_TYPE, this)
  }

  immediateTouchMoved(event: KroTouchEvent, touch: KroTouch): void {
    const { y } = this._context.getPointerPosition(touch)
    const offset = this._handle.getY()
    const wanted = offset + y - this._prevTouchY
    this.scrollLegend(Math.min(Math.max(wanted, this._legendHandleMinY), this._legendHandleMaxY) - offset)
    this._prevTouchY = y
    event.preventDefault()
  }

  dispatchTestEvent(subId: number, type: string, params?: string): void {
    const targets = [this, this._top.button, this._bottom.button]
    targets[Math.max(subId, KroScrollableLegend._TEST_ID_THIS)]?.dispatchDisplayableEvent(type, params)
  }

  override destroy(): void {
    this._endPress?.()
    for (const { timer } of [this._top, this._bottom]) timer.stop()
    super.destroy()
  }

  _listen(): void {
    followFingers(this._handle, this)
    // The browser redirects a touch to a nearby element that listens to clicks. This listener keeps touches on the
    // items from going to the buttons.
    this._handle.addEventListener('click', () => {})
    for (const direction of [this._top, this._bottom]) {
      this._listenToMouse(direction)
      onTouch(direction.button, event => this._onButtonTouch(event, direction))
    }
  }

  _listenToMouse(direction: Direction): void {
    const { button } = direction
    const listen = (type: string, act: (direction: Direction) => void) => {
      const listener = (event: KroBaseEvent) => {
        act.call(this, direction)
        event.preventDefault()
      }
      button.addEventListener(type, listener, false, this)
    }
    button.addMouseEventHandlers()
    listen('mousedown', this._press)
    listen('mouseup', this._release)
    listen('click', this._click)
  }

  _press(direction: Direction): void {
    direction.button.drawActiveState()
    this._startScrolling(direction)
    this._endPress?.()
    this._endPress = onMouseRelease(() => this._stopScrolling(direction))
  }

  _release(direction: Direction): void {
    this._stopScrolling(direction)
    direction.button.drawOverState()
  }

  /** Scrolls by one item. */
  _click(direction: Direction): void {
    this._move(direction, this._legendItemSpace)
    this._release(direction)
  }

  _onButtonTouch(event: KroTouchEvent, direction: Direction): void {
    const manager = this._context.getTouchManager()
    const { button } = direction
    const start = (_event: KroTouchEvent, { identifier }: KroTouch) => {
      this._startScrolling(direction)
      const end = () => this._stopScrolling(direction)
      const type = TOUCH_TYPE + (direction === this._top ? 'top' : 'bottom')
      manager.saveProcessedTouch(identifier, button, button, type, type, undefined, end, this)
      event.blockTouchHold()
    }
    manager.processAssociatedTouch(event, button, start, this)
  }

  _startScrolling({ timer }: Direction): void {
    this._currTime = performance.now()
    this._velocity = 0
    timer.start()
  }

  _stopScrolling({ timer }: Direction): void {
    timer.stop()
  }

  /** The steps become longer while a button is held. */
  _step(direction: Direction): void {
    const elapsed = performance.now() - this._currTime
    this._currTime += elapsed
    this._velocity = Math.min(
      this._velocity + (KroScrollableLegend.SCROLL_ACCELERATION_PER_SECOND * elapsed) / 1000,
      KroScrollableLegend.MAX_SCROLL_VELOCITY_PER_SECOND,
    )
    if (!this._move(direction, this._velocity)) this._stopScrolling(direction)
  }

  /** Returns whether there was anything left to scroll. */
  _move({ sign }: Direction, distance: number): boolean {
    const limit = sign > 0 ? this._legendHandleMaxY : this._legendHandleMinY
    const left = Math.max(0, (limit - this._handle.getY()) * sign)
    this.scrollLegend(sign * Math.min(left, distance))
    return left > 0
  }

  _updateButtons(): void {
    const stateOf = (isDisabled: boolean) =>
      isDisabled ? KroBaseScroller.TYPE_DISABLED : KroBaseScroller.TYPE_ENABLED
    this._top.button.setUpStateType(stateOf(this.isTopScrollerDisabled()))
    this._bottom.button.setUpStateType(stateOf(this.isBottomScrollerDisabled()))
  }

  /** Returns the direction of the button that the target is, or is a part of. */
  _directionOf(target: KroDisplayable | undefined): Direction | undefined {
    return [this._top, this._bottom].find(
      ({ button }) => target && (button === target || button === target.getParent()),
    )
  }
}
KroObj.createSubclass(KroScrollableLegend, KroRect, 'KroScrollableLegend')

const TOUCH_TYPE = 'scrollablelegend'
