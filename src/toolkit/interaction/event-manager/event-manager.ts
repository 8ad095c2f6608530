import type { ComponentCallback } from '../../browser/event-dispatcher.ts'
import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable, Listener } from '../../display/displayable.ts'
import { KroComponentTouchEvent } from '../../events/component-events.ts'
import { TouchDispatch } from './touch.ts'

/**
 * Turns the input on a component's shapes into what the user means: selecting, hovering, or opening tooltips, menus and
 * popups. Each component has its own event manager, usually of a subclass that overrides the hooks.
 *
 * The component creates it, sets its handlers, adds its listeners to the root, and associates each shape with the
 * object that it represents. When the component is destroyed or initialised again, it destroys the event manager.
 */
export class KroEventManager extends TouchDispatch {
  /** Everything that the manager has added listeners to. */
  declare _listened: Set<KroDisplayable>

  constructor(context?: KroContext, callback?: ComponentCallback, callbackObj?: unknown) {
    super()
    if (new.target === KroEventManager) this.Init(context!, callback, callbackObj)
  }

  override Init(context: KroContext, callback?: ComponentCallback, callbackObj?: unknown): void {
    super.Init(context, callback, callbackObj)
    this._listened = new Set()
  }

  addListeners(displayable: KroDisplayable | undefined): void {
    if (!displayable) return
    this._joinTouchManager()
    this._listened.add(displayable)
    for (const [type, listener, useCapture] of this._getListeners()) {
      displayable.addEventListener(type, listener, useCapture, this)
    }
  }

  /** Also ends whatever a finger is doing. */
  removeListeners(displayable: KroDisplayable | undefined): void {
    if (!displayable) return
    this.TouchManager?.destroy()
    this._hideMagnify()
    this._hideOwnTooltip()
    this._listened.delete(displayable)
    for (const [type, listener, useCapture] of this._getListeners()) {
      displayable.removeEventListener(type, listener, useCapture, this)
    }
  }

  /** Stops everything that the manager has started: listeners, pending clicks and taps, and whatever it shows. */
  destroy(): void {
    for (const displayable of this._listened) this.removeListeners(displayable)
    this._stopTouch()
    this._stopMouse()
    this.PopupHandler.destroy()
    this._leaveActionPopup()
  }

  /** Each component has its own touch manager, which starts without any fingers. */
  _joinTouchManager(): void {
    this.TouchManager?.destroy()
    this._context.initializeTouchManager()
    this.TouchManager = this._context.getTouchManager()
    const listeners = {
      [KroComponentTouchEvent.TOUCH_HOVER_START_TYPE]: this.OnTouchHoverStart,
      [KroComponentTouchEvent.TOUCH_HOVER_MOVE_TYPE]: this.OnTouchHoverMove,
      [KroComponentTouchEvent.TOUCH_HOVER_END_TYPE]: this.OnTouchHoverEnd,
      [KroComponentTouchEvent.TOUCH_HOVER_OUT_TYPE]: this.OnTouchHoverOut,
      [KroComponentTouchEvent.TOUCH_HOVER_OVER_TYPE]: this.OnTouchHoverOver,
      [KroComponentTouchEvent.TOUCH_CLICK_TYPE]: this._onTap,
      [KroComponentTouchEvent.TOUCH_DOUBLE_CLICK_TYPE]: this.OnTouchDblClick,
    }
    for (const [type, listener] of Object.entries(listeners)) {
      this.TouchManager.addTouchEventListener(type, listener, this)
    }
    // Holding a finger must not select the labels, because the browser would then cancel the touch.
    const { style } = (this._context._root ?? {}) as Partial<SVGElement>
    for (const name of ['user-select', '-webkit-user-select']) style?.setProperty(name, 'none')
  }

  /** Listens to touch and mouse on every device: phones may have a mouse, and computers a touch screen. */
  _getListeners(): [type: string, listener: Listener, useCapture: boolean][] {
    return [
      ['touchstart', this.OnTouchStartBubble, false],
      ['touchmove', this.OnTouchMoveBubble, false],
      ['touchend', this.OnTouchEndBubble, false],
      ['touchstart', this.OnTouchStartCapture, true],
      ['touchmove', this.OnTouchMoveCapture, true],
      ['touchend', this.OnTouchEndCapture, true],
      ['click', this.PreOnClick, false],
      ['dblclick', this.PreOnDblClick, false],
      ['contextmenu', this.PreOnContextMenu, false],
      ['mousemove', this.PreOnMouseMove, false],
      ['mouseover', this.PreOnMouseOver, false],
      ['mouseout', this.PreOnMouseOut, false],
      ['mouseleave', this.OnMouseLeave, false],
      ['mousedown', this.PreOnMouseDown, false],
      ['mouseup', this.PreOnMouseUp, false],
      ['keydown', this.OnKeyDown, false],
      ['keyup', this.OnKeyUp, false],
      ['focus', this.OnFocus, false],
      ['blur', this.OnBlur, false],
    ]
  }
}
KroObj.createSubclass(KroEventManager, TouchDispatch, 'KroEventManager')
