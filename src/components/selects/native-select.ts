import { describeControl, type Field, refreshBy } from '#common-tags'
import { createBlock, createElement, elementOf, getTextValue, type TypeHandler, type ZovNode } from '#page'
import { appendChosenLabels, getItem, setItem } from './item-elements.ts'
import { getSelectItemLabelValues, type LabelValue } from './item-list.ts'

/** Creates a native select element, which works in the usual way on each device. */
export function createNativeSelect(
  node: ZovNode,
  field: Field,
  items: readonly LabelValue[],
  { multiple = false } = {},
): HTMLSelectElement {
  const select = createElement('select', 'selectItemsContainer')
  select.id = `${node.getId()}::select`
  select.disabled = field.isDisable
  select.multiple = multiple
  describeControl(select, node, field)
  for (const item of items) {
    const option = createElement('option', 'zov-selectItem', getTextValue(item.label))
    option.value = getTextValue(item.value)
    setItem(option, item)
    select.append(option)
  }
  field.fieldValue.append(select)
  return select
}

/**
 * Creates the `refresh` of a native select. While its items are the same, the element stays, since the user may have its
 * list open.
 */
export function refreshNativeSelect(
  show: (select: HTMLElement, node: ZovNode) => void,
): NonNullable<TypeHandler['refresh']> {
  const refresh = refreshBy('select', show)
  return (node, changes) => hasSameItems(node) && refresh(node, changes)
}

function hasSameItems(select: ZovNode): boolean {
  const shown = Array.from(elementOf(select)!.querySelectorAll('option'), getItem)
  const items = getSelectItemLabelValues(select)
  const isShown = ({ label, key }: LabelValue, at: number) =>
    shown[at]!.label === label && shown[at]!.key === key
  return shown.length === items.length && items.every(isShown)
}

/** Creates the text that a read-only field shows instead. */
export function createChosenText(node: ZovNode, field: Field, chosen: readonly LabelValue[]): HTMLElement {
  const list = createBlock('selectItemsContainer')
  list.role = 'listbox'
  describeControl(list, node, field)
  appendChosenLabels(list, chosen, 'option')
  field.fieldValue.append(list)
  return list
}
