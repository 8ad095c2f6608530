/** The legend component. */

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
