import { KroObj, KroPathUtils, type KroRectangle } from '#toolkit'
import { type Box, find, type LabelInfo, type PlaceNames } from '../base-map-manager.ts'
import type { Look } from '../document/looks.ts'
import type { MapDrawing } from '../drawing.ts'
import { KroThematicMapDropTarget } from '../interaction/drop-target.ts'
import { KroMapArea } from '../objects/map-area.ts'
import { KroMapLabel, type LabelLayers, type LabelStyle } from '../objects/map-label.ts'
import type { KroThematicMap } from '../thematic-map.ts'
import type { MapChange } from './map-change.ts'
import { KroMapLayer } from './map-layer.ts'

/** What a layer consists of, by the ids of its areas. */
export interface AreaTables {
  outlines: Record<string, string>
  names?: PlaceNames
  labelInfo?: Record<string, LabelInfo>
  /** The ids of the areas within each area, joined by commas. */
  children?: Record<string, string>
}

export interface AreaLayerOptions {
  clientId?: string
  /** "off" shows no names, "on" all. Any other value omits the names of areas that have a marker. */
  labelDisplay?: string
  labelType?: string
  labelStyle: LabelStyle
  look: Look
  /** The transition with which the layer appears. */
  animation?: string
}

/**
 * The areas of one layer of a base map. This class draws the areas without data. The others are drawn by their data
 * layers, as long as they have data.
 */
export class KroMapAreaLayer extends KroMapLayer {
  declare _options: AreaLayerOptions
  declare _tables: AreaTables
  /** The areas that this layer has created. */
  declare Areas: Map<string, KroMapArea>
  /** The ids of the areas that are shown, except in the top layer, which shows all. */
  declare _disclosed: Set<string>
  /** The ids of the areas that are replaced by the areas within them. */
  declare _drilled: Set<string>
  /** The ids of the areas that the next `render` has to update. */
  declare _outdated: Set<string>
  declare _isFilled: boolean
  /** Whether a single area with data is all that is shown. */
  declare _isIsolated: boolean
  declare _dropTarget: KroThematicMapDropTarget

  constructor(tmap?: KroThematicMap, drawing?: MapDrawing, layerName?: string, options?: AreaLayerOptions) {
    super()
    if (new.target === KroMapAreaLayer) this.Init(tmap!, drawing!, layerName!, options!)
  }

  override Init(tmap: KroThematicMap, drawing: MapDrawing, layerName: string, options: any): void {
    super.Init(tmap, drawing, layerName)
    this._options = options
    this._tables = { outlines: {} }
    this.Areas = new Map()
    this._disclosed = new Set()
    this._drilled = new Set()
    this._outdated = new Set()
    this._isFilled = false
    this._isIsolated = false
    this._dropTarget = new KroThematicMapDropTarget(this)
  }

  getOptions(): AreaLayerOptions {
    return this._options
  }

  getDropTarget(): KroThematicMapDropTarget {
    return this._dropTarget
  }

  /** Returns the areas without data that are shown. */
  getShownAreas(): KroMapArea[] {
    return [...this.Areas.values()].filter(area => area.isShown())
  }

  setAreas(tables: AreaTables): void {
    this._tables = tables
    this.outdate(Object.keys(tables.outlines))
  }

  getAreaName(id: string, type: 'short' | 'long'): string | undefined {
    return find(this._tables.names, id)?.[type === 'short' ? 0 : 1] ?? undefined
  }

  /** Returns the boxes beside small areas in which their names can be placed. */
  getPlacesBeside(): Box[] {
    return Object.values(this._tables.labelInfo ?? {}).flatMap(([, ...beside]) => beside.map(([box]) => box))
  }

  getChildrenForArea(id: string): string[] {
    return find(this._tables.children, id)?.split(',') ?? []
  }

  /** Returns a new shape of the area. */
  getAreaShape(id: string): KroMapArea | undefined {
    const outline = find(this._tables.outlines, id)
    return outline ? new KroMapArea(this._tmap.getContext(), outline, id) : undefined
  }

  /** Returns an object that identifies the layer, or undefined if it is not shown as a whole. */
  getGround(): object | undefined {
    return this.getDataLayers().some(layer => layer.isIsolated()) ? undefined : this._tables.outlines
  }

  getAreaBounds(id: string): KroRectangle {
    return KroPathUtils.getDimensions(KroPathUtils.createPathArray(find(this._tables.outlines, id)))
  }

