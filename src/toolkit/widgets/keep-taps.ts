import { KroAgent } from '../browser/agent.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import type { KroMouseEvent, KroTouchEvent } from '../events/input-events.ts'

/** A click or a tap on the widget is meant for it alone: for the component around, it would be one beside all objects. */
export function keepTaps(widget: KroDisplayable): void {
  // Browsers draw fingers to whatever listens to clicks, away from what lies beside it.
  if (KroAgent.getAgent().isTouchDevice()) {
    widget.addEventListener('touchend', (event: KroTouchEvent) => {
      event.blockTap()
      event.preventDefault()
    })
  } else widget.addEventListener('click', (event: KroMouseEvent) => event.stopPropagation())
}
