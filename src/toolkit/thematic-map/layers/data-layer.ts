import {
  KroContainer,
  type KroDisplayable,
  KroMatrix,
  KroObj,
  type KroRectangle,
  KroSelectionHandler,
  type KroXmlNode,
} from '#toolkit'
import type { MapRow } from '../document/map-row.ts'
import { KroMapDataArea } from '../objects/data-area.ts'
import type { KroMapDataObject } from '../objects/data-object.ts'
import { KroMapDataPoint } from '../objects/data-point.ts'
import type { KroThematicMap } from '../thematic-map.ts'
import type { MapChange } from './map-change.ts'
import type { KroMapLayer } from './map-layer.ts'

/** Creates the data objects of rows, and updates them when their rows have changed. */
export interface RowReader {
  /** Returns undefined if the map does not know the place of the row. */
  newObject(row: MapRow, layer: KroMapDataLayer): KroMapDataObject | undefined
  update(obj: KroMapDataObject, row: MapRow): void
}

/** An item of the data and the object that draws it. */
interface Entry {
  row: MapRow
  obj: KroMapDataObject
}

const CONTAINERS = ['dataAreas', 'selection', 'points', 'labels', 'outlines'] as const

/** The areas and markers of one collection. The object that draws a row is kept as long as the row exists. */
export class KroMapDataLayer extends KroObj {
  declare _mapLayer: KroMapLayer
  declare _clientId: string
  /** The element of the layer in the document. */
  declare source: KroXmlNode
  /** In the order of the rows. */
  declare _entries: Map<string, Entry>
  /** The areas by their ids, and the ids of the places that have markers. */
  declare _areas: Map<string, KroMapDataArea>
  declare _markedIds: Set<string>
  /** Whether a single area is all that is shown of the map. */
  declare _isIsolated: boolean
  declare _selectionHandler: KroSelectionHandler | undefined
  declare _toSelect: Marked
  /** The new objects of items that the user had selected. */
  declare _successors: KroMapDataObject[]
  declare _toDrill: Marked

  // Each of these is in the container of the drawing that has the same name.
  declare dataAreas: KroContainer
  declare selection: KroContainer
  declare points: KroContainer
  declare labels: KroContainer
  declare outlines: KroContainer

  constructor(mapLayer?: KroMapLayer, clientId?: string) {
    super()
    if (new.target === KroMapDataLayer) this.Init(mapLayer!, clientId!)
  }

  Init(mapLayer: KroMapLayer, clientId: string): void {
    this._mapLayer = mapLayer
    this._clientId = clientId
    this._entries = new Map()
    this._areas = new Map()
    this._markedIds = new Set()
    this._isIsolated = false
    const drawing = mapLayer.getDrawing()
    for (const name of CONTAINERS) {
      this[name] = new KroContainer(mapLayer.getMap().getContext())
      drawing[name].addChild(this[name])
    }
    this._scaleSelection(drawing.zoom)
  }

  getClientId(): string {
    return this._clientId
  }

  getMapLayer(): KroMapLayer {
    return this._mapLayer
  }

  getMap(): KroThematicMap {
    return this._mapLayer.getMap()
  }

  getAllObjects(): KroMapDataObject[] {
    return Array.from(this._entries.values(), ({ obj }) => obj)
  }

  getAreaObjects(): KroMapDataArea[] {
    return this.getAllObjects().filter(obj => obj instanceof KroMapDataArea)
  }

  /** Returns the markers and pictures. */
  getDataObjects(): KroMapDataPoint[] {
    return this.getAllObjects().filter(obj => obj instanceof KroMapDataPoint)
  }

  getArea(id: string): KroMapDataArea | undefined {
    return this._areas.get(id)
  }

  /** Returns the ids of all places that the data refer to. */
  getAreaIds(): string[] {
    return [...this._areas.keys(), ...this._markedIds]
  }

  hasMarker(id: string): boolean {
    return this._markedIds.has(id)
  }

  isIsolated(): boolean {
    return this._isIsolated
  }

