import {
  type KroComponentTouchEvent,
  KroEventManager,
  KroHideShowCategoryEvent,
  KroMarker,
  type KroMouseEvent,
  KroObj,
  type KroPoint,
  type KroTouchEvent,
  type LogicalObject,
} from '#toolkit'
import type { KroLegend } from './legend.ts'
import { KroLegendObjPeer } from './legend-object.ts'
import type { KroChartSeriesRolloverHandler } from './rollover-handlers.ts'

/** Keeps one series of a chart in focus. Positions are in stage coordinates. */
export interface LegendFocusHandler {
  processSeriesFocus(position: KroPoint | undefined, obj: LogicalObject | undefined): void
}

/**
 * Hides and shows a category when its item is clicked or tapped, and fires events when the pointer enters or leaves it.
 */
export class KroLegendEventManager extends KroEventManager {
  declare _legend: KroLegend
  declare SeriesFocusHandler: LegendFocusHandler | undefined
  declare SeriesRolloverHandler: KroChartSeriesRolloverHandler | undefined

  constructor(legend?: KroLegend) {
    super()
    if (new.target !== KroLegendEventManager) return
    this.Init(legend!.getContext(), legend!.processEvent, legend)
    this._legend = legend!
  }

  setSeriesFocusHandler(handler: LegendFocusHandler | undefined): void {
    this.SeriesFocusHandler = handler
  }

  setSeriesRolloverHandler(handler: KroChartSeriesRolloverHandler | undefined): void {
    this.SeriesRolloverHandler = handler
  }

  override OnClick(event: KroMouseEvent): void {
    super.OnClick(event)
    const obj = this.GetLogicalObject(event.target)
    if (!obj) return
    this.SeriesFocusHandler?.processSeriesFocus(this._context.getPointerPosition(event), obj)
    if (this._handleHideShow(obj)) event.stopPropagation()
  }

  /** A tap that hides or shows a category does nothing else, neither here nor in the surrounding chart. */
  override HandleTouchClickInternal({ targetObj, touch }: KroComponentTouchEvent): boolean {
    const obj = this.GetLogicalObject(targetObj)
    if (!obj) return false
    if (this._handleHideShow(obj)) return true
    const position = this._context.getPointerPosition(touch)
    this.SeriesFocusHandler?.processSeriesFocus(position, obj)
    return false
  }

  /**
   * Keeps the browser from turning a tap that hides a category into a click, which could follow a link around the
   * chart. This has to happen here, as the toolkit recognizes the tap only after this event.
   */
  override OnTouchEndBubble(event: KroTouchEvent): void {
    const isTap = event.changedTouches.some(
      ({ identifier }) => this.TouchManager?.getTouchInfo(identifier)?.fireClick,
    )
    if (isTap && this._canHide(this.GetLogicalObject(event.target))) event.preventDefault()
    super.OnTouchEndBubble(event)
  }

  override OnMouseOver(event: KroMouseEvent): void {
    super.OnMouseOver(event)
    const obj = this.GetLogicalObject(event.target)
    if (!obj) return
    this.SeriesRolloverHandler?.processMouseOver(obj)
    if (this.SeriesRolloverHandler?.isRolloverHandled()) event.stopPropagation()
  }

  override OnMouseOut(event: KroMouseEvent): void {
    super.OnMouseOut(event)
    const obj = this.GetLogicalObject(event.target)
    if (!obj) return
    this.SeriesRolloverHandler?.processMouseOut(obj)
    if (this.SeriesRolloverHandler?.isRolloverHandled()) event.stopPropagation()
  }

  override HandleTouchHoverOverInternal({ targetObj }: KroComponentTouchEvent): void {
    this.SeriesRolloverHandler?.processMouseOver(this.GetLogicalObject(targetObj))
  }

  override HandleTouchHoverOutInternal({ targetObj }: KroComponentTouchEvent): void {
    this.SeriesRolloverHandler?.processMouseOut(this.GetLogicalObject(targetObj))
  }

  _canHide(obj: LogicalObject | undefined): obj is KroLegendObjPeer {
    return obj instanceof KroLegendObjPeer && this._legend.__getOptions().hideAndShowBehavior !== 'none'
  }

  /** Returns whether the object's category was hidden or shown. */
  _handleHideShow(obj: LogicalObject): boolean {
    if (!this._canHide(obj)) return false
    for (const shape of obj.getDisplayables()) if (shape instanceof KroMarker) shape.setHollow(obj.getColor())
    const item = obj.getData()
    const isHidden = item.visibility === 'hidden'
    item.visibility = isHidden ? 'visible' : 'hidden'
    const type = isHidden ? KroHideShowCategoryEvent.TYPE_SHOW : KroHideShowCategoryEvent.TYPE_HIDE
    this.FireEvent(new KroHideShowCategoryEvent(type, item.id), this._legend)
    return true
  }
}
KroObj.createSubclass(KroLegendEventManager, KroEventManager, 'KroLegendEventManager')
