import { KroTimer } from '../animation/timer.ts'
import { KroObj } from '../core/obj.ts'
import type { KroContext } from '../display/context.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import type { KroContextMenuItem } from './context-menu.ts'

/** Passed to the listener of an action: what the popup was opened for, and the menu item that the action represents. */
export interface ActionEvent {
  targetObj: KroDisplayable | undefined
  menuItem?: KroContextMenuItem
}

export type ActionListener = (this: any, event: ActionEvent) => void

/** An action in the action popup. */
export class KroCustomTooltipItem extends KroObj {
  declare _context: KroContext
  declare _id: string
  declare _text: string | undefined
  declare _listener: ActionListener | undefined
  declare _listenerObj: unknown
  declare _menuItem: KroContextMenuItem | undefined

  constructor(
    context?: KroContext,
    id?: string,
    text?: string,
    listener?: ActionListener,
    listenerObj?: unknown,
  ) {
    super()
    if (new.target === KroCustomTooltipItem) this.Init(context!, id!, text, listener, listenerObj)
  }

  Init(context: KroContext, id: string, text?: any, listener?: any, listenerObj?: any): void {
    this._context = context
    this._id = id
    this._text = text
    this._listener = listener
    this._listenerObj = listenerObj
  }

  getId(): string {
    return this._id
  }

  getText(): string | undefined {
    return this._text
  }

  isDisabled(): boolean {
    return !!this._menuItem?.isDisabled()
  }

  /** Calls the listener after the tap that chose the action is over. */
  FireActionTooltipItem(targetObj: KroDisplayable | undefined): void {
    if (!this._listener || !this._listenerObj) return
    const event = { targetObj, menuItem: this._menuItem }
    const fire = () => this._listener!.call(this._listenerObj, event)
    new KroTimer(this._context, 1, fire, undefined, 1).start()
  }
}
KroObj.createSubclass(KroCustomTooltipItem, KroObj, 'KroCustomTooltipItem')

/** An action that represents an item of a menu from the component's document. */
export class KroContextMenuTooltipItem extends KroCustomTooltipItem {
  constructor(
    context?: KroContext,
    id?: string,
    listener?: ActionListener,
    listenerObj?: unknown,
    menuItem?: KroContextMenuItem,
  ) {
    super()
    if (new.target === KroContextMenuTooltipItem) this.Init(context!, id!, listener, listenerObj, menuItem)
  }

  override Init(context: KroContext, id: string, listener?: any, listenerObj?: any, menuItem?: any): void {
    super.Init(context, id, menuItem.getText(), listener, listenerObj)
    this._menuItem = menuItem
  }
}
KroObj.createSubclass(KroContextMenuTooltipItem, KroCustomTooltipItem, 'KroContextMenuTooltipItem')
