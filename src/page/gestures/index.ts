import './drag.ts'
import './tap.ts'

export type { DragExtra, DragListener } from './drag.ts'
export { blurFocusedInput, registerBlur, registerFocus } from './focus.ts'
export { isHeard } from './gesture-events.ts'
export { followPress, onPress, type PressEvent, pointerOf, SLOP, watchPress } from './press.ts'
export { enableSwipe } from './swipe.ts'
export { enableTapHold } from './tap-hold.ts'
