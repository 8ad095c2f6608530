import type { KroDisplayable } from '../display/displayable.ts'
import type { KroMouseEvent, KroTouchEvent } from '../events/input-events.ts'

/** A click or a tap on the widget is meant for it alone: for the component around, it would be one beside all objects. */
export function keepTaps(widget: KroDisplayable): void {
  widget.addEventListener('touchend', (event: KroTouchEvent) => {
    event.blockTap()
    event.preventDefault()
  })
  widget.addEventListener('click', (event: KroMouseEvent) => event.stopPropagation())
}
