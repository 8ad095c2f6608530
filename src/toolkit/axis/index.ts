/** The axis component, and the parts that it shares with the chart, which may not be loaded. */

export { KroAxis } from './axis.ts'
export { KroAxisInfo } from './axis-info.ts'
export { KroAxisRenderer } from './axis-renderer.ts'
export { KroChartBundle } from './chart-bundle.ts'
export { KroChartTextUtils } from './chart-text.ts'
export { KroDataAxisInfo } from './data-axis-info.ts'
export { KroGroupAxisInfo } from './group-axis-info.ts'
export {
  type AxisData,
  type AxisGroup,
  type AxisLineOptions,
  type AxisOptions,
  type AxisPosition,
  type AxisScaleOptions,
  type AxisUserOptions,
  KroAxisDefaults,
  type TickLabelOptions,
  type ValueConverter,
} from './options.ts'
export { KroTimeAxisInfo } from './time-axis-info.ts'
export { KroAbstractAxisValueFormatter, KroLinearScaleAxisValueFormatter } from './value-formatter.ts'
