import type { KroLegend } from '#legend'
import type { KroContainer, KroRect } from '#toolkit'
import type { ChartData } from './data/chart-data.ts'
import type { KroChartObjPeer } from './interaction/logical-objects.ts'
import type { KroChartAxis } from './layout/chart-axis.ts'
import type { ChartType } from './options/chart-options.ts'
import type { KroPieChart } from './pie/pie-chart.ts'

/**
 * One drawing of a chart. The layout creates it from options, data and size, and the next drawing replaces it as a
 * whole. Parts that the chart does not have are undefined.
 */
export interface Drawing {
  readonly container: KroContainer
  readonly type: ChartType
  /** Returns the data that were drawn. The chart may already have newer data. */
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

/** The area between the axes. */
export interface Plot {
  readonly area: KroContainer
  readonly background?: KroRect | undefined
  /** The logical objects of the data shapes, in drawing order. */
  readonly objects: readonly KroChartObjPeer[]
}
