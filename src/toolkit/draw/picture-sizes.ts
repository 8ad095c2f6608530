import { KroObj } from '../core/obj.ts'

/** One of the sizes in which an image is available, in pixels. */
export interface PictureSize {
  source: string
  width: number
  height: number
  /** Whether the image is for pages that are read from right to left. */
  bidi?: boolean
}

export const KroPictureSizes = {
  /** Returns the images for the direction of the page, or all of them if there are none for it. */
  ofDirection<Size extends PictureSize>(sizes: readonly Size[], isR2L: boolean): readonly Size[] {
    const matching = sizes.filter(({ bidi }) => !!bidi === isR2L)
    return matching.length ? matching : sizes
  },

  /** Returns the first image that is sharp at the given size, or else the last one. An SVG image is always sharp. */
  choose<Size extends PictureSize>(sizes: readonly Size[], width: number, height: number): Size | undefined {
    const isSharp = (size: Size) =>
      size.source.includes('.svg') || (size.width >= width && size.height >= height)
    return sizes.find(isSharp) ?? sizes.at(-1)
  },
}
KroObj.createSubclass(KroPictureSizes, KroObj, 'KroPictureSizes')
