import type { TypeHandler } from '#page'
import type { KroZovThematicMap } from '#thematic-map'
import { drawnTag } from '../drawing/drawn-tag.ts'
import { readContents } from './contents.ts'
import { MAP_PROBES } from './style-probes.ts'

/** Regions of the world, coloured by their data, with markers on them. */
export const thematicMap: TypeHandler = drawnTag<KroZovThematicMap>({
  component: 'KroZovThematicMap',
  standardSize: { width: 300, height: 200 },
  probes: MAP_PROBES,
  hasKeys: true,
  read: readContents,
})
