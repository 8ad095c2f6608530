import $ from 'jquery'
import { nodeAround, nodeOf } from '../node/elements.ts'
import type { ZovNode } from '../node/zov-node.ts'

export type PressEvent = TouchEvent | MouseEvent

/** A finger or the mouse, with its place on the page. */
export type Pointer = Touch | MouseEvent

/** How many pixels a press may wander and still be in its place. */
export const SLOP = 5

/**
 * The presses that may still become a tap, a hold or a drag. A gesture that is sure of a press ends the others
 * everywhere: a drag is no tap, neither on its element nor on one around it.
 */
export const pending = {
  taps: new Set<object>(),
  holds: new Set<object>(),
  drags: new Set<object>(),
}

let lastPointer = 'mouse'
window.addEventListener('pointerdown', event => (lastPointer = event.pointerType), true)
window.addEventListener('touchstart', () => (lastPointer = 'touch'), { capture: true, passive: true })

// The browser takes the finger for itself when it begins to scroll.
window.addEventListener('pointercancel', () => {
  pending.taps.clear()
  pending.holds.clear()
})

/**
 * Hears of each press on the elements; with a selector, on those inside that it names. Touch and mouse are heard
 * everywhere: phones may have a mouse, and computers a touch screen.
 */
export function onPress(
  elements: JQuery,
  begin: (press: PressEvent, event: JQuery.TriggeredEvent) => void,
  selectorOrData?: unknown,
): void {
  elements.on('touchstart mousedown', selectorOrData as string, (event: JQuery.TriggeredEvent) => {
    const press = event.originalEvent as unknown as PressEvent
    if (isPress(press) && isForListener(event)) begin(press, event)
  })
}

/**
 * Whether a component that listens for what is inside it is meant by an event: what is done in a list within a list's row
 * is for the inner list alone.
 */
export function isForListener({ target, currentTarget, delegateTarget }: JQuery.TriggeredEvent): boolean {
  const listener = currentTarget === delegateTarget ? undefined : nodeOf(delegateTarget)
  if (!listener) return true
  const kind = listener.getTag().getPrefixedName()
  let node: ZovNode | null | undefined = nodeAround(target)
  while (node && node.getTag().getPrefixedName() !== kind) node = node.getParent()
  return node === listener
}

/** Tells when an element is pressed and when no longer, so that it can show it. */
export function watchPress(element: HTMLElement, show: (isPressed: boolean) => void): void {
  // An answer of false would keep the event from those who wait for the end of the press.
  $(element).on({
    pointerdown() {
      show(true)
    },
    'pointerup pointercancel pointerleave'() {
      show(false)
    },
  })
}

/** Whether the user pressed: not another mouse button, and not the mouse event that browsers send after a touch. */
function isPress(event: PressEvent): boolean {
  return 'changedTouches' in event || (event.button === 0 && lastPointer !== 'touch')
}

export function pointerOf(press: PressEvent): Pointer {
  return 'changedTouches' in press ? press.changedTouches[0]! : press
}

interface PressFollower {
  move?(event: PressEvent, pointer: Pointer): void
  /** The release, or a "touchcancel" when the system took the touch away. */
  end(event: PressEvent, pointer: Pointer): void
}

/** Follows the finger or the mouse of a press to its end, wherever that is and whatever becomes of the element. */
export function followPress(press: PressEvent, { move, end }: PressFollower): void {
  const finger = 'changedTouches' in press ? press.changedTouches[0]!.identifier : undefined
  const over = new AbortController()
  const listen = (target: EventTarget, type: string, hear: (event: PressEvent, pointer: Pointer) => void) => {
    const listener = (event: any) => {
      const touches: Touch[] = Array.from(event.changedTouches ?? [])
      const pointer = finger === undefined ? event : touches.find(touch => touch.identifier === finger)
      if (pointer) hear(event, pointer)
    }
    // Not passive: a drag must be able to keep the page from scrolling.
    target.addEventListener(type, listener, { signal: over.signal, capture: true, passive: false })
  }
  const finish = (event: PressEvent, pointer: Pointer) => {
    over.abort()
    end(event, pointer)
  }
  if (finger === undefined) {
    listen(window, 'mouseup', finish)
    if (!move) return
    listen(window, 'mousemove', move)
    // The browser would carry links and images away, and never tell of the release.
    listen(window, 'dragstart', event => event.preventDefault())
  } else {
    // A finger's events go to where it went down, also when that has left the document.
    const target = press.target!
    listen(target, 'touchend', finish)
    listen(target, 'touchcancel', finish)
    if (move) listen(target, 'touchmove', move)
  }
}
