import type { KroDisplayable } from '../../display/displayable.ts'
import type { KroTouch, KroTouchEvent } from '../../events/input-events.ts'
import { KroTouchManager } from '../../interaction/touch/touch-manager.ts'
import { onTouch } from '../follow-fingers.ts'

/**
 * Lets one finger at a time press a part. Other fingers are ignored, and touch and hold is blocked. If the system
 * cancels the touch, `release` is called without one.
 */
export function onFingerPress(
  part: KroDisplayable,
  press: () => void,
  release: (touch: KroTouch | undefined) => void,
): void {
  let touchId: number | undefined
  const follow = (event: KroTouchEvent) => {
    if (event.type === 'touchstart' && touchId === undefined) {
      touchId = event.targetTouches[0]?.identifier
      if (touchId !== undefined) press()
    } else if (event.type === 'touchend' && touchId !== undefined) {
      const touch = KroTouchManager.getTouchById(touchId, event.changedTouches)
      if (touch) {
        touchId = undefined
        release(event.isCancelled() ? undefined : touch)
      }
    }
    event.blockTouchHold()
    event.preventDefault()
  }
  onTouch(part, follow)
}
