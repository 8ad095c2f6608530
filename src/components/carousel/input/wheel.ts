import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

/** One notch of a wheel scrolls by 100 pixels; more than that turns by several items. */
const NOTCH = 100
/** How much of the view's length a notch is worth then. */
const LONG_TURN = 30

export function enableWheel(peer: ZovNylCarouselPeer): void {
  const { root, view } = peer.elements
  root.addEventListener('wheel', event => {
    if (peer.isDisabled) return
    event.preventDefault()
    event.stopPropagation()
    const notches = (event.deltaY || event.deltaX) / NOTCH
    // A wheel that is turned down pulls a vertical strip down, as a finger does.
    const forward = peer.isVertical ? -notches : notches
    if (Math.abs(notches) <= 1) {
      peer.spinTo(peer.current + Math.sign(forward))
      return
    }
    const length = peer.isVertical ? view.offsetHeight : view.offsetWidth
    peer.spinTo(peer.current + (forward * LONG_TURN * (peer.count - 1)) / length)
  })
}
