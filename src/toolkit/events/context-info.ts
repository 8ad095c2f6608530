import type { LogicalObject } from '../interaction/logical-object.ts'
import { KroBaseComponentEvent } from './component-event.ts'

/** Adds the id of the data item to an event. An item with a context callback adds its own information instead. */
export function addContextInfo(target: LogicalObject, event: KroBaseComponentEvent): void {
  if (target.getContextCallback && target.getContextCallbackObj) {
    const callback = target.getContextCallback()
    const callbackObj = target.getContextCallbackObj()
    if (callback && callbackObj) callback.call(callbackObj, event, undefined)
  } else event.addParam(KroBaseComponentEvent.CLIENT_ROW_KEY, target.getId?.())
}
