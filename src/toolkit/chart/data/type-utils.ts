import { KroObj, KroStyleUtils } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { ChartType } from '../options/chart-options.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import type { SeriesType } from './chart-data.ts'
import { KroChartDataUtils } from './data-utils.ts'

type Typed = Pick<KroChartImpl, 'getType'>

const is =
  (...types: ChartType[]) =>
  (chart: Typed) =>
    types.includes(chart.getType())

const canStack = is('bar', 'line', 'area', 'combo', 'horizontalBar')

export const KroChartTypeUtils = {
  isSpark: (chart: KroChartImpl) => !!chart.getOptions().chart.__spark,

  isCombo: is('combo'),
  isHorizontal: is('horizontalBar'),
  /** Whether groups, and the bars in them, run from right to left. */
  isMirrored: (chart: Typed) => KroStyleUtils.isLocaleR2L() && !is('horizontalBar')(chart),
  isBar: is('bar', 'horizontalBar'),
  isLine: is('line'),
  isArea: is('area'),
  isScatter: is('scatter'),
  isBubble: is('bubble'),
  isPie: is('pie'),
  /** Whether series can use the second value axis. */
  isDualY: (chart: Typed) => !is('pie', 'scatter', 'bubble')(chart),

  isStacked: (chart: KroChartImpl) =>
    chart.getOptions().chart.stack === 'on' && !KroChartDataUtils.hasMixedFrequency(chart) && canStack(chart),

  /** Includes hidden series. */
  hasY2Data: (chart: KroChartImpl, seriesType?: SeriesType) =>
    (chart.getData().series ?? []).some(
      (_, index) =>
        KroChartDataUtils.isAssignedToY2(chart, index) &&
        (!seriesType || KroChartStyleUtils.getSeriesType(chart, index) === seriesType),
    ),

  hasY2BarData: (chart: KroChartImpl) => KroChartTypeUtils.hasY2Data(chart, 'bar'),

  hasBarSeries: (chart: KroChartImpl) =>
    KroChartTypeUtils.isBar(chart) ||
    (KroChartTypeUtils.isCombo(chart) &&
      (chart.getData().series ?? []).some(
        (_, index) =>
          KroChartStyleUtils.isSeriesRendered(chart, index) &&
          KroChartStyleUtils.getSeriesType(chart, index) === 'bar',
      )),
}
KroObj.createSubclass(KroChartTypeUtils, KroObj, 'KroChartTypeUtils')
