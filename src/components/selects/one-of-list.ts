import $ from 'jquery'
import { acceptsInput, createField, describeControl, getValue, refreshBy } from '#common-tags'
import { applyRequiredMarker, createBlock, getTextValue, type TypeHandler, type ZovNode } from '#page'
import { addArrowKeys } from './arrow-keys.ts'
import { appendChosenLabels, getItem, markItem, setItem } from './item-elements.ts'
import { createItemIds } from './item-ids.ts'
import { findChosenItems, getSelectItemLabelValues } from './item-list.ts'
import { reportItem } from './model-values.ts'

interface Kind {
  role: 'listbox' | 'radiogroup'
  itemRole: 'option' | 'radio'
  /** Adds the label to an item. */
  fill(element: HTMLElement, label: string): void
}

/** Creates a field that shows all its items, of which one is chosen. */
export function createOneOfList(node: ZovNode, { role, itemRole, fill }: Kind): HTMLElement {
  const field = createField(node)
  const items = getSelectItemLabelValues(node)
  const list = createBlock(field.isReadOnly ? 'readOnlyLabel' : 'selectItemsContainer')
  list.role = role
  describeControl(list, node, field)
  field.fieldValue.append(list)
  applyRequiredMarker(node, field)

  if (field.isReadOnly) {
    const chosen = findChosenItems(items, getValue(node))
    appendChosenLabels(list, chosen.slice(-1), itemRole)
    return field.fieldRoot
  }
  const ids = createItemIds(node, items)
  for (const [at, item] of items.entries()) {
    const element = createBlock('zov-selectItem')
    element.id = `${ids[at]}::item`
    element.role = itemRole
    fill(element, getTextValue(item.label))
    setItem(element, item)
    list.append(element)
  }
  show(list, node)
  if (!field.isDisable) {
    addArrowKeys(list)
    $(list).tap('.zov-selectItem', function () {
      if (!acceptsInput(node)) return
      const [before] = findChosenItems(items, getValue(node))
      reportItem(node, before, getItem(this))
      show(this.parentElement!, node)
    })
  }
  return field.fieldRoot
}

export const refreshOneOfList: TypeHandler['refresh'] = refreshBy('.selectItemsContainer', show)

function show(list: HTMLElement, node: ZovNode): void {
  const elements = [...list.children] as HTMLElement[]
  const chosen = new Set(findChosenItems(elements.map(getItem), getValue(node)))
  for (const element of elements) markItem(element, chosen.has(getItem(element)))
  if (list.ariaDisabled) return
  // The list has a single tab stop: the chosen item, or else the first one.
  const entrance = elements.find(element => chosen.has(getItem(element))) ?? elements[0]
  for (const element of elements) element.tabIndex = element === entrance ? 0 : -1
}
