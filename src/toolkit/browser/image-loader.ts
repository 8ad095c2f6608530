import { KroObj } from '../core/obj.ts'
import type { ImageSize } from '../display/platform-types.ts'

type OnComplete = (size: ImageSize) => void

/** By address: what waits for a picture, or its size. */
const waiting = new Map<string, Set<OnComplete>>()
const sizes = new Map<string, ImageSize>()

/** Learns the size of each picture once. */
export const KroHtmlImageLoader = {
  loadImage(src: string, onComplete?: OnComplete): ImageSize | undefined {
    const size = sizes.get(src)
    if (size) {
      onComplete?.(size)
    } else {
      if (!waiting.has(src)) KroHtmlImageLoader.loadNewImage(src)
      if (onComplete) waiting.get(src)!.add(onComplete)
    }
    return size
  },

  /** After a failure the next request tries again. */
  loadNewImage(src: string): void {
    const listeners = new Set<OnComplete>()
    waiting.set(src, listeners)
    const image = new Image()
    image.addEventListener('error', () => waiting.delete(src))
    image.addEventListener('load', () => {
      const size = { width: image.width, height: image.height }
      sizes.set(src, size)
      waiting.delete(src)
      for (const listener of listeners) listener(size)
    })
    image.src = src
  },
}
KroObj.createSubclass(KroHtmlImageLoader, KroObj, 'KroHtmlImageLoader')
