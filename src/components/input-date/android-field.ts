import $ from 'jquery'
import { type Field, getSharedValue, getValue, nameControl, reportChange } from '#common-tags'
import { readDate } from '#el'
import { createBlock, createElement, getTextValue, type ZovNode } from '#page'
import { openDatePicker } from './android-picker.ts'
import { toText } from './date-text.ts'
import { type DateKind, getKind, toModel } from './date-value.ts'
import { toDate } from './picker-columns.ts'

/** Shows the date as a text that opens a picker: what Android users get in place of the browser's own field. */
export function createPickerField(node: ZovNode, { isReadOnly, isDisable }: Field): HTMLElement {
  const kind = getKind(node)
  const label = getTextValue(node.getAttribute('label'))
  const date = readDate(getValue(node))
  const text = createElement('span', 'zov-inputDate-text', date ? toText(date, kind) : '')
  text.dir = 'auto' // Arabic dates come apart when they are read from left to right.
  if (isReadOnly) {
    text.className = 'zov-inputDate-readOnly'
    text.role = 'textbox'
    text.ariaReadOnly = 'true'
    nameControl(text, node)
    return text
  }

  const trigger = createTrigger(text, kind)
  trigger.id = `${node.getId()}::trigger`
  trigger.ariaLabel = `${label} ${text.textContent}`
  if (isDisable) trigger.ariaDisabled = 'true'
  else {
    trigger.tabIndex = 0
    $(trigger).tap(event => {
      event.preventDefault()
      openDatePicker({ kind, label, date: readDate(getSharedValue(node)) ?? startOf(kind) }, choice => {
        const former = getSharedValue(node)
        const before = readDate(former)
        const date = toDate(choice, before ?? startOf(kind), kind)
        // The date knows more than the text says.
        if (before && toText(date, kind) === toText(before, kind)) return
        text.textContent = toText(date, kind)
        trigger.ariaLabel = `${label} ${text.textContent}`
        reportChange(node, toModel(before, former, kind), toModel(date, former, kind))
      })
    })
  }
  return trigger
}

/** Where a date begins that is not there yet: a day at midnight, a time at a full minute. */
function startOf(kind: DateKind): Date {
  const now = new Date()
  if (kind === 'date') now.setHours(0, 0)
  now.setSeconds(0, 0)
  return now
}

function createTrigger(text: HTMLElement, kind: DateKind): HTMLElement {
  const icon = createBlock('zov-inputDate-triggerIconStyle')
  icon.classList.toggle('zov-inputDate-clock', kind === 'time')
  const frame = createBlock('zov-inputDate-triggerIconStyleWrapper', icon)
  const trigger = createBlock('zov-inputDate-trigger-dateTime', text, frame)
  trigger.role = 'button'
  trigger.ariaHasPopup = 'dialog'
  return trigger
}
