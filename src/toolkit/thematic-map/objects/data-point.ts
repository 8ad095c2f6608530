import { KroObj, type KroPoint, KroRectangle } from '#toolkit'
import { type DataObjectArgs, KroMapDataObject, type MapShape } from './data-object.ts'
import { showWithin, standAt } from './stand-at.ts'

/** What stands at a point of the map, and has the same size at every zoom. The middle of its shape is at the origin. */
export abstract class KroMapDataPoint extends KroMapDataObject {
  /** On the base map. */
  declare Center: KroPoint

  InitPoint(shape: MapShape, center: KroPoint, args: DataObjectArgs): void {
    super.Init(...args)
    this.Shape = shape
    this.Center = center
  }

  show(): void {
    this._dataLayer.points.addChild(this.Shape)
  }

  hide(): void {
    this.Shape.removeFromParent()
  }

  /** How far the shape may go from its place, in pixels. */
  abstract getReach(): number

  /** Of the shape without its label, in pixels. */
  abstract getShapeSize(): { w: number; h: number }

  /** Where the shape stands at a zoom, in pixels; nothing while it is not in the view. */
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
