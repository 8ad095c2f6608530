import $ from 'jquery'

/** Returns the data stored for an element under a key. jQuery discards them with the element. */
export function _getNonPrimitiveElementData(element: Element, key: string): any {
  return $.data(element, key)
}

export function _setNonPrimitiveElementData(element: Element, key: string, value: any): void {
  $.data(element, key, value)
}
