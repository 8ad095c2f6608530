/** How far an element is scrolled. */
interface ScrollPosition {
  scrollLeft?: number | null
  scrollTop?: number | null
}

/** Where elements are to be scrolled once their content reaches that far: their rows may still come. */
const awaited = new WeakMap<Element, ScrollPosition>()

export function getScrollPosition(element: Element): ScrollPosition {
  const { scrollLeft, scrollTop } = element
  return awaited.get(element) ?? { scrollLeft, scrollTop }
}

/** Scrolls an element to where it was, if need be when its content has grown. What is not known stays. */
export function restoreScrollPosition(element: Element, position: ScrollPosition): void {
  if (!scrollTo(element, position)) scrollWhenGrown(element, position)
}

/** Whether the element could be scrolled that far. */
function scrollTo(element: Element, { scrollLeft, scrollTop }: ScrollPosition): boolean {
  if (scrollLeft) element.scrollLeft = scrollLeft
  if (scrollTop) element.scrollTop = scrollTop
  // Each look at where it is costs a layout of the page.
  const isAt = (side: 'scrollLeft' | 'scrollTop', wanted?: number | null) =>
    !wanted || Math.abs(element[side] - wanted) < 1
  return isAt('scrollLeft', scrollLeft) && isAt('scrollTop', scrollTop)
}

/** Goes on until the user does something: from then on the place is his. */
function scrollWhenGrown(element: Element, position: ScrollPosition): void {
  awaited.set(element, position)
  const waiting = new AbortController()
  const { signal } = waiting
  const stop = () => waiting.abort()
  const observer = new ResizeObserver(() => {
    if (scrollTo(element, position)) stop()
  })
  for (const child of element.children) observer.observe(child)
  signal.addEventListener('abort', () => {
    observer.disconnect()
    awaited.delete(element)
  })
  for (const type of ['pointerdown', 'keydown', 'wheel']) {
    document.addEventListener(type, stop, { capture: true, passive: true, signal })
  }
}
