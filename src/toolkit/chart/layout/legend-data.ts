import type { KroChartImpl } from '../chart.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartRefObjUtils } from '../data/reference-objects.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'

/** Returns the content of a chart's legend: its series, then the caller's own sections, then reference objects. */
export function getLegendData(chart: KroChartImpl) {
  const { title, sections, referenceObjectTitle } = chart.getData().legend ?? {}
  const seriesItems = getSeriesItems(chart)
  const refObjItems = getRefObjItems(chart)
  return {
    title,
    sections: [
      // Without any name, the colours would explain nothing.
      ...(seriesItems.some(({ text }) => text) ? [{ items: seriesItems }] : []),
      ...(sections ?? []).filter(section => section?.items).map(({ title, items }) => ({ title, items })),
      ...(refObjItems.length ? [{ title: referenceObjectTitle, items: refObjItems }] : []),
    ],
  }
}

/** Returns the items in visual order. In a stack, the last series is on top. */
function getSeriesItems(chart: KroChartImpl) {
  const items = (chart.getData().series ?? []).flatMap((series, index) => {
    if (!series || series.displayInLegend === 'off') return []
    return {
      id: KroChartDataUtils.getSeries(chart, index)!,
      text: KroChartDataUtils.getSeriesLabel(chart, index),
      visibility: series.visibility,
      color: getSeriesColor(chart, index),
      borderColor: KroChartStyleUtils.getBorderColor(chart, index),
      ...getSymbol(chart, index),
    }
  })
  const isUpright = KroChartTypeUtils.isStacked(chart) && !KroChartTypeUtils.isHorizontal(chart)
  return isUpright ? items.reverse() : items
}

/**
 * Returns the colour that all bars or markers share. Otherwise, and for lines and areas, returns that of the series.
 */
function getSeriesColor(chart: KroChartImpl, seriesIndex: number): string {
  const color = KroChartStyleUtils.getColor(chart, seriesIndex)
  if (/line|area/.test(KroChartStyleUtils.getSeriesType(chart, seriesIndex))) return color
  const items = KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.data ?? []
  const colors = new Set(
    items.flatMap((item, group) =>
      item === null ? [] : KroChartStyleUtils.getColor(chart, seriesIndex, group),
    ),
  )
  const [first] = colors
  return first && colors.size === 1 ? first : color
}

/** Lines, and the markers of scatter and bubble charts, look as in the chart. Everything else is shown as a square. */
function getSymbol(chart: KroChartImpl, seriesIndex: number) {
  const markerShape = KroChartStyleUtils.getMarkerShape(chart, seriesIndex)
  if (KroChartTypeUtils.isScatter(chart) || KroChartTypeUtils.isBubble(chart)) return { shape: markerShape }
  if (!KroChartTypeUtils.isLine(chart)) return { shape: 'square' }
  const lineStyle = KroChartStyleUtils.getLineStyle(chart, seriesIndex)
  if (!KroChartStyleUtils.getMarkerDisplayed(chart, seriesIndex)) return { shape: 'line', lineStyle }
  const markerColor = KroChartStyleUtils.getMarkerColor(chart, seriesIndex)
  return { shape: 'lineWithMarker', lineStyle, markerShape, markerColor }
}

function getRefObjItems(chart: KroChartImpl) {
  return KroChartRefObjUtils.getObjects(chart)
    .filter(refObj => refObj?.displayInLegend === 'on' && refObj.color && refObj.text)
    .map(refObj => {
      const { text, color, lineStyle } = refObj
      const shape = KroChartRefObjUtils.getType(refObj) === 'area' ? 'square' : 'line'
      return { shape, text, color, lineStyle }
    })
}
