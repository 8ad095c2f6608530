import type { ComponentCallback } from '../../browser/event-dispatcher.ts'
import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import type { KroFont } from '../../display/font.ts'
import type { KroFill } from '../../draw/fills.ts'
import type { KroPoint } from '../../draw/values.ts'
import { KroActionTooltipEvent } from '../../events/component-events.ts'
import { KroContextMenuHandler } from '../../popups/context-menu.ts'
import { KroCustomTooltip } from '../../popups/custom-tooltip.ts'
import {
  type ActionEvent,
  type ActionListener,
  KroContextMenuTooltipItem,
  KroCustomTooltipItem,
} from '../../popups/custom-tooltip-items.ts'
import { isSelectable, type LogicalObject } from '../logical-object.ts'
import { TipDisplay } from './tips.ts'

const { TOOLTIP_CLOSED_TYPE, TOOLTIP_STARTED_TYPE } = KroActionTooltipEvent

/**
 * The action popup, which offers what can be done with an object. All components of a stage share it, and are notified
 * when it opens and closes.
 */
export abstract class ActionPopup extends TipDisplay {
  static readonly CLEAR_SELECTION_ACTION_TYPE = 'clearSelectionActionType'

  declare ContextMenuHandler: KroContextMenuHandler | undefined
  declare _isInActionPopup: boolean
  /** Whether this component has opened the popup. */
  declare _isPopupOwner: boolean
  /** Set when the popup closes: the touch that closed it does not clear the selection. */
  declare _popupJustClosed: boolean
  /** Set when a popup that offered "Clear Selection" closes: the next tap does not clear the selection either. */
  declare _prevActionClear: boolean

  override Init(context: KroContext, callback?: ComponentCallback, callbackObj?: unknown): void {
    super.Init(context, callback, callbackObj)
    this._isInActionPopup = false
    this._isPopupOwner = false
    this._popupJustClosed = false
    this._prevActionClear = false
    const manager = this.CustomTooltipManager
    manager.addTooltipEventListener(TOOLTIP_CLOSED_TYPE, this.OnActionTooltipClosed, this)
    manager.addTooltipEventListener(TOOLTIP_STARTED_TYPE, this.OnActionTooltipStarted, this)
  }

  _leaveActionPopup(): void {
    const manager = this.CustomTooltipManager
    if (this._isPopupOwner) manager.closeActionTooltip()
    manager.removeTooltipEventListener(TOOLTIP_CLOSED_TYPE, this.OnActionTooltipClosed, this)
    manager.removeTooltipEventListener(TOOLTIP_STARTED_TYPE, this.OnActionTooltipStarted, this)
  }

  setContextMenuHandler(handler: KroContextMenuHandler | undefined): void {
    this.ContextMenuHandler = handler
  }

  setCustomTooltipStyle(fill: KroFill | undefined, font: KroFont | undefined): void {
    const tooltip = this.CustomTooltipManager.getActionTooltip()
    if (fill) tooltip.setTooltipFill(fill)
    if (!font) return
    tooltip.setFont(font)
    tooltip.setMenuFontSize(font.getSize())
  }

  isInActionPopup(): boolean {
    return this._isInActionPopup
  }

  OnActionTooltipStarted(_event: KroActionTooltipEvent): void {
    this._isInActionPopup = true
  }

  OnActionTooltipClosed(event: KroActionTooltipEvent): void {
    this._popupJustClosed = true
    this._isInActionPopup = false
    this._isPopupOwner = false
    const tooltip = this.CustomTooltipManager.getActionTooltip()
    if (tooltip.containsMenuId(ActionPopup.CLEAR_SELECTION_ACTION_TYPE)) this._prevActionClear = true
    this.UpdateActionTooltipClosedFeedback(event.targetObj)
  }

  /** Returns the type of menu for the number of selected objects. */
  GetContextMenuType(obj: LogicalObject | undefined): string {
    const count = this.getSelectionHandler(obj)?.getSelectedCount() ?? 0
    if (!count) return KroContextMenuHandler.TYPE_BODY_CONTEXT_MENU
    return count === 1
      ? KroContextMenuHandler.TYPE_CONTEXT_MENU
      : KroContextMenuHandler.TYPE_MULTI_SELECT_CONTEXT_MENU
  }

