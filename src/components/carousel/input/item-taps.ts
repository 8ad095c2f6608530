import $ from 'jquery'
import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

/** A tap on an item at the side turns to it. */
export function enableItemTaps(peer: ZovNylCarouselPeer): void {
  $(peer.elements.view).tap(event => {
    const item = peer.findItem(event.target)
    if (!item) return
    // It means nothing to the row that the carousel may stand in.
    if (item !== peer.currentItem) event.stopPropagation()
    peer.spinToItem(item)
  })
}
