import { KroXmlContext } from '../../back-end/other-contexts.ts'
import type { ComponentCallback } from '../../browser/event-dispatcher.ts'
import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import type { KroBaseComponentEvent } from '../../events/component-event.ts'
import { KroSelectionEvent } from '../../events/component-events.ts'
import { addContextInfo } from '../../events/context-info.ts'
import type { KroBaseEvent } from '../../events/input-events.ts'
import {
  KroPopupBehaviorHandler,
  type KroShowPopupBehavior,
  opensOnClick,
} from '../../popups/popup-behavior.ts'
import type { LogicalObject } from '../logical-object.ts'
import type { KroSelectionHandler } from '../selection-handler.ts'

/** The object that a shape represents for one event manager. */
export interface Association {
  logicalObject: LogicalObject
  eventManager: EventManagerCore
}

/** What the handlers of one event share while it propagates through the drawing. */
interface EventInfo {
  currentTarget?: KroDisplayable
  popupDisplayed?: boolean
  tooltipDisplayed?: boolean
}

/**
 * The part of an event manager that is the same for all kinds of input. It knows which object a shape represents and
 * what is selected, and sends the component's events to its owner.
 */
export abstract class EventManagerCore extends KroObj {
  declare _context: KroContext
  declare _callback: ComponentCallback | undefined
  declare _callbackObj: unknown
  declare _selectionHandler: KroSelectionHandler | undefined
  declare PopupHandler: KroPopupBehaviorHandler
  declare _eventInfo: Map<KroBaseEvent, EventInfo>

  Init(context: KroContext, callback?: ComponentCallback, callbackObj?: unknown): void {
    this._context = context
    this._callback = callback
    this._callbackObj = callbackObj
    this.PopupHandler = new KroPopupBehaviorHandler(context, callback, callbackObj)
    this._eventInfo = new Map()
  }

  getContext(): KroContext {
    return this._context
  }

  /**
   * Sets the object that a shape represents. Each event manager can set its own; if it sets several, the first one
   * counts.
   */
  associate(displayable: KroDisplayable | undefined, obj: LogicalObject): void {
    if (!displayable) return
    const association = { logicalObject: obj, eventManager: this }
    if (displayable._logicalObjects) displayable._logicalObjects.push(association)
    else displayable._logicalObjects = [association]
    if (displayable.getContext() instanceof KroXmlContext) {
      const impl = displayable.getImpl() as { setLogicalObj?(obj: LogicalObject): void }
      impl.setLogicalObj?.(obj)
    }
  }

  /** Returns the object that the shape or its nearest ancestor represents. */
  GetLogicalObject(target: KroDisplayable | undefined, ignoreParents?: boolean): LogicalObject | undefined {
    for (let obj = target; obj; obj = ignoreParents ? undefined : obj.getParent()) {
      const found = obj._logicalObjects?.find(association => association.eventManager === this)
      if (found) return found.logicalObject
    }
    return undefined
  }

  /**
   * Returns the shape that a press counts for if new data have removed the pressed one, or undefined if the press should
   * be ignored. Usually, the removed shape still tells which object was meant.
   */
  _findPresent(gone: KroDisplayable): KroDisplayable | undefined {
    return gone
  }

  setSelectionHandler(handler: KroSelectionHandler | undefined): void {
    this._selectionHandler = handler
  }

  /** Components with several selections override this and choose by the object. */
  getSelectionHandler(_obj?: LogicalObject): KroSelectionHandler | undefined {
    return this._selectionHandler
  }

  _getShowPopupBehaviors(obj: LogicalObject | undefined): KroShowPopupBehavior[] {
    return obj?.getShowPopupBehaviors?.() ?? []
  }

  /** Whether a click on the object has an effect. */
  ConsumesClick(obj: LogicalObject | undefined): boolean {
    return (
      !!obj?.isSelectable?.() ||
      !!obj?.isClickEventPropagationStopped?.() ||
      this._getShowPopupBehaviors(obj).some(opensOnClick)
    )
  }

  /** Sends an event to the component's owner, together with the component that raised it. */
  FireEvent(event: KroBaseComponentEvent, source?: unknown): void {
    this._callback?.call(this._callbackObj, event, source)
  }

  /** Reports what is selected now. */
  fireSelectionEvent(obj?: LogicalObject): void {
    const selection = this.getSelectionHandler(obj)?.getSelection()
    if (selection) this.FireEvent(new KroSelectionEvent(selection.map(selected => selected.getId())))
  }

  ProcessSelectionEventHelper(obj: LogicalObject | undefined, isMultiSelect: boolean): void {
    if (this.getSelectionHandler(obj)?.processClick(obj, isMultiSelect)) this.fireSelectionEvent(obj)
  }

  static _addContextInfo(target: LogicalObject, event: KroBaseComponentEvent): void {
    addContextInfo(target, event)
  }

  static consumeEvent(event: KroBaseEvent | undefined): void {
    event?.preventDefault()
    event?.stopPropagation()
  }

  /**
   * Calls the handler for the innermost shape that represents an object, and then for its ancestors while
   * `IsPropagationEnabled` returns true. If no shape represents an object, the handler is called once.
   */
  _propagateEvent<Event extends KroBaseEvent>(
    type: string,
    event: Event,
    handler: (event: Event) => void,
  ): void {
    if (!this.GetLogicalObject(event.target)) {
      handler.call(this, event)
      return
    }
    this._withEventInfo(event, info => {
      for (let obj = event.target; obj; obj = obj.getParent()) {
        if (!this.GetLogicalObject(obj, true)) continue
        info.currentTarget = obj
        handler.call(this, event)
        if (!this.IsPropagationEnabled(type, event, obj)) return
      }
    })
  }

  /** Runs `pass` with notes for this event alone, because another event may be sent while this one is handled. */
  _withEventInfo(event: KroBaseEvent, pass: (info: EventInfo) => void): void {
    const info: EventInfo = {}
    this._eventInfo.set(event, info)
    try {
      pass(info)
    } finally {
      this._eventInfo.delete(event)
    }
  }

  IsPropagationEnabled(_type: string, _event?: KroBaseEvent, _displayable?: KroDisplayable): boolean {
    return false
  }

  /** Returns the shape that a handler is called for. */
  GetCurrentTargetForEvent(event: KroBaseEvent): KroDisplayable | undefined {
    const info = this._eventInfo.get(event)
    return info ? info.currentTarget : event.target
  }
}
KroObj.createSubclass(EventManagerCore, KroObj, 'EventManagerCore')
