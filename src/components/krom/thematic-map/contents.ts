import { modes, type ZovNode } from '#page'
import { findParts } from '../attributes.ts'
import type { Contents } from '../drawing/drawing.ts'
import { readLegendData } from '../legend.ts'
import { loadMapLayerAndResource, warn } from './base-maps.ts'
import { DataReader } from './data-layers.ts'
import { reactToMap } from './events.ts'
import { findStyle, readMapOptions } from './options.ts'
import { readPreview } from './preview.ts'

/** Reads what the tags of a map say, and loads what it shows of its base map. */
export function readContents(map: ZovNode): Contents {
  if (modes.dtmode) return { options: readPreview(map), data: {} }
  const style = findStyle()
  const options = readMapOptions(map, style)
  if (!options.layers!.some(({ type }) => type === 'area')) warn(`${map.getId()} has no "areaLayer".`)
  const reader = new DataReader(style)
  const dataLayers = reader.readMap(map)
  if (!options.source) {
    const layers = options.layers!.map(({ layer }) => layer)
    if (reader.hasNamedPoints) layers.push('cities')
    for (const layer of layers) loadMapLayerAndResource(options.basemap!, layer)
  }
  const given = map.getAttribute('data') ?? {}
  const { legend } = findParts(map, 'legend')
  return {
    options,
    data: {
      dataLayers: [...(given.dataLayers ?? []), ...dataLayers],
      legend: { ...given.legend, ...readLegendData(legend, reader.attributeGroups) },
    },
    name: map.getAttribute('shortDesc'),
    hear: event => reactToMap(map, reader.nodes, event),
  }
}
