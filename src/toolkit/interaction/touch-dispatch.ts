import type { ComponentCallback } from '../browser/event-dispatcher.ts'
import type { KroContext } from '../core/context.ts'
import { KroObj } from '../core/obj.ts'
import { KroTimer } from '../core/timer.ts'
import { KroPoint, type KroRectangle } from '../draw/values.ts'
import type { KroComponentTouchEvent } from './component-events.ts'
import type { KroTouchEvent } from './input-events.ts'
import { isSelectable, type LogicalObject } from './logical-object.ts'
import { MouseDispatch } from './mouse-dispatch.ts'
import type { KroTouchManager } from './touch-manager.ts'

/** Taps that a component has handled are no taps for the components around it. */
const handledTaps = new WeakSet<Event>()

/**
 * What an event manager does with fingers. Each touch event goes to the touch manager first, then to the widgets
 * inside the component, and comes back here, where the touch manager says what it means.
 */
export abstract class TouchDispatch extends MouseDispatch {
  declare TouchManager: KroTouchManager | undefined
  /** Ends that wait for the timers that were due before them: a finger may have been held just long enough. */
  declare _touchEnds: KroTouchEvent[]

  override Init(context: KroContext, callback?: ComponentCallback, callbackObj?: unknown): void {
    super.Init(context, callback, callbackObj)
    this.TouchManager = undefined
    this._touchEnds = []
  }

  setTouchRegionBounds(bounds: KroRectangle | undefined): void {
    this.TouchManager?.setTouchRegionBounds(bounds)
  }

  OnTouchStartCapture(event: KroTouchEvent): void {
    while (this._touchEnds.length) this._handleTouchEnd()
    this.TouchManager?.preEventBubble(event)
  }

  OnTouchMoveCapture(event: KroTouchEvent): void {
    this.TouchManager?.preEventBubble(event)
  }

  OnTouchEndCapture(event: KroTouchEvent): void {
    this.TouchManager?.preEventBubble(event)
  }

  OnTouchStartBubble(event: KroTouchEvent): void {
    this.HandleImmediateTouchStartInternal(event)
    this._fireLogicalEvents(event)
    this._processMultiTouchTooltip()
  }

  OnTouchMoveBubble(event: KroTouchEvent): void {
    this.HandleImmediateTouchMoveInternal(event)
    this._fireLogicalEvents(event)
    this._processMultiTouchTooltip()
  }

  OnTouchEndBubble(event: KroTouchEvent): void {
    this._touchEnds.push(event)
    new KroTimer(this._context, 0, this._handleTouchEnd, this, 1).start()
  }

  _handleTouchEnd(): void {
    const event = this._touchEnds.shift()
    if (!event) return
    this.HandleImmediateTouchEndInternal(event)
    this._fireLogicalEvents(event)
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
      this._processShowTooltip(undefined, obj, x, y)
    } else if (this._isTooltipShown()) this.hideTooltip()
  }

  OnTouchHoverStart(event: KroComponentTouchEvent): void {
    this.HandleTouchHoverStartInternal(event)
    this._processMultiTouchTooltip()
  }

  OnTouchHoverMove(event: KroComponentTouchEvent): void {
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

  /** Selects what the finger was lifted from. */
  OnTouchHoverEnd(event: KroComponentTouchEvent): void {
    this.HandleTouchHoverEndInternal(event)
    const obj = this.GetLogicalObject(event.targetObj)
    if (!obj?.isSelected?.()) this._processTouchSelection(obj, !!event._isCancelEvent, false)
  }

  OnTouchClick(event: KroComponentTouchEvent): void {
    const native = event.touchEvent?.getNativeEvent()
    if (native && handledTaps.has(native)) return
    const obj = this.GetLogicalObject(event.targetObj)
    this.PopupHandler.processClick(obj, this._getShowPopupBehaviors(obj), pagePointOf(event))
    if (this.HandleTouchClickInternal(event)) {
      if (native) handledTaps.add(native)
      return
    }
    this._processTouchSelection(obj, false, true)
  }

  OnTouchDblClick(_event: KroComponentTouchEvent): void {}

  /** A finger adds to a selection of several. Only a tap beside all objects clears it. */
  _processTouchSelection(obj: LogicalObject | undefined, preventClear: boolean, isTap: boolean): void {
    const handler = this.getSelectionHandler(obj)
    if (!handler) return
    if (isSelectable(obj)) this.ProcessSelectionEventHelper(obj, true)
    else if (isTap && !preventClear) this.ProcessSelectionEventHelper(undefined, false)
  }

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
