import { KroObj } from '../core/obj.ts'
import type { ImageSize } from '../display/platform-types.ts'

type OnComplete = (size: ImageSize) => void

/** The callbacks that wait for an image, and the sizes of loaded images, by URL. */
const waiting = new Map<string, Set<OnComplete>>()
const sizes = new Map<string, ImageSize>()

/** Loads each image only once to get its size. */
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

  /** An image that fails to load is requested again next time. */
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
