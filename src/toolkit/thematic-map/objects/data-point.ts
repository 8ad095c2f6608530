import { KroObj, type KroPoint, KroRectangle } from '#toolkit'
import { type DataObjectArgs, KroMapDataObject, type MapShape } from './data-object.ts'
import { showWithin, standAt } from './stand-at.ts'

/** A data object at a point of the map, which has the same size at every zoom. Its shape is centred at the origin. */
export abstract class KroMapDataPoint extends KroMapDataObject {
  /** In the coordinates of the base map. */
  declare Center: KroPoint

  InitPoint(shape: MapShape, center: KroPoint, args: DataObjectArgs): void {
    super.Init(...args)
    this.Shape = shape
    this.Center = center
  }

  _moveTo(center: KroPoint): void {
    this.Center = center
    const { zoom } = this._dataLayer.getMapLayer().getDrawing()
    if (zoom) this.HandleZoomEvent(zoom)
  }

  show(): void {
    this._dataLayer.points.addChild(this.Shape)
  }

  hide(): void {
    this.Shape.removeFromParent()
  }

  /** Returns how far the shape may extend from its point, in pixels. */
  abstract getReach(): number

  /** Returns the size of the shape without its label, in pixels. */
  abstract getShapeSize(): { w: number; h: number }

  /** Returns the box of the shape at a zoom, in pixels, or undefined while it is out of view. */
  getShapeBox(zoom: number): KroRectangle | undefined {
    if (!this.isShown() || !this.Shape.getVisible()) return undefined
    const { w, h } = this.getShapeSize()
    return new KroRectangle(this.Center.x * zoom - w / 2, this.Center.y * zoom - h / 2, w, h)
  }

  setView(view: KroRectangle, zoom: number): void {
    showWithin(view, zoom, this.Shape, this.Center, this.getReach())
  }

  HandleZoomEvent(zoom: number): void {
    standAt(this.Shape, this.Center.x * zoom, this.Center.y * zoom)
  }
}
KroObj.createSubclass(KroMapDataPoint, KroMapDataObject, 'KroMapDataPoint')
