import $ from 'jquery'
import { addCover, createBlock, findBodyPage, removeCover } from '#page'

/** What the picker of a control is made of. The frame adds how it opens and closes. */
export interface Picker {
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
 * Opens a picker above all that the page shows, popups included. It closes by its buttons alone, or by the Escape key,
 * and then gives the focus back to the control. `onSet` runs when the picker is gone.
 */
export function openPicker(
  { overlay, picker, setButton, cancelButton, label }: Picker,
  onSet: () => void,
): void {
  const control = document.activeElement
  const frame = createBlock('zov-picker', overlay, picker)
  picker.role = 'dialog'
  picker.ariaModal = 'true'
  picker.ariaLabel = label
  picker.tabIndex = -1

  const close = (event: JQuery.TriggeredEvent) => {
    // Neither the release nor the key is for what lies beneath.
    event.preventDefault()
    event.stopPropagation()
    $(frame).remove()
    removeCover(frame)
    if (control instanceof HTMLElement) control.focus()
  }
  $(cancelButton).tap(close)
  $(setButton).tap(event => {
    close(event)
    onSet()
  })
  $(frame).on('keydown', event => {
    if (event.key === 'Escape') close(event)
  })
  findBodyPage().append(frame)
  addCover(frame)
  picker.focus()
}
