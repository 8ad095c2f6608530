import $ from 'jquery'
import type { TypeHandler, ZovNode } from '#page'
import type { KroZovThematicMap } from '#thematic-map'
import { drawnTag } from '../drawing/drawn-tag.ts'
import { readContents } from './contents.ts'
import { DataReader } from './data-layers.ts'
import { findStyle } from './options.ts'
import { MAP_PROBES } from './style-probes.ts'

/** Regions of the world, coloured by their data, with markers on them. */
export const thematicMap: TypeHandler = drawnTag<KroZovThematicMap>({
  component: 'KroZovThematicMap',
  standardSize: { width: 300, height: 200 },
  probes: MAP_PROBES,
  hasKeys: true,
  listen: keepTaps,
  read: readContents,
})

/** Keeps taps that the map handles from the row around it. */
function keepTaps(root: HTMLElement, map: ZovNode): void {
  // The map's keys move it and select areas. With a listener on the element itself, they would count as taps, too.
  $(root).tap('svg', event => {
    const layers = new DataReader(findStyle()).readMap(map)
    const reacts = layers.some(
      ({ dataSelection = 'none', data }) => dataSelection !== 'none' || data?.some(({ action }) => action),
    )
    if (reacts) event.stopPropagation()
  })
}
