import { acceptsInput, createField, getValue, registerChoice } from '#common-tags'
import { applyRequiredMarker, type TypeHandler, type ZovNode } from '#page'
import { getItem } from './item-elements.ts'
import { findChosenItems, getSelectItemLabelValues } from './item-list.ts'
import { reportItem } from './model-values.ts'
import { createChosenText, createNativeSelect, refreshNativeSelect } from './native-select.ts'

/** A field with the chosen item, which opens the platform's own list. */
export const selectOneChoice: TypeHandler = {
  createChildrenNodes: registerChoice,

  create(node) {
    const field = createField(node)
    applyRequiredMarker(node, field)
    const items = getSelectItemLabelValues(node)
    const chosen = findChosenItems(items, getValue(node))
    if (field.isReadOnly) {
      createChosenText(node, field, chosen.slice(-1))
      return field.fieldRoot
    }
    const select = createNativeSelect(node, field, items)
    show(select, node)
    select.addEventListener('change', () => {
      if (!acceptsInput(node)) return
      const before = findChosenItems(items, getValue(node)).at(-1)
      reportItem(node, before, getItem(select.selectedOptions[0]!))
    })
    return field.fieldRoot
  },

  drawsChildren: true,

  refresh: refreshNativeSelect(show),
}

/** Shows the chosen item. If no item has the value, the field is empty, so that the first item can be chosen, too. */
function show(select: HTMLElement, node: ZovNode): void {
  const options = [...(select as HTMLSelectElement).options]
  const chosen = findChosenItems(options.map(getItem), getValue(node)).at(-1)
  ;(select as HTMLSelectElement).selectedIndex = options.findIndex(option => getItem(option) === chosen)
}
