import $ from 'jquery'
import { raiseGestureEvent } from './gesture-events.ts'
import { followPress, isPress, type PressEvent, pending } from './press.ts'

/** Called with the element as `this`. The answer "consumeTapHold" keeps the release from being a tap. */
type TapHoldCallback = (this: HTMLElement, event: JQuery.TriggeredEvent) => unknown

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Calls back when a press on the element has lasted 800 ms. */
    tapHold(callback: TapHoldCallback): this
    /** A text is a selector for the descendants to hold; anything else becomes the event's `data`. */
    tapHold(selectorOrData: unknown, callback: TapHoldCallback): this
  }
}

const HOLD_TIME = 800

$.fn.tapHold = function (this: JQuery, first: unknown, second?: TapHoldCallback) {
  const [scope, callback] = second ? [first, second] : [undefined, first as TapHoldCallback]
  const press = (event: JQuery.TriggeredEvent) => beginHold(event, callback)
  return this.on({ touchstart: press, mousedown: press }, scope as string)
}

function beginHold(event: JQuery.TriggeredEvent, callback: TapHoldCallback): void {
  const start = event.originalEvent as unknown as PressEvent
  if (!isPress(start)) return
  const element: HTMLElement = event.currentTarget
  const hold = {}
  pending.holds.add(hold)
  followPress(start, { end: () => pending.holds.delete(hold) })
  setTimeout(() => {
    if (!pending.holds.delete(hold) || callback.call(element, event) !== 'consumeTapHold') return
    pending.taps.clear()
    pending.holds.clear()
    pending.drags.clear()
  }, HOLD_TIME)
}

/** Turns a held press into the page event "tapHold" where a child tag of the element's node listens to it. */
export function enableTapHold(elements: JQuery, selector?: string): void {
  elements.tapHold(selector, function () {
    return raiseGestureEvent(this, 'tapHold') && 'consumeTapHold'
  })
}
