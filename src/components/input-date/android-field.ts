import $ from 'jquery'
import { type Field, getValue, nameControl, reportChange } from '#common-tags'
import { readDate } from '#el'
import { createBlock, createElement, getTextValue, type ZovNode } from '#page'
import { openDatePicker } from './android-picker.ts'
import { toText } from './date-text.ts'
import { getKind, toModel } from './date-value.ts'

/** Shows the date as a text that opens a picker: what Android users get in place of the browser's own field. */
export function createPickerField(node: ZovNode, { isReadOnly, isDisable }: Field): HTMLElement {
  const kind = getKind(node)
  const label = getTextValue(node.getAttribute('label'))
  const value = getValue(node)
  let date = readDate(value)
  const oldValue = toModel(date, value, kind)

  const text = createElement('span', 'zov-inputDate-text', date ? toText(date, kind) : '')
  text.dir = 'auto' // Arabic dates come apart when they are read from left to right.
  if (isReadOnly) {
    text.className = 'zov-inputDate-readOnly'
    text.role = 'textbox'
    text.ariaReadOnly = 'true'
    nameControl(text, node)
    return text
  }

  const trigger = createTrigger(text)
  trigger.id = `${node.getId()}::trigger`
  trigger.ariaLabel = `${label} ${text.textContent}`
  if (isDisable) trigger.ariaDisabled = 'true'
  else {
    trigger.tabIndex = 0
    $(trigger).tap(event => {
      event.preventDefault()
      openDatePicker({ kind, label, date: date ?? new Date() }, chosen => {
        date = chosen
        text.textContent = toText(date, kind)
        trigger.ariaLabel = `${label} ${text.textContent}`
        reportChange(node, oldValue, toModel(date, value, kind))
      })
    })
  }
  return trigger
}

function createTrigger(text: HTMLElement): HTMLElement {
  const icon = createBlock('zov-inputDate-triggerIconStyle')
  const frame = createBlock('zov-inputDate-triggerIconStyleWrapper', icon)
  const trigger = createBlock('zov-inputDate-trigger-dateTime', text, frame)
  trigger.role = 'button'
  trigger.ariaHasPopup = 'dialog'
  return trigger
}
