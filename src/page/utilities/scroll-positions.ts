import $ from 'jquery'

/** How far an element is scrolled. */
interface ScrollPosition {
  scrollLeft?: number | null
  scrollTop?: number | null
}

/** The positions to scroll elements to once their content is large enough, as their rows may still be loading. */
const awaited = new WeakMap<Element, { position: ScrollPosition; stop(): void }>()

/** What has been scrolled. Asking any other element for its position could make the browser lay out the page. */
const scrolled = new WeakSet<EventTarget>()
globalThis.document?.addEventListener('scroll', ({ target }) => scrolled.add(target!), {
  capture: true,
  passive: true,
})

/**
 * Remembers how far an element is scrolled. The returned function scrolls the one that replaces it. A field that the user
 * is in stays where they see it, whatever has come or gone above it. `isEmptied` tells whether parts of the element are
 * moved to the new one.
 */
export function noteScrolling(element: Element, isEmptied: boolean): (successor: Element) => void {
  // Often, hundreds of buttons are replaced together, and the browser would lay out the page for each.
  const stay = isEmptied ? noteAround(element) : () => {}
  if (!scrolled.has(element)) return stay
  const position = getScrollPosition(element)
  const findField = (within: Element) => {
    const field = document.activeElement?.closest('.field')
    return field && within.contains(field) ? field.getBoundingClientRect() : undefined
  }
  const { top: start, bottom: end } = element.getBoundingClientRect()
  const before = findField(element)
  const isSeen = before && before.bottom > start && before.top < end
  return successor => {
    stay()
    // The event comes later, and the successor may be replaced before.
    scrolled.add(successor)
    scrollTo(successor, position)
    const after = findField(successor)
    if (isSeen && after) successor.scrollTop += after.top - before.top
  }
}

/**
 * Without `moveBefore`, which is not used after a tap either, the browser scrolls what is around an element along with the
 * texts that are moved out of it, if the user is reading there. The returned function scrolls back.
 */
function noteAround(element: Element): () => void {
  if ('moveBefore' in Element.prototype && !element.matches(':active')) return () => {}
  const isReadIn = (part: Element) => {
    const [start, { top, bottom }] = [part.getBoundingClientRect().top, element.getBoundingClientRect()]
    return top < start && start < bottom
  }
  const around = $(element)
    .parents()
    .get()
    .filter(part => scrolled.has(part) && isReadIn(part))
  const positions = around.map(getScrollPosition)
  return () => {
    for (const [at, part] of around.entries()) scrollTo(part, positions[at]!)
  }
}

export function getScrollPosition(element: Element): ScrollPosition {
  const { scrollLeft, scrollTop } = element
  return awaited.get(element)?.position ?? { scrollLeft, scrollTop }
}

/**
 * Restores an element's scroll position, if necessary once its content has grown. Unknown coordinates do not change.
 */
export function restoreScrollPosition(element: Element, position: ScrollPosition): void {
  awaited.get(element)?.stop()
  if (!scrollTo(element, position)) scrollWhenGrown(element, position)
}

/** Scrolls an element. Returns false if its content does not reach that far. */
function scrollTo(element: Element, { scrollLeft, scrollTop }: ScrollPosition): boolean {
  if (scrollLeft) element.scrollLeft = scrollLeft
  if (scrollTop) element.scrollTop = scrollTop
  // Each reading of a position makes the browser lay out the page, so only the necessary ones are read.
  const isAt = (side: 'scrollLeft' | 'scrollTop', wanted?: number | null) =>
    !wanted || Math.abs(element[side] - wanted) < 1
  return isAt('scrollLeft', scrollLeft) && isAt('scrollTop', scrollTop)
}

/** Scrolls an element when its content has grown. Stops at the user's next input, as they decide from then on. */
function scrollWhenGrown(element: Element, position: ScrollPosition): void {
  const waiting = new AbortController()
  const { signal } = waiting
  const stop = () => waiting.abort()
  awaited.set(element, { position, stop })
  const observer = new ResizeObserver(() => {
    if (!element.isConnected || scrollTo(element, position)) stop()
  })
  // The element itself is reported when it is removed: by then, another one may have its children.
  for (const part of [element, ...element.children]) observer.observe(part)
  signal.addEventListener('abort', () => {
    observer.disconnect()
    awaited.delete(element)
  })
  for (const type of ['pointerdown', 'keydown', 'wheel']) {
    document.addEventListener(type, stop, { capture: true, passive: true, signal })
  }
}
