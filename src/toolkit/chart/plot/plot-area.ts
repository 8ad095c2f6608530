import {
  KroClipPath,
  KroContainer,
  type KroLine,
  KroObj,
  KroRectangle,
  KroSelectableLineMarker,
  KroSelectablePolygon,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import type { ChartAxes, Plot } from '../drawing.ts'
import { KroChartDataItem, type KroChartObjPeer } from '../interaction/logical-objects.ts'
import type { KroChartAxis } from '../layout/chart-axis.ts'
import { renderBackground } from './background.ts'
import { renderBars } from './bars.ts'
import { renderAreas, renderLines } from './lines-and-areas.ts'
import { renderPoints } from './markers.ts'
import { KroRefObjRenderer } from './reference-objects.ts'
import { ShapeOrder } from './shape-order.ts'

/** Draws the area between the axes. */
export const KroPlotAreaRenderer = {
  render(chart: KroChartImpl, container: KroContainer, axes: ChartAxes, space: KroRectangle): Plot {
    chart._paints.startDrawing()
    const area = new KroContainer(chart.getContext())
    area.setTranslateX(space.x)
    area.setTranslateY(space.y)
    container.addChild(area)
    const bounds = new KroRectangle(0, 0, space.w, space.h)

    const { backgroundColor } = chart.getOptions().plotArea
    const background = renderBackground(chart, area, bounds, backgroundColor)
    KroRefObjRenderer.renderBackgroundObjects(chart, area, axes, bounds)
    const objects = renderData(chart, area, axes, bounds)
    // When bars have the same time, the shorter ones stay in front, whatever is selected.
    if (!KroChartDataUtils.hasMixedFrequency(chart)) keepOrder(objects)
    KroRefObjRenderer.renderForegroundObjects(chart, area, axes, bounds)
    selectInitially(chart, objects)
    return { area, background, objects }
  },
}
KroObj.createSubclass(KroPlotAreaRenderer, KroObj, 'KroPlotAreaRenderer')

/** Draws the series, one type after the other. The grid is above the areas, and below everything else. */
function renderData(
  chart: KroChartImpl,
  container: KroContainer,
  axes: ChartAxes,
  bounds: KroRectangle,
): KroChartObjPeer[] {
  const newClippedGroup = clippedGroups(chart, container, bounds)
  const areas = renderAreas(chart, container, axes, newClippedGroup)
  renderGridLines(chart, container, axes, bounds)
  const bars = renderBars(chart, container, axes)
  const lines = renderLines(chart, container, axes, newClippedGroup)
  const points = renderPoints(chart, container, axes, newClippedGroup)
  return [...areas, ...bars, ...lines, ...points]
}

function keepOrder(objects: KroChartObjPeer[]): void {
  const order = new ShapeOrder()
  for (const shape of objects.flatMap(object => object.getDisplayables())) {
    if (shape instanceof KroSelectablePolygon || shape instanceof KroSelectableLineMarker) {
      shape.setZOrderManager(order)
    }
  }
}

let drawingCount = 0

/**
 * Returns a function that creates groups clipped to the bounds. Each drawing has its own clip path, as its size may
 * differ. Spark charts are not clipped: their data never leave the axes, and clipping would make the line thinner at
 * the edge.
 */
function clippedGroups(chart: KroChartImpl, container: KroContainer, { x, y, w, h }: KroRectangle) {
  if (KroChartTypeUtils.isSpark(chart)) return () => container
  const clipPath = new KroClipPath(`${chart.getId()}_plot${++drawingCount}`)
  clipPath.addRect(x, y, w, h)
  return (): KroContainer => {
    const group = new KroContainer(chart.getContext())
    group.setClipPath(clipPath)
    container.addChild(group)
    return group
  }
}

function renderGridLines(
  chart: KroChartImpl,
  container: KroContainer,
  { x, y, y2 }: ChartAxes,
  bounds: KroRectangle,
): void {
  const context = chart.getContext()
  const axes = [x, y, y2].filter(axis => !!axis)
  for (const axis of axes) {
    for (const line of axis.getGridLines(context)) {
      container.addChild(line)
      stretchGridLine(axis, line, bounds)
    }
  }
  for (const axis of axes) {
    const line = axis.getAxisLine(context)
    if (!line) continue
    container.addChild(line)
    placeAxisLine(axis, line, bounds)
  }
}

function stretchGridLine(axis: KroChartAxis, line: KroLine, { x, y, w, h }: KroRectangle): void {
  if (axis.getPosition() === 'top' || axis.getPosition() === 'bottom') {
    line.setY1(y)
    line.setY2(y + h)
  } else {
    line.setX1(x)
    line.setX2(x + w)
  }
}

/** Places the line along the edge of the plot area that has the axis, wherever the value 0 is. */
function placeAxisLine(axis: KroChartAxis, line: KroLine, { x, y, w, h }: KroRectangle): void {
  const position = axis.getPosition()
  line.setX1(position === 'right' ? x + w : x)
  line.setX2(position === 'left' ? x : x + w)
  line.setY1(position === 'bottom' ? y + h : y)
  line.setY2(position === 'top' ? y : y + h)
}

/** Selects the items that are named in the data. */
function selectInitially(chart: KroChartImpl, objects: KroChartObjPeer[]): void {
  const selected = KroChartDataUtils.getInitialSelection(chart, objects)
  const ids = selected?.map(({ id, series, group }) => new KroChartDataItem(id, series!, group!))
  chart.getSelectionHandler()?.processInitialSelections(ids, objects)
}
