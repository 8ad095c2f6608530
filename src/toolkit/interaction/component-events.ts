import { eventOf, KroBaseComponentEvent } from '../browser/component-event.ts'
import { KroObj } from '../core/obj.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import type { KroRectangle } from '../draw/values.ts'
import { KroBaseEvent, type KroTouch, type KroTouchEvent } from './input-events.ts'

/** What a finger means, as the touch manager has understood it. */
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

  /** What lies under the finger. */
  declare targetObj: KroDisplayable | undefined
  declare touch: KroTouch
  /** Of a tap: the event that ended it. */
  declare touchEvent?: KroTouchEvent
  /** Of a hover that ends: it was broken off, no finger was lifted. */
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

/** The drawn popup of actions has opened or closed. */
export class KroActionTooltipEvent extends KroBaseComponentEvent {
  static readonly TOOLTIP_STARTED_TYPE = 'actiontooltipstarted'
  static readonly TOOLTIP_CLOSED_TYPE = 'actiontooltipclosed'

  /** What was tapped to open it. */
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

/** An item of a legend's list was switched on or off. */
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

/** The pointer entered or left an item of a legend; the hidden attributes are the category that it stands for. */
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

/** Another entry of a combo box was chosen. */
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

/** The controls over a map were opened or closed. */
export class KroControlPanelEvent extends KroBaseEvent {
  static readonly TYPE_SHOW = 'kroPZCPExpand'
  static readonly TYPE_HIDE = 'kroPZCPCollapse'

  constructor(type?: string) {
    super()
    if (new.target === KroControlPanelEvent) this.Init(type)
  }
}
KroObj.createSubclass(KroControlPanelEvent, KroBaseEvent, 'KroControlPanelEvent')
