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
import type { ChartOptions } from '../options/chart-options.ts'
import { KroChartDefaults } from '../options/defaults.ts'
import { getLegendData } from './legend-data.ts'

type Side = 'left' | 'right' | 'top' | 'bottom'

interface Choice {
  side: Side
  scrolling: ChartOptions['legend']['scrolling']
  size: ReturnType<KroLegend['getPreferredSize']>
  isFull: boolean
}

/** Places the legend at a side of the chart. */
export const KroChartLegendRenderer = {
  /** Draws the legend and takes its room from the space. It stays scrolled to where the former legend was. */
  render(
    chart: KroChartImpl,
    container: KroContainer,
    space: KroRectangle,
    former?: KroLegend,
  ): KroLegend | undefined {
    const { legend: legendOptions, chart: chartOptions, layout } = chart.getOptions()
    const { position, ...own } = KroJSONUtils.clone(legendOptions)
    const sides = getSides(position, own.scrolling === 'asNeeded')
    if (!sides.length) return undefined
    const data = getLegendData(chart)
    // The gaps of an empty legend would only take room from the plot.
    if (!data.title && !data.sections.some(({ items }) => items?.length)) return undefined
    const { hideAndShowBehavior, rolloverBehavior } = chartOptions
    const options = {
      ...own,
      hideAndShowBehavior,
      rolloverBehavior,
      layout: { ...own.layout, gapRatio: chart.getGapRatio() },
    }
    // Found by name, as spark charts have no legend and do not load its script.
    const Legend = KroObj.owner['KroLegend'] as typeof KroLegend
    const legend = Legend.newInstance(chart.getContext(), chart.processEvent, chart, options)
    legend.setId(`${chart.getId()}legend`)
    container.addChild(legend)

    const turnTo = (side: Side, scrolling = own.scrolling) =>
      legend.setOptions({ ...options, scrolling, orientation: isBeside(side) ? 'vertical' : 'horizontal' })
    const measure = (side: Side, scrolling = own.scrolling): Choice => {
      turnTo(side, scrolling)
      const maxWidth = isBeside(side) ? layout.legendMaxSize * space.w : space.w
      const maxHeight = isBeside(side) ? space.h : layout.legendMaxSize * space.h
      const size = legend.getPreferredSize(data, maxWidth, maxHeight)
      const isFull = isBeside(side) ? size.width >= maxWidth : size.height >= maxHeight
      return { side, scrolling, size, isFull }
    }
    const choices = sides.map(side => measure(side))
    // If names would be cut beyond recognition, they scroll unless the page forbids it.
    if (!own.scrolling && !choices.some(({ size }) => size.isLegible)) {
      choices.push(...sides.filter(isBeside).map(side => measure(side, 'asNeeded')))
    }
    const { side, scrolling, size } = bestOf(choices)
    turnTo(side, scrolling)
    legend.render(data, size.width, size.height)
    if (former) legend.continueFrom(former)
    const gap = KroChartDefaults.getGapSize(chart, layout.legendGap)
    KroLayoutUtils.position(space, side, legend, size.width, size.height, gap)
    return legend
  },
}
KroObj.createSubclass(KroChartLegendRenderer, KroObj, 'KroChartLegendRenderer')

/** Returns the sides where the legend may be placed, or none if the chart has no legend. */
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

/** Returns the smallest choice that shows all names in full, or else the smallest one that is legible. */
function bestOf(choices: Choice[]): Choice {
  // Where the legend fills its share of the space, names may be cut.
  const legible = choices.filter(({ size }) => size.isLegible)
  const roomy = legible.filter(({ isFull }) => !isFull)
  const best = [roomy, legible, choices].find(list => list.length)!
  const areaOf = ({ size }: Choice) => size.width * size.height
  return best.reduce((least, choice) => (areaOf(choice) < areaOf(least) ? choice : least))
}
