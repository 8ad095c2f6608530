import { noteFocus } from './focus-keeping.ts'
import { getScrollPosition, restoreScrollPosition } from './scroll-positions.ts'

/**
 * Moves an element on the page, before a child of its new parent or to the end. The focus, the caret and the scroll
 * positions are kept, so the user can continue there.
 */
export function moveElement(element: HTMLElement, parent: Element, next: Node | null): void {
  const focused = document.activeElement
  const isInside = element.contains(focused)
  // If the user has just tapped a switch, browsers would show the row around it as pressed for good. A field
  // that the user is in must not lose the focus, not even for a moment: the page would scroll.
  if ('moveBefore' in parent && (isInside || !element.matches(':active'))) {
    parent.moveBefore(element, next)
    return
  }
  // Without `moveBefore`, an element loses all that when it is moved.
  const scrolled = [element, ...element.querySelectorAll('.zov-scrollable')]
  const positions = scrolled.map(getScrollPosition)
  const giveFocusBack = noteFocus(element)
  const move = () => (parent as Element).insertBefore(element, next)
  if (isInside) withoutBlur(move)
  else move()
  for (const [at, part] of scrolled.entries()) restoreScrollPosition(part, positions[at]!)
  giveFocusBack()
  // Within a group that is folded, nothing can have the focus. The field then sends its text.
  if (isInside && document.activeElement !== focused) focused!.dispatchEvent(new FocusEvent('blur'))
}

/**
 * Runs work that takes the focus from a field only for a moment. If the field heard of that, it would send a half-typed
 * text, and the user might be told that it is wrong.
 */
function withoutBlur(work: () => void): void {
  const types = ['change', 'blur', 'focusout']
  const mute = (event: Event) => event.stopImmediatePropagation()
  for (const type of types) window.addEventListener(type, mute, true)
  try {
    work()
  } finally {
    for (const type of types) window.removeEventListener(type, mute, true)
  }
}