  /** Sets whether users can select one object, several or none. */
  setSelectionMode(mode: string | undefined): void {
    const type = KroSelectionHandler.typeOf(mode)
    if (type === this._selectionHandler?.getType()) return
    this._selectionHandler?.clearSelection()
    this._selectionHandler = type ? new KroSelectionHandler(type) : undefined
    for (const obj of this.getAllObjects()) obj.setSelectable(!!type)
  }

  getSelectionHandler(): KroSelectionHandler | undefined {
    return this._selectionHandler
  }

  /**
   * With `isolatedRowKey`, only the area of that row is shown. `from` is the layer that this one replaces, which stays
   * on the map during the transition.
   */
  setRows(
    rows: readonly MapRow[],
    reader: RowReader,
    isolatedRowKey?: string,
    from: KroMapDataLayer = this,
  ): void {
    const { _entries: former, _areas: formerAreas, _markedIds: formerMarkedIds } = from
    const formerIds = from.getAreaIds()
    const isWanted = ({ kind, rowKey }: MapRow) =>
      isolatedRowKey === undefined || kind !== 'area' || rowKey === isolatedRowKey
    const kept = this._drawRows(rows.filter(isWanted), reader, from)
    this._isIsolated = isolatedRowKey !== undefined && this._areas.size > 0
    const hasChanged = (id: string) =>
      this._areas.get(id) !== formerAreas.get(id) || this._markedIds.has(id) !== formerMarkedIds.has(id)
    this._mapLayer.outdate([...formerIds, ...this.getAreaIds()].filter(hasChanged))

    this._toSelect = findMarked(kept, 'isSelected')
    this._successors = this._toSelect.isComplete ? [] : this._findSuccessors(former)
    // What was drilled in another drawing is lost with it, so here the marks of all rows count.
    const isSameMap = from._mapLayer === this._mapLayer
    this._toDrill = findMarked(isSameMap ? kept : kept.map(([row]) => [row, undefined]), 'isDrilled')
    if (from === this) {
      for (const [key, { obj }] of former) {
        if (this._entries.has(key)) continue
        this._selectionHandler?.removeFromSelection(obj)
        obj.destroy()
      }
    }
  }

  /** Returns the new objects of items whose former objects are selected. */
  _findSuccessors(former: ReadonlyMap<string, Entry>): KroMapDataObject[] {
    const selected = Array.from(former.values()).filter(({ obj }) => obj.isSelected())
    if (!selected.length) return []
    const itemIds = new Set(selected.map(({ row }) => row.getItemId()))
    return Array.from(this._entries.values())
      .filter(({ row, obj }) => itemIds.has(row.getItemId()) && !obj.isSelected())
      .map(({ obj }) => obj)
  }

  /** Keeps the objects of existing rows and creates those of new ones. Returns each row with its former state. */
  _drawRows(rows: readonly MapRow[], reader: RowReader, from: KroMapDataLayer): KeptRow[] {
    const former = from._entries
    this._entries = new Map()
    this._areas = new Map()
    this._markedIds = new Set()
    const kept: KeptRow[] = []
    for (const row of rows) {
      let key = row.getKey()
      while (this._entries.has(key)) key += '+'
      const known = former.get(key)
      const own = from === this ? known : undefined
      const obj = own?.obj ?? this._newObject(row, reader)
      if (!obj) continue
      if (!own || !row.isLike(own.row)) reader.update(obj, row)
      this._entries.set(key, { row, obj })
      if (obj instanceof KroMapDataArea) this._areas.set(row.areaId!, obj)
      else if (row.areaId) this._markedIds.add(row.areaId)
      kept.push([row, known?.row])
    }
    return kept
  }

  _newObject(row: MapRow, reader: RowReader): KroMapDataObject | undefined {
    const obj = reader.newObject(row, this)
    if (!obj) return undefined
    if (this._selectionHandler) obj.setSelectable(true)
    this.getMap().getEventHandler().associate(obj.getDisplayable(), obj)
    return obj
  }

