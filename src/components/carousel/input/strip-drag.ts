import $ from 'jquery'
import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

/** Makes a drag along the strip turn it. A drag across the strip is left to the page, which may scroll. */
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
