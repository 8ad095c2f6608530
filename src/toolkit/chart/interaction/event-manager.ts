import type { KroSeriesRolloverHandler, LegendFocusHandler } from '#legend'
import {
  KroActionEvent,
  type KroComponentTouchEvent,
  type KroDisplayable,
  KroEventManager,
  type KroMouseEvent,
  KroObj,
  type LogicalObject,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { KroChartObjPeer } from './logical-objects.ts'

interface DataCursorHandler {
  processMove(pageX: number, pageY: number, target?: KroDisplayable, obj?: LogicalObject): unknown
  processEnd(): void
  isDataCursorShown(): boolean
}

/** Forwards input to the handlers that a component with series may have: rollover, data cursor and series focus. */
export class KroGraphEventHandler extends KroEventManager {
  declare SeriesRolloverHandler: KroSeriesRolloverHandler | undefined
  declare DataCursorHandler: DataCursorHandler | undefined
  declare SeriesFocusHandler: LegendFocusHandler | undefined

  setSeriesRolloverHandler(handler: KroSeriesRolloverHandler | undefined): void {
    this.SeriesRolloverHandler = handler
  }

  setDataCursorHandler(handler: DataCursorHandler | undefined): void {
    this.DataCursorHandler = handler
  }

  setSeriesFocusHandler(handler: LegendFocusHandler | undefined): void {
    this.SeriesFocusHandler = handler
  }

  override HandleTouchHoverStartInternal(event: KroComponentTouchEvent): void {
    this._followTouch(event)
  }

  override HandleTouchHoverMoveInternal(event: KroComponentTouchEvent): void {
    this._followTouch(event)
  }

  /** Moves the data cursor. While it is visible, the touch shows no tooltip. */
  _followTouch({ targetObj, touch }: KroComponentTouchEvent): void {
    const obj = this.GetLogicalObject(targetObj)
    this.DataCursorHandler?.processMove(touch.pageX, touch.pageY, targetObj, obj)
    const isShowable = this.IsTooltipShowable(obj, this._context.getPointerPosition(touch))
    this.TouchManager?.setTooltipEnabled(touch.identifier, isShowable)
  }

  override HandleTouchHoverEndInternal(_event: KroComponentTouchEvent): void {
    this.DataCursorHandler?.processEnd()
  }

  override HandleTouchHoverOverInternal(event: KroComponentTouchEvent): void {
    this.SeriesRolloverHandler?.processMouseOver(this.GetLogicalObject(event.targetObj))
  }

  override HandleTouchHoverOutInternal(event: KroComponentTouchEvent): void {
    this.SeriesRolloverHandler?.processMouseOut(this.GetLogicalObject(event.targetObj))
  }

  /** Returns false, so that the tap selects too. */
  override HandleTouchClickInternal({ targetObj, touch }: KroComponentTouchEvent): boolean {
    this.SeriesFocusHandler?.processSeriesFocus(
      this._context.getPointerPosition(touch),
      this.GetLogicalObject(targetObj),
    )
    return false
  }
}
KroObj.createSubclass(KroGraphEventHandler, KroEventManager, 'KroGraphEventHandler')

export class KroChartEventManager extends KroGraphEventHandler {
  declare _chart: KroChartImpl
  declare _entered: LogicalObject | undefined

  constructor(chart: KroChartImpl) {
    super()
    this.Init(chart.getContext(), chart.processEvent, chart)
    this._chart = chart
  }

  /** Moves the data cursor wherever the pointer is, not only over data. */
  override OnMouseMove(event: KroMouseEvent): void {
    super.OnMouseMove(event)
    this.DataCursorHandler?.processMove(event.pageX, event.pageY, event.target)
  }

  /** Ignores repeated events: the browser fires another one when the hovered shape has moved to the front. */
  override OnMouseOver(event: KroMouseEvent): void {
    super.OnMouseOver(event)
    const obj = this.GetLogicalObject(event.target)
    if (obj === this._entered) return
    this._leaveEntered()
    this._entered = obj
    if (obj) this.SeriesRolloverHandler?.processMouseOver(obj)
  }

  override OnMouseOut(event: KroMouseEvent): void {
    super.OnMouseOut(event)
    this._leaveEntered()
  }

  override OnMouseLeave(): void {
    super.OnMouseLeave()
    this._leaveEntered()
  }

  /** Ends the rollover of the last entered object, even if its shape was removed from under the pointer. */
  _leaveEntered(): void {
    if (this._entered) this.SeriesRolloverHandler?.processMouseOut(this._entered)
    this._entered = undefined
  }

  override OnClickInternal(event: KroMouseEvent): void {
    const obj = this.GetLogicalObject(event.target)
    this.SeriesFocusHandler?.processSeriesFocus(this._context.getPointerPosition(event), obj)
    this._fireAction(obj)
  }

  /** A removed shape that is no data item may have been in the legend. A press on that would clear the selection here. */
  override _findPresent(gone: KroDisplayable): KroDisplayable | undefined {
    return this.GetLogicalObject(gone) && gone
  }

  /** If new data have replaced the legend under a tap, the tap goes to the new one. */
  override _onTap(event: KroComponentTouchEvent): void {
    const { targetObj } = event
    if (!targetObj?._isGone() || this.GetLogicalObject(targetObj)) super._onTap(event)
    else this._tapLegend(targetObj, event)
  }

  _tapLegend(gone: KroDisplayable, event: KroComponentTouchEvent): void {
    const { legend } = this._chart
    const [former] = gone.getPathToStage().flatMap(shape => shape._logicalObjects ?? [])
    const [category] = former?.logicalObject.getCategories?.() ?? []
    const item = legend?.__getObjects().find(obj => obj.getData().id === category)
    if (!item) return
    event.targetObj = item.getDisplayables()[0]
    legend!.__getEventManager().HandleTouchClickInternal(event)
  }

  override HandleTouchClickInternal(event: KroComponentTouchEvent): boolean {
    const isHandled = super.HandleTouchClickInternal(event)
    this._fireAction(this.GetLogicalObject(event.targetObj))
    return isHandled
  }

  /** The data cursor already shows the text of the tooltip. */
  override IsTooltipShowableInternal(): boolean {
    return !this.DataCursorHandler?.isDataCursorShown()
  }

  _fireAction(obj: LogicalObject | undefined): void {
    const action = (obj as Partial<KroChartObjPeer> | undefined)?.getAction?.()
    if (action) this.FireEvent(new KroActionEvent(KroActionEvent.SUBTYPE_ACTION, action, obj!.getId?.()))
  }
}
KroObj.createSubclass(KroChartEventManager, KroGraphEventHandler, 'KroChartEventManager')
