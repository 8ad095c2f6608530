import { KroTimer } from '../../animation/timer.ts'
import { KroAgent } from '../../browser/agent.ts'
import type { ComponentCallback } from '../../browser/event-dispatcher.ts'
import { followMouse, onMouseRelease } from '../../browser/mouse-release.ts'
import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import { KroPoint } from '../../draw/values.ts'
import { KroActionEvent } from '../../events/component-events.ts'
import { addContextInfo } from '../../events/context-info.ts'
import type { KroMouseEvent } from '../../events/input-events.ts'
import type { KroMarqueeHandler } from '../../widgets/marquee.ts'
import type { KroDragSource } from '../drag-and-drop.ts'
import { isNavigable, type LogicalObject } from '../logical-object.ts'
import { KeyboardDispatch } from './keyboard.ts'

/** How long a click waits for a second one, on objects where a double click has its own meaning. */
const DOUBLE_CLICK_DELAY = 250
/** How long after the release a click may arrive that has to be ignored. */
const IGNORE_CLICK_DELAY = 500
/** How far the mouse may move between press and release, in pixels, if new data have removed what was pressed. */
const SLOP = 5

type Class = abstract new (...args: any[]) => object

/** The mouse part of an event manager. */
export abstract class MouseDispatch extends KeyboardDispatch {
  declare MarqueeHandler: KroMarqueeHandler | undefined
  declare DragSource: KroDragSource | undefined
  declare _clickTimer: KroTimer
  /** The click that is waiting for a second one. */
  declare _savedClickEvent: KroMouseEvent | undefined
  /** For components that can be dragged: ignores the click that ends a drag. */
  declare _bIgnoreClickAfterDrag: boolean
  declare _bMouseDown: boolean
  declare _bMouseDrag: boolean
  declare _bIgnoreNextClick: boolean
  declare _ignoreNextClickOffTimer: KroTimer
  /** Objects of these classes are notified when the pointer enters or leaves them, including everything inside them. */
  declare _rolloverTypes: Class[]
  declare _stopAwaiting: (() => void) | undefined
  declare _stopMarquee: (() => void) | undefined
  declare _stopFollowing: (() => void) | undefined

  override Init(context: KroContext, callback?: ComponentCallback, callbackObj?: unknown): void {
    super.Init(context, callback, callbackObj)
    this._clickTimer = new KroTimer(context, DOUBLE_CLICK_DELAY, this._onClickTimerEnd, this, 1)
    const { HandleIgnoreNextClickOffTimer } = this
    this._ignoreNextClickOffTimer = new KroTimer(
      context,
      IGNORE_CLICK_DELAY,
      HandleIgnoreNextClickOffTimer,
      this,
      1,
    )
    this._bIgnoreClickAfterDrag = false
    this._bMouseDown = false
    this._bMouseDrag = false
    this._bIgnoreNextClick = false
    this._rolloverTypes = []
  }

  _stopMouse(): void {
    this._clickTimer.stop()
    this._savedClickEvent = undefined
    this._ignoreNextClickOffTimer.stop()
    this._stopAwaiting?.()
    this._stopMarquee?.()
    this._stopFollowing?.()
  }

  setMarqueeHandler(handler: KroMarqueeHandler | undefined): void {
    this.MarqueeHandler = handler
  }

  setDragSource(dragSource: KroDragSource | undefined): void {
    this.DragSource = dragSource
  }

  PreOnClick(event: KroMouseEvent): void {
    if (this.IsIgnoreNextClick()) {
      this.SetIgnoreNextClick(false)
      return
    }
    if (!this.IsDoubleClickable(event.target)) {
      this._propagateEvent('click', event, this.OnClick)
      return
    }
    if (this._clickTimer.isRunning()) {
      const { pageX, pageY } = this._savedClickEvent!
      if (event.pageX === pageX && event.pageY === pageY) return
      this._onClickTimerEnd()
    }
    this._savedClickEvent = event
    this._clickTimer.reset()
    this._clickTimer.start()
  }

