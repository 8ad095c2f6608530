export { KroBaseMapManager } from './base-map-manager.ts'
