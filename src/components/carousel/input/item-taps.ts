import $ from 'jquery'
import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

/** Makes a tap on an item at the side turn the strip to it. */
export function enableItemTaps(peer: ZovNylCarouselPeer): void {
  $(peer.elements.view).tap(event => {
    const item = peer.findItem(event.target)
    if (!item) return
    // The tap is not meant for a list row that contains the carousel.
    if (item !== peer.currentItem) event.stopPropagation()
    peer.spinToItem(item)
  })
}
