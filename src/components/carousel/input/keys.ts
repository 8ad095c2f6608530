import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

/** Makes the arrow keys turn the strip, with Shift to its ends. Keys inside an item are left to its content. */
export function enableKeys(peer: ZovNylCarouselPeer): void {
  const { root, thumb } = peer.elements
  const [previous, next] = findKeys(peer)
  root.addEventListener('keydown', event => {
    if (peer.isDisabled) return
    if ((event.target !== root && event.target !== thumb) || (event.key !== previous && event.key !== next))
      return
    event.preventDefault()
    event.stopPropagation()
    const step = event.shiftKey ? peer.count : 1
    peer.spinTo(peer.current + (event.key === next ? step : -step))
  })
}

function findKeys({ isVertical, isRtl }: ZovNylCarouselPeer): [previous: string, next: string] {
  if (isVertical) return ['ArrowUp', 'ArrowDown']
  return isRtl ? ['ArrowRight', 'ArrowLeft'] : ['ArrowLeft', 'ArrowRight']
}
