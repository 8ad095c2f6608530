import { KroTimer } from '../../animation/timer.ts'
import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import type { KroRectangle } from '../../draw/values.ts'
import { KroComponentTouchEvent } from '../../events/component-events.ts'
import type { KroTouch, KroTouchEvent } from '../../events/input-events.ts'
import { type ComponentEventListener, ListenerTable } from '../../events/listener-table.ts'
import { TouchClaims } from './claims.ts'
import { hasLeftItsPlace, type TouchInfo } from './touch-info.ts'

const HOLD_DELAY = 200
const DOUBLE_TAP_DELAY = 300

/**
 * Recognises what the fingers on one component do: tap, double tap, or hold and hover. The component's event manager
 * passes it each touch event twice, before and after the widgets inside have seen it.
 */
export class KroTouchManager extends TouchClaims {
  static readonly TOUCH_MODE_DEFAULT = 'defaultMode'
  static readonly TOUCH_MODE_LONG_PRESS = 'longPressMode'
  /** The key under which the manager itself claims a held finger. */
  static readonly HOVER_TOUCH_KEY = 'hoverTouch'

  declare _id: string
  declare _listeners: ListenerTable
  /** Touches outside these bounds have no target. */
  declare _touchRegionBounds: KroRectangle | undefined
  /** The finger that will soon count as held. */
  declare _holdCandidate: number | undefined
  declare _holdTimer: KroTimer
  declare _isCancelling: boolean
  /** Runs while a second tap can still follow. */
  declare _doubleTapTimer: KroTimer
  declare _firstTapObj: KroDisplayable | undefined

  constructor(id?: string, context?: KroContext) {
    super()
    if (new.target === KroTouchManager) this.Init(id, context)
  }

  override Init(id: any, context?: any): void {
    super.Init(context)
    this._id = id
    this._listeners = new ListenerTable()
    this._holdTimer = new KroTimer(context, HOLD_DELAY, this.startTouchHold, this, 1)
    this._isCancelling = false
    this._doubleTapTimer = new KroTimer(context, DOUBLE_TAP_DELAY, this.resetDoubleTap, this, 1)
  }

  /** Forgets all fingers and listeners. */
  destroy(): void {
    this.resetTouchHold()
    this.resetDoubleTap()
    this._listeners.clear()
    this._touchMap.clear()
    this._savedTouchInfos = []
  }

  addTouchEventListener(type: string, listener: ComponentEventListener, obj?: unknown): void {
    this._listeners.add(type, listener, obj)
  }

  removeTouchEventListener(type: string, listener: ComponentEventListener, obj?: unknown): void {
    this._listeners.remove(type, listener, obj)
  }

  FireListener(event: KroComponentTouchEvent): void {
    this._listeners.fire(event)
  }

  setTouchRegionBounds(bounds: KroRectangle | undefined): void {
    this._touchRegionBounds = bounds
  }

  /**
   * Updates the fingers before any widget sees the event. Until the next event, this is the touch manager that widgets
   * find.
   */
  preEventBubble(event: KroTouchEvent): void {
    this._context._touchManager = this
    if (event.type === 'touchstart') this.processTouchStart(event)
    else if (event.type === 'touchmove') this.processTouchMove(event)
    else if (event.type === 'touchend') this.processTouchEnd(event)
  }

  /** Forgets the lifted fingers, even if a widget has stopped the event. */
  postEventBubble(event: KroTouchEvent): void {
    if (event.type !== 'touchend') return
    for (const { identifier } of event.changedTouches) {
      if (!this._touchMap.delete(identifier)) continue
      if (this._holdCandidate === identifier) this.resetTouchHold()
      for (const { touchId, touchObj } of this._savedTouchInfos) {
        if (touchId === identifier) this.removeTooltipInfo(touchId, touchObj)
      }
    }
  }

  processTouchStart(event: KroTouchEvent): void {
    // The browser reuses the identifier of a lifted finger for the next one.
    const isNew = (touchId: number) => !!TouchClaims.getTouchById(touchId, event.changedTouches)
    this._loseTouches(event.touches.filter(({ identifier }) => !isNew(identifier)))
    for (const touch of event.changedTouches) {
      const { screenX: x, screenY: y, pageX, pageY } = touch
      const target = this._getObjectUnder(touch)
      this._touchMap.set(touch.identifier, {
        ...{ x, y, dx: 0, dy: 0, origx: x, origy: y, pageX, pageY },
        fireClick: true,
        touchMoved: false,
        startTarget: target,
        currentObj: target,
        startTouch: touch,
        lastTouch: touch,
        mode: KroTouchManager.TOUCH_MODE_DEFAULT,
      })
    }
    const infos = [...this._touchMap.values()]
    if (infos.some(isHeld)) event.blockTouchHold()
    else if (infos.length > 1 && !infos.some(info => info.touchMoved)) {
      this.resetTouchHold()
      event.blockTouchHold()
    }
  }

