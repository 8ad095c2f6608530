export type * from './gestures.ts'

/** Makes the element the focused input while it has the focus: a press on a control takes the focus from it. */
export function registerFocus(_element: Element | JQuery, _callback?: (event: FocusEvent) => void): void {
  throw new Error('not built yet')
}

export function registerBlur(_element: Element | JQuery, _callback?: (event: FocusEvent) => void): void {
  throw new Error('not built yet')
}

/** Turns a swipe into the page event of its name when a child tag of the element's node listens to it. */
export function enableSwipe(_element: JQuery, _selector?: string): void {
  throw new Error('not built yet')
}

/** Turns a held press into the page event "tapHold" when a child tag of the element's node listens to it. */
export function enableTapHold(_element: JQuery, _selector?: string): void {
  throw new Error('not built yet')
}
