import type { KroAnimator } from '../core/animator.ts'
import { KroObj } from '../core/obj.ts'
import type { KroPoint, KroRectangle } from '../draw/values.ts'

/**
 * What a component reports to the page that hosts it. An event holds its values as they were given; on its way out
 * the component may add parameters.
 */
export class KroBaseComponentEvent extends KroObj {
  /** The parameter that names the data item an event is about. */
  static readonly CLIENT_ROW_KEY = 'clientRowKey'

  declare type: string
  declare _params: Map<string, unknown>

  constructor(type?: string) {
    super()
    if (new.target === KroBaseComponentEvent) this.Init(type)
  }

  Init(type?: any): void {
    this.type = type
    this._params = new Map()
  }

  getType(): string {
    return this.type
  }

  /** The first value of a key holds. */
  addParam(key: string, value: unknown): void {
    if (!this._params.has(key)) this._params.set(key, value)
  }

  getParamValue(key: string): unknown {
    return this._params.get(key)
  }
}
KroObj.createSubclass(KroBaseComponentEvent, KroObj, 'KroBaseComponentEvent')

/** The user selected or deselected something: the ids of all that is selected now. */
export class KroSelectionEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'selection'

  declare _selection: unknown[] | undefined

  constructor(selection?: unknown[]) {
    super()
    if (new.target === KroSelectionEvent) this.Init(selection)
  }

  override Init(selection?: unknown[]): void {
    super.Init(KroSelectionEvent.TYPE)
    this._selection = selection
  }

  getSelection(): unknown[] | undefined {
    return this._selection
  }
}
KroObj.createSubclass(KroSelectionEvent, KroBaseComponentEvent, 'KroSelectionEvent')

/** An edit of a gauge has ended. */
export class KroValueChangeEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'valueChange'

  declare _oldValue: number | undefined
  declare _newValue: number | undefined

  constructor(oldValue?: number, newValue?: number) {
    super()
    if (new.target === KroValueChangeEvent) this.Init(oldValue, newValue)
  }

  override Init(oldValue?: number, newValue?: number): void {
    super.Init(KroValueChangeEvent.TYPE)
    this._oldValue = oldValue
    this._newValue = newValue
  }

  getOldValue(): number | undefined {
    return this._oldValue
  }

  getNewValue(): number | undefined {
    return this._newValue
  }
}
KroObj.createSubclass(KroValueChangeEvent, KroBaseComponentEvent, 'KroValueChangeEvent')

/** Asks the host to open a popup next to the bounds of what launched it. */
export class KroShowPopupEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'showPopup'

  declare _showPopupBehavior: unknown
  declare _launcherBounds: KroRectangle | undefined
  declare _launcherId: string | undefined

  constructor(showPopupBehavior?: unknown, launcherBounds?: KroRectangle, launcherId?: string) {
    super()
    if (new.target === KroShowPopupEvent) this.Init(showPopupBehavior, launcherBounds, launcherId)
  }

  override Init(showPopupBehavior?: unknown, launcherBounds?: KroRectangle, launcherId?: string): void {
    super.Init(KroShowPopupEvent.TYPE)
    this._showPopupBehavior = showPopupBehavior
    this._launcherBounds = launcherBounds
    this._launcherId = launcherId
  }

  getShowPopupBehavior(): unknown {
    return this._showPopupBehavior
  }

  getLauncherBounds(): KroRectangle | undefined {
    return this._launcherBounds
  }

  getLauncherId(): string | undefined {
    return this._launcherId
  }

  setLauncherId(launcherId: string | undefined): void {
    this._launcherId = launcherId
  }
}
KroObj.createSubclass(KroShowPopupEvent, KroBaseComponentEvent, 'KroShowPopupEvent')

export class KroHidePopupEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'hidePopup'

  declare _popupId: string | undefined

  constructor(popupId?: string) {
    super()
    if (new.target === KroHidePopupEvent) this.Init(popupId)
  }

  override Init(popupId?: string): void {
    super.Init(KroHidePopupEvent.TYPE)
    this._popupId = popupId
  }

  getPopupId(): string | undefined {
    return this._popupId
  }
}
KroObj.createSubclass(KroHidePopupEvent, KroBaseComponentEvent, 'KroHidePopupEvent')

/** Asks the host to open a menu of its own. */
export class KroContextMenuEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'contextMenu'

  declare _nativeEvent: Event | undefined
  declare _menuId: string | undefined

  constructor(nativeEvent?: Event, menuId?: string) {
    super()
    if (new.target === KroContextMenuEvent) this.Init(nativeEvent, menuId)
  }

  override Init(nativeEvent?: Event, menuId?: string): void {
    super.Init(KroContextMenuEvent.TYPE)
    this._nativeEvent = nativeEvent
    this._menuId = menuId
  }

  getNativeEvent(): Event | undefined {
    return this._nativeEvent
  }

  getMenuId(): string | undefined {
    return this._menuId
  }
}
KroObj.createSubclass(KroContextMenuEvent, KroBaseComponentEvent, 'KroContextMenuEvent')

