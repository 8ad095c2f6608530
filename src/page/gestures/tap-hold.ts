import $ from 'jquery'
import { raiseGestureEvent } from './gesture-events.ts'
import { followPress, keepTrack, onPress, type PressEvent, pending } from './press.ts'

/** Called with the element as `this`. Returning "consumeTapHold" prevents the release from being a tap. */
type TapHoldCallback = (this: HTMLElement, event: JQuery.TriggeredEvent) => unknown

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Calls back when a press on the element has lasted 800 ms. */
    tapHold(callback: TapHoldCallback): this
    /** A string is a selector for the descendants to hold. Anything else becomes the event's `data`. */
    tapHold(selectorOrData: unknown, callback: TapHoldCallback): this
  }
}

const HOLD_TIME = 800

$.fn.tapHold = function (this: JQuery, first: unknown, second?: TapHoldCallback) {
  const [scope, callback] = second ? [first, second] : [undefined, first as TapHoldCallback]
  onPress(this, (press, event) => beginHold(press, event, callback), scope)
  return this
}

function beginHold(press: PressEvent, event: JQuery.TriggeredEvent, callback: TapHoldCallback): void {
  // Read now, as the event changes while it bubbles up to other listeners.
  const find = keepTrack(event.currentTarget)
  const hold = {}
  pending.holds.add(hold)
  followPress(press, { end: () => pending.holds.delete(hold) })
  setTimeout(() => {
    const element = find()
    if (!pending.holds.delete(hold) || !element) return
    if (callback.call(element, event) !== 'consumeTapHold') return
    pending.taps.clear()
    pending.holds.clear()
    pending.drags.clear()
  }, HOLD_TIME)
}

/**
 * Turns a held press into the page event "tapHold" if a child tag of the element's node listens for it. Presses on what
 * matches `except` are meant for something else.
 */
export function enableTapHold(elements: JQuery, selector?: string, except?: string): void {
  elements.tapHold(selector, function ({ target }) {
    if (except && target.closest(except)) return undefined
    return raiseGestureEvent(this, 'tapHold') && 'consumeTapHold'
  })
}
