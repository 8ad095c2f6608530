import $ from 'jquery'
import { acceptsInput, type Field, getValue, nameControl, openPicker, refreshBy } from '#common-tags'
import {
  createBlock,
  createButton,
  createElement,
  elementOf,
  getTextValue,
  noteFocus,
  type TypeHandler,
  userText,
  type ZovNode,
} from '#page'
import { createItemIds } from './item-ids.ts'
import {
  findListedItems,
  getKeys,
  getSelectItemLabelValues,
  type LabelValue,
  toValueList,
} from './item-list.ts'
import { reportItems } from './model-values.ts'

const NAME = 'zov-selectManyChoice'

/** Creates a line that shows what is chosen, and opens a picker with all items. */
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
    if (!acceptsInput(node)) return
    // The release must not tap anything in the picker that opens there.
    event.preventDefault()
    openPickerOf(node)
  })
}

export const refreshManyChoicePicker: TypeHandler['refresh'] = refreshBy(`.${NAME}-text`, show)

/** Shows the label of the chosen item or, if there are several, their number. Also updates an open picker. */
function show(summary: HTMLElement, node: ZovNode): void {
  const value = getValue(node)
  const count = toValueList(value).length
  summary.textContent =
    count < 2
      ? getTextValue(findListedItems(getSelectItemLabelValues(node), value)[0]?.label)
      : userText('zov_selectManyChoice_LABEL_SELECTED_ITEM_COUNT', count)
  if (latest?.node === node && latest.list.isConnected) showItems(latest)
}

/** What the user is choosing. It takes effect when they press Set. */
interface Choice {
  node: ZovNode
  list: HTMLElement
  /** What the user has checked or unchecked, by key, since the items may have been replaced. */
  ticks: Map<unknown, boolean>
}

let latest: Choice | undefined

function openPickerOf(node: ZovNode): void {
  const list = createBlock(`${NAME}-picker-inner-container`)
  const choice: Choice = { node, list, ticks: new Map() }
  latest = choice
  showItems(choice)
  const label = getTextValue(node.getAttribute('label'))
  const heading = createElement('span', `${NAME}-picker-label`, label)
  const setText = userText('zov_selectManyChoice_LABEL_BUTTON_SET')
  const cancelText = userText('zov_selectManyChoice_LABEL_BUTTON_CANCEL')
  const setButton = createButton(`${NAME}-picker-button-set`, setText)
  const cancelButton = createButton(`${NAME}-picker-button-cancel`, cancelText)
  const picker = createBlock(`${NAME}-picker-wrapper`, heading, list, setButton, cancelButton)
  const overlay = createBlock(`${NAME}-picker-modalOverlay`)
  for (const part of [overlay, picker]) part.id = part.className
  openPicker({ overlay, picker, setButton, cancelButton, label }, () => {
    reportItems(node, choice.ticks.size > 0 ? findTicked(choice) : undefined)
    const summary = elementOf(node)?.querySelector<HTMLElement>(`.${NAME}-text`)
    if (summary) show(summary, node)
  })
}

function findTicked({ node, ticks }: Choice): LabelValue[] {
  const items = getSelectItemLabelValues(node)
  const chosen = new Set(findListedItems(items, getValue(node)))
  return items.filter(item => ticks.get(item.key) ?? chosen.has(item))
}

function showItems(choice: Choice): void {
  const ticked = new Set(getKeys(findTicked(choice)))
  const items = getSelectItemLabelValues(choice.node)
  const ids = createItemIds(choice.node, items)
  const giveFocusBack = noteFocus(choice.list)
  choice.list.replaceChildren(
    ...items.map((item, at) => {
      const element = createPickerItem(item, ticked.has(item.key), choice)
      element.id = `${ids[at]}::choice`
      return element
    }),
  )
  giveFocusBack()
}

function createPickerItem({ label, key }: LabelValue, isTicked: boolean, { ticks }: Choice): HTMLElement {
  const element = createBlock(
    `${NAME}-picker-item`,
    createBlock(`${NAME}-picker-item-centered-label`, getTextValue(label)),
    createBlock(`${NAME}-picker-item-checkmark`),
  )
  element.role = 'checkbox'
  element.tabIndex = 0
  element.ariaChecked = String(isTicked)
  $(element).tap(function () {
    const isOn = this.ariaChecked !== 'true'
    this.ariaChecked = String(isOn)
    ticks.set(key, isOn)
  })
  return element
}
