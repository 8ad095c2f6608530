import $ from 'jquery'
import { followPress, onPress } from '#page'
import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

const REST_TIME = 200

/** Shows an item at the side in full size when a finger rests on it. */
export function enablePopOut(peer: ZovNylCarouselPeer): void {
  let timer = 0
  const stop = () => clearTimeout(timer)
  const view = $(peer.elements.view)
  onPress(view, press => {
    const item = peer.findItem(press.target)
    if (!item) return
    stop()
    timer = window.setTimeout(() => peer.popOut(item === peer.currentItem ? undefined : item), REST_TIME)
    followPress(press, { end: stop })
  })
  view.on('dragstart', stop).on('mouseout', () => peer.popOut())
}
