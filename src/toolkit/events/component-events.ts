import type { KroAnimator } from '../animation/animator.ts'
import { KroObj } from '../core/obj.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import type { KroPoint, KroRectangle } from '../draw/values.ts'
import { eventOf, KroBaseComponentEvent } from './component-event.ts'
import { KroBaseEvent, type KroTouch, type KroTouchEvent } from './input-events.ts'

/** Fired when the user selects or deselects something, with the ids of everything that is selected now. */
export class KroSelectionEvent extends eventOf('selection', 'selection')<[unknown[]]> {}
KroObj.createSubclass(KroSelectionEvent, KroBaseComponentEvent, 'KroSelectionEvent')

/** Fired when the user has finished editing the value of a gauge. */
export class KroValueChangeEvent extends eventOf('valueChange', 'oldValue', 'newValue')<
  [number | null, number]
> {}
KroObj.createSubclass(KroValueChangeEvent, KroBaseComponentEvent, 'KroValueChangeEvent')

/** Asks the host page to open a popup next to the bounds of the object that launched it. */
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

/** Asks the host page to open one of its own menus. */
export class KroContextMenuEvent extends eventOf('contextMenu', 'nativeEvent', 'menuId')<[Event, string]> {}
KroObj.createSubclass(KroContextMenuEvent, KroBaseComponentEvent, 'KroContextMenuEvent')

/** Fired when a menu item was chosen. An item that runs a command has a client id, one that navigates a destination. */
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

/** Base class of events with two types, one of which is passed to the constructor. */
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

/** Fired when the pointer enters or leaves something that belongs to a category. */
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

/** For a zoom to fit, listeners may replace the bounds before the zoom happens. */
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

/** Fired when the user triggers the action of an item. */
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

/** Fired when the user triggers the action of a place on a map. The row key is that of the row that the place shows. */
export class KroMapActionEvent extends eventOf('action', 'clientId', 'rowKey', 'action')<
  [string, unknown, unknown]
> {}
KroObj.createSubclass(KroMapActionEvent, KroBaseComponentEvent, 'KroMapActionEvent')

export class KroLogEvent extends eventOf('log', 'logType', 'level', 'message')<[string, number, string]> {
  static readonly PERFORMANCE = 'performance'
  static readonly LOG = 'log'
}
KroObj.createSubclass(KroLogEvent, KroBaseComponentEvent, 'KroLogEvent')

/** A touch gesture that the touch manager has recognised. */
export class KroComponentTouchEvent extends KroBaseComponentEvent {
  static readonly TOUCH_HOLD_START_TYPE = 'touchholdstart'
  static readonly TOUCH_HOLD_MOVE_TYPE = 'touchholdmove'
  static readonly TOUCH_HOLD_END_TYPE = 'touchholdend'
  static readonly TOUCH_HOVER_START_TYPE = 'touchhoverstart'
  static readonly TOUCH_HOVER_MOVE_TYPE = 'touchhovermove'
  static readonly TOUCH_HOVER_END_TYPE = 'touchhoverend'
  static readonly TOUCH_HOVER_OVER_TYPE = 'touchhoverover'
  static readonly TOUCH_HOVER_OUT_TYPE = 'touchhoverout'
  static readonly TOUCH_CLICK_TYPE = 'touchclick'
  static readonly TOUCH_DOUBLE_CLICK_TYPE = 'touchdblclick'

  /** The object under the finger. */
  declare targetObj: KroDisplayable | undefined
  declare touch: KroTouch
  /** For a tap: the event that ended it. */
  declare touchEvent?: KroTouchEvent
  /** For the end of a hover: whether it was cancelled, rather than ended by lifting the finger. */
  declare _isCancelEvent?: boolean

  constructor(type?: string, targetObj?: KroDisplayable, touch?: KroTouch) {
    super()
    if (new.target === KroComponentTouchEvent) this.Init(type, targetObj, touch)
  }

  override Init(type?: string, targetObj?: KroDisplayable, touch?: KroTouch): void {
    super.Init(type)
    this.targetObj = targetObj
    this.touch = touch!
  }
}
KroObj.createSubclass(KroComponentTouchEvent, KroBaseComponentEvent, 'KroComponentTouchEvent')

/** Fired when the action popup opens or closes. */
export class KroActionTooltipEvent extends KroBaseComponentEvent {
  static readonly TOOLTIP_STARTED_TYPE = 'actiontooltipstarted'
  static readonly TOOLTIP_CLOSED_TYPE = 'actiontooltipclosed'

  /** The object that was tapped to open the popup. */
  declare targetObj: KroDisplayable | undefined

  constructor(type?: string, targetObj?: KroDisplayable) {
    super()
    if (new.target === KroActionTooltipEvent) this.Init(type, targetObj)
  }

  override Init(type?: string, targetObj?: KroDisplayable): void {
    super.Init(type)
    this.targetObj = targetObj
  }
}
KroObj.createSubclass(KroActionTooltipEvent, KroBaseComponentEvent, 'KroActionTooltipEvent')

/** Fired when an item of a legend is switched on or off. */
export class KroListItemEvent extends eventOf(
  'listItemShowHide',
  'listItemId',
  'attributeGroupId',
  'showHide',
  'nativeEvent',
)<[unknown, unknown, string, Event]> {
  static readonly SHOW = 'show'
  static readonly HIDE = 'hide'
}
KroObj.createSubclass(KroListItemEvent, KroBaseComponentEvent, 'KroListItemEvent')

/** Fired when the pointer enters or leaves a legend item. The hidden attributes are the category that it represents. */
export class KroLegendItemRollOverEvent extends eventOf(
  'legendItemRollOver',
  'listItemId',
  'attributeGroupId',
  'hideAttributes',
  'mouseState',
  'nativeEvent',
)<[unknown, unknown, unknown, string, Event]> {
  static readonly MOUSEOVER = 'mouseover'
  static readonly MOUSEOUT = 'mouseout'
}
KroObj.createSubclass(KroLegendItemRollOverEvent, KroBaseComponentEvent, 'KroLegendItemRollOverEvent')

export class ViewportChangeEvent extends eventOf(
  'viewportChange',
  'oldDimensions',
  'newDimensions',
  'nativeEvent',
)<[KroRectangle, KroRectangle, Event]> {}
KroObj.createSubclass(ViewportChangeEvent, KroBaseComponentEvent, 'ViewportChangeEvent')

/** Fired when another entry of a combo box is selected. */
export class KroComboBoxEvent extends KroBaseEvent {
  static readonly TYPE = 'comboBoxchange'

  declare _index: number

  constructor(index?: number, event?: Event) {
    super()
    if (new.target === KroComboBoxEvent) this.Init(index, event)
  }

  override Init(index: any = -1, event?: any): void {
    super.Init(KroComboBoxEvent.TYPE)
    this._index = index
    this._event = event
  }

  getIndex(): number {
    return this._index
  }
}
KroObj.createSubclass(KroComboBoxEvent, KroBaseEvent, 'KroComboBoxEvent')

/** Fired when the controls of a map are opened or closed. */
export class KroControlPanelEvent extends KroBaseEvent {
  static readonly TYPE_SHOW = 'kroPZCPExpand'
  static readonly TYPE_HIDE = 'kroPZCPCollapse'

  constructor(type?: string) {
    super()
    if (new.target === KroControlPanelEvent) this.Init(type)
  }
}
KroObj.createSubclass(KroControlPanelEvent, KroBaseEvent, 'KroControlPanelEvent')
