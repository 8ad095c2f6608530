/** The elements around each one that a finger has come down on. */
const surroundings = new WeakMap<EventTarget, EventTarget[]>()

/**
 * The browser tells of a finger where that came down, also when a new drawing has taken the place of the element. Those
 * around it hear of the finger then from the innermost one that is left.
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
