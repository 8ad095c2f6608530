import { KroFigures, KroMarker, KroObj } from '#toolkit'
import { KroCanvasShape } from './shape.ts'

export class KroCanvasMarker extends KroFigures.marker(KroCanvasShape) {
  constructor(type?: number, id?: string, kind?: 'path' | 'g') {
    super()
    if (new.target === KroCanvasMarker) this._Init(type, id, kind)
  }

  override RenderSelf(surface: CanvasRenderingContext2D): void {
    if (this._underlay?.getVisible()) (this._underlay as unknown as KroCanvasMarker).RenderSelf(surface)
    if (this._type === KroMarker.IMAGE) {
      const { x, y, w, h } = this._bounds!
      this._paintPicture(surface, x, y, w, h)
    } else {
      super.RenderSelf(surface)
    }
  }
}
KroObj.createSubclass(KroCanvasMarker, KroCanvasShape, 'KroCanvasMarker')
