import type { ZovNylCarouselPeer } from '../carousel-peer.ts'
import { enableButtons } from './buttons.ts'
import { enableItemTaps } from './item-taps.ts'
import { enableKeys } from './keys.ts'
import { enablePopOut } from './pop-out.ts'
import { enableSpinBar } from './spin-bar.ts'
import { enableStripDrag } from './strip-drag.ts'
import { enableWheel } from './wheel.ts'

/** Lets the user turn a carousel by touch, by keyboard, by mouse wheel and with its controls. */
export function enableInput(peer: ZovNylCarouselPeer): void {
  const { auxiliaryPopOut, controlArea, displayItems } = peer.settings
  enableStripDrag(peer)
  enableItemTaps(peer)
  enableKeys(peer)
  enableWheel(peer)
  if (controlArea !== 'none') enableButtons(peer)
  if (controlArea === 'full') enableSpinBar(peer)
  if (auxiliaryPopOut === 'hover' && displayItems === 'circular') enablePopOut(peer)
}
