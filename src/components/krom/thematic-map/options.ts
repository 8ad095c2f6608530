import { buildRelativePath, type ZovNode } from '#page'
import type { MapLayerOptions, ThematicMapUserOptions } from '#thematic-map'
import { KroJSONUtils } from '#toolkit'
import { findParts, readGiven, readTexts } from '../attributes.ts'
import { readLegendOptions } from '../legend.ts'
import { loadCustomBaseMap } from './base-maps.ts'
import { DefaultThematicMapStyle } from './default-style.ts'

export type MapStyle = typeof DefaultThematicMapStyle

/** Returns the built-in style, combined with what the page defines for all its maps in a global record. */
export function findStyle(): MapStyle {
  const { CustomThematicMapStyle } = globalThis as { CustomThematicMapStyle?: Partial<MapStyle> }
  return KroJSONUtils.merge(CustomThematicMapStyle, DefaultThematicMapStyle) as MapStyle
}

/** How a map looks and behaves, unless its tag says otherwise. */
export const STANDARD: ThematicMapUserOptions = {
  animationDuration: 1000,
  animationOnDisplay: 'none',
  animationOnMapChange: 'none',
  zooming: 'none',
  panning: 'none',
  initialZooming: 'none',
  tooltipDisplay: 'auto',
}

export function readMapOptions(map: ZovNode, { areaSelected, areaHover }: MapStyle): ThematicMapUserOptions {
  const { basemap = 'world', source: file } = readTexts(map, 'basemap', 'source')
  const source = file && buildRelativePath(file)
  return {
    ...STANDARD,
    ...readGiven(
      map,
      'animationDuration',
      'animationOnDisplay',
      'animationOnMapChange',
      'initialZooming',
      'zooming',
      'panning',
      'tooltipDisplay',
    ),
    basemap,
    ...(source && { source, customBasemap: loadCustomBaseMap(source, basemap) }),
    layers: map.getChildren().flatMap(readLayer),
    selectStyle: toCss(areaSelected),
    hoverStyle: toCss(areaHover),
    legend: readLegendOptions(findParts(map, 'legend').legend),
  }
}

const LAYER_TYPES = new Map<string, MapLayerOptions['type']>([
  ['areaLayer', 'area'],
  ['pointDataLayer', 'point'],
])

/** Returns the layer of the base map that a tag shows, if it names one. */
function readLayer(node: ZovNode): MapLayerOptions[] {
  const type = LAYER_TYPES.get(node.getTag().getName())
  const { layer } = readTexts(node, 'layer')
  if (!type || !layer || !node.isRendered()) return []
  const { areaLabelDisplay, ...others } = readGiven(
    node,
    'areaLabelDisplay',
    'labelStyle',
    'labelType',
    'animationDuration',
    'animationOnLayerChange',
  )
  return [{ layer, type, ...others, ...(areaLabelDisplay && { labelDisplay: areaLabelDisplay }) }]
}

function toCss({ borderColor, borderWidth }: { borderColor: string; borderWidth: string }): string {
  return (
    (borderColor ? `border-color:${borderColor};` : '') + (borderWidth ? `border-width:${borderWidth};` : '')
  )
}
