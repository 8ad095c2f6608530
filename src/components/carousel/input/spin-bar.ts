import $ from 'jquery'
import { getElementLeft, getElementTop, type PressEvent, pointerOf } from '#page'
import type { ZovNylCarouselPeer } from '../carousel-peer.ts'
import { showPosition } from '../spin-controls.ts'

/** Lets the user drag the thumb along the bar, or tap the bar to turn the strip in that direction. */
export function enableSpinBar(peer: ZovNylCarouselPeer): void {
  const { elements, isVertical, isRtl } = peer
  const bar = elements.bar!

  /** Returns the position among the items that corresponds to a point on the bar. */
  const positionAt = ({ pageX, pageY }: { pageX: number; pageY: number }) => {
    const fraction = isVertical
      ? (pageY - getElementTop(bar)) / bar.offsetHeight
      : (pageX - getElementLeft(bar)) / bar.offsetWidth
    return Math.max(0, Math.min(1, isRtl && !isVertical ? 1 - fraction : fraction)) * (peer.count - 1)
  }

  $(bar).tap(event => {
    event.stopPropagation()
    if (event.target !== bar || peer.isDisabled) return
    elements.thumb!.focus()
    const position = positionAt(pointerOf(event.originalEvent as unknown as PressEvent))
    const { current } = peer
    const isNear = Math.round(position) === current
    peer.spinTo(isNear ? current + (position < current ? -1 : 1) : position)
  })

  $(elements.thumbContainer!).drag({
    drag(_event, extra) {
      if (peer.isDisabled) return
      extra.preventDefault = true
      const position = positionAt(extra)
      peer.spinTo(position)
      showPosition(elements, position, peer.count, false)
    },
    end() {
      showPosition(elements, peer.current, peer.count, peer.isDisabled)
    },
  })
}
