import $ from 'jquery'
import { addCover, createElement, findBodyPage, removeCover } from '#page'

/** What the picker of a control is made of. The frame adds how it opens and closes. */
interface Picker {
  /** Lies over the page, beneath the picker. */
  overlay: HTMLElement
  /** Holds the buttons. */
  picker: HTMLElement
  setButton: HTMLElement
  cancelButton: HTMLElement
  /** What the control is called: the text of its field's label. */
  label: string
}

/**
 * Opens a picker above all that the page shows, popups included. It closes by its buttons alone, or by the key or
 * gesture that goes back, and then the control has the focus again. `onSet` runs when the picker is closed.
 */
export function openPicker(
  { overlay, picker, setButton, cancelButton, label }: Picker,
  onSet: () => void,
): void {
  const control = document.activeElement
  // A modal dialog keeps the keys from all that lies beneath.
  const frame = createElement('dialog', 'zov-picker', overlay, picker)
  frame.role = 'none'
  picker.role = 'dialog'
  picker.ariaModal = 'true'
  picker.ariaLabel = label
  picker.tabIndex = -1

  const close = () => {
    $(frame).remove()
    removeCover(frame)
    if (control instanceof HTMLElement) control.focus()
  }
  const closeBy = (event: JQuery.TriggeredEvent) => {
    // The release is not for what lies beneath.
    event.preventDefault()
    event.stopPropagation()
    close()
  }
  $(frame).on('close', close)
  $(cancelButton).tap(closeBy)
  $(setButton).tap(event => {
    closeBy(event)
    onSet()
  })
  findBodyPage().append(frame)
  addCover(frame, close)
  frame.showModal()
  picker.focus()
}