  _onClickTimerEnd(): void {
    const event = this._savedClickEvent
    this._savedClickEvent = undefined
    this._clickTimer.stop()
    if (event) this._propagateEvent('click', event, this.OnClick)
  }

  IsDoubleClickable(leafTarget: KroDisplayable | undefined): boolean {
    for (let obj = leafTarget; obj; obj = obj.getParent()) {
      const logicalObject = this.GetLogicalObject(obj, true)
      if (!logicalObject) continue
      if (logicalObject.isDoubleClickable?.()) return true
      if (!this.IsPropagationEnabled('dblclick', undefined, obj)) return false
    }
    return false
  }

  SetIgnoreNextClick(ignore: boolean): void {
    this._bIgnoreNextClick = ignore
    this._ignoreNextClickOffTimer.reset()
    if (ignore) this._ignoreNextClickOffTimer.start()
  }

  IsIgnoreNextClick(): boolean {
    return this._bIgnoreNextClick
  }

  GetIgnoreNextClickOffTimer(): KroTimer {
    return this._ignoreNextClickOffTimer
  }

  HandleIgnoreNextClickOffTimer(): void {
    this.SetIgnoreNextClick(false)
  }

  OnClick(event: KroMouseEvent): void {
    const obj = this.GetLogicalObject(this.GetCurrentTargetForEvent(event))
    this.OnClickInternal(event)
    this.ProcessSelectionEventHelper(obj, event.ctrlKey)
    const focus = this.getFocus()
    if (!obj) {
      if (this._receivedKeypress) focus?.showKeyboardFocusEffect()
      return
    }
    if (isNavigable(obj)) {
      const next = obj.getNextNavigable(event)
      this.setFocus(next)
      focus?.hideKeyboardFocusEffect()
      next?.showKeyboardFocusEffect()
    }
    if (!this._openPopups(event, obj) && obj.isCommandComponent?.()) this._fireActionEvent(obj)
  }

  OnClickInternal(_event: KroMouseEvent): void {}

  /** Opens the object's popups. Returns whether the click has opened any, for this object or for one inside it. */
  _openPopups(event: KroMouseEvent, obj: LogicalObject): boolean {
    const info = this._eventInfo.get(event)
    if (info?.popupDisplayed) return true
    const position = new KroPoint(event.pageX, event.pageY)
    const isShown = this.PopupHandler.processClick(obj, this._getShowPopupBehaviors(obj), position)
    if (info) info.popupDisplayed = isShown
    return isShown
  }

  _fireActionEvent(obj: LogicalObject): void {
    const event = new KroActionEvent(KroActionEvent.SUBTYPE_ACTION, obj.getId?.() as string)
    addContextInfo(obj, event)
    this.FireEvent(event)
  }

  PreOnDblClick(event: KroMouseEvent): void {
    this._propagateEvent('dblclick', event, this.OnDblClick)
  }

  OnDblClick(event: KroMouseEvent): void {
    if (this._clickTimer.isRunning()) {
      this._clickTimer.stop()
      this._savedClickEvent = undefined
    } else if (KroAgent.getAgent().getPlatform() === KroAgent.IE_PLATFORM) {
      // Internet Explorer reports the second click only as a double click.
      const obj = this.GetLogicalObject(this.GetCurrentTargetForEvent(event))
      if (obj && !obj.isDoubleClickable?.()) this.OnClick(event)
    }
  }

  PreOnContextMenu(event: KroMouseEvent): void {
    this._propagateEvent('contextmenu', event, this.OnContextMenu)
  }

  OnContextMenu(event: KroMouseEvent): void {
    const obj = this.GetLogicalObject(this.GetCurrentTargetForEvent(event))
    if (isNavigable(obj)) this.setFocus(obj)
    this._onContextMenuHelper(event, obj)
  }

  PreOnMouseMove(event: KroMouseEvent): void {
    this._propagateEvent('mousemove', event, this.OnMouseMove)
  }

