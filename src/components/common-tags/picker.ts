import $ from 'jquery'
import { addCover, createElement, findBodyPage, removeCover, returnFocus } from '#page'

/** The elements of a control's picker. {@link openPicker} makes it open and close. */
interface Picker {
  /** Covers the page behind the picker. */
  overlay: HTMLElement
  /** Contains the buttons. */
  picker: HTMLElement
  setButton: HTMLElement
  cancelButton: HTMLElement
  /** The accessible name of the picker: the text of the field's label. */
  label: string
}

/**
 * Opens a picker above everything on the page, including popups. It is closed only by its buttons or by the back key or
 * gesture, and returns the focus to the control. `onSet` is called after the set button has closed the picker.
 */
export function openPicker(
  { overlay, picker, setButton, cancelButton, label }: Picker,
  onSet: () => void,
): void {
  const control = document.activeElement
  // A modal dialog keeps keyboard input away from everything behind it.
  const frame = createElement('dialog', 'zov-picker', overlay, picker)
  frame.role = 'none'
  picker.role = 'dialog'
  picker.ariaModal = 'true'
  picker.ariaLabel = label
  picker.tabIndex = -1

  const close = () => {
    $(frame).remove()
    removeCover(frame)
    returnFocus(control)
  }
  const closeBy = (event: JQuery.TriggeredEvent) => {
    // Elements behind the picker must not receive the release.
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
