import { describeControl, type Field } from '#common-tags'
import { createBlock, createElement, getTextValue, type ZovNode } from '#page'
import { appendChosenLabels, setItem } from './item-elements.ts'
import type { LabelValue } from './item-list.ts'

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

/** Creates the text that a read-only field shows instead. */
export function createChosenText(node: ZovNode, field: Field, chosen: readonly LabelValue[]): HTMLElement {
  const list = createBlock('selectItemsContainer')
  list.role = 'listbox'
  describeControl(list, node, field)
  appendChosenLabels(list, chosen, 'option')
  field.fieldValue.append(list)
  return list
}