  processTouchMove(event: KroTouchEvent): void {
    for (const touch of event.changedTouches) {
      const info = this.getTouchInfo(touch.identifier)
      if (!info) continue
      info.lastTouch = touch
      info.pageX = touch.pageX
      info.pageY = touch.pageY
      if (!isHeld(info)) {
        info.touchMoved ||= hasLeftItsPlace(info, touch)
        if (!info.touchMoved) continue
        info.fireClick = false
        if (this._holdCandidate === touch.identifier) this.resetTouchHold()
      }
      info.currentObj = this._getObjectUnder(touch)
    }
    for (const { identifier, screenX, screenY } of event.touches) {
      const info = this.getTouchInfo(identifier)
      if (!info) continue
      info.dx = screenX - info.x
      info.dy = screenY - info.y
      info.x = screenX
      info.y = screenY
    }
  }

  /** A tap counts only if the object where it started is still there, or if a new drawing has removed that object. */
  processTouchEnd(event: KroTouchEvent): void {
    for (const touch of event.changedTouches) {
      const info = this.getTouchInfo(touch.identifier)
      if (!info?.fireClick) continue
      if (isHeld(info)) {
        this._holdCandidate = undefined
        // The drawing may have changed since the finger last moved.
        info.currentObj = this._getObjectUnder(touch)
      } else {
        const { startTarget, startTouch } = info
        const isMeant = startTarget?._isGone() || this._getObjectUnder(startTouch) === startTarget
        info.fireClick = !event.isCancelled() && isMeant
      }
    }
  }

  /** Recognises the gestures in an event, after the widgets have had the chance to claim its fingers. */
  fireLogicalEvents(event: KroTouchEvent): void {
    const key = KroTouchManager.HOVER_TOUCH_KEY
    if (event.type === 'touchstart') {
      if (!event.isTouchHoldBlocked()) {
        this.processAssociatedTouchAttempt(event, key, this.HoverStartInternal, this)
      }
      // Keeps the second tap from zooming the page.
      if (this._doubleTapTimer.isRunning()) event.preventDefault()
    } else if (event.type === 'touchmove') this.processAssociatedTouchMove(event, key)
    else if (event.type === 'touchend') {
      this.processAssociatedTouchEnd(event, key)
      for (const touch of event.changedTouches) this._fireTap(touch, event)
    }
  }

  _fireTap(touch: KroTouch, touchEvent: KroTouchEvent): void {
    const info = this.getTouchInfo(touch.identifier)
    if (!info?.fireClick || isHeld(info) || touchEvent.isTapBlocked()) return
    const target = info.currentObj
    const fire = (type: string) => {
      this.FireListener(Object.assign(new KroComponentTouchEvent(type, target, touch), { touchEvent }))
    }
    fire(KroComponentTouchEvent.TOUCH_CLICK_TYPE)
    const isSecond = this._doubleTapTimer.isRunning()
    const firstTapObj = this._firstTapObj
    this.resetDoubleTap()
    if (!isSecond) {
      this._firstTapObj = target
      this._doubleTapTimer.start()
    } else if (target === firstTapObj) fire(KroComponentTouchEvent.TOUCH_DOUBLE_CLICK_TYPE)
  }

  resetDoubleTap(): void {
    this._doubleTapTimer.reset()
    this._firstTapObj = undefined
  }

  /** The finger counts as held after a while, unless it moves or is lifted before that. */
  HoverStartInternal(_event: KroTouchEvent, touch: KroTouch): void {
    this._holdCandidate = touch.identifier
    this._holdTimer.reset()
    this._holdTimer.start()
  }

  resetTouchHold(): void {
    this._holdCandidate = undefined
    this._holdTimer.reset()
  }

  /** Makes the finger a held one, and takes it away from the widgets that have claimed it without blocking the hold. */
  startTouchHold(): void {
    const touchId = this._holdCandidate
    const info = this.getTouchInfo(touchId)
    if (!info) return
    const key = KroTouchManager.HOVER_TOUCH_KEY
    for (const claim of this._savedTouchInfos) {
      if (claim.touchId !== touchId || claim.touchObj === key) continue
      this.performAssociatedTouchEnd(info.startTouch, claim.touchObj, undefined)
    }
    info.mode = KroTouchManager.TOUCH_MODE_LONG_PRESS
    const { HoverMoveInternal, HoverEndInternal } = this
    this.saveProcessedTouch(touchId, key, undefined, key, key, HoverMoveInternal, HoverEndInternal, this)
    const { startTarget, startTouch } = info
    if (startTarget) this._fire(KroComponentTouchEvent.TOUCH_HOVER_OVER_TYPE, startTarget, startTouch)
    info.prevHoverObj = startTarget
    this._fire(KroComponentTouchEvent.TOUCH_HOVER_START_TYPE, startTarget, startTouch)
    this._fire(KroComponentTouchEvent.TOUCH_HOLD_START_TYPE, startTarget, startTouch)
  }

