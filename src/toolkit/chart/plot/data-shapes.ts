import { type KroContainer, KroSolidFill } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { SeriesType } from '../data/chart-data.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'

/** The fill of shapes that are invisible, but receive pointer events. */
export const UNSEEN_FILL = new KroSolidFill('#FFFFFF', 0.001)

/** Creates a group that is clipped to the plot area. */
export type NewClippedGroup = () => KroContainer

/** Returns the indexes of the visible series, or only of those of one type. Scatter and bubble series have `auto`. */
export function getRenderedSeries(chart: KroChartImpl, type?: SeriesType | 'auto'): number[] {
  const indexes = Array.from({ length: KroChartDataUtils.getSeriesCount(chart) }, (_, index) => index)
  return indexes.filter(
    index =>
      KroChartStyleUtils.isSeriesRendered(chart, index) &&
      (!type || KroChartStyleUtils.getSeriesType(chart, index) === type),
  )
}
