import { noteFocus } from './focus-keeping.ts'
import { getScrollPosition, restoreScrollPosition } from './scroll-positions.ts'

/**
 * Moves an element on the page, before a child of its new parent or to the end. The focus, the caret and the scroll
 * positions are kept, so the user can continue there.
 */
export function moveElement(element: HTMLElement, parent: Element, next: Node | null): void {
  if ('moveBefore' in parent) {
    parent.moveBefore(element, next)
    return
  }
  // Without `moveBefore`, an element loses all that when it is moved.
  const scrolled = [element, ...element.querySelectorAll('.zov-scrollable')]
  const positions = scrolled.map(getScrollPosition)
  const giveFocusBack = noteFocus(element)
  ;(parent as Element).insertBefore(element, next)
  for (const [at, part] of scrolled.entries()) restoreScrollPosition(part, positions[at]!)
  giveFocusBack()
}
