import type { ZovNode } from '#page'
import type { ThematicMapUserOptions } from '#thematic-map'
import type { Contents } from '../drawing/drawing.ts'
import { findLayerScripts } from './base-maps.ts'
import { STANDARD } from './options.ts'

/** The layer of each base map that gives an overview. */
export const THEMATICMAP_DEFAULT_TOP_LAYER_MAPPING: Record<string, string> = {
  world: 'continents',
  worldRegions: 'regions',
  usa: 'country',
  africa: 'continent',
  asia: 'continent',
  australia: 'continent',
  europe: 'continent',
  northAmerica: 'continent',
  southAmerica: 'continent',
  apac: 'region',
  emea: 'region',
  latinAmerica: 'region',
  usaAndCanada: 'region',
}

/** Returns what a preview shows, without data: the first layer that the page names, or the world. */
export function readPreview(map: ZovNode): Contents {
  const named = findNamed(map)
  const [basemap, layer] = named ?? ['world', 'continents']
  const options: ThematicMapUserOptions = { ...STANDARD, basemap, layers: [{ layer, type: 'area' }] }
  return { options, data: {}, scripts: findLayerScripts(basemap, layer) }
}

function findNamed(map: ZovNode): [baseMap: string, layer: string] | undefined {
  const baseMap = map.isAttributeDefined('source') ? undefined : readName(map, 'basemap')
  if (!baseMap) return undefined
  const layers = map.getChildren().filter(node => node.getTag().getName() === 'areaLayer')
  const known = new Map(Object.entries(THEMATICMAP_DEFAULT_TOP_LAYER_MAPPING))
  const layer = layers.map(node => readName(node, 'layer')).find(Boolean) ?? known.get(baseMap)
  return layer ? [baseMap, layer] : undefined
}

/** Returns a name if the page contains it literally. A preview has no model to evaluate an expression. */
function readName(node: ZovNode, attribute: string): string | undefined {
  const text = node.getTag().getAttribute(attribute)
  return text?.includes('#{') ? undefined : text || undefined
}
