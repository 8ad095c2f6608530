import { KroObj } from '../core/obj.ts'
import type { KroContext } from './context.ts'
import type { KroDisplayable } from './displayable.ts'
import type { ImageSize } from './platform-types.ts'

export const KroGoLink = {
  /** Turns a shape into a link. Returns the object that replaces it in its parent. */
  addLink(
    context: KroContext,
    shape: KroDisplayable,
    destination: string,
    frame?: string,
  ): KroDisplayable | undefined {
    return context.getImplFactory().getGoLink().addLink(shape, destination, frame)
  },

  /**
   * Whether an address may be opened. Addresses can come from the data, so those that would run a script, or open files
   * outside the folder of the page, are rejected. The address is parsed as in the browser, which ignores white space
   * and case.
   */
  isAllowed(address: string): boolean {
    const link = document.createElement('a')
    link.href = address
    return ALLOWED.includes(link.protocol) || link.href.startsWith(new URL('.', document.baseURI).href)
  },
}
KroObj.createSubclass(KroGoLink, KroObj, 'KroGoLink')

const ALLOWED = ['http:', 'https:', 'mailto:', 'tel:', 'sms:']

export const KroImageLoader = {
  /**
   * Calls back with the size of the image. If it is already loaded, calls back immediately and also returns the size.
   */
  loadImage(context: KroContext, src: string, onComplete: (size: ImageSize) => void): ImageSize | undefined {
    return context.getImplFactory().getImageLoader().loadImage(src, onComplete)
  },
}
KroObj.createSubclass(KroImageLoader, KroObj, 'KroImageLoader')
