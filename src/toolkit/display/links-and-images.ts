import type { KroContext } from '../core/context.ts'
import { KroObj } from '../core/obj.ts'
import type { KroDisplayable } from './displayable.ts'
import type { ImageSize } from './platform-object.ts'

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
}
KroObj.createSubclass(KroGoLink, KroObj, 'KroGoLink')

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
