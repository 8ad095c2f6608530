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

/** What one event manager knows of a shape. */
export interface Association {
  logicalObject: LogicalObject
  eventManager: EventManagerCore
}

/** What the handlers of one event share, while it passes the levels of the drawing. */
interface EventInfo {
  currentTarget?: KroDisplayable
  popupDisplayed?: boolean
  tooltipDisplayed?: boolean
}

/**
 * What an event manager knows and says, whatever the input: which object stands behind a shape, what is selected, and
 * the road of the component's events to the outside.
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

  /** Says what a shape stands for. Several managers may do so, each for itself; of one manager the first word holds. */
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

  /** What the shape stands for, or the nearest thing around it that stands for something. */
  GetLogicalObject(target: KroDisplayable | undefined, ignoreParents?: boolean): LogicalObject | undefined {
    for (let obj = target; obj; obj = ignoreParents ? undefined : obj.getParent()) {
      const found = obj._logicalObjects?.find(association => association.eventManager === this)
      if (found) return found.logicalObject
    }
    return undefined
  }

  setSelectionHandler(handler: KroSelectionHandler | undefined): void {
    this._selectionHandler = handler
  }

  /** A component may have several selections, and choose by the object. */
  getSelectionHandler(_obj?: LogicalObject): KroSelectionHandler | undefined {
    return this._selectionHandler
  }

  _getShowPopupBehaviors(obj: LogicalObject | undefined): KroShowPopupBehavior[] {
    return obj?.getShowPopupBehaviors?.() ?? []
  }

  /** Whether a click on the object does something. */
  ConsumesClick(obj: LogicalObject | undefined): boolean {
    return (
      !!obj?.isSelectable?.() ||
      !!obj?.isClickEventPropagationStopped?.() ||
      this._getShowPopupBehaviors(obj).some(opensOnClick)
    )
  }

  /** Sends an event to the component's owner, with the component that has raised it. */
  FireEvent(event: KroBaseComponentEvent, source?: unknown): void {
    this._callback?.call(this._callbackObj, event, source)
  }

  /** Tells what is selected now. */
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
   * Calls the handler for the innermost shape that stands for something, and for those around it as long as
   * `IsPropagationEnabled` allows it; once without any where there is none.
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

  /** An event that is sent while another passes has notes of its own. */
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

  /** On whose behalf a handler runs. */
  GetCurrentTargetForEvent(event: KroBaseEvent): KroDisplayable | undefined {
    const info = this._eventInfo.get(event)
    return info ? info.currentTarget : event.target
  }
}
KroObj.createSubclass(EventManagerCore, KroObj, 'EventManagerCore')
