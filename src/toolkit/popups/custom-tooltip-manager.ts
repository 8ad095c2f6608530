import type { RichTooltipManager } from '../browser/tooltip.ts'
import { KroObj, lateClass } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroTextUtils } from '../display/font.ts'
import { KroPoint } from '../draw/values.ts'
import { KroActionTooltipEvent } from '../events/component-events.ts'
import { type ComponentEventListener, ListenerTable } from '../events/listener-table.ts'
import type { KroCustomTooltipEventHandler } from '../interaction/custom-tooltip-events.ts'
import { KroCustomTooltip } from './custom-tooltip.ts'
import { KroMagnifyLens } from './magnify-lens.ts'

/** The pointer of a tooltip beside the lens touches the rim this far above the centre. */
const RIM_ANGLE = Math.PI / 8
const POINTER_LENGTH = 12
const POINTER_DEPTH = 30

/**
 * The action popup and the magnifying lens of a stage, which all its components share. Both are shown over the page,
 * each in its own drawing, which is created when it is first needed. Positions are relative to the page.
 */
export class KroCustomTooltipManager extends KroObj {
  static readonly ACTION_POPUP_CLASS = 'QrxKROContextMenuPopup'

  declare _context: KroContext
  declare _id: string
  /** Created when it is first needed, as most drawings never open it. */
  declare _actionTooltip: KroCustomTooltip | undefined
  declare _tooltipManager: RichTooltipManager | undefined
  declare _magnifyLensManager: RichTooltipManager | undefined
  declare _magnifyLens: KroMagnifyLens | undefined
  declare _eventHandler: KroCustomTooltipEventHandler | undefined
  /** The object that the open popup was opened for. */
  declare _actionPopupObj: KroDisplayable | undefined
  declare _listeners: ListenerTable
  /** Removes the listeners that the popup needs only while it is open. */
  declare _whileOpen: AbortController | undefined

  constructor(context?: KroContext, id?: string) {
    super()
    if (new.target === KroCustomTooltipManager) this.Init(context!, id!)
  }

  Init(context: KroContext, id: string): void {
    this._context = context
    this._id = id
    this._listeners = new ListenerTable()
  }

  GetRichTooltipManager(): RichTooltipManager {
    if (!this._tooltipManager) {
      this._tooltipManager = this._context.getImplFactory().newRichTooltipManager(`${this._id}Tooltip`)
      this.initActionTooltip()
    }
    return this._tooltipManager
  }

  GetMagnifyLensManager(): RichTooltipManager {
    this._magnifyLensManager ??= this._context.getImplFactory().newRichTooltipManager(`${this._id}MagLens`)
    return this._magnifyLensManager
  }

  getMagnifyLens(): KroMagnifyLens {
    if (!this._magnifyLens) {
      this._magnifyLens = new KroMagnifyLens(this._context)
      this._magnifyLens.initialize()
    }
    return this._magnifyLens
  }

  getActionTooltip(): KroCustomTooltip {
    this._actionTooltip ??= new KroCustomTooltip(this._context, `${this._id}ActionPopup`)
    return this._actionTooltip
  }

  clearActionTooltip(): void {
    this._actionTooltip?.clearContent()
  }

  /** Makes the popup run the actions that the user taps. */
  initActionTooltip(): void {
    const context = this._tooltipManager?.GetStoredContext()
    if (!context || this._eventHandler) return
    const Handler = lateClass<typeof KroCustomTooltipEventHandler>('KroCustomTooltipEventHandler')
    this._eventHandler = new Handler(context, this)
    this._eventHandler.addListeners(this.getActionTooltip())
  }

  /** Returns the object that the open popup was opened for. */
  getActionPopupObj(): KroDisplayable | undefined {
    return this._actionPopupObj
  }

  /** Whether there are actions to offer. */
  displayActionPopup(): boolean {
    return !!this._actionTooltip?.hasMenuItems()
  }

  startActionPopupAtPosition(pageX: number, pageY: number, targetObj: KroDisplayable | undefined): void {
    this.GetRichTooltipManager().showRichElementAtPosition(
      pageX,
      pageY,
      this.getActionTooltip(),
      true,
      false,
      KroCustomTooltipManager.ACTION_POPUP_CLASS,
    )
    this._actionPopupObj = targetObj
    this._listenBeside()
    this.FireListener(new KroActionTooltipEvent(KroActionTooltipEvent.TOOLTIP_STARTED_TYPE, targetObj))
  }

