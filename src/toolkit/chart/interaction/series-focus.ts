import type { KroLegend } from '#legend'
import {
  KroCategoryRolloverEvent,
  KroCategoryRolloverHandler,
  type KroDisplayable,
  KroObj,
  KroPoint,
  KroRectangle,
  type LogicalObject,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { Id } from '../data/chart-data.ts'

/**
 * Highlights the series that the user has chosen and dims the others, in the chart and in its legend. A click or tap on
 * another series moves the focus there, and one outside the plot area and the legend ends it. Only charts with a data
 * cursor use it; the cursor then follows the focused series alone.
 */
export class KroChartSeriesFocusHandler extends KroObj {
  declare _Chart: KroChartImpl
  declare _legend: KroLegend

  constructor(chart: KroChartImpl, legend: KroLegend) {
    super()
    this._Chart = chart
    this._legend = legend
  }

  /** Takes a position in stage coordinates. */
  processSeriesFocus(pos: KroPoint | undefined, obj: LogicalObject | undefined): void {
    const chart = this._Chart
    const category = obj?.getCategories?.()[0] as Id | undefined
    if (category !== undefined && chart.getEventManager().DataCursorHandler) this._focus(category)
    else if (pos && chart._currentSeriesCategory !== undefined && this._isOutside(pos)) this._focus(undefined)
  }

  _focus(category: Id | undefined): void {
    const former = this._Chart._currentSeriesCategory
    if (category === former) return
    KroChartSeriesFocusHandler.HighlightSeries(this._Chart, this._legend, former, category)
    this._Chart._currentSeriesCategory = category
  }

  _isOutside(pos: KroPoint): boolean {
    return ![this._legend, this._Chart._drawing?.plot?.background].some(part => part && contains(part, pos))
  }

  /** Removes the highlight from the former series, if any, and highlights the next one. */
  static HighlightSeries(chart: KroChartImpl, legend: KroLegend, former?: Id, next?: Id): void {
    const send = (type: string, category: Id | undefined) => {
      if (category === undefined) return
      const event = new KroCategoryRolloverEvent(type, category)
      for (const objects of [chart.getObjects(), legend.__getObjects()]) {
        KroCategoryRolloverHandler.processEvent(event, objects)
      }
    }
    send(KroCategoryRolloverEvent.TYPE_OUT, former)
    send(KroCategoryRolloverEvent.TYPE_OVER, next)
  }
}
KroObj.createSubclass(KroChartSeriesFocusHandler, KroObj, 'KroChartSeriesFocusHandler')

function contains(part: KroDisplayable, pos: KroPoint): boolean {
  const box = part.getDimensions()
  if (!box) return false
  const corner = part.localToStage(new KroPoint(box.x, box.y))
  return new KroRectangle(corner.x, corner.y, box.w, box.h).containsPoint(pos.x, pos.y)
}
