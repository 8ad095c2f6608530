import type { KroDisplayable } from '../display/displayable.ts'
import type { KroMouseEvent, KroTouchEvent } from '../events/input-events.ts'

/** Keeps clicks and taps on a widget from the component around it, which would treat them as outside all objects. */
export function keepTaps(widget: KroDisplayable): void {
  widget.addEventListener('touchend', (event: KroTouchEvent) => {
    event.blockTap()
    event.preventDefault()
  })
  widget.addEventListener('click', (event: KroMouseEvent) => event.stopPropagation())
}
