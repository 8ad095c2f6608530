import { KroTimer } from '../../animation/timer.ts'
import type { ComponentCallback } from '../../browser/event-dispatcher.ts'
import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import { KroPoint, type KroRectangle } from '../../draw/values.ts'
import type { KroComponentTouchEvent } from '../../events/component-events.ts'
import type { KroTouchEvent } from '../../events/input-events.ts'
import { isSelectable, type LogicalObject } from '../logical-object.ts'
import { KroSelectionHandler } from '../selection-handler.ts'
import type { KroTouchManager } from '../touch/touch-manager.ts'
import { MouseDispatch } from './mouse.ts'

/** How soon a resting finger is told what has changed beneath it, in milliseconds. */
const FOLLOW_INTERVAL = 50

/**
 * Ends that wait for the timers that were due before them: a finger may have been held just long enough. A component
 * within another comes first, also when the next touch is there before the timers.
 */
let touchEnds: { manager: TouchDispatch; event: KroTouchEvent }[] = []

function handleTouchEnd(): void {
  const end = touchEnds.shift()
  if (!end) return
  end.manager.HandleImmediateTouchEndInternal(end.event)
  end.manager._fireLogicalEvents(end.event)
}

/**
 * What an event manager does with fingers. Each touch event goes to the touch manager first, then to the widgets
 * inside the component, and comes back here, where the touch manager says what it means.
 */
export abstract class TouchDispatch extends MouseDispatch {
  declare TouchManager: KroTouchManager | undefined
  /** Runs while a finger is held. */
  declare _followTimer: KroTimer

  override Init(context: KroContext, callback?: ComponentCallback, callbackObj?: unknown): void {
    super.Init(context, callback, callbackObj)
    this.TouchManager = undefined
    this._followTimer = new KroTimer(context, FOLLOW_INTERVAL, this._followDrawing, this)
  }

  _stopTouch(): void {
    this._followTimer.stop()
    touchEnds = touchEnds.filter(end => end.manager !== this)
  }

  setTouchRegionBounds(bounds: KroRectangle | undefined): void {
    this.TouchManager?.setTouchRegionBounds(bounds)
  }

  OnTouchStartCapture(event: KroTouchEvent): void {
    try {
      while (touchEnds.length) handleTouchEnd()
    } finally {
      // Before a component within closes the popup.
      if (event.isInitialTouch()) this._popupJustClosed = false
      this.TouchManager?.preEventBubble(event)
    }
  }

  OnTouchMoveCapture(event: KroTouchEvent): void {
    this.TouchManager?.preEventBubble(event)
  }

  OnTouchEndCapture(event: KroTouchEvent): void {
    this.TouchManager?.preEventBubble(event)
  }

  OnTouchStartBubble(event: KroTouchEvent): void {
    const info = this.TouchManager?.getTouchInfo(event.changedTouches[0]?.identifier)
    this.DragSource?.setDragCandidate(this.GetLogicalObject(info?.startTarget))
    if (this.isInActionPopup()) {
      this.CustomTooltipManager.closeActionTooltip()
      this.TouchManager?.resetTouchHold()
    }
    this.HandleImmediateTouchStartInternal(event)
    this._fireLogicalEvents(event)
    this._processMultiTouchTooltip()
  }

  OnTouchMoveBubble(event: KroTouchEvent): void {
    this._prevActionClear = false
    this.HandleImmediateTouchMoveInternal(event)
    this._fireLogicalEvents(event)
    this._processMultiTouchTooltip()
  }

  OnTouchEndBubble(event: KroTouchEvent): void {
    touchEnds.push({ manager: this, event })
    new KroTimer(this._context, 0, handleTouchEnd, undefined, 1).start()
  }

  /** Whatever the component's owner makes of it, the event is over then. */
  _fireLogicalEvents(event: KroTouchEvent): void {
    try {
      this.TouchManager?.fireLogicalEvents(event)
    } finally {
      this.TouchManager?.postEventBubble(event)
    }
  }

  HandleImmediateTouchStartInternal(_event: KroTouchEvent): void {}

  HandleImmediateTouchMoveInternal(_event: KroTouchEvent): void {}

  HandleImmediateTouchEndInternal(_event: KroTouchEvent): void {}

  /** The tip of what is held stands above the fingers. */
  _processMultiTouchTooltip(): void {
    const info = this.TouchManager?.getTooltipInfo()
    const obj = info?.touchIds.length ? this.GetLogicalObject(info.tooltipTarget) : undefined
    if (obj) {
      const { x, y } = this.TouchManager!.calcAveragePosition(info!.touchIds)
      this._processShowTooltip(info!.tooltipTarget, obj, x, y)
    } else this._hideOwnTooltip()
  }

