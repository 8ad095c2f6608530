import { KroObj } from '../core/obj.ts'

/** A component's page callback. */
export type ComponentCallback = (this: any, event: any, component: any) => void

/** The one road of an event from a component to the page that hosts it. */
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
