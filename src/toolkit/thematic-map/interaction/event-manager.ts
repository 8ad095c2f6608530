import {
  type KroComponentTouchEvent,
  type KroDisplayable,
  KroEventManager,
  KroGoLink,
  type KroKeyboardEvent,
  type KroKeyboardNavigable,
  KroMapActionEvent,
  type KroMouseEvent,
  KroObj,
  KroSelectionEvent,
  type KroSelectionHandler,
  type KroTouch,
  type KroTouchEvent,
  type LogicalObject,
  type TouchInfo,
  type TouchListener,
} from '#toolkit'
import type { KroMapDataLayer } from '../layers/data-layer.ts'
import { KroMapDataObject } from '../objects/data-object.ts'
import { KroMapArea } from '../objects/map-area.ts'
import type { KroThematicMap } from '../thematic-map.ts'
import { KroMapDrillEvent } from './drill-event.ts'

/** Handles the input of a map. Each data layer has its own selection. One finger moves the map, two zoom it. */
export class KroThematicMapEventManager extends KroEventManager {
  /** The keys under which touches are claimed. */
  static readonly PAN_TOUCH_KEY = 'panTouch'
  static readonly ZOOM_TOUCH_KEY = 'zoomTouch'

  declare _tmap: KroThematicMap
  declare _isZooming: boolean
  /** The last distance between the fingers that zoom, and the last touch of the finger that moves the map. */
  declare _lastDistance: number | undefined
  declare _lastPan: KroTouch | undefined

  constructor(tmap?: KroThematicMap) {
    super()
    if (new.target !== KroThematicMapEventManager) return
    this.Init(tmap!.getContext(), tmap!._dispatchEvent, tmap)
    this._tmap = tmap!
    this._isZooming = false
  }

  override getSelectionHandler(obj?: LogicalObject): KroSelectionHandler | undefined {
    return obj instanceof KroMapDataObject ? obj.getDataLayer().getSelectionHandler() : undefined
  }

  override fireSelectionEvent(obj?: LogicalObject): void {
    if (obj instanceof KroMapDataObject) this._fireSelection(obj.getDataLayer())
  }

  /** Fires an event with the id of the layer whose selection has changed. */
  _fireSelection(layer: KroMapDataLayer): void {
    const selection = layer.getSelectionHandler()!.getSelection()
    const event = new KroSelectionEvent(selection.map(obj => obj.getId()))
    event.addParam('clientId', layer.getClientId())
    this._tmap.handleSelection(layer)
    this.FireEvent(event)
  }

  /** Clears all selections, as a click beside the areas does. */
  clearSelections(isMultiSelect: boolean): void {
    for (const layer of this._tmap.getDataLayers()) {
      if (layer.getSelectionHandler()?.processClick(undefined, isMultiSelect)) this._fireSelection(layer)
    }
  }

  override OnClick(event: KroMouseEvent): void {
    const obj = this.GetLogicalObject(event.target)
    if (!obj) this.clearSelections(event.ctrlKey)
    super.OnClick(event)
    this._act(obj)
  }

  override OnTouchClick(event: KroComponentTouchEvent): void {
    const obj = this.GetLogicalObject(event.targetObj)
    if (!obj) this.clearSelections(false)
    super.OnTouchClick(event)
    this._act(obj)
  }

  /** Returns the shape that shows the same item now, as data that replace others with an animation have new shapes. */
  override _findPresent(gone: KroDisplayable): KroDisplayable | undefined {
    const former = this.GetLogicalObject(gone)
    if (!(former instanceof KroMapDataObject)) return undefined
    const layerId = former.getDataLayer().getClientId()
    const layer = this._tmap.getDataLayers().find(other => other.getClientId() === layerId)
    const idOf = (obj: KroMapDataObject) => obj.getClientId() ?? obj.getId()
    const present = layer?.getAllObjects().find(obj => idOf(obj) === idOf(former))
    return present?.getDisplayable()
  }

