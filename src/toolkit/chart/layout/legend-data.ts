import type { KroChartImpl } from '../chart.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartRefObjUtils } from '../data/reference-objects.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'

/** What the legend of a chart says: of its series, then the caller's own sections, then of reference objects. */
export function getLegendData(chart: KroChartImpl) {
  const { title, sections, referenceObjectTitle } = chart.getData().legend ?? {}
  const seriesItems = getSeriesItems(chart)
  const refObjItems = getRefObjItems(chart)
  return {
    title,
    sections: [
      ...(seriesItems.length ? [{ items: seriesItems }] : []),
      ...(sections ?? []).filter(section => section?.items).map(({ title, items }) => ({ title, items })),
      ...(refObjItems.length ? [{ title: referenceObjectTitle, items: refObjItems }] : []),
    ],
  }
}

/** In the order in which the eye meets them: the last series lies on top of a stack. */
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

/** That of its bars or markers, where all have one of their own. A line or an area has that of the series. */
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

/** Only lines look like themselves; whatever is an area in the chart, or one of many kinds, has a square. */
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
