import { _getNonPrimitiveElementData, _setNonPrimitiveElementData, getTextValue } from '#page'
import type { LabelValue } from './item-list.ts'

/** Stores the item that an element shows. */
export function setItem(element: Element, item: LabelValue): void {
  _setNonPrimitiveElementData(element, 'labelValue', item)
}

export function getItem(element: Element): LabelValue {
  return _getNonPrimitiveElementData(element, 'labelValue')
}

/** Marks an item as chosen or not, visually and for assistive technology. */
export function markItem(element: HTMLElement, isChosen: boolean): void {
  element.classList.toggle('zov-selected', isChosen)
  element[element.role === 'option' ? 'ariaSelected' : 'ariaChecked'] = String(isChosen)
}

/** Shows the chosen items of a read-only list as text. For assistive technology they are still the items of a list. */
export function appendChosenLabels(
  list: HTMLElement,
  chosen: readonly LabelValue[],
  role: 'option' | 'radio',
): void {
  for (const { label } of chosen) {
    const element = document.createElement('span')
    element.role = role
    element.textContent = getTextValue(label)
    markItem(element, true)
    list.append(list.hasChildNodes() ? ', ' : '', element)
  }
}