  /** Opens the destination of the object, or reports its action to the page. */
  _act(obj: LogicalObject | undefined): void {
    if (!(obj instanceof KroMapDataObject)) return
    const destination = obj.getDestination()
    if (destination) {
      if (KroGoLink.isAllowed(destination)) window.location.href = destination
      return
    }
    const action = obj.getAction()
    if (action === undefined) return
    const event = new KroMapActionEvent(obj.getClientId(), obj.getId(), action)
    event.addParam('clientId', obj.getDataLayer().getClientId())
    this.hideTooltip()
    this.FireEvent(event)
  }

  override OnDblClick(event: KroMouseEvent): void {
    super.OnDblClick(event)
    this._drill(this.GetLogicalObject(event.target))
  }

  /** In a selection of several, the two taps may have deselected the object again. */
  override OnTouchDblClick(event: KroComponentTouchEvent): void {
    const obj = this.GetLogicalObject(event.targetObj)
    if (this._isDrillable(obj)) this.ProcessSelectionEventHelper(obj, false)
    this._drill(obj)
  }

  _isDrillable(obj: LogicalObject | undefined): boolean {
    return !!this.getSelectionHandler(obj) && (this._tmap.getDrillMode() ?? 'none') !== 'none'
  }

  /** Opens the selected areas. On an area without data inside an opened one, closes that one. */
  _drill(obj: LogicalObject | undefined): void {
    const { DRILL_DOWN, DRILL_UP } = KroMapDrillEvent
    if (this._isDrillable(obj)) this.FireEvent(new KroMapDrillEvent(DRILL_DOWN))
    else if (obj instanceof KroMapArea && (this._tmap.getDrillMode() ?? 'none') !== 'none') {
      this._tmap.selectWithin(obj)
      this.FireEvent(new KroMapDrillEvent(DRILL_UP))
    }
  }

  override OnMouseOver(event: KroMouseEvent): void {
    this._enter(this.GetLogicalObject(event.target))
    super.OnMouseOver(event)
  }

  override OnMouseOut(event: KroMouseEvent): void {
    this._leave(this.GetLogicalObject(event.target))
    super.OnMouseOut(event)
  }

  override HandleTouchHoverOverInternal(event: KroComponentTouchEvent): void {
    this._enter(this.GetLogicalObject(event.targetObj))
  }

  override HandleTouchHoverOutInternal(event: KroComponentTouchEvent): void {
    this._leave(this.GetLogicalObject(event.targetObj))
  }

  /** Data that cannot be selected have a hover effect, too. */
  _enter(obj: LogicalObject | undefined): void {
    if (!this.getSelectionHandler(obj)) obj?.showHoverEffect?.()
    if (obj instanceof KroMapDataObject) this._tmap.setEventClientId(obj.getDataLayer().getClientId())
  }

  _leave(obj: LogicalObject | undefined): void {
    if (!this.getSelectionHandler(obj)) obj?.hideHoverEffect?.()
  }

  /** An object that is no longer on the map cannot have the focus. */
  override getFocus(): KroKeyboardNavigable | undefined {
    const focus = super.getFocus()
    return focus instanceof KroMapDataObject && focus.isShown() ? focus : undefined
  }

  /** The first navigation key does not move the focus, but shows where it is. */
  override OnKeyDown(event: KroKeyboardEvent): void {
    const handler = this.KeyboardHandler
    if (!handler) return
    const isAboutFocus = handler.isNavigationEvent(event) || handler.isContextMenuEvent(event)
    if (!isAboutFocus) {
      handler.processKeyDown(event)
      return
    }
    if (!this.getFocus()) {
      const area = handler.getDefaultNavigable(this._tmap.getNavigableAreas())
      this.setFocus(area ?? handler.getDefaultNavigable(this._tmap.getNavigableObjects()))
    }
    super.OnKeyDown(event)
  }

  override HandleImmediateTouchStartInternal(event: KroTouchEvent): void {
    const { ZOOM_TOUCH_KEY, PAN_TOUCH_KEY } = KroThematicMapEventManager
    const canvas = this._tmap.getPanZoomCanvas()
    const manager = this.TouchManager!
    if (canvas.isZoomingEnabled()) {
      manager.processAssociatedTouchAttempt(event, ZOOM_TOUCH_KEY, this.ZoomStartTouch, this)
    }
    if (canvas.isPanningEnabled()) {
      manager.processAssociatedTouchAttempt(event, PAN_TOUCH_KEY, this.PanStartTouch, this)
    }
  }

