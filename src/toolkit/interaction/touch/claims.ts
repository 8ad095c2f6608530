import { KroObj } from '../../core/obj.ts'
import type { KroContext } from '../../display/context.ts'
import type { KroDisplayable } from '../../display/displayable.ts'
import { KroPoint } from '../../draw/values.ts'
import type { KroTouch, KroTouchEvent } from '../../events/input-events.ts'
import { mean, panDeltaOf, type TouchInfo, zoomDeltaOf } from './touch-info.ts'

export type TouchListener = (this: any, event: any, touch: KroTouch, claim?: SavedTouchInfo) => void

/** A claim on one finger, usually by a widget. Keys, groups and types are objects or names. */
export interface SavedTouchInfo {
  touchId: number
  /** The object whose tooltip is shown instead of that of the object under the finger. */
  tooltipObjOverride: KroDisplayable | undefined
  grouping: unknown
  type: unknown
  /** The key of the claim, usually the widget that made it. */
  touchObj: unknown
  allowTooltips: boolean
  moveListener: TouchListener | undefined
  /** Called without an event when the finger is taken away, for example because it is now held. */
  endListener: TouchListener | undefined
  listenerObj: unknown
}

type ClaimArgs = [
  touchId: number | undefined,
  touchObj: unknown,
  tooltipObjOverride: KroDisplayable | undefined,
  grouping: unknown,
  type: unknown,
  moveListener: TouchListener | undefined,
  endListener: TouchListener | undefined,
  listenerObj: unknown,
]

/** A widget that follows fingers. */
export interface TouchWidget {
  /** Decides whether to claim the finger, with `saveProcessedTouchDefault`. */
  immediateTouchAttempted?(event: any, touch: KroTouch): void
  immediateTouchMoved?(event: any, touch: KroTouch): void
  immediateTouchEnded?(event: any, touch: KroTouch, claim?: SavedTouchInfo): void
}

/**
 * The fingers on a drawing, and who has claimed them. A widget listens to "touchstart", "touchmove" and "touchend" on
 * one of its shapes, and passes each event to `processAssociatedTouchDefault`.
 */
export abstract class TouchClaims extends KroObj {
  declare _context: KroContext
  declare _touchMap: Map<number, TouchInfo>
  /** In the order in which they were made. */
  declare _savedTouchInfos: SavedTouchInfo[]

  Init(context: KroContext, ..._args: any[]): void {
    this._context = context
    this._touchMap = new Map()
    this._savedTouchInfos = []
  }

  getTouchInfo(touchId: number | undefined): TouchInfo | undefined {
    return this._touchMap.get(touchId!)
  }

  static getTouchById(touchId: number | undefined, touches: readonly KroTouch[]): KroTouch | undefined {
    return touches.find(touch => touch.identifier === touchId)
  }

  /** Returns whether the finger could be claimed. */
  saveProcessedTouch(...claim: ClaimArgs): boolean {
    const [touchId] = claim
    if (touchId == null || Number.isNaN(touchId)) return false
    this._savedTouchInfos.push(TouchClaims.createSavedTouchInfo(...claim))
    return true
  }

  saveProcessedTouchDefault(
    touchId: number | undefined,
    touchObj: unknown,
    tooltipObjOverride: KroDisplayable | undefined,
    grouping: unknown,
    type: unknown,
    widget: TouchWidget,
  ): void {
    const { immediateTouchMoved, immediateTouchEnded } = widget
    const who = [touchId, touchObj, tooltipObjOverride, grouping, type] as const
    this.saveProcessedTouch(...who, immediateTouchMoved, immediateTouchEnded, widget)
  }

  static createSavedTouchInfo(...claim: ClaimArgs): SavedTouchInfo {
    const [touchId, touchObj, tooltipObjOverride, grouping, type, ...listeners] = claim
    const [moveListener, endListener, listenerObj] = listeners
    return {
      touchId: touchId!,
      tooltipObjOverride,
      grouping,
      type,
      touchObj,
      allowTooltips: true,
      moveListener,
      endListener,
      listenerObj,
    }
  }

  processAssociatedTouchDefault(event: KroTouchEvent, widget: TouchWidget): void {
    this.processAssociatedTouch(event, widget, widget.immediateTouchAttempted, widget)
  }

  processAssociatedTouch(
    event: KroTouchEvent,
    key: unknown,
    startListener: TouchListener | undefined,
    listenerObj: unknown,
  ): void {
    if (event.type === 'touchstart')
      this.processAssociatedTouchAttempt(event, key, startListener, listenerObj)
    else if (event.type === 'touchmove') this.processAssociatedTouchMove(event, key)
    else if (event.type === 'touchend') this.processAssociatedTouchEnd(event, key)
  }

  processAssociatedTouchAttempt(
    event: KroTouchEvent,
    _key: unknown,
    startListener: TouchListener | undefined,
    listenerObj: unknown,
  ): void {
    for (const touch of event.changedTouches) startListener?.call(listenerObj, event, touch)
  }

