import {
  type KroContainer,
  KroMarker,
  KroRectangle,
  KroSelectableLineMarker,
  KroSelectionEffectUtils,
  KroSolidStroke,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartMarkerUtils } from '../data/bubble-sizes.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartAxisUtils } from '../data/extents.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import type { ChartAxes } from '../drawing.ts'
import { KroChartObjPeer } from '../interaction/logical-objects.ts'
import { KroChartSeriesEffectUtils } from '../style/series-effects.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { KroChartTooltipUtils } from '../text/tooltip-utils.ts'
import { getRenderedSeries, type NewClippedGroup, UNSEEN_FILL } from './data-shapes.ts'
import { getRunsForSeries, getValueAxis } from './runs.ts'

export interface MarkerPlace {
  groupIndex: number
  box: KroRectangle
  /** Whether the marker is visible. Others may still receive pointer events. */
  isDisplayed: boolean
}

/** Returns the markers of items that have a value inside the axes. Bubbles may be outside, and are clipped. */
export function layoutMarkers(
  chart: KroChartImpl,
  axes: ChartAxes,
  seriesIndex: number,
  onlyDisplayed = false,
): MarkerPlace[] {
  const isBubble = KroChartTypeUtils.isBubble(chart)
  const valueAxis = getValueAxis(chart, axes, seriesIndex)
  const loneGroups = getLoneGroups(chart, axes, seriesIndex)
  const places: MarkerPlace[] = []
  KroChartDataUtils.getSeriesItem(chart, seriesIndex)?.data?.forEach((item, groupIndex) => {
    if (!KroChartStyleUtils.isDataItemRendered(chart, seriesIndex, groupIndex)) return
    if (KroChartDataUtils.getValue(chart, seriesIndex, groupIndex) === null) return
    const isDisplayed =
      loneGroups.has(groupIndex) || KroChartStyleUtils.getMarkerDisplayed(chart, seriesIndex, groupIndex)
    if (onlyDisplayed && !isDisplayed) return
    const value = KroChartDataUtils.getCumulativeValue(chart, seriesIndex, groupIndex)!
    const xValue = KroChartAxisUtils.getXAxisValue(chart, item, groupIndex)
    if (xValue === null) return
    const x = axes.x.getCoordAt(xValue) ?? (isBubble ? axes.x.getUnboundedCoordAt(xValue) : null)
    const y = valueAxis.getCoordAt(value) ?? (isBubble ? valueAxis.getUnboundedCoordAt(value) : null)
    if (x === null || y === null) return
    const size = KroChartStyleUtils.getMarkerSize(chart, seriesIndex, groupIndex)
    places.push({
      groupIndex,
      box: new KroRectangle(x - size / 2, y - size / 2, size, size),
      isDisplayed,
    })
  })
  return places
}

/** Returns the items that no line connects to others. Without a marker they would be invisible. */
function getLoneGroups(chart: KroChartImpl, axes: ChartAxes, seriesIndex: number): Set<number> {
  const runs = KroChartAxisUtils.hasGroupAxis(chart) ? getRunsForSeries(chart, axes, seriesIndex) : []
  return new Set(runs.filter(run => run.groups.length === 1).map(run => run.groups[0]!))
}

/** Draws the markers of one line or area. */
export function renderDataMarkersForSeries(
  chart: KroChartImpl,
  container: KroContainer,
  axes: ChartAxes,
  seriesIndex: number,
): KroChartObjPeer[] {
  const objects = createMarkers(chart, axes, seriesIndex)
  for (const marker of markersOf(objects)) container.addChild(marker)
  return objects
}

/** Draws the series of scatter and bubble charts, with small markers above large ones. */
export function renderPoints(
  chart: KroChartImpl,
  container: KroContainer,
  axes: ChartAxes,
  newClippedGroup: NewClippedGroup,
): KroChartObjPeer[] {
  const objects = getRenderedSeries(chart, 'auto').flatMap(index => createMarkers(chart, axes, index))
  const layer = KroChartTypeUtils.isBubble(chart) ? newClippedGroup() : container
  const markers = markersOf(objects)
  KroChartMarkerUtils.sortMarkers(markers)
  for (const marker of markers) layer.addChild(marker)
  return objects
}

function markersOf(objects: KroChartObjPeer[]): KroMarker[] {
  return objects.map(object => object.getDisplayables()[0] as KroMarker)
}

function createMarkers(chart: KroChartImpl, axes: ChartAxes, seriesIndex: number): KroChartObjPeer[] {
  const context = chart.getContext()
  const isSelectable = chart.isSelectionSupported()
  const answersPointer = isSelectable || KroChartTooltipUtils.hasDatatips(chart)

  const newMarker = (groupIndex: number, { x, y, w, h }: KroRectangle): KroMarker => {
    const shape = KroChartStyleUtils.getMarkerShape(chart, seriesIndex, groupIndex)
    const color = KroChartStyleUtils.getMarkerColor(chart, seriesIndex, groupIndex)
    const borderColor = KroChartStyleUtils.getBorderColor(chart, seriesIndex, groupIndex)
    const marker = new KroMarker(context, KroMarker.convertShapeString(shape), x, y, w, h)
    marker.setDataColor(color)
    marker.setFill(
      chart._paints.get(`${shape} ${color}`, () =>
        KroChartSeriesEffectUtils.getMarkerFill(chart, seriesIndex, groupIndex),
      ),
    )
    if (borderColor) {
      marker.setStroke(chart._paints.get(`border ${borderColor}`, () => new KroSolidStroke(borderColor)))
    }
    return marker
  }

  const newUnseenMarker = (groupIndex: number, { x, y, w, h }: KroRectangle): KroMarker => {
    const Marker = isSelectable ? KroSelectableLineMarker : KroMarker
    const marker = new Marker(context, KroMarker.SQUARE, x, y, w, h)
    marker.setDataColor(KroChartStyleUtils.getColor(chart, seriesIndex, groupIndex))
    marker.setFill(UNSEEN_FILL)
    return marker
  }

  return layoutMarkers(chart, axes, seriesIndex, !answersPointer).map(({ groupIndex, box, isDisplayed }) => {
    const { x, y, w, h } = box
    const marker = isDisplayed ? newMarker(groupIndex, box) : newUnseenMarker(groupIndex, box)
    if (isSelectable) marker.setCursor(KroSelectionEffectUtils.getSelectingCursor())
    return KroChartObjPeer.associate(marker, chart, seriesIndex, groupIndex, [x, y, x + w, y + h])
  })
}
