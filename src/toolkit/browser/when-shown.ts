/**
 * Calls back as soon as the element is visible: at once, or when it is attached to the page or a hidden ancestor is
 * shown. If it has to wait, returns a function that stops waiting. Anything that is not a DOM element counts as
 * visible.
 */
export function whenShown(
  element: Partial<Element> | undefined,
  callback: () => void,
): (() => void) | undefined {
  const isHidden = () => element?.getClientRects?.().length === 0
  if (!isHidden()) {
    callback()
    return undefined
  }
  const observer = new ResizeObserver(() => {
    if (isHidden()) return
    observer.disconnect()
    callback()
  })
  observer.observe(element as Element)
  return () => observer.disconnect()
}
