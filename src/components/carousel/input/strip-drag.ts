import $ from 'jquery'
import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

/** A drag along the strip turns it. One across it goes on to the page, which may scroll. */
export function enableStripDrag(peer: ZovNylCarouselPeer): void {
  let isTurning = false
  $(peer.elements.view).drag({
    start(_event, { originalAngle }) {
      // 0 means sideways, 90 up or down.
      const slope = 90 - Math.abs(90 - Math.abs(originalAngle))
      isTurning = !peer.isDisabled && (peer.isVertical ? slope >= 60 : slope <= 30)
    },
    drag(_event, extra) {
      if (!isTurning) return
      extra.preventDefault = true
      peer.drag(peer.isVertical ? extra.pageY - extra.startPageY : extra.pageX - extra.startPageX)
    },
    end() {
      if (isTurning) peer.endDrag()
    },
  })
}
