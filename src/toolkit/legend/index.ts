/** The legend component, and the rollover handlers that it shares with the chart, whose script may not be loaded. */

export {
  type ContinuousAttrGroups,
  type DiscreteAttrGroups,
  KroLegendAttrGroupsRenderer,
} from './attr-groups.ts'
export { KroLegendEventManager, type LegendFocusHandler } from './event-manager.ts'
export { KroLegend } from './legend.ts'
export { KroLegendObjPeer } from './legend-object.ts'
export { KroLegendRenderer } from './legend-renderer.ts'
export {
  KroLegendDefaults,
  type LegendAlign,
  type LegendData,
  type LegendItem,
  type LegendLayoutOptions,
  type LegendOptions,
  type LegendSection,
  type LegendUserOptions,
} from './options.ts'
export * from './rollover-handlers.ts'
