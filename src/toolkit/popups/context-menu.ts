import type { KroHtmlContextMenuHandler } from '../back-end/context-menu.ts'
import type { KroXmlNode } from '../browser/xml.ts'
import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import { type KroContextMenuEvent, KroContextMenuSelectEvent } from '../events/component-events.ts'
import type { KroBaseEvent } from '../events/input-events.ts'

/** One item of a menu. Flags are attribute values: any that is not empty counts as set. */
export class KroContextMenuItem extends KroObj {
  declare _event: KroContextMenuSelectEvent
  declare _text: string | undefined
  declare _disabled: string | undefined
  declare _separatorBefore: string | undefined

  constructor(event?: KroContextMenuSelectEvent, text?: string, disabled?: string, separatorBefore?: string) {
    super()
    if (new.target === KroContextMenuItem) this.Init(event!, text, disabled, separatorBefore)
  }

  Init(event: KroContextMenuSelectEvent, text?: string, disabled?: string, separatorBefore?: string): void {
    this._event = event
    this._text = text
    this._disabled = disabled
    this._separatorBefore = separatorBefore
  }

  /** Returns the event that the page receives when the item is chosen. */
  getEvent(): KroContextMenuSelectEvent {
    return this._event
  }

  getText(): string | undefined {
    return this._text
  }

  isDisabled(): boolean {
    return !!this._disabled
  }

  hasSeparatorBefore(): boolean {
    return !!this._separatorBefore
  }
}
KroObj.createSubclass(KroContextMenuItem, KroObj, 'KroContextMenuItem')

/**
 * The menus of a component's objects, as its document defines them. With a mouse, the page opens its own popup; on a
 * phone, the items are drawn.
 *
 * Each container holds the menus for one state of the selection, followed by the items that they share:
 *
 *     <menus t="contextMenu" id="popupId">
 *       <menu i="0,1"/>
 *       <items>
 *         <item t="Open" id="commandId"/>
 *         <item t="Details" d="destination" tf="frame" di="" sb="true"/>
 *       </items>
 *     </menus>
 */
export class KroContextMenuHandler extends KroObj {
  static readonly TYPE_BODY_CONTEXT_MENU = 'bodyContextMenu'
  static readonly TYPE_CONTEXT_MENU = 'contextMenu'
  static readonly TYPE_MULTI_SELECT_CONTEXT_MENU = 'multiSelectContextMenu'

  static readonly _ATTR_MENU_CONTAINER_TYPE = 't'
  static readonly _ATTR_MENU_CONTAINER_POPUP_ID = 'id'
  static readonly _ATTR_MENU_ITEMS = 'i'
  static readonly _ATTR_ITEM_TEXT = 't'
  static readonly _ATTR_ITEM_DISABLED = 'di'
  static readonly _ATTR_ITEM_SEP_BEFORE = 'sb'
  static readonly _ATTR_ITEM_CLIENT_ID = 'id'
  static readonly _ATTR_ITEM_DESTINATION = 'd'
  static readonly _ATTR_ITEM_TARGET_FRAME = 'tf'

  declare _context: KroContext
  declare _impl: KroHtmlContextMenuHandler | undefined
  declare _containers: KroXmlNode[]

  constructor(context?: KroContext) {
    super()
    if (new.target === KroContextMenuHandler) this.Init(context!)
  }

  Init(context: KroContext): void {
    this._context = context
    this._impl = context.getImplFactory().newContextMenuHandler()
    this._impl?.setObj(this)
    this._containers = []
  }

  getContext(): KroContext {
    return this._context
  }

  add(container: KroXmlNode): void {
    this._containers.push(container)
  }

  prepareMenuItems(event: KroBaseEvent, menuType: string, menuId?: unknown): void {
    this._impl?.prepareMenuItems(event, menuType, menuId)
  }

  /** Returns the event that asks the page to open the popup with the menu. */
  show(event: KroBaseEvent, menuType: string, menuId?: unknown): KroContextMenuEvent | undefined {
    return this._impl?.getMenuEvent(this._containers, event, menuType, menuId)
  }

  /** Returns the items of a menu. The id is the position of the menu, and only matters for menus of single objects. */
  getMenuItems(menuType: string, menuId?: unknown): KroContextMenuItem[] | undefined {
    const position = menuType === KroContextMenuHandler.TYPE_CONTEXT_MENU ? Number(menuId || 0) : 0
    for (const container of this._containers) {
      if (container.getAttribute(KroContextMenuHandler._ATTR_MENU_CONTAINER_TYPE) !== menuType) continue
      const children = container.getChildNodes()
      const positions = children[position]?.getAttribute(KroContextMenuHandler._ATTR_MENU_ITEMS)
      if (!positions) continue
      const items = children.at(-1)!.getChildNodes()
      return positions.split(',').flatMap(index => {
        const item = items[Number(index)]
        return item ? itemOf(item, menuType) : []
      })
    }
    return undefined
  }
}
KroObj.createSubclass(KroContextMenuHandler, KroObj, 'KroContextMenuHandler')

function itemOf(node: KroXmlNode, menuType: string): KroContextMenuItem {
  const attributes = KroContextMenuHandler
  const event = new KroContextMenuSelectEvent(
    menuType,
    node.getAttribute(attributes._ATTR_ITEM_CLIENT_ID),
    node.getAttribute(attributes._ATTR_ITEM_DESTINATION),
    node.getAttribute(attributes._ATTR_ITEM_TARGET_FRAME),
  )
  return new KroContextMenuItem(
    event,
    node.getAttribute(attributes._ATTR_ITEM_TEXT),
    node.getAttribute(attributes._ATTR_ITEM_DISABLED),
    node.getAttribute(attributes._ATTR_ITEM_SEP_BEFORE),
  )
}
