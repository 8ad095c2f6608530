import { type ImageSize, type KroImage, KroObj, type KroPoint } from '#toolkit'
import type { DataObjectArgs } from './data-object.ts'
import { KroMapDataPoint } from './data-point.ts'

/** A picture can be tapped, but not selected. */
export class KroMapDataImage extends KroMapDataPoint {
  declare Shape: KroImage

  constructor(image?: KroImage, center?: KroPoint, ...args: DataObjectArgs) {
    super()
    if (new.target === KroMapDataImage) this.InitPoint(image!, center!, args)
  }

  /** The picture has the size that the page specifies, or else its own. */
  onImageLoaded(size: ImageSize): void {
    const width = this.Shape.getWidth() || size.width
    const height = this.Shape.getHeight() || size.height
    this.Shape.__setDimensions({ width, height })
    this.Shape.setPos(-width / 2, -height / 2)
    this.Shape.getContext().queueRender()
  }

  /** Without limit until the size is known. */
  getReach(): number {
    return Math.max(this.Shape.getWidth(), this.Shape.getHeight()) || Number.POSITIVE_INFINITY
  }

  getShapeSize(): { w: number; h: number } {
    return { w: this.Shape.getWidth(), h: this.Shape.getHeight() }
  }

  setSelected(): void {}

  showHoverEffect(): void {}

  hideHoverEffect(): void {}
}
KroObj.createSubclass(KroMapDataImage, KroMapDataPoint, 'KroMapDataImage')
