import { type KroDisplayable, KroJSONUtils, KroPolygon, KroPolyline } from '#toolkit'
import { testContext } from '../display/test-back-end.ts'
import { KroChartImpl } from './chart.ts'
import type { ChartData } from './data/chart-data.ts'
import type { ChartOptions, Partially } from './options/chart-options.ts'

/** Creates a chart that has data but draws nothing, to test what is calculated from options and data. */
export function chartOf(options: Partially<ChartOptions>, data?: ChartData): KroChartImpl {
  const chart = new KroChartImpl(testContext().context, undefined, undefined, options)
  if (data) chart._setData(data)
  return chart
}

/** Renders a chart of 400 by 300 with a plot area of 358 by 284. */
export function drawnChart(options: Partially<ChartOptions>, data: ChartData): KroChartImpl {
  const { context } = testContext()
  const axis = { tickLabel: { rendered: false } }
  const bare = { legend: { position: 'none' }, xAxis: axis, yAxis: axis, y2Axis: axis }
  const chart = new KroChartImpl(context, undefined, undefined, KroJSONUtils.merge(options, bare))
  context.getStage().addChild(chart)
  chart.render(data, 400, 300)
  return chart
}

/** Returns everything about a drawing that an animation can change. */
export function pictureOf(obj: KroDisplayable): unknown {
  const points = obj instanceof KroPolygon || obj instanceof KroPolyline ? obj.getPoints() : undefined
  const children = obj._getChildren()?.map(pictureOf)
  return [obj.getTypeName(), points, obj.getAlpha() ?? 1, obj.getMatrix()._toList(), children]
}
