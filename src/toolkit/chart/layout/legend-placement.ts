import type { KroLegend } from '#legend'
import {
  type KroContainer,
  KroJSONUtils,
  KroLayoutUtils,
  KroObj,
  type KroRectangle,
  KroStyleUtils,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartDefaults } from '../options/defaults.ts'
import { getLegendData } from './legend-data.ts'

type Side = 'left' | 'right' | 'top' | 'bottom'

interface Size {
  width: number
  height: number
}

/** Gives the legend a side of the chart. */
export const KroChartLegendRenderer = {
  render(chart: KroChartImpl, container: KroContainer, space: KroRectangle): void {
    const { legend: legendOptions, chart: chartOptions, layout } = chart.getOptions()
    const { position, ...own } = KroJSONUtils.clone(legendOptions)
    const sides = getSides(position, own.scrolling === 'asNeeded')
    if (!sides.length) return
    const { hideAndShowBehavior, rolloverBehavior } = chartOptions
    const options = {
      ...own,
      hideAndShowBehavior,
      rolloverBehavior,
      layout: { ...own.layout, gapRatio: chart.getGapRatio() },
    }
    // A spark chart has no legend, and does not load its script.
    const Legend = KroObj.owner['KroLegend'] as typeof KroLegend
    const legend = Legend.newInstance(chart.getContext(), chart.processEvent, chart, options)
    legend.setId(`${chart.getId()}legend`)
    container.addChild(legend)

    const data = getLegendData(chart)
    const turnTo = (side: Side) =>
      legend.setOptions({ ...options, orientation: isBeside(side) ? 'vertical' : 'horizontal' })
    const measured = sides.map(side => {
      turnTo(side)
      const maxWidth = isBeside(side) ? layout.legendMaxSize * space.w : space.w
      const maxHeight = isBeside(side) ? space.h : layout.legendMaxSize * space.h
      const size = legend.getPreferredSize(data, maxWidth, maxHeight)
      return { side, size, isFull: isBeside(side) ? size.width >= maxWidth : size.height >= maxHeight }
    })
    // Where the legend fills its share, it may be cut.
    const roomy = measured.filter(({ isFull }) => !isFull)
    const { side, size } = smallestOf(roomy.length ? roomy : measured)
    turnTo(side)
    legend.render(data, size.width, size.height)
    if (chart._drawn?.legend) legend.continueFrom(chart._drawn.legend)
    const gap = KroChartDefaults.getGapSize(chart, layout.legendGap)
    KroLayoutUtils.position(space, side, legend, size.width, size.height, gap)
    chart.legend = legend
  },
}
KroObj.createSubclass(KroChartLegendRenderer, KroObj, 'KroChartLegendRenderer')

/** The sides that are open to the legend; none for a chart without one. */
function getSides(position: string | null, isScrolling: boolean): Side[] {
  const [start, end]: Side[] = KroStyleUtils.isLocaleR2L() ? ['right', 'left'] : ['left', 'right']
  switch (position) {
    case 'auto':
      return isScrolling ? [end!] : [end!, 'bottom']
    case 'start':
      return [start!]
    case 'end':
      return [end!]
    case 'left':
    case 'right':
    case 'top':
    case 'bottom':
      return [position]
    default:
      return []
  }
}

function isBeside(side: Side): boolean {
  return side === 'left' || side === 'right'
}

/** The first of two that are equal. */
function smallestOf<Entry extends { size: Size }>(entries: Entry[]): Entry {
  const areaOf = ({ size }: Entry) => size.width * size.height
  return entries.reduce((best, entry) => (areaOf(entry) < areaOf(best) ? entry : best))
}
