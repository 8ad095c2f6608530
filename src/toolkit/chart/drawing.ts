import type { KroLegend } from '#legend'
import type { KroContainer, KroRect } from '#toolkit'
import type { ChartData } from './data/chart-data.ts'
import type { KroChartObjPeer } from './interaction/logical-objects.ts'
import type { KroChartAxis } from './layout/chart-axis.ts'
import type { ChartType } from './options/chart-options.ts'
import type { KroPieChart } from './pie/pie-chart.ts'

/**
 * One drawing of a chart. The layout makes it from options, data and size; the next one replaces it as a whole. What it
 * lacks is undefined.
 */
export interface Drawing {
  readonly container: KroContainer
  readonly type: ChartType
  /** Where data are read, a drawing stands in for the chart, which may have others already. */
  getData(): ChartData
  readonly legend?: KroLegend | undefined
  readonly pie?: KroPieChart
  readonly axes?: ChartAxes
  readonly plot?: Plot | undefined
}

export interface ChartAxes {
  readonly x: KroChartAxis
  readonly y: KroChartAxis
  readonly y2?: KroChartAxis | undefined
}

/** What lies between the axes. */
export interface Plot {
  readonly area: KroContainer
  readonly background?: KroRect | undefined
  /** What the shapes of the data stand for, in the order in which they were drawn. */
  readonly objects: readonly KroChartObjPeer[]
}
