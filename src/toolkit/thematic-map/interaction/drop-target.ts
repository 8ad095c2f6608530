import { KroDropTarget, KroObj, type KroPath, KroSolidFill, KroSolidStroke } from '#toolkit'
import type { KroMapAreaLayer } from '../layers/area-layer.ts'
import type { KroMapArea } from '../objects/map-area.ts'
import { strokeAt } from '../objects/paints.ts'

const FILL = new KroSolidFill('#6DA7FF')
const STROKE = new KroSolidStroke('#0098FF', 1, 1)

/** Accepts drops on the areas of a layer, and highlights the one under the pointer. Takes points of the base map. */
export class KroThematicMapDropTarget extends KroDropTarget {
  declare _areaLayer: KroMapAreaLayer
  declare _dropSite: KroMapArea | undefined
  declare _feedback: KroPath | undefined

  constructor(areaLayer?: KroMapAreaLayer) {
    super()
    this._areaLayer = areaLayer!
  }

  /**
   * An area accepts every drag. Returns the layer's id or else its name, since an empty result would refuse the drop.
   */
  override acceptDrag(x: number, y: number): string | undefined {
    const area = this._findArea(x, y)
    if (area !== this._dropSite) this._show(area)
    return area && (this._areaLayer.getOptions().clientId ?? this._areaLayer.getLayerName())
  }

  override dragExit(): void {
    this._show(undefined)
  }

  override getDropSite(x: number, y: number): { regionId: string } | undefined {
    const area = this._findArea(x, y)
    return area && { regionId: area.getAreaName() }
  }

  _findArea(x: number, y: number): KroMapArea | undefined {
    return this._areaLayer.getShownAreas().find(area => area.getDimensions().containsPoint(x, y))
  }

  _show(area: KroMapArea | undefined): void {
    this._dropSite = area
    this._feedback?.removeFromParent()
    this._feedback = area?.getOutline()
    if (!this._feedback) return
    this._feedback.setFill(FILL)
    this._feedback.setStroke(strokeAt(STROKE, this._areaLayer.getDrawing().zoom!))
    this._areaLayer.getDrawing().areas.addChild(this._feedback)
  }
}
KroObj.createSubclass(KroThematicMapDropTarget, KroDropTarget, 'KroThematicMapDropTarget')