/** A menu item was chosen: one that runs a command has a client id, one that leads elsewhere a destination. */
export class KroContextMenuSelectEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'contextMenuSelect'

  declare _menuType: string | undefined
  declare _clientId: string | undefined
  declare _destination: string | undefined
  declare _targetFrame: string | undefined

  constructor(menuType?: string, clientId?: string, destination?: string, targetFrame?: string) {
    super()
    if (new.target === KroContextMenuSelectEvent) this.Init(menuType, clientId, destination, targetFrame)
  }

  override Init(menuType?: string, clientId?: string, destination?: string, targetFrame?: string): void {
    super.Init(KroContextMenuSelectEvent.TYPE)
    this._menuType = menuType
    this._clientId = clientId
    this._destination = destination
    this._targetFrame = targetFrame
  }

  getMenuType(): string | undefined {
    return this._menuType
  }

  getClientId(): string | undefined {
    return this._clientId
  }

  getDestination(): string | undefined {
    return this._destination
  }

  getTargetFrame(): string | undefined {
    return this._targetFrame
  }
}
KroObj.createSubclass(KroContextMenuSelectEvent, KroBaseComponentEvent, 'KroContextMenuSelectEvent')

export class KroDrillReplaceEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'drillReplace'

  declare _id: string | undefined

  constructor(id?: string) {
    super()
    if (new.target === KroDrillReplaceEvent) this.Init(id)
  }

  override Init(id?: string): void {
    super.Init(KroDrillReplaceEvent.TYPE)
    this._id = id
  }

  getId(): string | undefined {
    return this._id
  }
}
KroObj.createSubclass(KroDrillReplaceEvent, KroBaseComponentEvent, 'KroDrillReplaceEvent')

export class KroBreadcrumbsDrillEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'breadcrumbsDrill'

  declare _id: string | undefined

  constructor(id?: string) {
    super()
    if (new.target === KroBreadcrumbsDrillEvent) this.Init(id)
  }

  override Init(id?: string): void {
    super.Init(KroBreadcrumbsDrillEvent.TYPE)
    this._id = id
  }

  getId(): string | undefined {
    return this._id
  }
}
KroObj.createSubclass(KroBreadcrumbsDrillEvent, KroBaseComponentEvent, 'KroBreadcrumbsDrillEvent')

/** The pointer entered or left what belongs to a category. */
export class KroCategoryRolloverEvent extends KroBaseComponentEvent {
  static readonly TYPE_OVER = 'categoryRollOver'
  static readonly TYPE_OUT = 'categoryRollOut'

  declare _category: unknown

  constructor(type?: string, category?: unknown) {
    super()
    if (new.target === KroCategoryRolloverEvent) this.Init(type, category)
  }

  override Init(type?: string, category?: unknown): void {
    super.Init(type)
    this._category = category
  }

  getCategory(): unknown {
    return this._category
  }
}
KroObj.createSubclass(KroCategoryRolloverEvent, KroBaseComponentEvent, 'KroCategoryRolloverEvent')

export class KroHideShowCategoryEvent extends KroBaseComponentEvent {
  static readonly TYPE_HIDE = 'hideCategory'
  static readonly TYPE_SHOW = 'showCategory'

  declare _category: unknown

  constructor(type?: string, category?: unknown) {
    super()
    if (new.target === KroHideShowCategoryEvent) this.Init(type, category)
  }

  override Init(type?: string, category?: unknown): void {
    super.Init(type)
    this._category = category
  }

  getCategory(): unknown {
    return this._category
  }
}
KroObj.createSubclass(KroHideShowCategoryEvent, KroBaseComponentEvent, 'KroHideShowCategoryEvent')

export class KroPanEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'kroPan'
  static readonly SUBTYPE_DRAG_PAN_BEGIN = 'dragPanBegin'
  static readonly SUBTYPE_DRAG_PAN_END = 'dragPanEnd'
  static readonly SUBTYPE_PANNED = 'panned'
  static readonly SUBTYPE_PANNING = 'panning'

  declare _subType: string | undefined
  declare _newX: number | undefined
  declare _newY: number | undefined
  declare _oldX: number | undefined
  declare _oldY: number | undefined
  declare _animator: KroAnimator | undefined

  constructor(
    subType?: string,
    newX?: number,
    newY?: number,
    oldX?: number,
    oldY?: number,
    animator?: KroAnimator,
  ) {
    super()
    if (new.target === KroPanEvent) this.Init(subType, newX, newY, oldX, oldY, animator)
  }

  override Init(
    subType?: string,
    newX?: number,
    newY?: number,
    oldX?: number,
    oldY?: number,
    animator?: KroAnimator,
  ): void {
    super.Init(KroPanEvent.TYPE)
    this._subType = subType
    this._newX = newX
    this._newY = newY
    this._oldX = oldX
    this._oldY = oldY
    this._animator = animator
  }

  getSubType(): string | undefined {
    return this._subType
  }

  getNewX(): number | undefined {
    return this._newX
  }

  getNewY(): number | undefined {
    return this._newY
  }

  getOldX(): number | undefined {
    return this._oldX
  }

  getOldY(): number | undefined {
    return this._oldY
  }

  getAnimator(): KroAnimator | undefined {
    return this._animator
  }
}
KroObj.createSubclass(KroPanEvent, KroBaseComponentEvent, 'KroPanEvent')