  /** New data leave a resting finger its tip, with what it says now. */
  _followDrawing(): void {
    if (this.TouchManager?.followDrawing()) this._processMultiTouchTooltip()
    else this._followTimer.stop()
  }

  OnTouchHoverStart(event: KroComponentTouchEvent): void {
    this._followTimer.start()
    this.UpdateTouchHoverFeedback(event.targetObj)
    this.ProcessMagnifyStart(pagePointOf(event), this.GetLogicalObject(event.targetObj))
    this.HandleTouchHoverStartInternal(event)
    this._processMultiTouchTooltip()
    this._prevActionClear = false
  }

  OnTouchHoverMove(event: KroComponentTouchEvent): void {
    this.UpdateTouchHoverFeedback(event.targetObj)
    this.ProcessMagnify(pagePointOf(event), this.GetLogicalObject(event.targetObj))
    this.HandleTouchHoverMoveInternal(event)
    this.PopupHandler.processMouseMove(pagePointOf(event))
  }

  OnTouchHoverOver(event: KroComponentTouchEvent): void {
    this.HandleTouchHoverOverInternal(event)
    const obj = this.GetLogicalObject(event.targetObj)
    this.getSelectionHandler(obj)?.processMouseOver(obj)
    this.PopupHandler.processMouseOver(obj, this._getShowPopupBehaviors(obj), pagePointOf(event))
  }

  OnTouchHoverOut(event: KroComponentTouchEvent): void {
    this.HandleTouchHoverOutInternal(event)
    const obj = this.GetLogicalObject(event.targetObj)
    this.getSelectionHandler(obj)?.processMouseOut(obj)
    this.PopupHandler.processMouseOut(obj)
  }

  /** Selects what the finger was lifted from, and offers its menu. */
  OnTouchHoverEnd(event: KroComponentTouchEvent): void {
    this._followTimer.stop()
    this._hideMagnify()
    this.HandleTouchHoverEndInternal(event)
    // The system has taken the finger away, or it drags something: nobody has chosen anything.
    if (event._isCancelEvent) return
    const obj = this.GetLogicalObject(event.targetObj)
    if (!obj?.isSelected?.()) this._processTouchSelection(obj, true)
    this.ProcessTouchContextMenu(event, obj)
    this._processActionPopup(event.targetObj, pagePointOf(event))
  }

  OnTouchClick(event: KroComponentTouchEvent): void {
    const { targetObj } = event
    const obj = this.GetLogicalObject(targetObj)
    const position = pagePointOf(event)
    this.PopupHandler.processClick(obj, this._getShowPopupBehaviors(obj), position)
    if (this.HandleTouchClickInternal(event)) {
      event.touchEvent?.blockTap()
      return
    }
    this._processTouchSelection(obj, this._popupJustClosed)
    if (!this.CustomTooltipManager.displayActionPopup()) return
    this.UpdateActionTooltipLaunchedFeedback(targetObj, position)
    this._startActionPopup(targetObj, position)
  }

  OnTouchDblClick(_event: KroComponentTouchEvent): void {}

  /** A finger adds to a selection of several. Only a tap beside all objects clears it, and asks before it does. */
  _processTouchSelection(obj: LogicalObject | undefined, preventClear: boolean): void {
    const isClearAllowed = !preventClear && !this._prevActionClear
    this._prevActionClear = false
    const handler = this.getSelectionHandler(obj)
    if (isSelectable(obj)) this.ProcessSelectionEventHelper(obj, true)
    else if (!handler || !isClearAllowed) return
    else if (
      this.isClearMenuAllowed() &&
      handler.getType() === KroSelectionHandler.TYPE_MULTIPLE &&
      handler.getSelectedCount() > 1
    ) {
      this.addClearAllActionItem()
    } else if (handler.processClick(undefined, false)) this.fireSelectionEvent(obj)
  }

  /** Shows that something is under the finger. */
  UpdateTouchHoverFeedback(_targetObj: KroDisplayable | undefined): void {}

  HandleTouchHoverStartInternal(_event: KroComponentTouchEvent): void {}

  HandleTouchHoverMoveInternal(_event: KroComponentTouchEvent): void {}

  HandleTouchHoverEndInternal(_event: KroComponentTouchEvent): void {}

  HandleTouchHoverOverInternal(_event: KroComponentTouchEvent): void {}

  HandleTouchHoverOutInternal(_event: KroComponentTouchEvent): void {}

  /** Answers whether the tap has been handled, and means nothing else, here and for the components around. */
  HandleTouchClickInternal(_event: KroComponentTouchEvent): boolean {
    return false
  }
}
KroObj.createSubclass(TouchDispatch, MouseDispatch, 'TouchDispatch')

function pagePointOf({ touch }: KroComponentTouchEvent): KroPoint {
  return new KroPoint(touch.pageX, touch.pageY)
}
