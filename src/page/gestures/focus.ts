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
 * Removes the focus from the field being edited, so that it reports its value before a pressed control acts. The
 * browser itself would only do so after the release of a touch.
 */
export function blurFocusedInput(pressed: EventTarget | null): void {
  const focused = document.activeElement
  // A press in the field itself only moves the caret.
  if (focused instanceof HTMLElement && !focused.contains(pressed as Node | null)) focused.blur()
}

/** Scrolls the focused field into view again: the phone's keyboard may cover it, and rotating the phone moves it. */
function showFocusedField(): void {
  const focused = document.activeElement
  if (focused?.closest('.field')) focused.scrollIntoView({ block: 'nearest' })
}

// Delayed until components have adapted to the new size.
window.addEventListener('resize', () => setTimeout(showFocusedField))
