import { KroContainer, KroCSSStyle, KroObj, KroRectangle, KroText } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { forgetBubbleSizes } from '../data/bubble-sizes.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import type { Drawing } from '../drawing.ts'
import { KroChartDefaults } from '../options/defaults.ts'
import { KroPieRenderer } from '../pie/pie-renderer.ts'
import { renderBackground } from '../plot/background.ts'
import { KroPlotAreaRenderer } from '../plot/plot-area.ts'
import { KroChartAxisRenderer } from './axis-layout.ts'
import { KroChartLegendRenderer } from './legend-placement.ts'
import { renderFootnote, renderTitles } from './titles.ts'

/**
 * Lays out and draws a chart. Each part is drawn at an edge of the available space and reduces it; the data get what is
 * left.
 */
export const KroChartRenderer = {
  /** Creates a drawing that is not on the page yet. The former drawing is the one that the user sees. */
  render(chart: KroChartImpl, former?: Drawing): Drawing {
    const container = new KroContainer(chart.getContext())
    const space = new KroRectangle(0, 0, chart.Width, chart.Height)
    const data = chart.getData()
    const empty: Drawing = { container, type: chart.getType(), getData: () => data }
    renderBackground(chart, container, space, chart.getOptions().chart.backgroundColor)
    if (!KroChartDataUtils.hasData(chart)) {
      renderEmptyText(chart, container, space)
      return empty
    }
    takeMargins(chart, space)
    renderTitles(chart, container, space)
    renderFootnote(chart, container, space)
    const legend = KroChartLegendRenderer.render(chart, container, space, former?.legend)
    if (KroChartTypeUtils.isPie(chart)) {
      return { ...empty, legend, pie: KroPieRenderer.render(chart, container, space) }
    }
    forgetBubbleSizes(chart)
    const axes = KroChartAxisRenderer.render(chart, container, space)
    // Titles, legend and axes of a tiny chart may leave no room.
    const hasRoom = space.w > 0 && space.h > 0
    const plot = hasRoom ? KroPlotAreaRenderer.render(chart, container, axes, space) : undefined
    return { ...empty, legend, axes, plot }
  },
}
KroObj.createSubclass(KroChartRenderer, KroObj, 'KroChartRenderer')

function takeMargins(chart: KroChartImpl, space: KroRectangle): void {
  const { outerGapWidth, outerGapHeight } = chart.getOptions().layout
  const width = KroChartDefaults.getGapSize(chart, outerGapWidth)
  const height = KroChartDefaults.getGapSize(chart, outerGapHeight)
  space.x += width
  space.y += height
  space.w -= 2 * width
  space.h -= 2 * height
}

const EMPTY_TEXT_GAP = { width: 2, height: 1 }

function renderEmptyText(chart: KroChartImpl, container: KroContainer, { x, y, w, h }: KroRectangle): void {
  const options = chart.getOptions()
  const words = options.chart.emptyText || chart.getText('EMPTY_TEXT')
  const text = new KroText(chart.getContext(), words, x + w / 2, y + h / 2)
  text.setCSSStyle(new KroCSSStyle(options.title.style))
  text.alignMiddle()
  text.alignCenter()
  const { width, height } = EMPTY_TEXT_GAP
  if (text.truncateToSpace(container, w - 2 * width, h - 2 * height)) container.addChild(text)
}
