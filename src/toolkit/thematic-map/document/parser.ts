import {
  KroBlackBoxAnimationHandler,
  KroCSSStyle,
  KroObj,
  KroPoint,
  type KroXmlNode,
  type PictureSize,
} from '#toolkit'
import { KroBaseMapManager } from '../base-map-manager.ts'
import type { MapDrawing } from '../drawing.ts'
import { type AreaLayerOptions, type AreaTables, KroMapAreaLayer } from '../layers/area-layer.ts'
import { KroMapCustomAreaLayer } from '../layers/custom-area-layer.ts'
import { KroMapDataLayer } from '../layers/data-layer.ts'
import { KroMapLayer } from '../layers/map-layer.ts'
import { readAreaStates } from '../objects/data-area.ts'
import type { KroThematicMap } from '../thematic-map.ts'
import { DataObjectReader } from './data-objects.ts'
import { MapRow } from './map-row.ts'
import { readNumber } from './settings.ts'

/** Reads a document into a drawing: first the map itself, then the data on it. */
export class KroThematicMapParser extends KroObj {
  declare _tmap: KroThematicMap
  declare _drawing: MapDrawing
  declare _root: KroXmlNode

  constructor(tmap?: KroThematicMap, drawing?: MapDrawing, root?: KroXmlNode) {
    super()
    if (new.target === KroThematicMapParser) this.Init(tmap!, drawing!, root!)
  }

  Init(tmap: KroThematicMap, drawing: MapDrawing, root: KroXmlNode): void {
    this._tmap = tmap
    this._drawing = drawing
    this._root = root
  }

  /** Reads the layers of the map, and areas and pictures that the document itself defines. */
  ParseMapHierarchy(): void {
    const { areaLayers } = this._drawing
    const [hierarchy] = this._root.getElementsByTagName('mapHierarchy') ?? []
    const entries = hierarchy?.getChildNodes() ?? []
    const isNamed = (name: string) => (node: KroXmlNode) => node.getName() === name
    const ownLayers = new Set(entries.filter(isNamed('customLayer')).map(node => node.getAttribute('id')))
    for (const node of entries) {
      if (node.getName() === 'customLayer' || node.getName() === 'pointLayer') continue
      // The last layer in the document is the top one.
      areaLayers.unshift(this._newAreaLayer(node, ownLayers))
    }
    for (const node of this._root.getChildNodes()) {
      if (node.getName() === 'customLayer') this._parseCustomRegions(node)
      else if (node.getName() === 'basemap') this._parseCustomBasemap(node)
    }
  }

  _newAreaLayer(node: KroXmlNode, ownLayers: ReadonlySet<string | undefined>): KroMapAreaLayer {
    const { settings, looks } = this._drawing
    const layerName = node.getAttribute('layerName') ?? ''
    const areaStyle = this._getRegionStyle('inlineStyle')
    const options: AreaLayerOptions = {
      clientId: node.getAttribute('clientId'),
      labelDisplay: node.getAttribute('labelDisplay'),
      labelType: node.getAttribute('labelType'),
      labelStyle: looks.ofLabel(node.getAttribute('labelStyle') || areaStyle),
      look: looks.ofArea(areaStyle),
      animation: node.getAttribute('animationOnLayerChange'),
    }
    if (settings.isCustom) return new KroMapCustomAreaLayer(this._tmap, this._drawing, layerName, options)
    const layer = new KroMapAreaLayer(this._tmap, this._drawing, layerName, options)
    if (!ownLayers.has(layerName)) layer.setAreas(findTables(settings.mapName, layerName))
    return layer
  }

  _getRegionStyle(name: string): string | undefined {
    const [region] = this._root.getElementsByTagName('regionLayer') ?? []
    return region?.getAttribute(name)
  }

  /** Reads the areas that the document itself defines for a layer. */
  _parseCustomRegions(node: KroXmlNode): void {
    const layer = this._drawing.getLayer(node.getAttribute('id'))
    if (!(layer instanceof KroMapAreaLayer)) return
    const regions = node.getChildNodes().flatMap(region => {
      const [path] = region.getElementsByTagName('p') ?? []
      const id = path?.getAttribute('groupID')
      return id ? [{ id, path: path!, children: region.getAttribute('subRegions') ?? '' }] : []
    })
    const toTable = <Value>(read: (region: (typeof regions)[number]) => Value) =>
      Object.fromEntries(regions.map(region => [region.id, read(region)]))
    layer.setAreas({
      outlines: toTable(({ path }) => path.getAttribute('d') ?? ''),
      names: toTable(({ path }) => [
        path.getAttribute('shortName') ?? null,
        path.getAttribute('longName') ?? '',
      ]),
      children: toTable(({ children }) => children),
    })
  }

