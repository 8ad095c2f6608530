import $ from 'jquery'
import { followPress, onPress } from '#page'
import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

/** How long a button is held before it repeats, and the time between two steps, in milliseconds. */
const HOLD_TIME = 1000
const REPEAT_TIME = 100

/** Makes a tap on a button turn the strip by one item. A held button repeats this. */
export function enableButtons(peer: ZovNylCarouselPeer): void {
  const { previous, next } = peer.elements
  enable(previous!, () => peer.spinTo(peer.current - 1))
  enable(next!, () => peer.spinTo(peer.current + 1))
}

function enable(button: HTMLElement, step: () => void): void {
  // `clearInterval` also clears timeouts.
  let timer = 0
  const stop = () => clearInterval(timer)
  $(button).on('mouseleave', stop)
  $(button).tap(event => {
    event.stopPropagation()
    step()
  })
  onPress($(button), press => {
    stop()
    timer = window.setTimeout(() => {
      timer = window.setInterval(step, REPEAT_TIME)
    }, HOLD_TIME)
    followPress(press, { end: stop })
  })
}
