import $ from 'jquery'
import { nodeAround, nodeOf } from '../node/elements.ts'
import type { ZovNode } from '../node/zov-node.ts'

export type PressEvent = TouchEvent | MouseEvent

/** A finger or the mouse, with its position on the page. */
export type Pointer = Touch | MouseEvent

/** How many pixels a press may move and still count as being in the same place. */
export const SLOP = 5

/**
 * The presses that may still become a tap, a hold or a drag. A gesture that has recognised a press cancels the others
 * on all elements: a drag is not a tap, neither on its element nor on an ancestor.
 */
export const pending = {
  taps: new Set<object>(),
  holds: new Set<object>(),
  drags: new Set<object>(),
}

let lastPointer = 'mouse'
window.addEventListener('pointerdown', event => (lastPointer = event.pointerType), true)
window.addEventListener('touchstart', () => (lastPointer = 'touch'), { capture: true, passive: true })

// The browser takes over the touch when it begins to scroll.
window.addEventListener('pointercancel', () => {
  pending.taps.clear()
  pending.holds.clear()
})

/**
 * Calls back for each press on the elements, or on the descendants that match a selector. Touch and mouse events are
 * handled on every device: phones may have a mouse, and computers a touch screen.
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
 * Whether an event is meant for a component that listens for events inside it. An event in a list that is nested in a
 * row of another list is only for the inner list.
 */
export function isForListener({ target, currentTarget, delegateTarget }: JQuery.TriggeredEvent): boolean {
  const listener = currentTarget === delegateTarget ? undefined : nodeOf(delegateTarget)
  if (!listener) return true
  const kind = listener.getTag().getPrefixedName()
  let node: ZovNode | null | undefined = nodeAround(target)
  while (node && node.getTag().getPrefixedName() !== kind) node = node.getParent()
  return node === listener
}

/**
 * Returns a function that finds a pressed element again: the element itself, its replacement if its node has been
 * re-rendered, or null if it has been removed.
 */
export function keepTrack(element: HTMLElement): () => HTMLElement | null {
  const node = nodeAround(element)
  return () => {
    if (element.isConnected) return element
    const successor = element.id ? document.getElementById(element.id) : null
    return successor && nodeAround(successor) === node ? successor : null
  }
}

/** Reports when an element is pressed and when it is released, so that it can show that. */
export function watchPress(element: HTMLElement, show: (isPressed: boolean) => void): void {
  // These return nothing: returning false would hide the event from listeners that wait for the end of the press.
  $(element).on({
    pointerdown() {
      show(true)
    },
    'pointerup pointercancel pointerleave'() {
      show(false)
    },
  })
}

/** Whether the user has pressed: not another mouse button, nor the mouse event that browsers send after a touch. */
function isPress(event: PressEvent): boolean {
  return 'changedTouches' in event || (event.button === 0 && lastPointer !== 'touch')
}

export function pointerOf(press: PressEvent): Pointer {
  return 'changedTouches' in press ? press.changedTouches[0]! : press
}

interface PressFollower {
  move?(event: PressEvent, pointer: Pointer): void
  /** Called for the release, or for a "touchcancel" when the system has taken over the touch. */
  end(event: PressEvent, pointer: Pointer): void
}

/** Follows the finger or mouse of a press until its end, wherever that is and even if the element has been removed. */
export function followPress(press: PressEvent, { move, end }: PressFollower): void {
  const finger = 'changedTouches' in press ? press.changedTouches[0]!.identifier : undefined
  const over = new AbortController()
  const listen = (target: EventTarget, type: string, hear: (event: PressEvent, pointer: Pointer) => void) => {
    const listener = (event: any) => {
      const touches: Touch[] = Array.from(event.changedTouches ?? [])
      const pointer = finger === undefined ? event : touches.find(touch => touch.identifier === finger)
      if (pointer) hear(event, pointer)
    }
    // Not passive, as a drag must be able to prevent scrolling.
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
    // Otherwise the browser would drag links and images itself and never report the release.
    listen(window, 'dragstart', event => event.preventDefault())
  } else {
    // The events of a touch go to the element where it began, even if that has left the document.
    const target = press.target!
    listen(target, 'touchend', finish)
    listen(target, 'touchcancel', finish)
    if (move) listen(target, 'touchmove', move)
  }
}
