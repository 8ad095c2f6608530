import { type KroContainer, KroPolygon, KroPolyline, KroSolidStroke, KroStroke } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import type { ChartAxes } from '../drawing.ts'
import { KroChartObjPeer } from '../interaction/logical-objects.ts'
import { KroChartSeriesEffectUtils } from '../style/series-effects.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { getRenderedSeries, type NewClippedGroup } from './data-shapes.ts'
import { renderDataMarkersForSeries } from './markers.ts'
import { getRunsForSeries, getValueAxis, setPointGroups } from './runs.ts'

/** Draws all lines, and their markers above them. */
export function renderLines(
  chart: KroChartImpl,
  container: KroContainer,
  axes: ChartAxes,
  newClippedGroup: NewClippedGroup,
): KroChartObjPeer[] {
  const seriesIndexes = getRenderedSeries(chart, 'line')
  if (!seriesIndexes.length) return []
  const group = newClippedGroup()
  const lines = seriesIndexes.flatMap(seriesIndex => {
    const color = KroChartStyleUtils.getColor(chart, seriesIndex)
    const stroke = new KroSolidStroke(color, 1, KroChartStyleUtils.getLineWidth(chart, seriesIndex))
    stroke.setStyle(KroStroke.convertTypeString(KroChartStyleUtils.getLineStyle(chart, seriesIndex)))
    return getRunsForSeries(chart, axes, seriesIndex).map(({ points, groups }) => {
      const line = new KroPolyline(chart.getContext(), points)
      line.setStroke(stroke)
      group.addChild(line)
      setPointGroups(line, groups)
      return KroChartObjPeer.associate(line, chart, seriesIndex)
    })
  })
  const markers = seriesIndexes.flatMap(seriesIndex =>
    renderDataMarkersForSeries(chart, container, axes, seriesIndex),
  )
  return [...lines, ...markers]
}

/**
 * Draws all areas, each down to the baseline. In a stack the first one is drawn last, so that only the part of each
 * area that is above the previous one is visible.
 */
export function renderAreas(
  chart: KroChartImpl,
  container: KroContainer,
  axes: ChartAxes,
  newClippedGroup: NewClippedGroup,
): KroChartObjPeer[] {
  const seriesIndexes = getRenderedSeries(chart, 'area')
  const renderMarkers = (seriesIndex: number) =>
    renderDataMarkersForSeries(chart, container, axes, seriesIndex)
  const renderSeries = (seriesIndex: number) => renderArea(chart, axes, newClippedGroup, seriesIndex)
  if (!KroChartTypeUtils.isStacked(chart)) {
    return seriesIndexes.flatMap(index => [...renderSeries(index), ...renderMarkers(index)])
  }
  seriesIndexes.reverse()
  // All markers are drawn last, so that no area covers them.
  return [...seriesIndexes.flatMap(renderSeries), ...seriesIndexes.flatMap(renderMarkers)]
}

function renderArea(
  chart: KroChartImpl,
  axes: ChartAxes,
  newClippedGroup: NewClippedGroup,
  seriesIndex: number,
): KroChartObjPeer[] {
  const fill = chart._paints.get(`area ${KroChartStyleUtils.getColor(chart, seriesIndex)}`, () =>
    KroChartSeriesEffectUtils.getAreaFill(chart, seriesIndex),
  )
  const baseline = getValueAxis(chart, axes, seriesIndex).getBaselineCoord()!
  const borderColor = KroChartStyleUtils.getBorderColor(chart, seriesIndex)
  const stroke = borderColor ? new KroSolidStroke(borderColor) : undefined
  const runs = getRunsForSeries(chart, axes, seriesIndex).filter(run => run.groups.length > 1)
  return runs.map(({ points, groups }) => {
    const corners = [...points, points.at(-2)!, baseline, points[0]!, baseline]
    const area = new KroPolygon(chart.getContext(), corners)
    area.setFill(fill)
    if (stroke) area.setStroke(stroke)
    newClippedGroup().addChild(area)
    setPointGroups(area, groups)
    return KroChartObjPeer.associate(area, chart, seriesIndex)
  })
}
