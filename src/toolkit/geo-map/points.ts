import type { Pictures, Place } from './map-view.ts'

export interface GeographicMapData {
  dataLayers: DataLayer[]
}

/** Points among which the user selects. */
export interface DataLayer {
  /** Tells the layer from the others of its map. */
  idx: number
  /** "single" or "multiple"; with anything else the markers are there to act. */
  dataSelection?: string
  data: DataPoint[]
}

/** A place, by coordinates or by address, and the marker that shows it. */
export interface DataPoint extends Partial<Pictures> {
  /** Longitude and latitude, as numbers or texts. */
  x?: unknown
  y?: unknown
  address?: unknown
  _rowKey?: unknown
  /** Comes back with the event of a marker that acts. */
  clientId?: string
  /** A marker without one does nothing. */
  action?: unknown
  shortDesc?: unknown
}

/** What a marker has to know of its point and the layer around it. */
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
 * The points that have a place, each under a name that it keeps while others come and go. What a point does not say, the
 * pictures of the service do.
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
    // A postcode may be a number, and services refuse what is no text.
    address: String(point.address || ''),
    tooltip: point.shortDesc ? String(point.shortDesc) : null,
    action: point.action,
    rowKey: point._rowKey,
    clientId: point.clientId,
    selMode: dataSelection === 'single' || dataSelection === 'multiple' ? dataSelection : 'none',
    dataLayerIdx: idx,
  }
}

function readPlace(point: DataPoint): Place | undefined {
  const [x, y] = [point.x, point.y].map(degrees => Number.parseFloat(String(degrees)))
  return Number.isFinite(x) && Number.isFinite(y) ? { x: x!, y: y! } : undefined
}