  newLabel(id: string, text: string, layers: LabelLayers, style: LabelStyle): KroMapLabel {
    return new KroMapLabel(text, find(this._tables.labelInfo, id), style, layers)
  }

  _isTop(): boolean {
    return this._drawing.areaLayers[0] === this
  }

  override isDrilled(id: string | undefined): boolean {
    return this._drilled.has(id!)
  }

  /** A marker in a city belongs to no area, so it is shown as soon as any area of the layer is. */
  override isToBeSeen(id: string | undefined): boolean {
    if (this.isDrilled(id)) return false
    if (this._isTop()) return true
    return find(this._tables.outlines, id) ? this._disclosed.has(id!) : this._disclosed.size > 0
  }

  /** Returns the layer that this one is drilled into or, with -1, the one above it. */
  getNeighbour(distance: 1 | -1): KroMapAreaLayer | undefined {
    const { areaLayers } = this._drawing
    return areaLayers[areaLayers.indexOf(this) + distance]
  }

  /** Replaces areas by the areas within them, or restores them. */
  setDrilled(ids: Iterable<string>, isDrilled: boolean): void {
    const child = this.getNeighbour(1)
    for (const id of ids) {
      const children = this.getChildrenForArea(id)
      if (!child || !children.length || this.isDrilled(id) === isDrilled) continue
      if (isDrilled) {
        this._drilled.add(id)
        for (const childId of children) child._disclosed.add(childId)
      } else {
        this._drilled.delete(id)
        child.setDrilled(children, false)
        for (const childId of children) child._disclosed.delete(childId)
      }
      this._outdated.add(id)
      child.outdate(children)
    }
  }

  getDrilled(): string[] {
    return [...this._drilled]
  }

  /** While data are being replaced, the areas beneath them are shown. */
  setFilled(isFilled: boolean): void {
    this._isFilled = isFilled
    for (const layer of this.getDataLayers()) this.outdate(layer.getAreaIds())
  }

  override outdate(ids: Iterable<string>): void {
    for (const id of ids) this._outdated.add(id)
  }

  override render(change: MapChange): void {
    const dataLayers = this.getDataLayers()
    const isIsolated = dataLayers.some(layer => layer.isIsolated())
    if (isIsolated !== this._isIsolated) this.outdate(Object.keys(this._tables.outlines))
    this._isIsolated = isIsolated
    const hidesNames = this._options.labelDisplay !== 'on'
    for (const id of this._outdated) {
      const dataAreas = dataLayers.flatMap(layer => layer.getArea(id) ?? [])
      const isFree = this._isFilled || !dataAreas.length
      const isShown = !isIsolated && isFree && this.isToBeSeen(id)
      const area = this.Areas.get(id) ?? (isShown ? this._createArea(id) : undefined)
      if (area) change.set(area, isShown)
      const hasRoom = !(hidesNames && dataLayers.some(layer => layer.hasMarker(id)))
      for (const { Shape } of dataAreas) Shape.setLabelAllowed(hasRoom)
      area?.setLabelAllowed(hasRoom)
    }
    this._outdated.clear()
    super.render(change)
  }

  _createArea(id: string): KroMapArea | undefined {
    const area = this.getAreaShape(id)
    if (!area) return undefined
    const { look, labelDisplay, labelType, labelStyle } = this._options
    area.setTooltip(this.getAreaName(id, 'long'))
    area.setFill(look.fill)
    area.setScreenStroke(look.stroke)
    area.setLayer(this._drawing.areas)
    const name = labelDisplay !== 'off' && this.getAreaName(id, labelType === 'short' ? 'short' : 'long')
    if (name) area.setLabel(this.newLabel(id, name, this._drawing, labelStyle))
    this._tmap.getEventHandler().associate(area, area)
    this.Areas.set(id, area)
    return area
  }

  override setView(view: KroRectangle, zoom: number): void {
    for (const area of this.Areas.values()) area.setView(view, zoom)
    super.setView(view, zoom)
  }

  override HandleZoomEvent(zoom: number, isZooming: boolean): void {
    for (const area of this.Areas.values()) if (area.isShown()) area.HandleZoomEvent(zoom, isZooming)
    super.HandleZoomEvent(zoom, isZooming)
  }
}
KroObj.createSubclass(KroMapAreaLayer, KroMapLayer, 'KroMapAreaLayer')