  /** Shows and hides the data objects as required by the current state. */
  render(change: MapChange): void {
    for (const { obj } of this._entries.values()) {
      const isShown = this._isToBeSeen(obj)
      const isDrilled = this._mapLayer.isDrilled(obj.getAreaId())
      change.set(obj, isShown)
      if (obj instanceof KroMapDataArea) obj.setDrilled(isDrilled)
      if (!isShown && !isDrilled) this._selectionHandler?.removeFromSelection(obj)
    }
  }

  _isToBeSeen(obj: KroMapDataObject): boolean {
    if (this._isIsolated) return obj instanceof KroMapDataArea
    return this._mapLayer.isToBeSeen(obj.getAreaId())
  }

  /** Selects the rows that the data specify. Has an effect once after each change of the data. */
  selectMarked(): void {
    const { isComplete, rowKeys } = this._toSelect
    if (isComplete) this._selectionHandler?.clearSelection()
    this._selectionHandler?.processInitialSelections(rowKeys, this.getAllObjects())
    // One by one, as several items may belong to the same row.
    for (const obj of this._successors) this._selectionHandler?.processInitialSelections([obj.getId()], [obj])
    this._toSelect = NOTHING_MARKED
    this._successors = []
  }

  /** Returns the areas that the data specify as drilled, once after each change of the data. */
  takeAreasToDrill(): { isComplete: boolean; areaIds: string[] } {
    const { isComplete, rowKeys } = this._toDrill
    this._toDrill = NOTHING_MARKED
    const areas = this.getAreaObjects().filter(obj => rowKeys.includes(obj.getId()))
    return { isComplete, areaIds: areas.map(obj => obj.getAreaId()!) }
  }

  /** Selected areas are scaled with the map. Their shadow is not, since it is their container that is scaled. */
  _scaleSelection(zoom = 1): void {
    this.selection.setMatrix(new KroMatrix(this.getMap().getContext(), zoom, 0, 0, zoom))
  }

  HandleZoomEvent(zoom: number, isZooming: boolean): void {
    this._scaleSelection(zoom)
    for (const { obj } of this._entries.values()) {
      if (obj.isShown() || this._mapLayer.isDrilled(obj.getAreaId())) obj.HandleZoomEvent(zoom, isZooming)
    }
  }

  setView(view: KroRectangle, zoom: number): void {
    for (const { obj } of this._entries.values()) obj.setView(view, zoom)
  }

  getContainers(...names: (typeof CONTAINERS)[number][]): KroContainer[] {
    return names.map(name => this[name])
  }

  /** A drag transfers the keys of all selected rows. The dragged object is selected first. */
  __getDragTransferable(obj: KroMapDataObject): unknown[] | undefined {
    const handler = this._selectionHandler
    if (!handler) return undefined
    if (!obj.isSelected()) this.getMap().getEventHandler().ProcessSelectionEventHelper(obj, false)
    return handler.getSelection().map(selected => selected.getId())
  }

  __getDragFeedback(): KroDisplayable[] {
    return this.getAllObjects().flatMap(obj => (obj.isSelected() ? obj.getDisplayable() : []))
  }

  destroy(): void {
    for (const { obj } of this._entries.values()) obj.destroy()
    for (const name of CONTAINERS) this[name].discard()
  }
}
KroObj.createSubclass(KroMapDataLayer, KroObj, 'KroMapDataLayer')

type KeptRow = [row: MapRow, former: MapRow | undefined]

interface Marked {
  /** Whether all other rows lose the state. */
  isComplete: boolean
  rowKeys: unknown[]
}

const NOTHING_MARKED: Marked = { isComplete: false, rowKeys: [] }

/**
 * Returns the rows that the data specify as selected or drilled. Rows that existed before keep the state that the user
 * has given them, until the data change the state of one of them: then the data apply to all rows.
 */
function findMarked(rows: readonly KeptRow[], mark: 'isSelected' | 'isDrilled'): Marked {
  const isComplete = rows.some(([row, former]) => former && former[mark] !== row[mark])
  const marked = rows.filter(([row, former]) => row[mark] && (isComplete || !former))
  return { isComplete, rowKeys: marked.map(([row]) => row.rowKey) }
}
