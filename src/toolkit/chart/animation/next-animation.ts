import { KroBlackBoxAnimationHandler, type KroContainer, type KroPlayable, KroRectangle } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { ChartData } from '../data/chart-data.ts'
import type { ChartType } from '../options/chart-options.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'

/** What a chart has drawn. It stands in for the chart where data are read, when the chart has others already. */
export interface DrawnChart {
  container: KroContainer
  type: ChartType
  data: ChartData
  peers: KroChartImpl['_peers']
  pieChart: KroChartImpl['pieChart']
  getData(): ChartData
}

export interface NextAnimation {
  animation?: KroPlayable
  /** The old drawing stays until the end. */
  showsBoth?: boolean
  /** What is taken out of the chart, and stays until the end too. */
  deleted?: KroContainer
}

/** What leads from the former drawing, if there is one, to that which the chart has now. Only new data move. */
export function nextAnimation(chart: KroChartImpl, former?: DrawnChart): NextAnimation {
  const context = chart.getContext()
  const duration = KroChartStyleUtils.getAnimationDuration(chart)
  const bounds = new KroRectangle(0, 0, chart.Width, chart.Height)
  if (!former) {
    const type = KroChartStyleUtils.getAnimationOnDisplay(chart)
    if (type === 'none') return {}
    return {
      animation: KroBlackBoxAnimationHandler.getInAnimation(
        context,
        type,
        chart._container,
        bounds,
        duration,
      ),
    }
  }

  const type = KroChartStyleUtils.getAnimationOnDataChange(chart)
  if (type === 'none' || former.data === chart.getData()) return {}
  const transition = KroBlackBoxAnimationHandler.getCombinedAnimation(
    context,
    type,
    former.container,
    chart._container,
    bounds,
    duration,
  )
  return { animation: transition, showsBoth: !!transition }
}
