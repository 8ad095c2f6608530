import { KroObj } from '../core/obj.ts'
import type { KroContext } from './context.ts'
import type { KroDisplayable } from './displayable.ts'
import type { ImageSize } from './platform-types.ts'

export const KroGoLink = {
  /** Makes a shape a link, and answers what now stands in its place. */
  addLink(
    context: KroContext,
    shape: KroDisplayable,
    destination: string,
    frame?: string,
  ): KroDisplayable | undefined {
    return context.getImplFactory().getGoLink().addLink(shape, destination, frame)
  },

  /**
   * Whether the address would run as a script of the application, or show as a page of its own. It is read as the browser
   * does, which ignores white space and case.
   */
  isUnsafe(address: string): boolean {
    const base = document.baseURI
    return URL.canParse(address, base) && UNSAFE.includes(new URL(address, base).protocol)
  },
}
KroObj.createSubclass(KroGoLink, KroObj, 'KroGoLink')

const UNSAFE = ['javascript:', 'data:', 'vbscript:', 'blob:']

export const KroImageLoader = {
  /**
   * Answers the size of a picture that is there already; else undefined, and the size comes with the
   * callback, which is called in either case.
   */
  loadImage(context: KroContext, src: string, onComplete: (size: ImageSize) => void): ImageSize | undefined {
    return context.getImplFactory().getImageLoader().loadImage(src, onComplete)
  },
}
KroObj.createSubclass(KroImageLoader, KroObj, 'KroImageLoader')
