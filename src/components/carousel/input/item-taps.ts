import $ from 'jquery'
import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

/** A tap on an item at the side turns to it. */
export function enableItemTaps(peer: ZovNylCarouselPeer): void {
  $(peer.elements.view).tap(event => {
    const index = peer.findItem(event.target)
    if (index !== undefined) peer.spinTo(index)
  })
}
