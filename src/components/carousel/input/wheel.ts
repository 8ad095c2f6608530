import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

/** How many pixels one notch of a wheel scrolls. More than one notch at a time turns the strip by several items. */
const NOTCH = 100
/** How far each notch turns it then, in pixels. The length of the view corresponds to the whole strip. */
const LONG_TURN = 30

export function enableWheel(peer: ZovNylCarouselPeer): void {
  const { root, view } = peer.elements
  root.addEventListener('wheel', event => {
    if (peer.isDisabled) return
    event.preventDefault()
    event.stopPropagation()
    const notches = (event.deltaY || event.deltaX) / NOTCH
    // Turning the wheel down pulls a vertical strip down, as a finger does.
    const forward = peer.isVertical ? -notches : notches
    if (Math.abs(notches) <= 1) {
      peer.spinTo(peer.current + Math.sign(forward))
      return
    }
    const length = peer.isVertical ? view.offsetHeight : view.offsetWidth
    peer.spinTo(peer.current + (forward * LONG_TURN * (peer.count - 1)) / length)
  })
}
