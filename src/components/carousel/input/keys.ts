import type { ZovNylCarouselPeer } from '../carousel-peer.ts'

/** The arrow keys turn the strip; with Shift they go to its ends. Inside an item they belong to its content. */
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
