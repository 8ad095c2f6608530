import $ from 'jquery'
import type { DragExtra } from './drag.ts'
import { raiseGestureEvent } from './gesture-events.ts'
import { pending } from './press.ts'

interface SwipeExtra {
  swipeType: 'swipeLeft' | 'swipeRight' | 'swipeUp' | 'swipeDown'
}

/** Called with the element as `this`. Returning "consumeSwipe" ends the drag that caused the swipe. */
type SwipeHandler = (this: HTMLElement, event: JQuery.TriggeredEvent, extra: SwipeExtra) => unknown

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Calls back when a press on the element begins to move in a direction, once for each press. */
    swipe(handler: SwipeHandler): this
    swipe(selector: string | undefined, handler: SwipeHandler): this
  }
}

$.fn.swipe = function (this: JQuery, first: string | SwipeHandler | undefined, second?: SwipeHandler) {
  const [selector, handler] = second ? [first as string, second] : [undefined, first as SwipeHandler]
  let done = false
  return this.drag(selector, {
    start() {
      done = false
    },
    drag(event, extra) {
      if (done) return
      done = true
      if (handler.call(this, event, { swipeType: directionOf(extra) }) === 'consumeSwipe')
        pending.drags.clear()
    },
  })
}

/** Whoever scrolls with the thumb also moves it a little to the side, which must not trigger an action of a row. */
function directionOf({ pageX, pageY, startPageX, startPageY }: DragExtra): SwipeExtra['swipeType'] {
  const [right, down] = [pageX - startPageX, pageY - startPageY]
  if (Math.abs(right) >= Math.abs(down)) return right > 0 ? 'swipeRight' : 'swipeLeft'
  return down > 0 ? 'swipeDown' : 'swipeUp'
}

/** Turns a swipe into the page event of its name if a child tag of the element's node listens for it. */
export function enableSwipe(elements: JQuery, selector?: string): void {
  elements.swipe(selector, function (_event, { swipeType }) {
    return raiseGestureEvent(this, swipeType) && 'consumeSwipe'
  })
}
