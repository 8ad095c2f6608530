import { KroClipPath, KroContainer, type KroLine, KroObj, type KroRectangle } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import { KroChartDataItem } from '../interaction/logical-objects.ts'
import type { KroChartAxis } from '../layout/chart-axis.ts'
import { renderBackground } from './background.ts'
import { renderBars } from './bars.ts'
import { renderAreas, renderLines } from './lines-and-areas.ts'
import { renderDataMarkers } from './markers.ts'
import { KroRefObjRenderer } from './reference-objects.ts'

/** Draws what lies between the axes. The bounds begin at 0, 0. */
export const KroPlotAreaRenderer = {
  render(chart: KroChartImpl, container: KroContainer, bounds: KroRectangle): void {
    chart._paints.startDrawing()
    chart._currentMarkers = []
    chart._currentAreas = []
    const type = chart.getType()
    const newClippedGroup = clippedGroups(chart, container, bounds)

    const { backgroundColor } = chart.getOptions().plotArea
    chart._plotRect = renderBackground(chart, container, bounds, backgroundColor)
    KroRefObjRenderer.renderBackgroundObjects(chart, container, bounds)
    if (type === 'area' || type === 'combo') renderAreas(chart, container, newClippedGroup)
    renderGridLines(chart, container, bounds)
    if (type === 'bar' || type === 'horizontalBar' || type === 'combo') renderBars(chart, container)
    if (type === 'line' || type === 'combo') renderLines(chart, container, newClippedGroup)
    if (type === 'scatter') renderDataMarkers(chart, container)
    if (type === 'bubble') renderDataMarkers(chart, newClippedGroup())
    KroRefObjRenderer.renderForegroundObjects(chart, container, bounds)
    setInitialSelection(chart)
  },
}
KroObj.createSubclass(KroPlotAreaRenderer, KroObj, 'KroPlotAreaRenderer')

let drawingCount = 0

/**
 * Makes groups that are cut at the bounds. Another drawing of the chart has another size, and a clip path of its own. The
 * axes of a spark chart hold all data, and its line is as wide at their ends as elsewhere.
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

function renderGridLines(chart: KroChartImpl, container: KroContainer, bounds: KroRectangle): void {
  const context = chart.getContext()
  const axes = [chart.xAxis, chart.yAxis, chart.y2Axis].filter(axis => !!axis)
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

/** Along the edge of the plot area where the axis stands, wherever the value 0 lies. */
function placeAxisLine(axis: KroChartAxis, line: KroLine, { x, y, w, h }: KroRectangle): void {
  const position = axis.getPosition()
  line.setX1(position === 'right' ? x + w : x)
  line.setX2(position === 'left' ? x : x + w)
  line.setY1(position === 'bottom' ? y + h : y)
  line.setY2(position === 'top' ? y : y + h)
}

/** Selects what the data name. */
function setInitialSelection(chart: KroChartImpl): void {
  const selected = KroChartDataUtils.getInitialSelection(chart)
  const ids = selected?.map(({ id, series, group }) => new KroChartDataItem(id, series!, group!))
  chart.getSelectionHandler()?.processInitialSelections(ids, chart.getObjects())
}
