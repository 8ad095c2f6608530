import { KroContainer, KroCSSStyle, KroObj, KroRectangle, KroText } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import { KroChartDefaults } from '../options/defaults.ts'
import { KroPieRenderer } from '../pie/pie-renderer.ts'
import { renderBackground } from '../plot/background.ts'
import { KroPlotAreaRenderer } from '../plot/plot-area.ts'
import { KroChartAxisRenderer } from './axis-layout.ts'
import { KroChartLegendRenderer } from './legend-placement.ts'
import { renderFootnote, renderTitles } from './titles.ts'

/**
 * Shares out the room of a chart. Each part is drawn at an edge of the available space and takes its room out of it; the
 * data get what is left.
 */
export const KroChartRenderer = {
  render(chart: KroChartImpl, container: KroContainer, availSpace: KroRectangle): void {
    renderBackground(chart, container, availSpace, chart.getOptions().chart.backgroundColor)
    if (!KroChartDataUtils.hasData(chart)) {
      renderEmptyText(chart, container, availSpace)
      return
    }
    takeMargins(chart, availSpace)
    renderTitles(chart, container, availSpace)
    renderFootnote(chart, container, availSpace)
    KroChartLegendRenderer.render(chart, container, availSpace)
    KroChartAxisRenderer.render(chart, container, availSpace)
    renderPlotArea(chart, container, availSpace)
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

function renderPlotArea(chart: KroChartImpl, container: KroContainer, space: KroRectangle): void {
  if (KroChartTypeUtils.isPie(chart)) {
    KroPieRenderer.render(chart, container, space)
    return
  }
  // Titles, legend and axes of a tiny chart may have taken all.
  if (space.w <= 0 || space.h <= 0) return
  const plotArea = new KroContainer(chart.getContext())
  plotArea.setTranslateX(space.x)
  plotArea.setTranslateY(space.y)
  container.addChild(plotArea)
  chart.setPlotArea(plotArea)
  KroPlotAreaRenderer.render(chart, plotArea, new KroRectangle(0, 0, space.w, space.h))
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
