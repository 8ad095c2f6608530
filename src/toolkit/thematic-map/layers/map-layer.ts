import { KroObj, type KroRectangle } from '#toolkit'
import type { MapDrawing } from '../drawing.ts'
import type { KroThematicMap } from '../thematic-map.ts'
import type { KroMapDataLayer } from './data-layer.ts'
import type { MapChange } from './map-change.ts'

/** A layer of a map and the data on it. This base class has no areas, only markers. */
export class KroMapLayer extends KroObj {
  declare _tmap: KroThematicMap
  declare _drawing: MapDrawing
  declare _layerName: string
  /** By id, from the bottom to the top. */
  declare _dataLayers: Map<string, KroMapDataLayer>

  constructor(tmap?: KroThematicMap, drawing?: MapDrawing, layerName?: string) {
    super()
    if (new.target === KroMapLayer) this.Init(tmap!, drawing!, layerName!)
  }

  Init(tmap: KroThematicMap, drawing: MapDrawing, layerName: string, ..._args: any[]): void {
    this._tmap = tmap
    this._drawing = drawing
    this._layerName = layerName
    this._dataLayers = new Map()
  }

  getLayerName(): string {
    return this._layerName
  }

  getMap(): KroThematicMap {
    return this._tmap
  }

  getDrawing(): MapDrawing {
    return this._drawing
  }

  getDataLayers(): KroMapDataLayer[] {
    return [...this._dataLayers.values()]
  }

  getDataLayer(clientId: string): KroMapDataLayer | undefined {
    return this._dataLayers.get(clientId)
  }

  addDataLayer(layer: KroMapDataLayer): void {
    this._dataLayers.set(layer.getClientId(), layer)
  }

  /** Removes the layer at once, without a transition. */
  removeDataLayer(layer: KroMapDataLayer): void {
    this._dataLayers.delete(layer.getClientId())
    this.outdate(layer.getAreaIds())
    layer.destroy()
  }

  /** Makes the next `render` update the given areas. */
  outdate(_areaIds: Iterable<string>): void {}

  /** Whether the data of an area, or those outside of all areas, are to be shown. */
  isToBeSeen(_areaId: string | undefined): boolean {
    return true
  }

  /** Whether the area is replaced by the areas within it. */
  isDrilled(_areaId: string | undefined): boolean {
    return false
  }

  /** Shows what has been added since the last call, and hides what has been removed. */
  render(change: MapChange): void {
    for (const layer of this._dataLayers.values()) layer.render(change)
  }

  setView(view: KroRectangle, zoom: number): void {
    for (const layer of this._dataLayers.values()) layer.setView(view, zoom)
  }

  HandleZoomEvent(zoom: number, isZooming: boolean): void {
    for (const layer of this._dataLayers.values()) layer.HandleZoomEvent(zoom, isZooming)
  }

  destroy(): void {
    for (const layer of this._dataLayers.values()) layer.destroy()
  }
}
KroObj.createSubclass(KroMapLayer, KroObj, 'KroMapLayer')
