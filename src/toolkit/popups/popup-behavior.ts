import { KroTimer } from '../animation/timer.ts'
import type { ComponentCallback } from '../browser/event-dispatcher.ts'
import type { KroXmlNode } from '../browser/xml.ts'
import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import { KroPoint, KroRectangle } from '../draw/values.ts'
import { KroHidePopupEvent, KroShowPopupEvent } from '../events/component-events.ts'
import { addContextInfo } from '../events/context-info.ts'
import type { LogicalObject } from '../interaction/logical-object.ts'

/** Which popup of the page an object opens, what triggers it, and where it opens. */
export class KroShowPopupBehavior extends KroObj {
  static readonly TRIGGER_TYPE_ACTION = 'action'
  static readonly TRIGGER_TYPE_CLICK = 'click'
  static readonly TRIGGER_TYPE_CONTEXT_MENU = 'contextMenu'
  static readonly TRIGGER_TYPE_MOUSE_HOVER = 'mouseHover'

  static readonly ALIGN_AFTER_START = 'afterStart'
  static readonly ALIGN_AFTER_END = 'afterEnd'
  static readonly ALIGN_BEFORE_START = 'beforeStart'
  static readonly ALIGN_BEFORE_END = 'beforeEnd'
  static readonly ALIGN_END_AFTER = 'endAfter'
  static readonly ALIGN_END_BEFORE = 'endBefore'
  static readonly ALIGN_START_AFTER = 'startAfter'
  static readonly ALIGN_START_BEFORE = 'startBefore'
  static readonly ALIGN_OVERLAP = 'overlap'

  declare _popupId: string | undefined
  declare _triggerType: string | undefined
  declare _alignId: string | undefined
  declare _align: string | undefined

  constructor(popupId?: string, triggerType?: string, alignId?: string, align?: string) {
    super()
    if (new.target === KroShowPopupBehavior) this.Init(popupId, triggerType, alignId, align)
  }

  Init(popupId?: string, triggerType?: string, alignId?: string, align?: string): void {
    this._popupId = popupId
    this._triggerType = triggerType
    this._alignId = alignId
    this._align = align
  }

  static newInstance(node: KroXmlNode): KroShowPopupBehavior {
    const [popupId, triggerType, alignId, align] = ['popupId', 'triggerType', 'alignId', 'align'].map(name =>
      node.getAttribute(name),
    )
    return new KroShowPopupBehavior(popupId, triggerType, alignId, align)
  }

  getPopupId(): string | undefined {
    return this._popupId
  }

  getTriggerType(): string | undefined {
    return this._triggerType
  }

  /** The id of what the popup is aligned to. Without it, the popup is aligned to the object that opens it. */
  getAlignId(): string | undefined {
    return this._alignId
  }

  getAlign(): string | undefined {
    return this._align
  }
}
KroObj.createSubclass(KroShowPopupBehavior, KroObj, 'KroShowPopupBehavior')

const HOVER_DELAY = 500

/** Asks the page to open the popups of a component's objects: immediately for a click, after a delay for a hover. */
export class KroPopupBehaviorHandler extends KroObj {
  declare _context: KroContext
  declare _callback: ComponentCallback | undefined
  declare _callbackObj: unknown
  /** The last position of the pointer on the page. */
  declare _popupPosition: KroPoint | undefined
  declare _hoverTarget: LogicalObject | undefined
  declare _hoverBehavior: KroShowPopupBehavior | undefined
  declare _isHoverPopupShown: boolean
  declare _hoverTimer: KroTimer

  constructor(context?: KroContext, callback?: ComponentCallback, callbackObj?: unknown) {
    super()
    if (new.target === KroPopupBehaviorHandler) this.Init(context!, callback, callbackObj)
  }

  Init(context: KroContext, callback?: ComponentCallback, callbackObj?: unknown): void {
    this._context = context
    this._callback = callback
    this._callbackObj = callbackObj
    this._isHoverPopupShown = false
    this._hoverTimer = new KroTimer(context, HOVER_DELAY, this._onHoverDelay, this, 1)
  }

