/**
 * Calls back as soon as the element shows: at once, or when it gets on the page or out of what is hidden. Answers what
 * ends the wait. What is no element of a page always shows.
 */
export function whenShown(
  element: Partial<Element> | undefined,
  callback: () => void,
): (() => void) | undefined {
  if (element?.checkVisibility?.() ?? true) {
    callback()
    return undefined
  }
  const observer = new ResizeObserver(() => {
    if (!element!.checkVisibility!()) return
    observer.disconnect()
    callback()
  })
  observer.observe(element as Element)
  return () => observer.disconnect()
}
