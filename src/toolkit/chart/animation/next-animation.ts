import { KroBlackBoxAnimationHandler, KroContainer, type KroPlayable, KroRectangle } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { ChartData } from '../data/chart-data.ts'
import type { ChartType } from '../options/chart-options.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { KroAnimOnDC } from './on-data-change.ts'
import { KroAnimOnDisplay } from './on-display.ts'

/** What a chart has drawn. It stands in for the chart where data are read, when the chart has others already. */
export interface DrawnChart {
  container: KroContainer
  type: ChartType
  data: ChartData
  peers: KroChartImpl['_peers']
  legend: KroChartImpl['legend']
  pieChart: KroChartImpl['pieChart']
  getData(): ChartData
}

export interface NextAnimation {
  animation?: KroPlayable
  /** The old drawing stays until the end. */
  showsBoth?: boolean
  /** What is seen only on the way. */
  passing?: KroContainer
}

/** What leads from the former drawing, if there is one, to that which the chart has now. Only new data move. */
export function nextAnimation(chart: KroChartImpl, former?: DrawnChart): NextAnimation {
  const context = chart.getContext()
  const duration = KroChartStyleUtils.getAnimationDuration(chart)
  const bounds = new KroRectangle(0, 0, chart.Width, chart.Height)
  if (!former) {
    const type = KroChartStyleUtils.getAnimationOnDisplay(chart)
    if (type === 'none') return {}
    const transition = KroBlackBoxAnimationHandler.getInAnimation(
      context,
      type,
      chart._container,
      bounds,
      duration,
    )
    return { animation: transition ?? KroAnimOnDisplay.createAnimation(chart, duration) }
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
  if (transition) return { animation: transition, showsBoth: true }
  const passing = new KroContainer(context, 'DelTainer')
  passing.setMouseEnabled(false)
  return { animation: KroAnimOnDC.createAnimation(former, chart, duration, passing), passing }
}