  override HandleImmediateTouchMoveInternal(event: KroTouchEvent): void {
    this.TouchManager!.processAssociatedTouchMove(event, KroThematicMapEventManager.ZOOM_TOUCH_KEY)
    this.TouchManager!.processAssociatedTouchMove(event, KroThematicMapEventManager.PAN_TOUCH_KEY)
  }

  override HandleImmediateTouchEndInternal(event: KroTouchEvent): void {
    this.TouchManager!.processAssociatedTouchEnd(event, KroThematicMapEventManager.ZOOM_TOUCH_KEY)
    this.TouchManager!.processAssociatedTouchEnd(event, KroThematicMapEventManager.PAN_TOUCH_KEY)
  }

  _claim(touch: KroTouch, key: string, move: TouchListener, end: TouchListener): void {
    this.TouchManager!.saveProcessedTouch(touch.identifier, key, undefined, key, key, move, end, this)
  }

  /** A single finger is left to the page, unless it moves the map. */
  ZoomStartTouch(event: KroTouchEvent, touch: KroTouch): void {
    const key = KroThematicMapEventManager.ZOOM_TOUCH_KEY
    const count = this.TouchManager!.getTouchIdsForObj(key).length
    if (count > 1) return
    this._claim(touch, key, this.ZoomMoveTouch, this.ZoomEndTouch)
    if (count === 1) event.preventDefault()
  }

  /** Zooms the map as the fingers move apart or together. The point between them stays in place. */
  ZoomMoveTouch(event: KroTouchEvent): void {
    const manager = this.TouchManager!
    const touchIds = manager.getTouchIdsForObj(KroThematicMapEventManager.ZOOM_TOUCH_KEY)
    if (touchIds.length !== 2) return
    event.preventDefault()
    const [first, second] = touchIds.map(id => manager.getTouchInfo(id)!) as [TouchInfo, TouchInfo]
    const distance = Math.hypot(first.pageX - second.pageX, first.pageY - second.pageY)
    this._lastDistance ??= distance
    if (!first.touchMoved && !second.touchMoved) return
    const growth = distance / this._lastDistance - 1
    this._lastDistance = distance
    if (!growth) return
    this._isZooming = true
    this.hideTooltip()
    const { x: pageX, y: pageY } = manager.calcAveragePosition(touchIds)
    this._tmap.getPanZoomCanvas().handleTouchZoomMove(10 * growth, { pageX, pageY })
  }

  ZoomEndTouch(): void {
    this._isZooming = false
    this._lastDistance = undefined
    this._tmap.getPanZoomCanvas().handleTouchZoomEnd()
  }

  PanStartTouch(event: KroTouchEvent, touch: KroTouch): void {
    const key = KroThematicMapEventManager.PAN_TOUCH_KEY
    if (this._isZooming || this.TouchManager!.getTouchIdsForObj(key).length > 1) return
    this._claim(touch, key, this.PanMoveTouch, this.PanEndTouch)
    this._lastPan = touch
    event.preventDefault()
  }

  /** A finger that hardly moves is a tap. */
  PanMoveTouch(event: KroTouchEvent, touch: KroTouch): void {
    const touchIds = this.TouchManager!.getTouchIdsForObj(KroThematicMapEventManager.PAN_TOUCH_KEY)
    if (this._isZooming || touchIds.length !== 1) return
    event.preventDefault()
    if (!this.TouchManager!.getTouchInfo(touch.identifier)!.touchMoved) return
    const last = this._lastPan ?? touch
    this._lastPan = touch
    this._tmap.getPanZoomCanvas().handleTouchPanMove(touch.pageX - last.pageX, touch.pageY - last.pageY)
  }

  /** Another finger continues from its current position. */
  PanEndTouch(): void {
    this._lastPan = undefined
    this._tmap.getPanZoomCanvas().handleTouchPanEnd()
  }
}
KroObj.createSubclass(KroThematicMapEventManager, KroEventManager, 'KroThematicMapEventManager')