  /** Reads the pictures and points of a custom base map, if it is the one that this map uses. */
  _parseCustomBasemap(basemap: KroXmlNode): void {
    const { mapName } = this._drawing.settings
    if (basemap.getAttribute('id') !== mapName) return
    for (const node of basemap.getChildNodes()) {
      const layer = this._drawing.getLayer(node.getAttribute('id'))
      if (node.getName() === 'points') this._readPlaces(node)
      else if (node.getName() === 'layer' && layer instanceof KroMapCustomAreaLayer) {
        layer.setAreaLayerImage(readImages(node))
      }
    }
  }

  _readPlaces(points: KroXmlNode): void {
    for (const node of points.getChildNodes()) {
      const id = node.getAttribute('name')
      if (node.getName() !== 'point' || !id) continue
      const [x, y] = [node.getAttribute('x'), node.getAttribute('y')].map(text => readNumber(text) ?? 0)
      const name = node.getAttribute('longLabel') ?? ''
      this._drawing.places.set(id, { point: new KroPoint(x, y), name })
    }
  }

  /**
   * Updates the data layers that the drawing already has, and removes those that are missing from the document. From
   * the data layers of another drawing, only the selection is taken over.
   */
  ParseDataLayers(formerDrawing?: MapDrawing): void {
    this._drawing.looks.startDocument()
    const [select, hover] = ['selectStyle', 'hoverStyle'].map(
      name => new KroCSSStyle(this._getRegionStyle(name)),
    )
    const reader = new DataObjectReader(this._tmap, this._drawing, readAreaStates(select, hover))
    const found = new Set<KroMapDataLayer>()
    const layers = this._root.getChildNodes().find(node => node.getName() === 'layers')
    for (const node of layers?.getElementsByTagName('layer') ?? []) {
      const mapLayer = this._findMapLayer(node)
      if (mapLayer) found.add(this._parseDataLayer(node, mapLayer, reader, formerDrawing))
    }
    for (const mapLayer of this._drawing.getLayers()) {
      for (const layer of mapLayer.getDataLayers()) if (!found.has(layer)) mapLayer.removeDataLayer(layer)
    }
  }

  /** Returns the map layer that data are on. Data that do not name an existing one get a layer of their own. */
  _findMapLayer(node: KroXmlNode): KroMapLayer | undefined {
    const id = node.getAttribute('id')
    const known = this._drawing.getLayer(id)
    if (known) return known
    const other = node.getAttribute('showWith')
    if (other) return this._drawing.getLayer(other)
    const layer = new KroMapLayer(this._tmap, this._drawing, id)
    this._drawing.pointLayers.push(layer)
    return layer
  }

  _parseDataLayer(
    node: KroXmlNode,
    mapLayer: KroMapLayer,
    reader: DataObjectReader,
    formerDrawing: MapDrawing | undefined,
  ): KroMapDataLayer {
    const clientId = node.getAttribute('clientId') ?? ''
    const former = mapLayer.getDataLayer(clientId)
    if (former?.source.equals(node)) return former
    const animation = node.getAttribute('animationDataChange') ?? ''
    const isReplaced = !!former && KroBlackBoxAnimationHandler.isSupported(animation)
    const layer = former && !isReplaced ? former : new KroMapDataLayer(mapLayer, clientId)
    reader.startLayer(node)
    layer.source = node
    layer.setSelectionMode(node.getAttribute('selectionMode'))
    const isolatedRowKey =
      mapLayer instanceof KroMapAreaLayer ? node.getAttribute('isolatedRowKey') : undefined
    const from = former ?? formerDrawing?.getDataLayers().find(other => other.getClientId() === clientId)
    layer.setRows(MapRow.readAll(node), reader, isolatedRowKey, from)
    mapLayer.addDataLayer(layer)
    if (isReplaced) {
      const duration = readNumber(node.getAttribute('animationDuration')) || 1
      this._drawing.replacements.push({ former, layer, animation, duration })
    }
    return layer
  }
}
KroObj.createSubclass(KroThematicMapParser, KroObj, 'KroThematicMapParser')

function findTables(mapName: string, layerName: string): AreaTables {
  const { getAreaPaths, getAreaNames, getAreaLabelInfo, getChildrenForLayerAreas } = KroBaseMapManager
  return {
    outlines: (getAreaPaths(mapName, layerName) ?? {}) as Record<string, string>,
    names: getAreaNames(mapName, layerName),
    labelInfo: getAreaLabelInfo(mapName, layerName),
    children: getChildrenForLayerAreas(mapName, layerName),
  }
}

function readImages(layer: KroXmlNode): PictureSize[] {
  const images = layer.getChildNodes().filter(node => node.getName() === 'image')
  return images.map(node => ({
    source: node.getAttribute('source') ?? '',
    width: readNumber(node.getAttribute('width')) ?? 0,
    height: readNumber(node.getAttribute('height')) ?? 0,
    bidi: node.getAttribute('bidi') === 'true',
  }))
}
