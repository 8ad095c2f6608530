import { noteFocus } from './focus-keeping.ts'
import { getScrollPosition, restoreScrollPosition } from './scroll-positions.ts'

/**
 * Moves an element to another place on the page, before a child of its new parent or to the end. The user goes on in it
 * where he was: the focus, the caret and the scroll positions stay.
 */
export function moveElement(element: HTMLElement, parent: Element, next: Node | null): void {
  if ('moveBefore' in parent) {
    parent.moveBefore(element, next)
    return
  }
  // Elsewhere an element forgets all that when it is taken out.
  const scrolled = [element, ...element.querySelectorAll('.zov-scrollable')]
  const positions = scrolled.map(getScrollPosition)
  const giveFocusBack = noteFocus(element)
  ;(parent as Element).insertBefore(element, next)
  for (const [at, part] of scrolled.entries()) restoreScrollPosition(part, positions[at]!)
  giveFocusBack()
}
