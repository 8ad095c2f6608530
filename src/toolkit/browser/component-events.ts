import type { KroAnimator } from '../animation/animator.ts'
import { KroObj } from '../core/obj.ts'
import type { KroPoint, KroRectangle } from '../draw/values.ts'
import { eventOf, KroBaseComponentEvent } from './component-event.ts'

/** The user selected or deselected something: the ids of all that is selected now. */
export class KroSelectionEvent extends eventOf('selection', 'selection')<[unknown[]]> {}
KroObj.createSubclass(KroSelectionEvent, KroBaseComponentEvent, 'KroSelectionEvent')

/** An edit of a gauge has ended. */
export class KroValueChangeEvent extends eventOf('valueChange', 'oldValue', 'newValue')<
  [number | null, number]
> {}
KroObj.createSubclass(KroValueChangeEvent, KroBaseComponentEvent, 'KroValueChangeEvent')

/** Asks the host to open a popup next to the bounds of what launched it. */
export class KroShowPopupEvent extends eventOf(
  'showPopup',
  'showPopupBehavior',
  'launcherBounds',
  'launcherId',
)<[unknown, KroRectangle, string]> {
  setLauncherId(launcherId: string | undefined): void {
    this._launcherId = launcherId
  }
}
KroObj.createSubclass(KroShowPopupEvent, KroBaseComponentEvent, 'KroShowPopupEvent')

export class KroHidePopupEvent extends eventOf('hidePopup', 'popupId')<[string]> {}
KroObj.createSubclass(KroHidePopupEvent, KroBaseComponentEvent, 'KroHidePopupEvent')

/** Asks the host to open a menu of its own. */
export class KroContextMenuEvent extends eventOf('contextMenu', 'nativeEvent', 'menuId')<[Event, string]> {}
KroObj.createSubclass(KroContextMenuEvent, KroBaseComponentEvent, 'KroContextMenuEvent')

/** A menu item was chosen: one that runs a command has a client id, one that leads elsewhere a destination. */
export class KroContextMenuSelectEvent extends eventOf(
  'contextMenuSelect',
  'menuType',
  'clientId',
  'destination',
  'targetFrame',
)<[string, string, string, string]> {}
KroObj.createSubclass(KroContextMenuSelectEvent, KroBaseComponentEvent, 'KroContextMenuSelectEvent')

export class KroDrillReplaceEvent extends eventOf('drillReplace', 'id')<[string]> {}
KroObj.createSubclass(KroDrillReplaceEvent, KroBaseComponentEvent, 'KroDrillReplaceEvent')

export class KroBreadcrumbsDrillEvent extends eventOf('breadcrumbsDrill', 'id')<[string]> {}
KroObj.createSubclass(KroBreadcrumbsDrillEvent, KroBaseComponentEvent, 'KroBreadcrumbsDrillEvent')

/** An event of two types, of which the constructor takes one. */
abstract class CategoryEvent extends KroBaseComponentEvent {
  declare _category: unknown

  override Init(type?: string, category?: unknown): void {
    super.Init(type)
    this._category = category
  }

  getCategory(): unknown {
    return this._category
  }
}

/** The pointer entered or left what belongs to a category. */
export class KroCategoryRolloverEvent extends CategoryEvent {
  static readonly TYPE_OVER = 'categoryRollOver'
  static readonly TYPE_OUT = 'categoryRollOut'

  constructor(type?: string, category?: unknown) {
    super()
    if (new.target === KroCategoryRolloverEvent) this.Init(type, category)
  }
}
KroObj.createSubclass(KroCategoryRolloverEvent, KroBaseComponentEvent, 'KroCategoryRolloverEvent')

export class KroHideShowCategoryEvent extends CategoryEvent {
  static readonly TYPE_HIDE = 'hideCategory'
  static readonly TYPE_SHOW = 'showCategory'

  constructor(type?: string, category?: unknown) {
    super()
    if (new.target === KroHideShowCategoryEvent) this.Init(type, category)
  }
}
KroObj.createSubclass(KroHideShowCategoryEvent, KroBaseComponentEvent, 'KroHideShowCategoryEvent')

export class KroPanEvent extends eventOf('kroPan', 'subType', 'newX', 'newY', 'oldX', 'oldY', 'animator')<
  [string, number, number, number, number, KroAnimator]
> {
  static readonly SUBTYPE_DRAG_PAN_BEGIN = 'dragPanBegin'
  static readonly SUBTYPE_DRAG_PAN_END = 'dragPanEnd'
  static readonly SUBTYPE_PANNED = 'panned'
  static readonly SUBTYPE_PANNING = 'panning'
}
KroObj.createSubclass(KroPanEvent, KroBaseComponentEvent, 'KroPanEvent')

/** Listeners of a zoom to fit may replace the bounds that it is about to fit. */
export class KroZoomEvent extends eventOf(
  'kroZoom',
  'subType',
  'newZoom',
  'oldZoom',
  'animator',
  'zoomToFitBounds',
  'centerPoint',
)<[string, number, number, KroAnimator, KroRectangle, KroPoint]> {
  static readonly SUBTYPE_DRAG_ZOOM_BEGIN = 'dragZoomBegin'
  static readonly SUBTYPE_DRAG_ZOOM_END = 'dragZoomEnd'
  static readonly SUBTYPE_ZOOMED = 'zoomed'
  static readonly SUBTYPE_ZOOMING = 'zooming'
  static readonly SUBTYPE_ZOOM_TO_FIT = 'zoomToFit'

  setZoomToFitBounds(zoomToFitBounds: KroRectangle | undefined): void {
    this._zoomToFitBounds = zoomToFitBounds
  }
}
KroObj.createSubclass(KroZoomEvent, KroBaseComponentEvent, 'KroZoomEvent')

/** The user acted on an item that has an action. */
export class KroActionEvent extends eventOf('kroAct', 'subType', 'commandId', 'clientId')<
  [string, string, unknown]
> {
  static readonly SUBTYPE_ACTION = 'action'
  static readonly SUBTYPE_SET_ANCHOR = 'setAnchor'

  setClientId(clientId: unknown): void {
    this._clientId = clientId
  }
}
KroObj.createSubclass(KroActionEvent, KroBaseComponentEvent, 'KroActionEvent')

/** The user acted on a place of a map that has an action. The row is the one that the place shows. */
export class KroMapActionEvent extends eventOf('action', 'clientId', 'rowKey', 'action')<
  [string, unknown, unknown]
> {}
KroObj.createSubclass(KroMapActionEvent, KroBaseComponentEvent, 'KroMapActionEvent')

export class KroLogEvent extends eventOf('log', 'logType', 'level', 'message')<[string, number, string]> {
  static readonly PERFORMANCE = 'performance'
  static readonly LOG = 'log'
}
KroObj.createSubclass(KroLogEvent, KroBaseComponentEvent, 'KroLogEvent')