  HoverMoveInternal(event: KroTouchEvent, touch: KroTouch): void {
    const info = this.getTouchInfo(touch.identifier)!
    const target = info.currentObj
    this._passTo(target, info)
    this._fire(KroComponentTouchEvent.TOUCH_HOVER_MOVE_TYPE, target, touch)
    this._fire(KroComponentTouchEvent.TOUCH_HOLD_MOVE_TYPE, target, touch)
    event.preventDefault()
  }

  _passTo(target: KroDisplayable | undefined, info: TouchInfo): void {
    const { prevHoverObj: former, lastTouch } = info
    if (target === former) return
    if (former) this._fire(KroComponentTouchEvent.TOUCH_HOVER_OUT_TYPE, former, lastTouch)
    if (target) this._fire(KroComponentTouchEvent.TOUCH_HOVER_OVER_TYPE, target, lastTouch)
    info.prevHoverObj = target
  }

  /**
   * Checks whether the object under a held finger has changed, which the browser reports only for a mouse. Returns
   * whether a finger is held.
   */
  followDrawing(): boolean {
    const held = [...this._touchMap.values()].filter(isHeld)
    for (const info of held) {
      const target = this._getObjectUnder(info.lastTouch)
      if (target === info.prevHoverObj) continue
      info.currentObj = target
      this._passTo(target, info)
      this._fire(KroComponentTouchEvent.TOUCH_HOVER_START_TYPE, target, info.lastTouch)
    }
    return held.length > 0
  }

  /** Leaves the object that was hovered last, which may have moved away from under the finger. */
  HoverEndInternal(event: KroTouchEvent | undefined, touch: KroTouch): void {
    const info = this.getTouchInfo(touch.identifier)!
    const { currentObj, prevHoverObj } = info
    info.prevHoverObj = undefined
    if (prevHoverObj) this._fire(KroComponentTouchEvent.TOUCH_HOVER_OUT_TYPE, prevHoverObj, touch)
    const end = new KroComponentTouchEvent(KroComponentTouchEvent.TOUCH_HOVER_END_TYPE, currentObj, touch)
    end._isCancelEvent = this._isCancelling || !!event?.isCancelled()
    this.FireListener(end)
    this._fire(KroComponentTouchEvent.TOUCH_HOLD_END_TYPE, currentObj, touch)
    event?.preventDefault()
  }

  /** Cancels what the held fingers are doing. Whatever they do after that is ignored. */
  cancelTouchHold(): void {
    for (const touchId of this.getTouchIdsForObj(KroTouchManager.HOVER_TOUCH_KEY)) this._loseTouch(touchId)
  }

  /**
   * Removes the fingers that are not among the known ones. Their end may have been missed, for example because a
   * listener stopped the event.
   */
  _loseTouches(known: readonly KroTouch[]): void {
    for (const touchId of this._touchMap.keys()) {
      if (!TouchClaims.getTouchById(touchId, known)) this._loseTouch(touchId)
    }
  }

  _loseTouch(touchId: number): void {
    const info = this.getTouchInfo(touchId)
    if (!info) return
    this._isCancelling = true
    try {
      const claims = this._savedTouchInfos.filter(claim => claim.touchId === touchId)
      for (const { touchObj } of claims) this.performAssociatedTouchEnd(info.startTouch, touchObj, undefined)
    } finally {
      this._isCancelling = false
      this._touchMap.delete(touchId)
    }
  }

  _fire(type: string, target: KroDisplayable | undefined, touch: KroTouch): void {
    this.FireListener(new KroComponentTouchEvent(type, target, touch))
  }

  _getObjectUnder(touch: KroTouch): KroDisplayable | undefined {
    const bounds = this._touchRegionBounds
    if (bounds) {
      const point = this._context.getRelativePosition(touch.pageX, touch.pageY)
      if (point && !bounds.containsPoint(point.x, point.y)) return undefined
    }
    return this._context.getDocumentUtils()?.elementFromTouch(touch)
  }
}
KroObj.createSubclass(KroTouchManager, KroObj, 'KroTouchManager')

function isHeld(info: TouchInfo): boolean {
  return info.mode === KroTouchManager.TOUCH_MODE_LONG_PRESS
}
