export { KroChart, KroChartImpl } from './chart.ts'
export type * from './data/chart-data.ts'
export type * from './options/chart-options.ts'
export { KroChartDefaults } from './options/defaults.ts'
