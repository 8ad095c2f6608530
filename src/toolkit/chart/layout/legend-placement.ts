import { type KroContainer, KroObj, type KroRectangle } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'

/** Builds the legend of series and reference objects, and gives it a side of the chart. */
export const KroChartLegendRenderer = {
  render(_chart: KroChartImpl, _container: KroContainer, _space: KroRectangle): void {},
}
KroObj.createSubclass(KroChartLegendRenderer, KroObj, 'KroChartLegendRenderer')