  _getContextMenuId(obj: LogicalObject | undefined): unknown {
    return obj?.getContextMenuId?.()
  }

  /** Adds the items of the object's menu to the popup. Returns whether there are any. */
  ProcessTouchContextMenu(_event: unknown, obj: LogicalObject | undefined): boolean {
    const handler = this.ContextMenuHandler
    if (!handler) return false
    const isBody = !obj?.isSelected?.() && !isSelectable(obj)
    const type = isBody ? KroContextMenuHandler.TYPE_BODY_CONTEXT_MENU : this.GetContextMenuType(obj)
    const isAllowed = obj?.isSelected?.() || type === KroContextMenuHandler.TYPE_BODY_CONTEXT_MENU
    const items = isAllowed ? handler.getMenuItems(type, this._getContextMenuId(obj)) : undefined
    if (!items?.length) return false
    const tooltip = this.CustomTooltipManager.getActionTooltip()
    tooltip.setTooltipBorderColor(KroCustomTooltip.DEFAULT_BORDER_COLOR)
    items.forEach((item, index) => {
      const action = [this._context, `item${index}`, this.ContextMenuItemListener, this, item] as const
      tooltip.addMenuItem(new KroContextMenuTooltipItem(...action))
    })
    return true
  }

  ContextMenuItemListener({ menuItem }: ActionEvent): void {
    this.FireEvent(menuItem!.getEvent())
  }

  addActionTooltipMenuItem(id: string, text: string, listener: ActionListener, obj: unknown): void {
    const item = new KroCustomTooltipItem(this._context, id, text, listener, obj)
    this.CustomTooltipManager.getActionTooltip().addMenuItem(item)
  }

  addClearAllActionItem(): void {
    const text = this.GetClearSelectionText()
    const type = ActionPopup.CLEAR_SELECTION_ACTION_TYPE
    this.addActionTooltipMenuItem(type, text, this._actionTooltipClearListener, this)
    const tooltip = this.CustomTooltipManager.getActionTooltip()
    tooltip.setTooltipBorderColor(KroCustomTooltip.DEFAULT_BORDER_COLOR)
  }

  GetClearSelectionText(): string {
    return 'Clear Selection'
  }

  isClearMenuAllowed(): boolean {
    return true
  }

  _actionTooltipClearListener({ targetObj }: ActionEvent): void {
    const obj = this.GetLogicalObject(targetObj)
    if (this.getSelectionHandler(obj)?.processClick(undefined, false)) this.fireSelectionEvent(obj)
  }

  /** Listener for components that offer to select the object that the popup was opened for. */
  _actionTooltipSelectListener({ targetObj }: ActionEvent): void {
    this.ProcessSelectionEventHelper(this.GetLogicalObject(targetObj), true)
  }

  /** Opens the popup if it has any actions. The position is relative to the page. */
  _processActionPopup(targetObj: KroDisplayable | undefined, position: KroPoint): boolean {
    if (!this.CustomTooltipManager.displayActionPopup()) {
      this.UpdateActionPopupHiddenFeedback(targetObj)
      return false
    }
    this.SetupTouchTooltip(targetObj)
    this.UpdateActionPopupShownFeedback(targetObj)
    this._startActionPopup(targetObj, position)
    return true
  }

  _startActionPopup(targetObj: KroDisplayable | undefined, { x, y }: KroPoint): void {
    this._isPopupOwner = true
    this.CustomTooltipManager.startActionPopupAtPosition(x, y, targetObj)
  }

  SetupTouchTooltip(targetObj: KroDisplayable | undefined): void {
    const tooltip = this.CustomTooltipManager.getActionTooltip()
    if (tooltip.getTooltipBorderColor()) return
    tooltip.setTooltipBorderColor(this.GetTooltipColor(this.GetLogicalObject(targetObj)))
  }

  // Hooks for showing which object the popup is about.

  UpdateActionPopupShownFeedback(_targetObj: KroDisplayable | undefined): void {}

  UpdateActionPopupHiddenFeedback(_targetObj: KroDisplayable | undefined): void {}

  UpdateActionTooltipLaunchedFeedback(_targetObj: KroDisplayable | undefined, _position: KroPoint): void {}

  UpdateActionTooltipClosedFeedback(_targetObj: KroDisplayable | undefined): void {}
}
KroObj.createSubclass(ActionPopup, TipDisplay, 'ActionPopup')
