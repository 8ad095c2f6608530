export type { AnimatedShape } from './animated-shapes.ts'
export { KroGaugeEventManager } from './event-manager.ts'
export { KroGauge } from './gauge.ts'
export { KroGaugeBundle, KroGaugeRenderer } from './gauge-renderer.ts'
export { KroLedGauge, KroLedGaugeDefaults, type LedGaugeOptions } from './led-gauge.ts'
export { KroLedGaugeRenderer } from './led-renderer.ts'
export {
  type GaugeData,
  type GaugeOptions,
  type GaugeThreshold,
  type GaugeUserOptions,
  KroGaugeDefaults,
} from './options.ts'
export { KroGaugeDataUtils, KroGaugeStyleUtils } from './thresholds.ts'