  processAssociatedTouchMove(event: KroTouchEvent, key: unknown): void {
    for (const touch of this._getClaimedTouches(event, key)) {
      const claim = this.getSavedTouchInfo(touch.identifier, key)
      claim?.moveListener?.call(claim.listenerObj, event, touch)
    }
  }

  processAssociatedTouchEnd(event: KroTouchEvent, key: unknown): void {
    for (const touch of this._getClaimedTouches(event, key)) this.performAssociatedTouchEnd(touch, key, event)
  }

  /** Removes the claim before it calls the listener, so that the listener can check which claims are left. */
  performAssociatedTouchEnd(touch: KroTouch, key: unknown, event: KroTouchEvent | undefined): void {
    const claim = this.getSavedTouchInfo(touch.identifier, key)
    if (!claim) return
    this.removeTooltipInfo(touch.identifier, key)
    claim.endListener?.call(claim.listenerObj, event, touch, claim)
  }

  _getClaimedTouches(event: KroTouchEvent, key: unknown): KroTouch[] {
    const touches = event.changedTouches.filter(touch => this._touchMap.has(touch.identifier))
    return this.getTouchIdsForObj(key).flatMap(id => TouchClaims.getTouchById(id, touches) ?? [])
  }

  getSavedTouchInfo(touchId: number, key: unknown): SavedTouchInfo | undefined {
    return this._savedTouchInfos.find(claim => claim.touchId === touchId && claim.touchObj === key)
  }

  containsTouchId(touchId: number): boolean {
    return this._savedTouchInfos.some(claim => claim.touchId === touchId)
  }

  getTouchIdsForObj(key: unknown): number[] {
    return this._savedTouchInfos.filter(claim => claim.touchObj === key).map(claim => claim.touchId)
  }

  /** Releases the finger. Hides the tooltip with the last claim. */
  removeTooltipInfo(touchId: number, key: unknown): void {
    const count = this._savedTouchInfos.length
    this._savedTouchInfos = this._savedTouchInfos.filter(
      claim => claim.touchId !== touchId || claim.touchObj !== key,
    )
    if (count && !this._savedTouchInfos.length) this._context.getTooltipManager().hideTooltip()
  }

  containsGrouping(grouping: unknown): boolean {
    return this._savedTouchInfos.some(claim => claim.grouping === grouping)
  }

  onlyContainsGroup(grouping: unknown): boolean {
    return this._savedTouchInfos.every(claim => claim.grouping === grouping)
  }

  onlyContainsType(type: unknown): boolean {
    return this._savedTouchInfos.every(claim => claim.type === type)
  }

  setTooltipEnabled(touchId: number, enabled: boolean): void {
    for (const claim of this._savedTouchInfos) if (claim.touchId === touchId) claim.allowTooltips = enabled
  }

  /** Returns whose tooltip to show, and the fingers that it belongs to: none if their claims are in several groups. */
  getTooltipInfo(): { touchIds: number[]; tooltipTarget: KroDisplayable | undefined } {
    const claims = this._savedTouchInfos.filter(claim => claim.allowTooltips)
    const groupings = new Set(claims.map(claim => claim.grouping))
    const last = claims.at(-1)
    return {
      touchIds: groupings.size > 1 ? [] : claims.map(claim => claim.touchId),
      tooltipTarget: last?.tooltipObjOverride ?? this.getTouchInfo(last?.touchId)?.currentObj,
    }
  }

  /** Returns how much two fingers zoom. Negative while they move towards each other. */
  getMultiTouchZoomDelta(touchIds: readonly number[]): number | undefined {
    const [first, second] = this._getTouchInfos(touchIds) ?? []
    if (!first || !second || touchIds.length !== 2) return undefined
    return zoomDeltaOf(first, second, window.innerWidth)
  }

  /** Returns how far fingers that move in the same direction pan. */
  getMultiTouchDelta(touchIds?: readonly number[]): { deltaX: number; deltaY: number } | undefined {
    const infos = this._getTouchInfos(touchIds ?? [])
    return infos && panDeltaOf(infos, window.innerWidth)
  }

  /** Returns the centre of the fingers, relative to the page. */
  calcAveragePosition(touchIds: readonly number[]): KroPoint {
    const infos = this._getTouchInfos(touchIds)!
    return new KroPoint(mean(infos.map(({ pageX }) => pageX)), mean(infos.map(({ pageY }) => pageY)))
  }

  /** Returns undefined if one of the fingers is unknown. */
  _getTouchInfos(touchIds: readonly number[]): TouchInfo[] | undefined {
    const infos = touchIds.flatMap(id => this.getTouchInfo(id) ?? [])
    return infos.length === touchIds.length ? infos : undefined
  }
}
KroObj.createSubclass(TouchClaims, KroObj, 'TouchClaims')
