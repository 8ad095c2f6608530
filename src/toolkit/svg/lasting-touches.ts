/** The event path of each element on which a touch has started. */
const surroundings = new WeakMap<EventTarget, EventTarget[]>()

/**
 * The browser sends the events of a touch to the element on which it started, even if a re-render has removed that.
 * Then they are passed on to the innermost ancestor that is still on the page.
 */
export function followTouch(start: Event): void {
  const target = start.target!
  surroundings.set(target, start.composedPath())
  for (const type of ['touchmove', 'touchend', 'touchcancel']) target.addEventListener(type, passOn)
}

function passOn(event: Event): void {
  const target = event.currentTarget as Element
  if (target.isConnected) return
  const { type, cancelable, touches, targetTouches, changedTouches } = event as TouchEvent
  const successor = surroundings.get(target)!.find(elem => (elem as Partial<Node>).isConnected)!
  const copy = new Event(type, { bubbles: true, cancelable })
  if (!successor.dispatchEvent(Object.assign(copy, { touches, targetTouches, changedTouches }))) {
    event.preventDefault()
  }
}
