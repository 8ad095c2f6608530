export { KroGeographicMap } from './geographic-map.ts'
export type { MapMarker } from './markers.ts'
export {
  type GeographicMapOptions,
  type GeographicMapUserOptions,
  KroGeographicMapDefaults,
  type MapOptions,
} from './options.ts'
export type { DataLayer, DataPoint, GeographicMapData } from './points.ts'
