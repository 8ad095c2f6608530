import $ from 'jquery'
import { followPress, isPress, PRESS_EVENTS, type PressEvent } from '#page'
import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

const REST_TIME = 200

/** An item at the side shows itself in full size when a finger rests on it. */
export function enablePopOut(peer: ZovNylCarouselPeer): void {
  let timer = 0
  const stop = () => clearTimeout(timer)
  $(peer.elements.view)
    .on(PRESS_EVENTS, (event: JQuery.TriggeredEvent) => {
      const press = event.originalEvent as unknown as PressEvent
      const index = peer.findItem(press.target)
      if (!isPress(press) || index === undefined) return
      stop()
      timer = window.setTimeout(() => peer.popOut(index === peer.current ? undefined : index), REST_TIME)
      followPress(press, { end: stop })
    })
    .on('dragstart', stop)
    .on('mouseout', () => peer.popOut())
}
