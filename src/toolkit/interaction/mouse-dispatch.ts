import type { ComponentCallback } from '../browser/event-dispatcher.ts'
import type { KroContext } from '../core/context.ts'
import { KroObj } from '../core/obj.ts'
import { KroTimer } from '../core/timer.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroPoint } from '../draw/values.ts'
import { EventManagerCore } from './event-manager-core.ts'
import type { KroMouseEvent } from './input-events.ts'

/** How long a click waits for a second one, where a double click means something else. */
const DOUBLE_CLICK_DELAY = 250

/** What an event manager does with a mouse. */
export abstract class MouseDispatch extends EventManagerCore {
  declare _clickTimer: KroTimer
  /** The click that waits. */
  declare _savedClickEvent: KroMouseEvent | undefined

  override Init(context: KroContext, callback?: ComponentCallback, callbackObj?: unknown): void {
    super.Init(context, callback, callbackObj)
    this._clickTimer = new KroTimer(context, DOUBLE_CLICK_DELAY, this._onClickTimerEnd, this, 1)
  }

  PreOnClick(event: KroMouseEvent): void {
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

  IsDoubleClickable(target: KroDisplayable | undefined): boolean {
    for (let obj = target; obj; obj = obj.getParent()) {
      const logicalObject = this.GetLogicalObject(obj, true)
      if (!logicalObject) continue
      if (logicalObject.isDoubleClickable?.()) return true
      if (!this.IsPropagationEnabled('dblclick', undefined, obj)) return false
    }
    return false
  }

  PreOnDblClick(event: KroMouseEvent): void {
    this._propagateEvent('dblclick', event, this.OnDblClick)
  }

  PreOnMouseMove(event: KroMouseEvent): void {
    this._propagateEvent('mousemove', event, this.OnMouseMove)
  }

  PreOnMouseOver(event: KroMouseEvent): void {
    this._propagateEvent('mouseover', event, this.OnMouseOver)
  }

  /** The pointer leaves an object, not each of its shapes. */
  PreOnMouseOut(event: KroMouseEvent): void {
    const entered = this.GetLogicalObject(event.relatedTarget)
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

  PreOnMouseDown(event: KroMouseEvent): void {
    this._propagateEvent('mousedown', event, this.OnMouseDown)
  }

  PreOnMouseUp(event: KroMouseEvent): void {
    this._propagateEvent('mouseup', event, this.OnMouseUp)
  }

  OnClick(event: KroMouseEvent): void {
    const obj = this.GetLogicalObject(this.GetCurrentTargetForEvent(event))
    this.OnClickInternal(event)
    this.ProcessSelectionEventHelper(obj, event.ctrlKey)
  }

  OnClickInternal(_event: KroMouseEvent): void {}

  /** The click that waited for this one is no click. */
  OnDblClick(_event: KroMouseEvent): void {
    this._clickTimer.stop()
    this._savedClickEvent = undefined
  }

  OnMouseMove(event: KroMouseEvent): void {
    const target = this.GetCurrentTargetForEvent(event)
    const obj = this.GetLogicalObject(target)
    if (!obj) return
    const info = this._eventInfo.get(event)
    if (!info?.tooltipDisplayed) {
      if (!this.IsTooltipShowable(obj, this._getStagePosition(event))) this.hideTooltip()
      else if (this._processShowTooltip(target, obj, event.pageX, event.pageY) && info) {
        info.tooltipDisplayed = true
      }
    }
  }

  OnMouseOver(event: KroMouseEvent): void {
    const obj = this.GetLogicalObject(this.GetCurrentTargetForEvent(event))
    this.getSelectionHandler(obj)?.processMouseOver(obj)
  }

  OnMouseOut(event: KroMouseEvent): void {
    const obj = this.GetLogicalObject(this.GetCurrentTargetForEvent(event))
    if (!obj || this.GetLogicalObject(event.relatedTarget) === obj) return
    this.getSelectionHandler(obj)?.processMouseOut(obj)
    this.hideTooltip()
  }

  OnMouseDown(_event: KroMouseEvent): void {}

  OnMouseUp(_event: KroMouseEvent): void {}

  _getStagePosition({ pageX, pageY }: Pick<KroMouseEvent, 'pageX' | 'pageY'>): KroPoint {
    return this._context.getRelativePosition(pageX, pageY) ?? new KroPoint(pageX, pageY)
  }
}
KroObj.createSubclass(MouseDispatch, EventManagerCore, 'MouseDispatch')
