import { KroAgent } from '../browser/agent.ts'
import type { ComponentCallback } from '../browser/event-dispatcher.ts'
import type { KroContext } from '../core/context.ts'
import { KroObj } from '../core/obj.ts'
import type { KroDisplayable, Listener } from '../display/displayable.ts'
import { MouseDispatch } from './mouse-dispatch.ts'

/**
 * Turns the input that reaches a component's shapes into what its user means: selecting, hovering, asking for tips,
 * menus and popups. Each component has one, mostly of a class of its own that overrides the hooks.
 *
 * A component makes it, gives it its handlers, lets it listen to its root, and says of each shape what it stands for.
 * A component that is destroyed, or initialised again, destroys it.
 */
export class KroEventManager extends MouseDispatch {
  /** All that the manager listens to. */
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
    this._listened.add(displayable)
    for (const [type, listener, useCapture] of this._getListeners()) {
      displayable.addEventListener(type, listener, useCapture, this)
    }
  }

  removeListeners(displayable: KroDisplayable | undefined): void {
    if (!displayable) return
    this._listened.delete(displayable)
    for (const [type, listener, useCapture] of this._getListeners()) {
      displayable.removeEventListener(type, listener, useCapture, this)
    }
  }

  /** Ends all that the manager has started: listening, waiting clicks, and what it shows. */
  destroy(): void {
    for (const displayable of this._listened) this.removeListeners(displayable)
    this._clickTimer.stop()
    this.PopupHandler.destroy()
    this.hideTooltip()
  }

  /** A device has fingers or a mouse. */
  _getListeners(): [type: string, listener: Listener, useCapture: boolean][] {
    if (KroAgent.getAgent().isTouchDevice()) return []
    return [
      ['click', this.PreOnClick, false],
      ['dblclick', this.PreOnDblClick, false],
      ['mousemove', this.PreOnMouseMove, false],
      ['mouseover', this.PreOnMouseOver, false],
      ['mouseout', this.PreOnMouseOut, false],
      ['mousedown', this.PreOnMouseDown, false],
      ['mouseup', this.PreOnMouseUp, false],
    ]
  }
}
KroObj.createSubclass(KroEventManager, MouseDispatch, 'KroEventManager')
