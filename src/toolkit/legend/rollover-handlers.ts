import { KroCategoryRolloverEvent, type KroEventManager, KroObj, type LogicalObject } from '#toolkit'
import type { KroLegend } from './legend.ts'

/** Called when the pointer enters or leaves an object. */
export class KroSeriesRolloverHandler extends KroObj {
  processMouseOver(obj: LogicalObject | undefined): void {
    this.ProcessEvent(obj, true)
  }

  processMouseOut(obj: LogicalObject | undefined): void {
    this.ProcessEvent(obj, false)
  }

  ProcessEvent(_obj: LogicalObject | undefined, _isOver: boolean): void {}
}
KroObj.createSubclass(KroSeriesRolloverHandler, KroObj, 'KroSeriesRolloverHandler')

/** A chart that may have a series in focus. While it has one, hovering dims nothing. */
interface FocusedChart {
  _currentSeriesCategory?: unknown
}

/** Fires an event when the pointer enters or leaves a series. */
export class KroChartSeriesRolloverHandler extends KroSeriesRolloverHandler {
  /** Undefined for a legend without a chart. */
  declare _chart: FocusedChart | undefined
  declare EventHandler: KroEventManager
  declare _rolloverHandled: boolean

  constructor(chart?: FocusedChart, eventHandler?: KroEventManager) {
    super()
    if (new.target === KroChartSeriesRolloverHandler) this.Init(chart, eventHandler!)
  }

  Init(chart: FocusedChart | undefined, eventHandler: KroEventManager, ..._args: any[]): void {
    this._chart = chart
    this.EventHandler = eventHandler
    this._rolloverHandled = false
  }

  override ProcessEvent(obj: LogicalObject | undefined, isOver: boolean): void {
    const [category] = obj?.getCategories?.() ?? []
    this._rolloverHandled = category != null && this._chart?._currentSeriesCategory == null
    if (!this._rolloverHandled) return
    const type = isOver ? KroCategoryRolloverEvent.TYPE_OVER : KroCategoryRolloverEvent.TYPE_OUT
    this.EventHandler.FireEvent(new KroCategoryRolloverEvent(type, category), this.getRolloverContainer())
  }

  /** Whether the last call fired an event. */
  isRolloverHandled(): boolean {
    return this._rolloverHandled
  }

  /** Returns the source of the events. */
  getRolloverContainer(): unknown {
    return this._chart
  }
}
KroObj.createSubclass(
  KroChartSeriesRolloverHandler,
  KroSeriesRolloverHandler,
  'KroChartSeriesRolloverHandler',
)

export class KroLegendSeriesRolloverHandler extends KroChartSeriesRolloverHandler {
  declare _legend: KroLegend

  constructor(chart?: FocusedChart, eventHandler?: KroEventManager, legend?: KroLegend) {
    super()
    if (new.target === KroLegendSeriesRolloverHandler) this.Init(chart, eventHandler!, legend)
  }

  override Init(chart: FocusedChart | undefined, eventHandler: KroEventManager, legend?: any): void {
    super.Init(chart, eventHandler)
    this._legend = legend
  }

  override getRolloverContainer(): KroLegend {
    return this._legend
  }
}
KroObj.createSubclass(
  KroLegendSeriesRolloverHandler,
  KroChartSeriesRolloverHandler,
  'KroLegendSeriesRolloverHandler',
)
