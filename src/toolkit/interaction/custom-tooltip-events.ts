import type { ComponentCallback } from '../browser/event-dispatcher.ts'
import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import type { KroComponentTouchEvent } from '../events/component-events.ts'
import type { KroMouseEvent, KroTouchEvent } from '../events/input-events.ts'
import { actionOf } from '../popups/custom-tooltip.ts'
import type { KroCustomTooltipManager } from '../popups/custom-tooltip-manager.ts'
import { KroEventManager } from './event-manager/event-manager.ts'

/** Runs the actions that the user chooses in the action popup. */
export class KroCustomTooltipEventHandler extends KroEventManager {
  declare _tooltipManager: KroCustomTooltipManager

  constructor(
    context?: KroContext,
    tooltipManager?: KroCustomTooltipManager,
    callback?: ComponentCallback,
    callbackObj?: unknown,
  ) {
    super()
    if (new.target === KroCustomTooltipEventHandler) {
      this.Init(context!, tooltipManager, callback, callbackObj)
    }
  }

  override Init(
    context: KroContext,
    tooltipManager?: any,
    callback?: ComponentCallback,
    callbackObj?: unknown,
  ): void {
    this._tooltipManager = tooltipManager
    super.Init(context, callback, callbackObj)
  }

  override OnClickInternal(event: KroMouseEvent): void {
    this._choose(event.target)
  }

  override HandleImmediateTouchStartInternal(event: KroTouchEvent): void {
    event.blockTouchHold()
  }

  override HandleTouchClickInternal(event: KroComponentTouchEvent): boolean {
    this._choose(event.targetObj)
    return false
  }

  /** Closes the popup first, so that the component looks as it did before when the action runs. */
  _choose(target: KroDisplayable | undefined): void {
    const action = actionOf(target)
    if (!action || action.isDisabled()) return
    const popupObj = this._tooltipManager.getActionPopupObj()
    this._tooltipManager.closeActionTooltip()
    action.FireActionTooltipItem(popupObj)
  }
}
KroObj.createSubclass(KroCustomTooltipEventHandler, KroEventManager, 'KroCustomTooltipEventHandler')
