import {
  KroContainer,
  type KroDisplayable,
  KroGeomUtils,
  KroMarker,
  KroObj,
  KroPoint,
  KroPolygon,
  KroRectangle,
  KroSolidFill,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { Id } from '../data/chart-data.ts'
import { KroChartDataUtils } from '../data/data-utils.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import type { Plot } from '../drawing.ts'
import { KroChartTooltipUtils } from '../text/tooltip-utils.ts'
import { getClosestMatch, type Match, type Neighbours } from './closest-item.ts'
import { KroDataCursor, KroDataCursorHorizontal, KroDataCursorVertical } from './data-cursor.ts'

/**
 * Moves a data cursor with the pointer over the plot area of one drawing, and marks the nearest data item with a dot.
 * Both are on top of the drawing, in its container.
 */
export class KroChartDCEH extends KroObj {
  declare _chart: KroChartImpl
  declare _plot: Plot
  declare _dataCursor: KroDataCursor
  declare _dot: KroContainer
  /** Has the colour of the data item. */
  declare _dotCenter: KroMarker
  declare _matches: Match[] | undefined
  /** What the cursor follows. Undefined while it is hidden. */
  declare _followed: Followed | undefined

  constructor(chart: KroChartImpl, container: KroContainer, plot: Plot) {
    super()
    const context = chart.getContext()
    const Cursor = KroChartTypeUtils.isHorizontal(chart) ? KroDataCursorHorizontal : KroDataCursorVertical
    this._chart = chart
    this._plot = plot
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

  /** Takes a position in page coordinates. */
  processMove(pageX: number, pageY: number, target?: KroDisplayable): void {
    const position = this._chart.getContext().getRelativePosition(pageX, pageY)
    const point = position && this._chart.stageToLocal(position)
    if (target && point) this._follow({ point, series: this._getOnlySeries(target) })
    else this.processEnd()
  }

  processEnd(): void {
    this._followed = undefined
    this._dataCursor.setVisible(false)
    this._dot.setVisible(false)
  }

  isDataCursorShown(): boolean {
    return !!this._followed
  }

  /** Takes over from the handler of the previous drawing, as new data may arrive while a finger rests on the chart. */
  continueFrom(former: KroChartDCEH): void {
    if (former._followed) this._follow(former._followed)
  }

  _follow(followed: Followed): void {
    const { point, series } = followed
    const plotRect = this._getPlotRect()
    const isInside = plotRect.containsPoint(point.x, point.y)
    const match = isInside && this._findMatch(point, plotRect, series)
    if (!match) {
      this.processEnd()
      return
    }
    this._followed = followed
    this._show(match, point, plotRect)
  }

  /** Returns the plot area in chart coordinates, which the methods below use too. */
  _getPlotRect(): KroRectangle {
    const { area, background } = this._plot
    const [x, y] = [area.getTranslateX(), area.getTranslateY()]
    return new KroRectangle(x, y, background!.getWidth(), background!.getHeight())
  }

  _findMatch(point: KroPoint, plotRect: KroRectangle, series: Id | undefined): Match | undefined {
    const seriesIndex = series === undefined ? -1 : KroChartDataUtils.getSeriesIndex(this._chart, series)
    this._matches ??= findMatches(this._plot, plotRect)
    return getClosestMatch(
      this._matches.filter(({ sidx }) => seriesIndex < 0 || sidx === seriesIndex),
      point,
      KroChartTypeUtils.isHorizontal(this._chart),
      neighboursIn(this._chart),
    )
  }

  /** Returns the focused series or else that of the area under the pointer. Undefined means that all series count. */
  _getOnlySeries(target: KroDisplayable): Id | undefined {
    const focused = this._chart._currentSeriesCategory
    if (focused !== undefined && KroChartDataUtils.getSeriesIndex(this._chart, focused) >= 0) return focused
    const object = this._plot.objects.find(({ _displayables: [shape] }) => shape === target)
    const isArea = target instanceof KroPolygon && !object?.getBox()
    return isArea ? (object?.getSeries() ?? undefined) : undefined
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
    // The dot must not overlap the text box.
    const isFree = isHorizontal ? item.x + DOT_RADIUS <= line.x + line.w : item.y - DOT_RADIUS >= line.y
    const center = new KroRectangle(item.x - 4, item.y - 4, 8, 8)
    this._dot.setVisible(isFree && KroGeomUtils.intersects(center, plotRect))
  }
}
KroObj.createSubclass(KroChartDCEH, KroObj, 'KroChartDCEH')

const DOT_RADIUS = 8

interface Followed {
  point: KroPoint
  /** Only items of this series can match. Undefined means that all can. */
  series: Id | undefined
}

function findMatches({ objects }: Plot, { x, y }: KroRectangle): Match[] {
  return objects.flatMap(object => {
    const box = object.getBox()
    if (!box) return []
    const matchRegion = new KroRectangle(x + box.x, y + box.y, box.w, box.h)
    const [sidx, gidx] = [object.getSeriesIndex(), object.getGroupIndex()]
    return [{ obj: object.getDisplayables()[0]!, matchRegion, sidx, gidx }]
  })
}

function addCircle(container: KroContainer, size: number, color?: string): KroMarker {
  const circle = new KroMarker(container.getContext(), KroMarker.CIRCLE, -size / 2, -size / 2, size, size)
  if (color) circle.setFill(new KroSolidFill(color, 1))
  container.addChild(circle)
  return circle
}

/** By default, the cursor moves smoothly along lines and areas, and snaps to the items of other charts. */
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

function within({ x, y, w, h }: KroRectangle, point: KroPoint): KroPoint {
  return new KroPoint(Math.min(Math.max(point.x, x), x + w), Math.min(Math.max(point.y, y), y + h))
}
