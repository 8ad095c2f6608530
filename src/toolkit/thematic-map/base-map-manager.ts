import { KroObj, KroPoint } from '#toolkit'

/** By the ids of places. */
type Table<Value> = Record<string, Value>

export type PlaceNames = Table<[short: string | null, long: string]>
/** The outlines of areas, or the points of cities, in the units of the base map. */
export type PlacePaths = Table<string> | Table<[x: number, y: number]>
export type Box = [x: number, y: number, width: number, height: number]
/** Where the name of an area can be placed: within it, or beside it with a connecting line. */
export type LabelInfo = [inside: Box, ...beside: [box: Box, line: number[]][]]

interface Layer {
  /** Its position among the layers, from the top. Only layers with consecutive positions are neighbours. */
  index: number
  names: PlaceNames | undefined
  paths: PlacePaths | undefined
  /** For each area of the layer above, the ids of the areas within it, joined by commas. */
  children: Table<string> | undefined
  labelInfo: Table<LabelInfo> | undefined
}

interface BaseMap {
  order: string[]
  layers: Map<string, Layer>
}

const baseMaps = new Map<string, BaseMap>()

/**
 * Contains the places of all base maps. Each layer of a map is registered by a script, and so are its names in each
 * language. The tables of a layer are returned as they are, not copied, so that new names take effect everywhere.
 */
export const KroBaseMapManager = {
  registerBaseMapLayer(
    mapName: string,
    layerName: string,
    names: PlaceNames | null,
    paths: PlacePaths | null,
    children: Table<string> | null,
    labelInfo: Table<LabelInfo> | null,
    index: number,
  ): void {
    const map = baseMaps.get(mapName) ?? { order: [], layers: new Map() }
    baseMaps.set(mapName, map)
    if (!map.layers.has(layerName)) map.order[index] = layerName
    map.layers.set(layerName, {
      index,
      names: names ?? undefined,
      paths: paths ?? undefined,
      children: children ?? undefined,
      labelInfo: labelInfo ?? undefined,
    })
  },

  /** Overwrites the names of a layer with those of a language. */
  updateResourceBundle(mapName: string, layerName: string, names: PlaceNames): void {
    const layer = findLayer(mapName, layerName)
    if (layer) layer.names = Object.assign(layer.names ?? {}, names)
  },

  getAreaNames(mapName: string, layerName: string): PlaceNames | undefined {
    return findLayer(mapName, layerName)?.names
  },

  getAreaPaths(mapName: string, layerName: string): PlacePaths | undefined {
    return findLayer(mapName, layerName)?.paths
  },

  getAreaLabelInfo(mapName: string, layerName: string): Table<LabelInfo> | undefined {
    return findLayer(mapName, layerName)?.labelInfo
  },

  getLongAreaLabel(mapName: string, layerName: string, areaId: string): string | undefined {
    return find(findLayer(mapName, layerName)?.names, areaId)?.[1]
  },

  getMapLayerName(mapName: string, index: number): string | undefined {
    return baseMaps.get(mapName)?.order[index]
  },

  getChildLayerName(mapName: string, layerName: string): string | undefined {
    return findNeighbour(mapName, layerName, 1)
  },

  getParentLayerName(mapName: string, layerName: string): string | undefined {
    return findNeighbour(mapName, layerName, -1)
  },

  /** Returns the ids of the areas within each area of the layer. */
  getChildrenForLayerAreas(mapName: string, layerName: string): Table<string> {
    const child = KroBaseMapManager.getChildLayerName(mapName, layerName)
    return findLayer(mapName, child)?.children ?? {}
  },

  getCityCoordinates(mapName: string, cityId: string): KroPoint | undefined {
    const point = find(findLayer(mapName, 'cities')?.paths as Table<[number, number]>, cityId)
    return point && new KroPoint(...point)
  },

  getCityLabel(mapName: string, cityId: string): string | undefined {
    return KroBaseMapManager.getLongAreaLabel(mapName, 'cities', cityId)
  },

  /** Returns the position of a marker on the area. */
  getAreaCenter(mapName: string, layerName: string, areaId: string): KroPoint | undefined {
    const info = find(findLayer(mapName, layerName)?.labelInfo, areaId)
    if (!info) return undefined
    const [[x, y, width, height]] = info
    return new KroPoint(x + width / 2, y + height / 2)
  },
}
KroObj.createSubclass(KroBaseMapManager, KroObj, 'KroBaseMapManager')

function findLayer(mapName: string, layerName: string | undefined): Layer | undefined {
  return baseMaps.get(mapName)?.layers.get(layerName!)
}

function findNeighbour(mapName: string, layerName: string, distance: number): string | undefined {
  const layer = findLayer(mapName, layerName)
  return layer && KroBaseMapManager.getMapLayerName(mapName, layer.index + distance)
}

/** Ignores inherited properties, since ids come from the data of a page. */
export function find<Value>(table: Table<Value> | undefined, id: string | undefined): Value | undefined {
  return table && id !== undefined && Object.hasOwn(table, id) ? table[id] : undefined
}
