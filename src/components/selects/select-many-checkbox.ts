import $ from 'jquery'
import { acceptsInput, createField, getValue, nameControl, refreshBy, registerChoice } from '#common-tags'
import { applyRequiredMarker, createBlock, getTextValue, type TypeHandler, type ZovNode } from '#page'
import { createTickBox } from './checkbox.ts'
import { getItem, setItem } from './item-elements.ts'
import { createItemIds } from './item-ids.ts'
import { findListedItems, getKeys, getSelectItemLabelValues } from './item-list.ts'
import { reportItems } from './model-values.ts'

/** A list of check boxes. */
export const selectManyCheckbox: TypeHandler = {
  createChildrenNodes: registerChoice,

  create(node, id) {
    const field = createField(node)
    applyRequiredMarker(node, field)
    const items = getSelectItemLabelValues(node)
    if (field.isReadOnly) {
      const chosen = findListedItems(items, getValue(node))
      const text = chosen.map(({ label }) => getTextValue(label)).join(', ')
      field.fieldValue.append(createBlock('readOnlyLabel', text))
      return field.fieldRoot
    }

    const list = createBlock('selectItemsContainer')
    list.role = 'group'
    nameControl(list, node)
    field.fieldValue.append(list)
    const ids = createItemIds(node, items)
    for (const [at, item] of items.entries()) {
      const text = createBlock('checkbox-text', getTextValue(item.label))
      text.id = `${id}:${at}::txt`
      const box = createTickBox(`${ids[at]}::box`, node, field)
      box.setAttribute('aria-labelledby', text.id)
      const element = createBlock('zov-selectItem', box, text)
      element.id = `${ids[at]}::item`
      setItem(element, item)
      list.append(element)
    }
    show(list, node)
    if (!field.isDisable) {
      $(list).tap('.zov-selectItem', function () {
        if (!acceptsInput(node)) return
        // The list may have been re-rendered during the press.
        const list = this.parentElement!
        const items = [...list.children].map(getItem)
        const chosen = new Set(getKeys(findListedItems(items, getValue(node))))
        const { key } = getItem(this)
        if (!chosen.delete(key)) chosen.add(key)
        reportItems(
          node,
          items.filter(item => chosen.has(item.key)),
        )
        show(list, node)
      })
    }
    return field.fieldRoot
  },

  refresh: refreshBy('.selectItemsContainer', show),
}

function show(list: HTMLElement, node: ZovNode): void {
  const elements = [...list.children]
  const chosen = new Set(findListedItems(elements.map(getItem), getValue(node)))
  for (const element of elements) {
    const isChosen = chosen.has(getItem(element))
    element.classList.toggle('zov-selected', isChosen)
    element.querySelector('[role=checkbox]')!.ariaChecked = String(isChosen)
  }
}