  /**
   * Closes the popup when the user presses outside it or turns the phone. A keyboard that opens only changes the
   * height.
   */
  _listenBeside(): void {
    this._whileOpen?.abort()
    this._whileOpen = new AbortController()
    const { signal } = this._whileOpen
    const width = window.innerWidth
    const closeWhenTurned = () => {
      if (window.innerWidth !== width) this.closeActionTooltip()
    }
    window.addEventListener('pointerdown', event => this._onPress(event), { capture: true, signal })
    window.addEventListener('resize', closeWhenTurned, { signal })
  }

  /** Ignores presses in the drawing itself: its components close the popup, as they know what the press means. */
  _onPress(event: Event): void {
    const places = [this._context._root, this._tooltipManager!.getTooltipElem()]
    if (!places.some(place => place.contains(event.target as Node))) this.closeActionTooltip()
  }

  /** Tells the listeners before it clears the popup, so that they still see which actions it offered. */
  closeActionTooltip(): void {
    this._whileOpen?.abort()
    const targetObj = this._actionPopupObj
    this._actionPopupObj = undefined
    this.FireListener(new KroActionTooltipEvent(KroActionTooltipEvent.TOOLTIP_CLOSED_TYPE, targetObj))
    this.hideTooltip()
  }

  hideTooltip(): void {
    this.clearActionTooltip()
    this._tooltipManager?.hideTooltip()
  }

  showDatatip(x: number, y: number, text: string, borderColor?: string): void {
    this.showTextAtPosition(x, y, text, borderColor, true)
  }

  showTextAtPosition(
    x: number,
    y: number,
    text: string,
    borderColor: string | undefined,
    useOffset: boolean,
  ): void {
    const tooltip = this.getActionTooltip()
    tooltip.setTooltipText(KroTextUtils.formatTextString(text))
    if (borderColor) tooltip.setTooltipBorderColor(borderColor)
    this.GetRichTooltipManager().showRichElement(x, y, tooltip, useOffset)
  }

  /** Shows the lens directly above the finger. Touches pass through it. */
  showMagnifyLens(x: number, y: number, lens: KroMagnifyLens): void {
    const size = lens.getSize()
    this.GetMagnifyLensManager().showRichElementAtPosition(x - size / 2, y - size, lens, false, true)
  }

  hideMagnifyLens(): void {
    this._magnifyLensManager?.hideTooltip()
  }

  /** Shows a tooltip that points at the rim of the lens, from the right or, if there is no room, from the left. */
  showMagnifyDatatip(_x: number, _y: number, text: string, borderColor?: string): void {
    const lens = this.GetMagnifyLensManager().getTooltipBox()
    const radius = lens.w / 2
    const adjustX = radius - radius * Math.cos(RIM_ANGLE)
    const pointerY = POINTER_DEPTH + radius - radius * Math.sin(RIM_ANGLE)
    const showPointingAt = (pointerX: number, x: number) => {
      this.getActionTooltip()._pointerLocation = new KroPoint(pointerX, pointerY)
      this.showTextAtPosition(x, lens.y - POINTER_DEPTH, text, borderColor, false)
    }
    this.getActionTooltip().setIncludePointer(true)
    showPointingAt(-POINTER_LENGTH - adjustX, lens.x + lens.w - adjustX)
    if (this.GetRichTooltipManager()._isRightAdjusted) {
      const { w } = this.GetRichTooltipManager().getTooltipBox()
      showPointingAt(w, lens.x - w + adjustX)
    }
    this.getActionTooltip().setIncludePointer(false)
  }

  addTooltipEventListener(type: string, listener: ComponentEventListener, obj?: unknown): void {
    this._listeners.add(type, listener, obj)
  }

  removeTooltipEventListener(type: string, listener: ComponentEventListener, obj?: unknown): void {
    this._listeners.remove(type, listener, obj)
  }

  FireListener(event: KroActionTooltipEvent): void {
    this._listeners.fire(event)
  }
}
KroObj.createSubclass(KroCustomTooltipManager, KroObj, 'KroCustomTooltipManager')
