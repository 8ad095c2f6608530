import type { KroDisplayable } from '../display/displayable.ts'
import type { KroTouchEvent } from '../events/input-events.ts'
import type { TouchWidget } from '../interaction/touch/claims.ts'

/** Calls the listener for every touch event on a part of a widget. */
export function onTouch(part: KroDisplayable, listener: (event: KroTouchEvent) => void): void {
  for (const type of ['touchstart', 'touchmove', 'touchend']) part.addEventListener(type, listener)
}

/** Lets a widget claim the fingers that touch a part of it. */
export function followFingers(part: KroDisplayable, widget: TouchWidget): void {
  onTouch(part, event => {
    part.getContext().getTouchManager().processAssociatedTouchDefault(event, widget)
  })
}
