import $ from 'jquery'
import { type Field, getValue, nameControl, openPicker, refreshBy, reportChange } from '#common-tags'
import {
  acceptEvent,
  createBlock,
  createButton,
  createElement,
  getTextValue,
  type TypeHandler,
  userText,
  type ZovNode,
} from '#page'
import {
  findListedItems,
  getSelectItemLabelValues,
  getValues,
  type LabelValue,
  toValueList,
} from './item-list.ts'

const NAME = 'zov-selectManyChoice'

/** One line that says what is chosen, and opens a picker with all items. */
export function createManyChoicePicker(node: ZovNode, field: Field): void {
  const state = field.isReadOnly ? '-readOnly' : ''
  const summary = createElement('span', `${NAME}-text${state}`)
  const root = createBlock(`${NAME}-root${state}`, summary)
  field.fieldValue.append(root)
  show(summary, node)
  if (field.isReadOnly) return

  const icon = createBlock(`${NAME}-iconWrapper`, createBlock(`${NAME}-iconStyle`, '...'))
  icon.ariaHidden = 'true'
  root.append(icon)
  root.id = `${node.getId()}::root`
  root.role = 'button'
  root.ariaHasPopup = 'dialog'
  summary.id = `${node.getId()}::txt`
  nameControl(root, node)
  root.setAttribute('aria-describedby', summary.id)
  if (field.isDisable) {
    root.ariaDisabled = 'true'
    return
  }
  root.tabIndex = 0
  $(root).tap(event => {
    if (!acceptEvent()) return
    // The release must not press what opens there.
    event.preventDefault()
    openPickerOf(node, after => {
      reportChange(node, getValue(node), after)
      show(summary, node)
    })
  })
}

export const refreshManyChoicePicker: TypeHandler['refresh'] = refreshBy(`.${NAME}-text`, show)

/** Nothing, the label of the one chosen item, or how many there are. */
function show(summary: HTMLElement, node: ZovNode): void {
  const value = getValue(node)
  const count = toValueList(value).length
  summary.textContent =
    count < 2
      ? getTextValue(findListedItems(getSelectItemLabelValues(node), value)[0]?.label)
      : userText('zov_selectManyChoice_LABEL_SELECTED_ITEM_COUNT', count)
}

/** Opens the picker. What the user ticks counts when he presses Set. */
function openPickerOf(node: ZovNode, onSet: (values: unknown[]) => void): void {
  const items = getSelectItemLabelValues(node)
  const chosen = new Set(findListedItems(items, getValue(node)))
  const list = createBlock(
    `${NAME}-picker-inner-container`,
    ...items.map(item => createPickerItem(item, chosen)),
  )
  const label = getTextValue(node.getAttribute('label'))
  const heading = createElement('span', `${NAME}-picker-label`, label)
  const setText = userText('zov_selectManyChoice_LABEL_BUTTON_SET')
  const cancelText = userText('zov_selectManyChoice_LABEL_BUTTON_CANCEL')
  const setButton = createButton(`${NAME}-picker-button-set`, setText)
  const cancelButton = createButton(`${NAME}-picker-button-cancel`, cancelText)
  const picker = createBlock(`${NAME}-picker-wrapper`, heading, list, setButton, cancelButton)
  const overlay = createBlock(`${NAME}-picker-modalOverlay`)
  for (const part of [overlay, picker]) part.id = part.className
  openPicker({ overlay, picker, setButton, cancelButton, label }, () =>
    onSet(getValues(items.filter(item => chosen.has(item)))),
  )
}

function createPickerItem(item: LabelValue, chosen: Set<LabelValue>): HTMLElement {
  const element = createBlock(
    `${NAME}-picker-item`,
    createBlock(`${NAME}-picker-item-centered-label`, getTextValue(item.label)),
    createBlock(`${NAME}-picker-item-checkmark`),
  )
  element.role = 'checkbox'
  element.tabIndex = 0
  element.ariaChecked = String(chosen.has(item))
  $(element).tap(() => {
    if (!chosen.delete(item)) chosen.add(item)
    element.ariaChecked = String(chosen.has(item))
  })
  return element
}
