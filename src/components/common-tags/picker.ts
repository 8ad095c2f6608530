import $ from 'jquery'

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
 * Opens a picker above all that the page shows, popups included. It closes by its buttons alone, or by the key that
 * cancels, and then gives the focus back to the control. `onSet` runs when the picker is gone.
 */
export function openPicker(
  { overlay, picker, setButton, cancelButton, label }: Picker,
  onSet: () => void,
): void {
  const frame = document.createElement('dialog')
  frame.className = 'zov-picker'
  frame.ariaLabel = label
  frame.append(overlay, picker)
  frame.addEventListener('close', () => $(frame).remove())

  const close = (event: JQuery.TriggeredEvent) => {
    // The release must not press what lies beneath.
    event.preventDefault()
    frame.close()
  }
  $(cancelButton).tap(close)
  $(setButton).tap(event => {
    close(event)
    onSet()
  })
  document.body.append(frame)
  frame.showModal()
}
