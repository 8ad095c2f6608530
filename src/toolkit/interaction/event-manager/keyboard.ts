import { KroSvgContext } from '../../back-end/svg-context.ts'
import { KroObj, lateClass } from '../../core/obj.ts'
import type { KroStage } from '../../display/container.ts'
import type { KroContext } from '../../display/context.ts'
import { KroStyleUtils } from '../../display/style-utils.ts'
import { KroPoint } from '../../draw/values.ts'
import type { KroBaseEvent, KroKeyboardEvent, KroMouseEvent } from '../../events/input-events.ts'
import type { KroKeyboardHandler } from '../keyboard-handler.ts'
import type { KroKeyboardNavigable, LogicalObject } from '../logical-object.ts'
import { ActionPopup } from './action-popup.ts'

/** Implemented by the SVG back end. */
interface EventFactory {
  generateMouseEventFromKeyboardEvent(
    event: KroKeyboardEvent,
    context: KroContext,
    type: string,
    stage: KroStage,
    stageX: number,
    stageY: number,
  ): KroMouseEvent
}

/** The keyboard part of an event manager, with the context menus that both keys and the mouse open. */
export abstract class KeyboardDispatch extends ActionPopup {
  declare KeyboardHandler: KroKeyboardHandler | undefined
  declare _focusedObj: KroKeyboardNavigable | undefined
  /** Whether the component has received a key since it got the focus. */
  declare _receivedKeypress: boolean

  /** Phones and tablets may have a keyboard as well. */
  setKeyboardHandler(handler: KroKeyboardHandler | undefined): void {
    this.KeyboardHandler = handler
  }

  getKeyboardHandler(): KroKeyboardHandler | undefined {
    return this.KeyboardHandler
  }

  getFocus(): KroKeyboardNavigable | undefined {
    return this._focusedObj
  }

  setFocus(navigable: KroKeyboardNavigable | undefined): void {
    this._focusedObj = navigable
  }

  /** Called when the component gets or loses the focus of the page. */
  setFocused(isFocused: boolean): void {
    if (this.KeyboardHandler) {
      if (isFocused) this.getFocus()?.showKeyboardFocusEffect()
      else this.getFocus()?.hideKeyboardFocusEffect()
    }
    if (!isFocused) this._receivedKeypress = false
  }

  /**
   * Shows the focus only if it came from the keyboard: after a click, the user knows what was clicked. The arrow keys
   * continue from the object that had the focus last.
   */
  OnFocus(event: KroBaseEvent): void {
    if ((event.getNativeEvent()!.target as Element).matches(':focus-visible')) this.setFocused(true)
  }

  OnBlur(): void {
    this.setFocused(false)
  }

  ShowKeyboardFocusByDefault(): boolean {
    return false
  }

  OnKeyDown(event: KroKeyboardEvent): void {
    const handler = this.KeyboardHandler
    if (!handler) return
    this._receivedKeypress = true
    this.hideTooltip()
    const focus = this.getFocus()
    if (focus && !focus.isShowingKeyboardFocusEffect()) {
      focus.showKeyboardFocusEffect()
      event.preventDefault()
    } else if (focus && handler.isContextMenuEvent(event)) this._openMenuOf(focus, event)
    else {
      const next = handler.processKeyDown(event)
      if (!next) return
      focus?.hideKeyboardFocusEffect()
      if (handler.isSelectionEvent(event)) this.ProcessSelectionEventHelper(next, !!event.shiftKey)
      else if (handler.isMultiSelectEvent(event)) this.ProcessSelectionEventHelper(next, !!event.ctrlKey)
      next.showKeyboardFocusEffect()
    }
  }

  OnKeyUp(_event: KroKeyboardEvent): void {}

  /** Opens the menu at the object's corner, as a click with the secondary button would. */
  _openMenuOf(focus: KroKeyboardNavigable, event: KroKeyboardEvent): void {
    const { x, y } = focus.getContextMenuLocation?.() ?? cornerOf(focus)
    const click = this.GenerateMouseEventFromKeyboardEvent(event, this._context.getStage(), x, y)
    if (!click) return
    // The control key is part of the shortcut, and must not add to the selection.
    click.ctrlKey = false
    this._onContextMenuHelper(click, focus)
  }

  GenerateMouseEventFromKeyboardEvent(
    event: KroKeyboardEvent,
    stage: KroStage,
    stageX: number,
    stageY: number,
  ): KroMouseEvent | undefined {
    if (!(this._context instanceof KroSvgContext)) return undefined
    const factory = lateClass<EventFactory>('KroSvgEventFactory')
    return factory.generateMouseEventFromKeyboardEvent(event, this._context, 'click', stage, stageX, stageY)
  }

  _onContextMenuHelper(event: KroMouseEvent, obj: LogicalObject | undefined): void {
    this.OnContextMenuInternal(event)
    const position = new KroPoint(event.pageX, event.pageY)
    if (this._processActionPopup(this.GetCurrentTargetForEvent(event), position)) event.preventDefault()
    this.ProcessSelectionEventHelper(obj, event.ctrlKey)
    const type = this.GetContextMenuType(obj)
    const id = this._getContextMenuId(obj)
    this.ContextMenuHandler?.prepareMenuItems(event, type, id)
    const menuEvent = this.ContextMenuHandler?.show(event, type, id)
    if (!menuEvent) return
    this._context.getTooltipManager().hideTooltip()
    this.FireEvent(menuEvent)
  }

  OnContextMenuInternal(_event: KroMouseEvent): void {}
}
KroObj.createSubclass(KeyboardDispatch, ActionPopup, 'KeyboardDispatch')

function cornerOf(navigable: KroKeyboardNavigable): KroPoint {
  const { x, y, w } = navigable.getKeyboardBoundingBox()
  return new KroPoint(KroStyleUtils.isLocaleR2L() ? x : x + w, y)
}
