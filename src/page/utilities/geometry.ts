/** Returns the element's left edge in page coordinates, like `pageX` of input events. */
export function getElementLeft(element: Element): number {
  return element.getBoundingClientRect().left + getBrowserViewportScrollLeft()
}

/** Returns the element's top edge in page coordinates, like `pageY` of input events. */
export function getElementTop(element: Element): number {
  return element.getBoundingClientRect().top + getBrowserViewportScrollTop()
}

export function getBrowserViewportScrollLeft(): number {
  return window.scrollX
}

export function getBrowserViewportScrollTop(): number {
  return window.scrollY
}

/** Returns the computed style, even of an element in another document. */
export function getComputedStyle(element: Element): CSSStyleDeclaration {
  return (element.ownerDocument.defaultView ?? window).getComputedStyle(element)
}

export function isRightToLeft(element: Element): boolean {
  return getComputedStyle(element).direction === 'rtl'
}
