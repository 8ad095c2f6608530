import { KroObj, type KroRectangle } from '#toolkit'
import type { MapDrawing } from '../drawing.ts'
import type { KroThematicMap } from '../thematic-map.ts'
import type { KroMapDataLayer } from './data-layer.ts'
import type { MapChange } from './map-change.ts'

/** A layer of a map, with the data that lie on it. This one has no areas: its data are markers. */
export class KroMapLayer extends KroObj {
  declare _tmap: KroThematicMap
  declare _drawing: MapDrawing
  declare _layerName: string
  /** By their ids, the lowest first. */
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

  /** It leaves the map at once. */
  removeDataLayer(layer: KroMapDataLayer): void {
    this._dataLayers.delete(layer.getClientId())
    this.outdate(layer.getAreaIds())
    layer.destroy()
  }

  /** Has areas be shown anew by the next `render`. */
  outdate(_areaIds: Iterable<string>): void {}

  /** Whether what stands in an area, or outside all of them, is to be seen. */
  isToBeSeen(_areaId: string | undefined): boolean {
    return true
  }

  /** Whether the area shows what lies within it. */
  isDrilled(_areaId: string | undefined): boolean {
    return false
  }

  /** Shows what has come since the last time, and hides what has gone. */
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
