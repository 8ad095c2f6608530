import { KroImage, KroObj, KroStyleUtils } from '#toolkit'
import type { MapDrawing } from '../drawing.ts'
import type { KroThematicMap } from '../thematic-map.ts'
import { type AreaLayerOptions, KroMapAreaLayer } from './area-layer.ts'
import type { MapChange } from './map-change.ts'

/** One size of the picture that a custom base map is. */
export interface BaseMapImage {
  source: string
  width: number
  height: number
  /** Whether it is for pages that are read from right to left. */
  bidi: boolean
}

/** The first that is sharp on a map of this size, or the last one there is. */
export function chooseImage(
  images: readonly BaseMapImage[],
  width: number,
  height: number,
  isR2L: boolean,
): BaseMapImage | undefined {
  const ofDirection = images.filter(({ bidi }) => bidi === isR2L)
  const candidates = ofDirection.length ? ofDirection : images
  return (
    candidates.find(
      image => image.source.includes('.svg') || (image.width >= width && image.height >= height),
    ) ?? candidates.at(-1)
  )
}

/** The ground of a custom base map is a picture. Whatever size is shown, points on it count in that of the first. */
export class KroMapCustomAreaLayer extends KroMapAreaLayer {
  declare _images: BaseMapImage[]
  declare _image: KroImage | undefined

  constructor(tmap?: KroThematicMap, drawing?: MapDrawing, layerName?: string, options?: AreaLayerOptions) {
    super()
    if (new.target === KroMapCustomAreaLayer) this.Init(tmap!, drawing!, layerName!, options!)
  }

  override Init(tmap: KroThematicMap, drawing: MapDrawing, layerName: string, options: any): void {
    super.Init(tmap, drawing, layerName, options)
    this._images = []
  }

  setAreaLayerImage(images: BaseMapImage[]): void {
    this._images = images
  }

  override render(change: MapChange): void {
    const chosen = chooseImage(
      this._images,
      this._tmap.GetWidth(),
      this._tmap.GetHeight(),
      KroStyleUtils.isLocaleR2L(),
    )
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
