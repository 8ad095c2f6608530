import $ from 'jquery'
import { type Field, getSharedValue, getValue, nameControl, reportChange } from '#common-tags'
import { readDate } from '#el'
import { createBlock, createElement, getTextValue, type ZovNode } from '#page'
import { openDatePicker } from './android-picker.ts'
import { toText } from './date-text.ts'
import { type DateKind, getKind, toModel } from './date-value.ts'
import { toDate } from './picker-columns.ts'

/** Creates a text that opens a date picker. On Android it replaces the browser's own date field. */
export function createPickerField(node: ZovNode, { isReadOnly, isDisable }: Field): HTMLElement {
  const kind = getKind(node)
  const label = getTextValue(node.getAttribute('label'))
  const date = readDate(getValue(node))
  const text = createElement('span', 'zov-inputDate-text', date ? toText(date, kind) : '')
  text.dir = 'auto' // Arabic dates are garbled when they are laid out from left to right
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
        // If the text is the same, the date is left as it is, because it may be more precise.
        if (before && toText(date, kind) === toText(before, kind)) return
        showText(node, toText(date, kind))
        reportChange(node, toModel(before, former, kind), toModel(date, former, kind))
      })
    })
  }
  return trigger
}

/** Shows a text in the field, which may have been re-rendered while the picker was open. */
function showText(node: ZovNode, text: string): void {
  const trigger = document.getElementById(`${node.getId()}::trigger`)
  if (!trigger) return
  trigger.querySelector('.zov-inputDate-text')!.textContent = text
  trigger.ariaLabel = `${getTextValue(node.getAttribute('label'))} ${text}`
}

/** Returns the date that an empty field starts with: the current minute or, for a day, midnight. */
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
