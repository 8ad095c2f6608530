import $ from 'jquery'

/** What is attached to an element under a key, outside its attributes. The DOM library drops it with the element. */
export function _getNonPrimitiveElementData(element: Element, key: string): any {
  return $.data(element, key)
}

export function _setNonPrimitiveElementData(element: Element, key: string, value: any): void {
  $.data(element, key, value)
}
