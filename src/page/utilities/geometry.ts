/** The element's left edge in page coordinates, the frame of `pageX` of input events. */
export function getElementLeft(element: Element): number {
  return element.getBoundingClientRect().left + getBrowserViewportScrollLeft()
}

/** The element's top edge in page coordinates, the frame of `pageY` of input events. */
export function getElementTop(element: Element): number {
  return element.getBoundingClientRect().top + getBrowserViewportScrollTop()
}

export function getBrowserViewportScrollLeft(): number {
  return window.scrollX
}

export function getBrowserViewportScrollTop(): number {
  return window.scrollY
}

/** The computed style, also of an element in another document. */
export function getComputedStyle(element: Element): CSSStyleDeclaration {
  return (element.ownerDocument.defaultView ?? window).getComputedStyle(element)
}

export function isRightToLeft(element: Element): boolean {
  return getComputedStyle(element).direction === 'rtl'
}
