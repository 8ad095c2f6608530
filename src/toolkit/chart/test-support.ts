import { testContext } from '../display/test-back-end.ts'
import { KroChartImpl } from './chart.ts'
import type { ChartData } from './data/chart-data.ts'
import type { ChartOptions, Partially } from './options/chart-options.ts'

/** A chart that has data and draws nothing, for all that is worked out from records. */
export function chartOf(options: Partially<ChartOptions>, data?: ChartData): KroChartImpl {
  const chart = new KroChartImpl(testContext().context, undefined, undefined, options)
  if (data) chart._setData(data)
  return chart
}
