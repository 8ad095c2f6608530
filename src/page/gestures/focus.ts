import $ from 'jquery'

let focused: HTMLElement | null = null

type FocusCallback = (event: JQuery.TriggeredEvent) => void

/** Makes an input the one that {@link blurFocusedInput} blurs while it has the focus. */
export function registerFocus(input: HTMLElement | JQuery, callback?: FocusCallback): void {
  const element = $(input as HTMLElement)[0]!
  $(element).on('focus', event => {
    focused = element
    callback?.(event)
  })
}

export function registerBlur(input: HTMLElement | JQuery, callback?: FocusCallback): void {
  const element = $(input as HTMLElement)[0]!
  $(element).on('blur', event => {
    if (focused === element) focused = null
    callback?.(event)
  })
}

/** Takes the focus from the input being edited, so that it hands over its value before a pressed control acts. */
export function blurFocusedInput(pressed: EventTarget | null): void {
  // A press into the input itself moves the caret.
  if (focused && !focused.contains(pressed as Node | null)) focused.blur()
}
