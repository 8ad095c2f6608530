import type { LogicalObject } from '../interaction/logical-object.ts'
import { KroBaseComponentEvent } from './component-event.ts'

/** Tells an event which data item it is about. An item that has a context callback does so itself. */
export function addContextInfo(target: LogicalObject, event: KroBaseComponentEvent): void {
  if (target.getContextCallback && target.getContextCallbackObj) {
    const callback = target.getContextCallback()
    const callbackObj = target.getContextCallbackObj()
    if (callback && callbackObj) callback.call(callbackObj, event, undefined)
  } else event.addParam(KroBaseComponentEvent.CLIENT_ROW_KEY, target.getId?.())
}