  OnMouseMove(event: KroMouseEvent): void {
    if (this._bIgnoreClickAfterDrag && this._bMouseDown) this._bMouseDrag = true
    const target = this.GetCurrentTargetForEvent(event)
    const obj = this.GetLogicalObject(target)
    const { pageX, pageY } = event
    const stagePos = this._context.getPointerPosition(event)
    if (this.MarqueeHandler?.processDragMove(stagePos)) event.preventDefault()
    if (!obj) return
    this._showTip(event, target, obj)
    this.PopupHandler.processMouseMove(new KroPoint(pageX, pageY))
    this._setDragCandidate(event, obj)
  }

  /** Of nested objects, the innermost one that has a tooltip shows it. */
  _showTip(event: KroMouseEvent, target: KroDisplayable | undefined, obj: LogicalObject): void {
    const info = this._eventInfo.get(event)
    if (info?.tooltipDisplayed) return
    if (!this.IsTooltipShowable(obj, this._context.getPointerPosition(event))) this.hideTooltip()
    else if (this._processShowTooltip(target, obj, event.pageX, event.pageY) && info) {
      info.tooltipDisplayed = true
    }
  }

  /** Of nested components, the innermost one sets what can be dragged. */
  _setDragCandidate(event: KroMouseEvent, obj: LogicalObject | undefined): void {
    if (!event.dragSourceSet) this.DragSource?.setDragCandidate(obj)
    event.dragSourceSet = true
  }

  PreOnMouseOver(event: KroMouseEvent): void {
    this._propagateEvent('mouseover', event, this.OnMouseOver)
    this._propagateRollover('rollover', event, this.OnRollOver)
  }

  OnMouseOver(event: KroMouseEvent): void {
    const obj = this.GetLogicalObject(this.GetCurrentTargetForEvent(event))
    if (!obj) {
      // The object that the tooltip is about may have been removed from under the pointer.
      this._hideOwnTooltip()
      return
    }
    this.getSelectionHandler(obj)?.processMouseOver(obj)
    // When a shape appears under a resting mouse, no mouse move is reported.
    this._showTip(event, this.GetCurrentTargetForEvent(event), obj)
    const info = this._eventInfo.get(event)
    if (info?.popupDisplayed) return
    const position = new KroPoint(event.pageX, event.pageY)
    const isShown = this.PopupHandler.processMouseOver(obj, this._getShowPopupBehaviors(obj), position)
    if (info) info.popupDisplayed = isShown
  }

  /** Reports that the pointer leaves an object only once, not for each of its shapes. */
  PreOnMouseOut(event: KroMouseEvent): void {
    const entered = this.GetLogicalObject(event.relatedTarget)
    this._propagateRollover('rollout', event, this.OnRollOut)
    this._withEventInfo(event, info => {
      if (!this.GetLogicalObject(event.target)) this.OnMouseOut(event)
      for (let obj = event.target; obj; obj = obj.getParent()) {
        const left = this.GetLogicalObject(obj, true)
        if (!left) continue
        if (left === entered) return
        info.currentTarget = obj
        this.OnMouseOut(event)
        if (!this.IsPropagationEnabled('mouseout', event, obj)) return
      }
    })
  }

  OnMouseOut(event: KroMouseEvent): void {
    const obj = this.GetLogicalObject(this.GetCurrentTargetForEvent(event))
    if (!obj || this.GetLogicalObject(event.relatedTarget) === obj) return
    this.getSelectionHandler(obj)?.processMouseOut(obj)
    // Some objects draw focus and hover in the same way, so hiding the hover effect has hidden the focus, too.
    const focus = this.getFocus()
    if (obj === focus && this._receivedKeypress && !focus.isShowingKeyboardFocusEffect()) {
      focus.showKeyboardFocusEffect()
    }
    this.hideTooltip()
    this.PopupHandler.processMouseOut(obj)
  }

