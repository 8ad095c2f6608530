import { type Field, getValue } from '#common-tags'
import { acceptEvent, elementOf, nodeAround, registerBlur, type ZovNode } from '#page'
import { getItem } from './item-elements.ts'
import { findListedItems, getSelectItemLabelValues } from './item-list.ts'
import { reportItems } from './model-values.ts'
import { createChosenText, createNativeSelect, refreshNativeSelect } from './native-select.ts'

/** Creates the platform's own list. The user's choice is sent when they leave the list. */
export function createManyChoiceList(node: ZovNode, field: Field): void {
  const items = getSelectItemLabelValues(node)
  if (field.isReadOnly) {
    const text = createChosenText(node, field, findListedItems(items, getValue(node)))
    text.ariaMultiSelectable = 'true'
    return
  }
  const former = elementOf(node)?.querySelector('select')
  const select = createNativeSelect(node, field, items, { multiple: true })
  show(select, node)
  if (former && nodeAround(former) === node) takeOver(select, former)
  registerBlur(select, () => {
    if (!acceptEvent()) return
    const hasChanged = [...select.options].some(option => option.selected !== option.defaultSelected)
    reportItems(node, hasChanged ? [...select.selectedOptions].map(getItem) : undefined)
    show(select, node)
  })
}

export const refreshManyChoiceList = refreshNativeSelect(show)

/** Repeats in a new list what the user has changed in the former one but not sent yet. */
function takeOver(select: HTMLSelectElement, former: HTMLSelectElement): void {
  const changed = [...former.options].filter(option => option.selected !== option.defaultSelected)
  const ticks = new Map(changed.map(option => [getItem(option).key, option.selected]))
  for (const option of select.options) option.selected = ticks.get(getItem(option).key) ?? option.selected
}

/** Updates only the options that the model has changed, since the user may be in the middle of choosing. */
function show(select: HTMLElement, node: ZovNode): void {
  const options = [...(select as HTMLSelectElement).options]
  const chosen = new Set(findListedItems(options.map(getItem), getValue(node)))
  for (const option of options) {
    const isChosen = chosen.has(getItem(option))
    if (option.defaultSelected !== isChosen) option.selected = option.defaultSelected = isChosen
  }
}
