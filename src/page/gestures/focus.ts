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
