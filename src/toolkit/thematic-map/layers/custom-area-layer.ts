import { KroImage, KroObj, KroPictureSizes, KroStyleUtils, type PictureSize } from '#toolkit'
import type { MapDrawing } from '../drawing.ts'
import type { KroThematicMap } from '../thematic-map.ts'
import { type AreaLayerOptions, KroMapAreaLayer } from './area-layer.ts'
import type { MapChange } from './map-change.ts'

/**
 * A layer of a custom base map, whose background is a picture in several sizes. Points on it are in the coordinates of
 * the first size, whichever one is shown.
 */
export class KroMapCustomAreaLayer extends KroMapAreaLayer {
  declare _images: PictureSize[]
  declare _image: KroImage | undefined

  constructor(tmap?: KroThematicMap, drawing?: MapDrawing, layerName?: string, options?: AreaLayerOptions) {
    super()
    if (new.target === KroMapCustomAreaLayer) this.Init(tmap!, drawing!, layerName!, options!)
  }

  override Init(tmap: KroThematicMap, drawing: MapDrawing, layerName: string, options: any): void {
    super.Init(tmap, drawing, layerName, options)
    this._images = []
  }

  setAreaLayerImage(images: PictureSize[]): void {
    this._images = images
  }

  override render(change: MapChange): void {
    const sizes = KroPictureSizes.ofDirection(this._images, KroStyleUtils.isLocaleR2L())
    const chosen = KroPictureSizes.choose(sizes, this._tmap.GetWidth(), this._tmap.GetHeight())
    if (chosen && this._isTop()) {
      const { width, height } = this._images[0]!
      if (!this._image) {
        this._image = new KroImage(this._tmap.getContext(), chosen.source, 0, 0, width, height)
        this._drawing.areas.addChild(this._image)
      } else this._image.setSrc(chosen.source)
    }
    super.render(change)
  }
}
KroObj.createSubclass(KroMapCustomAreaLayer, KroMapAreaLayer, 'KroMapCustomAreaLayer')
