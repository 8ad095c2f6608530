export {
  KroSparkChartDefaults,
  type SparkChartData,
  type SparkChartOptions,
  type SparkChartUserOptions,
  type SparkItem,
} from './options.ts'
export { KroSparkChartRenderer } from './renderer.ts'
export { KroSparkChart } from './spark-chart.ts'