  /** Opens the popups for a click. Returns whether the object has any. */
  processClick(
    target: LogicalObject | undefined,
    behaviors: readonly KroShowPopupBehavior[],
    position: KroPoint,
  ): boolean {
    if (!target) return false
    const clicked = behaviors.filter(opensOnClick)
    for (const behavior of clicked) this._dispatch(this._createShowPopupEvent(target, behavior, position))
    return clicked.length > 0
  }

  /** Returns whether the object has a hover popup, even if it is not shown yet. */
  processMouseOver(
    target: LogicalObject | undefined,
    behaviors: readonly KroShowPopupBehavior[],
    position: KroPoint,
  ): boolean {
    if (target && target === this._hoverTarget) return true
    const behavior = target && behaviors.find(isHover)
    if (!behavior) return false
    this._hoverTarget = target
    this._hoverBehavior = behavior
    this._popupPosition = position
    this._hoverTimer.start()
    return true
  }

  processMouseOut(target: LogicalObject | undefined): void {
    const behavior = this._hoverBehavior
    if (!behavior || target !== this._hoverTarget) return
    const wasShown = this._isHoverPopupShown
    this._hoverTimer.stop()
    this._hoverTarget = undefined
    this._hoverBehavior = undefined
    this._isHoverPopupShown = false
    if (wasShown) this._dispatch(new KroHidePopupEvent(behavior.getPopupId()))
  }

  processMouseMove(position: KroPoint): void {
    this._popupPosition = position
  }

  /** Hides the hover popup, or cancels it if it is not shown yet. */
  destroy(): void {
    this.processMouseOut(this._hoverTarget)
  }

  _onHoverDelay(): void {
    if (!this._hoverTarget || !this._hoverBehavior) return
    this._isHoverPopupShown = true
    this._dispatch(this._createShowPopupEvent(this._hoverTarget, this._hoverBehavior, this._popupPosition!))
  }

  _createShowPopupEvent(
    target: LogicalObject,
    behavior: KroShowPopupBehavior,
    position: KroPoint,
  ): KroShowPopupEvent {
    const bounds = target.getPopupBounds?.(behavior) ?? this._boundsAt(position)
    const event = new KroShowPopupEvent(withAlign(behavior), bounds)
    addContextInfo(target, event)
    return event
  }

  /** Returns a thin strip directly above the pointer. */
  _boundsAt(position: KroPoint): KroRectangle {
    const { x, y } = this._context.getRelativePosition(position.x, position.y) ?? new KroPoint()
    return new KroRectangle(x, y - 5, 1, 5)
  }

  _dispatch(event: KroShowPopupEvent | KroHidePopupEvent): void {
    this._context.getJsExt().dispatchEvent(this._callback, this._callbackObj, undefined, event)
  }
}
KroObj.createSubclass(KroPopupBehaviorHandler, KroObj, 'KroPopupBehaviorHandler')

export function opensOnClick(behavior: KroShowPopupBehavior): boolean {
  const trigger = behavior.getTriggerType()
  return (
    trigger === KroShowPopupBehavior.TRIGGER_TYPE_CLICK ||
    trigger === KroShowPopupBehavior.TRIGGER_TYPE_ACTION
  )
}

function isHover(behavior: KroShowPopupBehavior): boolean {
  return behavior.getTriggerType() === KroShowPopupBehavior.TRIGGER_TYPE_MOUSE_HOVER
}

function withAlign(behavior: KroShowPopupBehavior): KroShowPopupBehavior {
  if (behavior.getAlign() || behavior.getAlignId()) return behavior
  const { ALIGN_END_AFTER } = KroShowPopupBehavior
  return new KroShowPopupBehavior(
    behavior.getPopupId(),
    behavior.getTriggerType(),
    undefined,
    ALIGN_END_AFTER,
  )
}
