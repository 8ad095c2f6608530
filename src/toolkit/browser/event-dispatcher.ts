import { KroObj } from '../core/obj.ts'

/** The callback that passes a component's events to the page. */
export type ComponentCallback = (this: any, event: any, component: any) => void

/** Passes every event from a component to its host page. */
export const KroEventDispatcher = {
  dispatchEvent(
    callback: ComponentCallback | undefined,
    callbackObj: unknown,
    component: unknown,
    event: unknown,
  ): void {
    callback?.call(callbackObj, event, component)
  },
}
KroObj.createSubclass(KroEventDispatcher, KroObj, 'KroEventDispatcher')
