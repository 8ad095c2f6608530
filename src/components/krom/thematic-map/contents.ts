import { modes, type ZovNode } from '#page'
import { findParts } from '../attributes.ts'
import type { Contents } from '../drawing/drawing.ts'
import { readLegendData } from '../legend.ts'
import { findLayerScripts, warn } from './base-maps.ts'
import { DataReader } from './data-layers.ts'
import { reactToMap } from './events.ts'
import { findStyle, readMapOptions } from './options.ts'
import { readPreview } from './preview.ts'

/** Reads the contents of a map from its tags. */
export function readContents(map: ZovNode): Contents {
  if (modes.dtmode) return readPreview(map)
  const style = findStyle()
  const options = readMapOptions(map, style)
  if (!options.layers!.some(({ type }) => type === 'area')) warn(`${map.getId()} has no "areaLayer".`)
  const reader = new DataReader(style)
  const dataLayers = reader.readMap(map)
  const layers = options.source ? [] : options.layers!.map(({ layer }) => layer)
  if (!options.source && reader.hasNamedPoints) layers.push('cities')
  const given = map.getAttribute('data') ?? {}
  const { legend } = findParts(map, 'legend')
  return {
    options,
    data: {
      dataLayers: [...(given.dataLayers ?? []), ...dataLayers],
      legend: { ...given.legend, ...readLegendData(legend, reader.attributeGroups) },
    },
    name: map.getAttribute('shortDesc'),
    scripts: layers.flatMap(layer => findLayerScripts(options.basemap!, layer)),
    hear: event => reactToMap(map, reader.nodes, event),
  }
}
