/** How far an element is scrolled. */
interface ScrollPosition {
  scrollLeft?: number | null
  scrollTop?: number | null
}

export function getScrollPosition({ scrollLeft, scrollTop }: Element): ScrollPosition {
  return { scrollLeft, scrollTop }
}

/** Scrolls an element to where it was. What is not known stays. */
export function restoreScrollPosition(element: Element, { scrollLeft, scrollTop }: ScrollPosition): void {
  if (scrollLeft) element.scrollLeft = scrollLeft
  if (scrollTop) element.scrollTop = scrollTop
}
