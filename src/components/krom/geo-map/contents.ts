import { act } from '#common-tags'
import type { DataLayer, DataPoint, GeographicMapData, GeographicMapUserOptions, MapMarker } from '#geo-map'
import { elementOf, processZovEvent, SelectionEvent, type ZovNode } from '#page'
import { type KroBaseComponentEvent, KroMapActionEvent, KroSelectionEvent } from '#toolkit'
import { readFilled, readGiven } from '../attributes.ts'
import { findLocations, readPictures } from '../data-layer.ts'
import { findAction } from '../item-action.ts'

/** What the page and the model define for a map. */
export interface MapContents {
  options: GeographicMapUserOptions
  data: GeographicMapData
  hear(event: KroBaseComponentEvent): void
}

/** The nodes of the markers, by id. */
type MarkerNodes = Map<string, ZovNode>

export function readContents(map: ZovNode): MapContents {
  const markers: MarkerNodes = new Map()
  const given: Partial<GeographicMapData> = map.getAttribute('data') ?? {}
  const layers = map.getChildren().flatMap((node, idx) => {
    const isShown = node.getTag().getName() === 'pointDataLayer' && node.isRendered()
    return isShown ? readLayer(node, idx, markers) : []
  })
  return {
    options: {
      mapOptions: readFilled(
        map,
        'mapType',
        'centerX',
        'centerY',
        'zoomLevel',
        'initialZooming',
        'animationOnDisplay',
      ),
    },
    data: { dataLayers: [...(given.dataLayers ?? []), ...layers] },
    hear: event => reactToMap(map, markers, event),
  }
}

function readLayer(layer: ZovNode, idx: number, markers: MarkerNodes): DataLayer {
  return {
    idx,
    ...readFilled(layer, 'dataSelection'),
    data: findLocations(layer, 'pointLocation').flatMap(location => readPoint(location, markers) ?? []),
  }
}

/**
 * Reads a place with its marker, which is its first child. Without one, the map service uses its own marker. Some rows
 * may have coordinates and others an address.
 */
function readPoint(location: ZovNode, markers: MarkerNodes): DataPoint | undefined {
  const { pointX: x, pointY: y, address } = readGiven(location, 'pointX', 'pointY', 'address')
  const place = { x, y, address }
  const [marker] = location.getChildren()
  if (marker?.getTag().getName() !== 'marker') return place
  if (!marker.isRendered()) return undefined
  markers.set(marker.getId(), marker)
  return {
    ...place,
    ...readGiven(marker, 'shortDesc'),
    ...readPictures(marker),
    clientId: marker.getId(),
    _rowKey: location.getStampKey(),
    action: findAction(marker, location.getStampKey()),
  }
}

/** Reports selections to the page, and runs the action of the tapped marker. */
function reactToMap(map: ZovNode, markers: MarkerNodes, event: KroBaseComponentEvent): void {
  if (event instanceof KroSelectionEvent) {
    const keys = (event.getSelection() as MapMarker[]).flatMap(({ rowKey }) => rowKey ?? [])
    const selection = new SelectionEvent(keys, keys)
    const layer = map.getChildren()[event.getParamValue('dataLayerIdx') as number]
    processZovEvent(map, 'selection', null, undefined, selection, 'whenLate')
    if (layer) processZovEvent(layer, 'selection', null, undefined, selection, 'whenLate')
  } else if (event instanceof KroMapActionEvent) {
    const marker = markers.get(event.getClientId()!)
    if (marker) act(elementOf(map)!, marker)
  }
}
