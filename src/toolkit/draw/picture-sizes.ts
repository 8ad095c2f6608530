import { KroObj } from '../core/obj.ts'

/** One of the sizes in which a picture is there, in pixels. */
export interface PictureSize {
  source: string
  width: number
  height: number
  /** Made for pages that are read from right to left. */
  bidi?: boolean
}

export const KroPictureSizes = {
  /** Those for the direction of the page, or all where there are none for it. */
  ofDirection<Size extends PictureSize>(sizes: readonly Size[], isR2L: boolean): readonly Size[] {
    const matching = sizes.filter(({ bidi }) => !!bidi === isR2L)
    return matching.length ? matching : sizes
  },

  /** The first that is sharp when it is shown so large, or the last one. What can be scaled always is. */
  choose<Size extends PictureSize>(sizes: readonly Size[], width: number, height: number): Size | undefined {
    const isSharp = (size: Size) =>
      size.source.includes('.svg') || (size.width >= width && size.height >= height)
    return sizes.find(isSharp) ?? sizes.at(-1)
  },
}
KroObj.createSubclass(KroPictureSizes, KroObj, 'KroPictureSizes')