  /** The object under the pointer may have been removed earlier, without a "mouseout" event. */
  OnMouseLeave(): void {
    this._hideOwnTooltip()
  }

  addRolloverType(type: Class): void {
    this._rolloverTypes.push(type)
  }

  removeRolloverType(type: Class): void {
    const index = this._rolloverTypes.indexOf(type)
    if (index >= 0) this._rolloverTypes.splice(index, 1)
  }

  /** Calls the handler for each object that the pointer has entered or left, innermost first. */
  _propagateRollover(type: string, event: KroMouseEvent, handler: (event: KroMouseEvent) => void): void {
    const others = new Set(this._getRolloverHierarchy(event.relatedTarget))
    const passed = this._getRolloverHierarchy(event.target).filter(obj => !others.has(obj))
    this._withEventInfo(event, info => {
      for (const obj of passed) {
        info.currentTarget = obj
        handler.call(this, event)
        if (!this.IsPropagationEnabled(type, event, obj)) return
      }
    })
  }

  _getRolloverHierarchy(target: KroDisplayable | undefined): KroDisplayable[] {
    if (!this._rolloverTypes.length) return []
    return (target?.getPathToStage() ?? []).filter(obj => {
      const logicalObject = this.GetLogicalObject(obj, true)
      return this._rolloverTypes.some(type => logicalObject instanceof type)
    })
  }

  OnRollOver(_event: KroMouseEvent): void {}

  OnRollOut(_event: KroMouseEvent): void {}

  PreOnMouseDown(event: KroMouseEvent): void {
    this.SetIgnoreNextClick(false)
    this._awaitRelease(event)
    this._propagateEvent('mousedown', event, this.OnMouseDown)
  }

  /** The browser sends no click if new data have removed what was pressed, so the release counts as one. */
  _awaitRelease(press: KroMouseEvent): void {
    this._stopAwaiting?.()
    this._stopAwaiting = onMouseRelease(({ pageX, pageY }) => {
      if (press.button !== 0 || !press.target?._isGone()) return
      press.target = this._findPresent(press.target)
      const isInPlace = Math.hypot(pageX - press.pageX, pageY - press.pageY) <= SLOP
      if (press.target && isInPlace) this.PreOnClick(press)
      // While the pressed shape fades out, the browser may send a click to the whole component.
      this.SetIgnoreNextClick(true)
    })
  }

  OnMouseDown(event: KroMouseEvent): void {
    if (this._bIgnoreClickAfterDrag) this._bMouseDown = true
    const obj = this.GetLogicalObject(this.GetCurrentTargetForEvent(event))
    if (this.isInActionPopup()) this.CustomTooltipManager.closeActionTooltip()
    this._startMarquee(event, obj)
    this._setDragCandidate(event, obj)
  }

  /** The marquee ends when the button is released, even outside the component. */
  _startMarquee(event: KroMouseEvent, obj: LogicalObject | undefined): void {
    const marquee = this.MarqueeHandler
    if (!marquee?.processDragStart(this._context.getPointerPosition(event), obj)) return
    event.preventDefault()
    this._stopMarquee?.()
    this._stopMarquee = onMouseRelease(release =>
      marquee.processDragEnd(this._context.getPointerPosition(release)),
    )
  }

  /** For components that can be dragged: follows the mouse even when it leaves the component. */
  FollowMouse(move: (event: MouseEvent) => void, end: (event: MouseEvent) => void): void {
    this._stopFollowing?.()
    this._stopFollowing = followMouse(move, end)
  }

  PreOnMouseUp(event: KroMouseEvent): void {
    this._propagateEvent('mouseup', event, this.OnMouseUp)
  }

  OnMouseUp(_event: KroMouseEvent): void {
    if (this._bMouseDown && this._bMouseDrag) this.SetIgnoreNextClick(true)
    this._bMouseDown = false
    this._bMouseDrag = false
  }
}
KroObj.createSubclass(MouseDispatch, KeyboardDispatch, 'MouseDispatch')
