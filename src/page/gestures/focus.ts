import $ from 'jquery'

type FocusCallback = (event: JQuery.TriggeredEvent) => void

export function registerFocus(input: HTMLElement | JQuery, callback?: FocusCallback): void {
  if (callback)
    $(input as HTMLElement)
      .first()
      .on('focus', callback)
}

export function registerBlur(input: HTMLElement | JQuery, callback?: FocusCallback): void {
  if (callback)
    $(input as HTMLElement)
      .first()
      .on('blur', callback)
}

/**
 * Takes the focus from the field being edited, so that it hands over its value before a pressed control acts. The
 * browser itself would do it only after the release of a touch.
 */
export function blurFocusedInput(pressed: EventTarget | null): void {
  const focused = document.activeElement
  // A press into the field itself moves the caret.
  if (focused instanceof HTMLElement && !focused.contains(pressed as Node | null)) focused.blur()
}

/** The keyboard of the phone covers fields, and turning it moves them: the one in use comes back into sight. */
function showFocusedField(): void {
  const focused = document.activeElement
  if (focused?.closest('.field')) focused.scrollIntoView({ block: 'nearest' })
}

// What lays itself out anew has done so by then.
window.addEventListener('resize', () => setTimeout(showFocusedField))
