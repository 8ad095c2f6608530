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

/** How often the object under a resting finger is checked for changes, in milliseconds. */
const FOLLOW_INTERVAL = 50

/**
 * Touch ends that wait for the timers that are already due, because the finger may have been held just long enough.
 * They are handled in order, so that an inner component comes first even if the next touch starts before the timers
 * run.
 */
let touchEnds: { manager: TouchDispatch; event: KroTouchEvent }[] = []

function handleTouchEnd(): void {
  const end = touchEnds.shift()
  if (!end) return
  end.manager.HandleImmediateTouchEndInternal(end.event)
  end.manager._fireLogicalEvents(end.event)
}

/**
 * The touch part of an event manager. Each touch event goes to the touch manager first, then to the widgets inside the
 * component, and then comes back here, where the touch manager reports what it means.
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
      // Must be reset before an inner component closes the popup.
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

  /** Ends the event even if the component's owner throws. */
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

  /** Shows the tooltip of the held object above the fingers. */
  _processMultiTouchTooltip(): void {
    const info = this.TouchManager?.getTooltipInfo()
    const obj = info?.touchIds.length ? this.GetLogicalObject(info.tooltipTarget) : undefined
    if (obj) {
      const { x, y } = this.TouchManager!.calcAveragePosition(info!.touchIds)
      this._processShowTooltip(info!.tooltipTarget, obj, x, y)
    } else this._hideOwnTooltip()
  }

  /** Keeps the tooltip of a resting finger when the data change, and updates its text. */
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

  /** Selects the object that the finger was lifted from, and offers its menu. */
  OnTouchHoverEnd(event: KroComponentTouchEvent): void {
    this._followTimer.stop()
    this._hideMagnify()
    this.HandleTouchHoverEndInternal(event)
    // The system has cancelled the touch, or the finger drags something: the user has not chosen anything.
    if (event._isCancelEvent) return
    const obj = this.GetLogicalObject(event.targetObj)
    if (!obj?.isSelected?.()) this._processTouchSelection(obj, true)
    this.ProcessTouchContextMenu(event, obj)
    this._processActionPopup(event.targetObj, pagePointOf(event))
  }

  _onTap(event: KroComponentTouchEvent): void {
    if (event.targetObj?._isGone()) {
      event.targetObj = this._findPresent(event.targetObj)
      if (!event.targetObj) return
    }
    this.OnTouchClick(event)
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

  /**
   * Touching an object toggles it in a multiple selection. Only a tap outside all objects clears the selection, and the
   * user is asked first if several objects are selected.
   */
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

  /** Shows that an object is under the finger. */
  UpdateTouchHoverFeedback(_targetObj: KroDisplayable | undefined): void {}

  HandleTouchHoverStartInternal(_event: KroComponentTouchEvent): void {}

  HandleTouchHoverMoveInternal(_event: KroComponentTouchEvent): void {}

  HandleTouchHoverEndInternal(_event: KroComponentTouchEvent): void {}

  HandleTouchHoverOverInternal(_event: KroComponentTouchEvent): void {}

  HandleTouchHoverOutInternal(_event: KroComponentTouchEvent): void {}

  /** Returns whether the tap has been handled. If so, it is ignored here and by the components around this one. */
  HandleTouchClickInternal(_event: KroComponentTouchEvent): boolean {
    return false
  }
}
KroObj.createSubclass(TouchDispatch, MouseDispatch, 'TouchDispatch')

function pagePointOf({ touch }: KroComponentTouchEvent): KroPoint {
  return new KroPoint(touch.pageX, touch.pageY)
}