/** Listeners of a zoom to fit may replace the bounds that it is about to fit. */
export class KroZoomEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'kroZoom'
  static readonly SUBTYPE_DRAG_ZOOM_BEGIN = 'dragZoomBegin'
  static readonly SUBTYPE_DRAG_ZOOM_END = 'dragZoomEnd'
  static readonly SUBTYPE_ZOOMED = 'zoomed'
  static readonly SUBTYPE_ZOOMING = 'zooming'
  static readonly SUBTYPE_ZOOM_TO_FIT = 'zoomToFit'

  declare _subType: string | undefined
  declare _newZoom: number | undefined
  declare _oldZoom: number | undefined
  declare _animator: KroAnimator | undefined
  declare _zoomToFitBounds: KroRectangle | undefined
  declare _centerPoint: KroPoint | undefined

  constructor(
    subType?: string,
    newZoom?: number,
    oldZoom?: number,
    animator?: KroAnimator,
    zoomToFitBounds?: KroRectangle,
    centerPoint?: KroPoint,
  ) {
    super()
    if (new.target === KroZoomEvent)
      this.Init(subType, newZoom, oldZoom, animator, zoomToFitBounds, centerPoint)
  }

  override Init(
    subType?: string,
    newZoom?: number,
    oldZoom?: number,
    animator?: KroAnimator,
    zoomToFitBounds?: KroRectangle,
    centerPoint?: KroPoint,
  ): void {
    super.Init(KroZoomEvent.TYPE)
    this._subType = subType
    this._newZoom = newZoom
    this._oldZoom = oldZoom
    this._animator = animator
    this._zoomToFitBounds = zoomToFitBounds
    this._centerPoint = centerPoint
  }

  getSubType(): string | undefined {
    return this._subType
  }

  getNewZoom(): number | undefined {
    return this._newZoom
  }

  getOldZoom(): number | undefined {
    return this._oldZoom
  }

  getAnimator(): KroAnimator | undefined {
    return this._animator
  }

  getZoomToFitBounds(): KroRectangle | undefined {
    return this._zoomToFitBounds
  }

  setZoomToFitBounds(zoomToFitBounds: KroRectangle | undefined): void {
    this._zoomToFitBounds = zoomToFitBounds
  }

  getCenterPoint(): KroPoint | undefined {
    return this._centerPoint
  }
}
KroObj.createSubclass(KroZoomEvent, KroBaseComponentEvent, 'KroZoomEvent')

/** The user acted on an item that has an action. */
export class KroActionEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'kroAct'
  static readonly SUBTYPE_ACTION = 'action'
  static readonly SUBTYPE_SET_ANCHOR = 'setAnchor'

  declare _subType: string | undefined
  declare _commandId: string | undefined
  declare _clientId: unknown

  constructor(subType?: string, commandId?: string, clientId?: unknown) {
    super()
    if (new.target === KroActionEvent) this.Init(subType, commandId, clientId)
  }

  override Init(subType?: string, commandId?: string, clientId?: unknown): void {
    super.Init(KroActionEvent.TYPE)
    this._subType = subType
    this._commandId = commandId
    this._clientId = clientId
  }

  getSubType(): string | undefined {
    return this._subType
  }

  getCommandId(): string | undefined {
    return this._commandId
  }

  getClientId(): unknown {
    return this._clientId
  }

  setClientId(clientId: unknown): void {
    this._clientId = clientId
  }
}
KroObj.createSubclass(KroActionEvent, KroBaseComponentEvent, 'KroActionEvent')

export class KroLogEvent extends KroBaseComponentEvent {
  static readonly TYPE = 'log'
  static readonly PERFORMANCE = 'performance'
  static readonly LOG = 'log'

  declare _logType: string | undefined
  declare _level: number | undefined
  declare _message: string | undefined

  constructor(logType?: string, level?: number, message?: string) {
    super()
    if (new.target === KroLogEvent) this.Init(logType, level, message)
  }

  override Init(logType?: string, level?: number, message?: string): void {
    super.Init(KroLogEvent.TYPE)
    this._logType = logType
    this._level = level
    this._message = message
  }

  getLogType(): string | undefined {
    return this._logType
  }

  getLevel(): number | undefined {
    return this._level
  }

  getMessage(): string | undefined {
    return this._message
  }
}
KroObj.createSubclass(KroLogEvent, KroBaseComponentEvent, 'KroLogEvent')
