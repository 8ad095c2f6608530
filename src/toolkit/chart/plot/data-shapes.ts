import { type KroContainer, KroSolidFill } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { SeriesType } from '../data/chart-data.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'

/** For shapes that are not seen, but answer the pointer. */
export const UNSEEN_FILL = new KroSolidFill('#FFFFFF', 0.001)

/** Makes a group in which only what lies within the plot area shows. */
export type NewClippedGroup = () => KroContainer

/** The series that are shown, by index. Those of points have no type of their own. */
export function getRenderedSeries(chart: KroChartImpl, type?: SeriesType | 'auto'): number[] {
  const indexes = Array.from({ length: KroChartDataUtils.getSeriesCount(chart) }, (_, index) => index)
  return indexes.filter(
    index =>
      KroChartStyleUtils.isSeriesRendered(chart, index) &&
      (!type || KroChartStyleUtils.getSeriesType(chart, index) === type),
  )
}
