import './drag.ts'
import './tap.ts'

export type { DragExtra, DragListener, DragOptions } from './drag.ts'
export { registerBlur, registerFocus } from './focus.ts'
export { followPress, isPress, PRESS_EVENTS, type PressEvent, pointerOf } from './press.ts'
export { enableSwipe, type SwipeExtra, type SwipeHandler } from './swipe.ts'
export type { TapCallback } from './tap.ts'
export { enableTapHold, type TapHoldCallback } from './tap-hold.ts'
