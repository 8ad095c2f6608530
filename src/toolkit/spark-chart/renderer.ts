import { KroObj } from '#toolkit'
import type { KroSparkChart } from './spark-chart.ts'
import { markerGap, toChartData } from './to-chart.ts'

/** Renders the data of a spark chart in its inner chart. */
export const KroSparkChartRenderer = {
  render(spark: KroSparkChart, width: number, height: number): void {
    const [chart, data, options] = [spark.__getChart(), spark.__getData(), spark.__getOptions()]
    const gap = markerGap(data, options)
    chart.setTranslateX(gap)
    chart.setTranslateY(gap)
    chart.render(toChartData(data, options), width - 2 * gap, height - 2 * gap)
  },
}
KroObj.createSubclass(KroSparkChartRenderer, KroObj, 'KroSparkChartRenderer')
