import { KroMath, KroNumberText } from '#toolkit'
import type { Pictures, Place } from './map-view.ts'

export interface GeographicMapData {
  dataLayers: DataLayer[]
}

/** A group of points with a selection of its own. */
export interface DataLayer {
  /** Identifies the layer within its map. */
  idx: number
  /** "single" or "multiple". With any other value, markers cannot be selected, but trigger their actions. */
  dataSelection?: string
  data: DataPoint[]
}

/** A place, given by coordinates or an address, and its marker. */
export interface DataPoint extends Partial<Pictures> {
  /** Longitude and latitude, as numbers or texts. */
  x?: unknown
  y?: unknown
  address?: unknown
  _rowKey?: unknown
  /** Passed on in the event of an action. */
  clientId?: string
  /** Without an action, the marker does not react to taps, unless it can be selected. */
  action?: unknown
  shortDesc?: unknown
}

/** What a marker needs to know about its point and its layer. */
export interface MarkerParams extends Pictures {
  place: Place | undefined
  address: string
  tooltip: string | null
  action: unknown
  rowKey: unknown
  clientId: string | undefined
  selMode: 'none' | 'single' | 'multiple'
  dataLayerIdx: number
}

/**
 * Returns the points that have a place or an address. Each has a name that does not change when others are added or
 * removed. Pictures that a point does not define are those of the service.
 */
export function readPoints({ dataLayers }: GeographicMapData, pictures: Pictures): Map<string, MarkerParams> {
  const points = new Map<string, MarkerParams>()
  const counts = new Map<string, number>()
  for (const layer of dataLayers) {
    for (const point of layer.data) {
      const params = getParams(point, layer, pictures)
      if (!params.place && !params.address) continue
      const name = `${layer.idx} ${point.clientId ?? point._rowKey}`
      const count = counts.get(name) ?? 0
      counts.set(name, count + 1)
      points.set(`${name} ${count}`, params)
    }
  }
  return points
}

function getParams(point: DataPoint, { idx, dataSelection }: DataLayer, pictures: Pictures): MarkerParams {
  return {
    source: point.source || pictures.source,
    sourceHover: point.sourceHover || pictures.sourceHover,
    sourceSelected: point.sourceSelected || pictures.sourceSelected,
    sourceHoverSelected: point.sourceHoverSelected || pictures.sourceHoverSelected,
    place: readPlace(point),
    // A postcode may be a number, but services only accept texts.
    address: String(point.address || ''),
    tooltip: KroNumberText.writeGiven(point.shortDesc) || null,
    action: point.action,
    rowKey: point._rowKey,
    clientId: point.clientId,
    selMode: dataSelection === 'single' || dataSelection === 'multiple' ? dataSelection : 'none',
    dataLayerIdx: idx,
  }
}

function readPlace(point: DataPoint): Place | undefined {
  const [x, y] = [KroMath.numberIn(point.x), KroMath.numberIn(point.y)]
  return x === undefined || y === undefined ? undefined : { x, y }
}
