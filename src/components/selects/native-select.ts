import type { Field } from '#common-tags'
import { createBlock, getTextValue, registerBlur, registerFocus, type ZovNode } from '#page'
import { describeControl } from './control.ts'
import { appendChosenLabels, setItem } from './item-elements.ts'
import type { LabelValue } from './item-list.ts'

/** The platform's own select element, which knows how to be used on each device. */
export function createNativeSelect(
  node: ZovNode,
  field: Field,
  items: readonly LabelValue[],
  { multiple = false } = {},
): HTMLSelectElement {
  const select = document.createElement('select')
  select.id = `${node.getId()}::select`
  select.className = 'selectItemsContainer'
  select.disabled = field.isDisable
  select.multiple = multiple
  describeControl(select, node, field)
  for (const item of items) {
    const option = document.createElement('option')
    option.className = 'zov-selectItem'
    option.value = getTextValue(item.value)
    option.textContent = getTextValue(item.label)
    setItem(option, item)
    select.append(option)
  }
  registerFocus(select)
  registerBlur(select)
  field.fieldValue.append(select)
  return select
}

/** What stands in a read-only field instead. */
export function createChosenText(node: ZovNode, field: Field, chosen: readonly LabelValue[]): HTMLElement {
  const list = createBlock('selectItemsContainer')
  list.role = 'listbox'
  describeControl(list, node, field)
  appendChosenLabels(list, chosen, 'option')
  field.fieldValue.append(list)
  return list
}
