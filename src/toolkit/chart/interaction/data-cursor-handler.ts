import {
  KroContainer,
  type KroDisplayable,
  KroGeomUtils,
  KroMarker,
  KroObj,
  KroPoint,
  KroPolygonUtils,
  KroRectangle,
  KroSolidFill,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import { type Bar, layoutBars } from '../plot/bars.ts'
import { KroChartTooltipUtils } from '../text/tooltip-utils.ts'
import { getClosestMatch, type Match, type Neighbours } from './closest-item.ts'
import { KroDataCursor, KroDataCursorHorizontal, KroDataCursorVertical } from './data-cursor.ts'
import type { KroChartObjPeer } from './logical-objects.ts'

/**
 * Follows the pointer over the plot area of one drawing with a data cursor, and puts a dot on the nearest data item. Both
 * lie above the drawing, in its container.
 */
export class KroChartDCEH extends KroObj {
  declare _chart: KroChartImpl
  declare _dataCursor: KroDataCursor
  declare _dot: KroContainer
  /** Has the colour of the data item. */
  declare _dotCenter: KroMarker
  declare _isShown: boolean
  declare _matches: Match[] | undefined

  constructor(chart: KroChartImpl, container: KroContainer) {
    super()
    const context = chart.getContext()
    const Cursor = KroChartTypeUtils.isHorizontal(chart) ? KroDataCursorHorizontal : KroDataCursorVertical
    this._chart = chart
    this._dataCursor = new Cursor(context)
    this._dataCursor.setBehavior(getBehavior(chart))
    this._dataCursor.setDataCursorBounds(new KroRectangle(0, 0, chart.Width, chart.Height))
    this._dot = new KroContainer(context, 'dotContainer')
    this._dot.setMouseEnabled(false)
    addCircle(this._dot, 16, 'black')
    addCircle(this._dot, 12, 'white')
    this._dotCenter = addCircle(this._dot, 8)
    container.addChild(this._dataCursor)
    container.addChild(this._dot)
    this.processEnd()
  }

  /** The position is one of the page. */
  processMove(pageX: number, pageY: number, target?: KroDisplayable): void {
    const position = this._chart.getContext().getRelativePosition(pageX, pageY)
    const point = position && this._chart.stageToLocal(position)
    const plotRect = this._getPlotRect()
    const isInside = target && point && plotRect.containsPoint(point.x, point.y)
    const match = isInside && this._findMatch(target, point, plotRect)
    if (match) this._show(match, point, plotRect)
    else this.processEnd()
  }

  processEnd(): void {
    this._isShown = false
    this._dataCursor.setVisible(false)
    this._dot.setVisible(false)
  }

  isDataCursorShown(): boolean {
    return this._isShown
  }

  /** In the space of the chart, like all that follows. */
  _getPlotRect(): KroRectangle {
    const { _plotArea: plotArea, _plotRect: background } = this._chart
    const [x, y] = [plotArea!.getTranslateX(), plotArea!.getTranslateY()]
    return new KroRectangle(x, y, background!.getWidth(), background!.getHeight())
  }

  _findMatch(target: KroDisplayable, point: KroPoint, plotRect: KroRectangle): Match | undefined {
    const seriesIndex = this._getOnlySeries(target)
    const matches = this._getMatches(plotRect).filter(({ sidx }) => seriesIndex < 0 || sidx === seriesIndex)
    return getClosestMatch(
      matches,
      point,
      KroChartTypeUtils.isHorizontal(this._chart),
      neighboursIn(this._chart),
    )
  }

  /** The series in focus, or that of the area under the pointer; negative when all count. */
  _getOnlySeries(target: KroDisplayable): number {
    const focused = this._chart._currentSeriesCategory
    const index = focused == null ? -1 : KroChartDataUtils.getSeriesIndex(this._chart, focused)
    if (index >= 0) return index
    const isArea = this._chart._currentAreas.some(area => area === target)
    return isArea ? this._getPeer(target).getSeriesIndex() : -1
  }

  /** Worked out once: the items of a drawing stay where they are, whatever an animation shows. */
  _getMatches(plotRect: KroRectangle): Match[] {
    if (this._matches) return this._matches
    const bars = layoutBars(this._chart).values()
    this._matches = this._chart._currentMarkers.flat().map(obj => {
      const { x, y, w, h } = obj instanceof KroMarker ? boxOf(obj) : boxOfBar(bars.next().value!)
      const peer = this._getPeer(obj)
      const matchRegion = new KroRectangle(plotRect.x + x, plotRect.y + y, w, h)
      return { obj, matchRegion, sidx: peer.getSeriesIndex(), gidx: peer.getGroupIndex() }
    })
    return this._matches
  }

  _getPeer(shape: KroDisplayable): KroChartObjPeer {
    return this._chart.getEventManager().GetLogicalObject(shape) as unknown as KroChartObjPeer
  }

  _show({ obj, matchRegion, sidx, gidx }: Match, point: KroPoint, plotRect: KroRectangle): void {
    const cursor = this._dataCursor
    const item = matchRegion.getCenter()
    const isHorizontal = cursor instanceof KroDataCursorHorizontal
    const text = KroChartTooltipUtils.getDatatip(obj, this._chart, sidx, gidx)
    const color = KroChartTooltipUtils.getDatatipColor(this._chart, sidx, gidx)

    cursor.setBounds(plotRect)
    cursor.setCurrentPoint(
      cursor.getBehavior() === KroDataCursor.BEHAVIOR_SNAP ? within(plotRect, item) : point,
    )
    cursor.setText(text ?? '')
    cursor.setBorderColor(color)
    cursor.Render()
    cursor.setVisible(!!text)

    this._dotCenter.setFill(new KroSolidFill(color, 1))
    this._dot.setTranslateX(item.x)
    this._dot.setTranslateY(item.y)
    const line = cursor.getCursorLineBounds()
    // The dot stays off the box.
    const isFree = isHorizontal ? item.x + DOT_RADIUS <= line.x + line.w : item.y - DOT_RADIUS >= line.y
    const center = new KroRectangle(item.x - 4, item.y - 4, 8, 8)
    this._dot.setVisible(isFree && KroGeomUtils.intersects(center, plotRect))
    this._isShown = true
  }
}
KroObj.createSubclass(KroChartDCEH, KroObj, 'KroChartDCEH')

const DOT_RADIUS = 8

function addCircle(container: KroContainer, size: number, color?: string): KroMarker {
  const circle = new KroMarker(container.getContext(), KroMarker.CIRCLE, -size / 2, -size / 2, size, size)
  if (color) circle.setFill(new KroSolidFill(color, 1))
  container.addChild(circle)
  return circle
}

/** Lines and areas are followed smoothly, other items one by one. */
function getBehavior(chart: KroChartImpl): string {
  const behavior = chart.getOptions().chart.dataCursorBehavior
  if (behavior === 'snap') return KroDataCursor.BEHAVIOR_SNAP
  if (behavior === 'smooth' || KroChartTypeUtils.isLine(chart) || KroChartTypeUtils.isArea(chart)) {
    return KroDataCursor.BEHAVIOR_SMOOTH
  }
  return KroDataCursor.BEHAVIOR_SNAP
}

function neighboursIn(chart: KroChartImpl): Neighbours {
  if (KroChartTypeUtils.isLine(chart) || KroChartTypeUtils.isArea(chart)) return 'group'
  return KroChartTypeUtils.isScatter(chart) || KroChartTypeUtils.isBubble(chart) ? 'none' : 'span'
}

function boxOf(marker: KroMarker): KroRectangle {
  return new KroRectangle(marker.getX(), marker.getY(), marker.getWidth(), marker.getHeight())
}

function boxOfBar({ points }: Bar): KroRectangle {
  return KroPolygonUtils.getDimensions(points)
}

function within({ x, y, w, h }: KroRectangle, point: KroPoint): KroPoint {
  return new KroPoint(Math.min(Math.max(point.x, x), x + w), Math.min(Math.max(point.y, y), y + h))
}
