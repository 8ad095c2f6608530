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
   * Whether an address may be followed: it may come from the data. Others would run as a script, or open files beside
   * those of the page. It is read as the browser does, which ignores white space and case.
   */
  isAllowed(address: string): boolean {
    const base = document.baseURI
    if (!URL.canParse(address, base)) return false
    const { protocol, href } = new URL(address, base)
    return ALLOWED.includes(protocol) || href.startsWith(new URL('.', base).href)
  },
}
KroObj.createSubclass(KroGoLink, KroObj, 'KroGoLink')

const ALLOWED = ['http:', 'https:', 'mailto:', 'tel:', 'sms:']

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
