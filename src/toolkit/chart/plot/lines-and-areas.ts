import { type KroContainer, KroPolygon, KroPolyline, KroSolidStroke, KroStroke } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import { KroChartObjPeer } from '../interaction/logical-objects.ts'
import { KroChartSeriesEffectUtils } from '../style/series-effects.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { getRenderedSeries } from './data-shapes.ts'
import { renderDataMarkersForSeries } from './markers.ts'
import { getRunsForSeries, getValueAxis, setPointGroups } from './runs.ts'

/** Makes a group in which only what lies within the plot area shows. */
type NewClippedGroup = () => KroContainer

/** All lines, and above them their markers. */
export function renderLines(
  chart: KroChartImpl,
  container: KroContainer,
  newClippedGroup: NewClippedGroup,
): void {
  const seriesIndexes = getRenderedSeries(chart, 'line')
  const group = newClippedGroup()
  for (const seriesIndex of seriesIndexes) {
    const color = KroChartStyleUtils.getColor(chart, seriesIndex)
    const stroke = new KroSolidStroke(color, 1, KroChartStyleUtils.getLineWidth(chart, seriesIndex))
    stroke.setStyle(KroStroke.convertTypeString(KroChartStyleUtils.getLineStyle(chart, seriesIndex)))
    for (const { points, groups } of getRunsForSeries(chart, seriesIndex)) {
      const line = new KroPolyline(chart.getContext(), points)
      line.setStroke(stroke)
      group.addChild(line)
      setPointGroups(line, groups)
      KroChartObjPeer.associate(line, chart, seriesIndex)
    }
  }
  for (const seriesIndex of seriesIndexes) renderDataMarkersForSeries(chart, container, seriesIndex)
}

/**
 * Each area reaches down to the baseline. In a stack the first one is drawn last, so that of each area the part above
 * the ones below it shows.
 */
export function renderAreas(
  chart: KroChartImpl,
  container: KroContainer,
  newClippedGroup: NewClippedGroup,
): void {
  const isStacked = KroChartTypeUtils.isStacked(chart)
  const seriesIndexes = getRenderedSeries(chart, 'area')
  if (isStacked) seriesIndexes.reverse()
  for (const seriesIndex of seriesIndexes) {
    const fill = chart._paints.get(`area ${KroChartStyleUtils.getColor(chart, seriesIndex)}`, () =>
      KroChartSeriesEffectUtils.getAreaFill(chart, seriesIndex),
    )
    const baseline = getValueAxis(chart, seriesIndex).getBaselineCoord()!
    const borderColor = KroChartStyleUtils.getBorderColor(chart, seriesIndex)
    const stroke = borderColor ? new KroSolidStroke(borderColor) : undefined
    const runs = getRunsForSeries(chart, seriesIndex).filter(run => run.groups.length > 1)
    for (const { points, groups } of runs) {
      const area = new KroPolygon(chart.getContext(), [
        ...points,
        points.at(-2)!,
        baseline,
        points[0]!,
        baseline,
      ])
      area.setFill(fill)
      if (stroke) area.setStroke(stroke)
      newClippedGroup().addChild(area)
      setPointGroups(area, groups)
      chart._currentAreas.push(area)
      KroChartObjPeer.associate(area, chart, seriesIndex)
    }
    if (!isStacked) renderDataMarkersForSeries(chart, container, seriesIndex)
  }
  // No area covers a marker of another one.
  if (isStacked)
    for (const seriesIndex of seriesIndexes) renderDataMarkersForSeries(chart, container, seriesIndex)
}
