import type { ComponentCallback } from '../browser/event-dispatcher.ts'
import { KroObj } from '../core/obj.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import type { KroPoint, KroRectangle } from '../draw/values.ts'
import type { KroKeyboardEvent, KroMouseEvent } from '../events/input-events.ts'
import type { KroShowPopupBehavior } from '../popups/popup-behavior.ts'

// A component's shapes represent logical objects: data items, titles, labels. An object takes on a role by having its
// methods, and callers check for a method before they use it. Optional methods may be missing even if an object has the
// role.

export interface KroLogicalObject {
  /** Returns all shapes that draw the object. */
  getDisplayables(): KroDisplayable[]
}

/** Positions are relative to the stage's top left corner. */
export interface KroTooltipSource {
  getTooltip?(target?: KroDisplayable, x?: number, y?: number): string | undefined
  /** Wins over the tooltip, and is shown with a coloured border. */
  getDatatip?(target?: KroDisplayable, x?: number, y?: number): string | undefined
  getDatatipColor?(target?: KroDisplayable): string | undefined
}

export interface KroSelectable {
  /** Identifies the object in selections outside the component: a string, or an object that has `equals`. */
  getId(): unknown
  /** Identifies the object across old and new data, if its id only tells its position. */
  getKey?(): unknown
  isSelectable(): boolean
  isSelected(): boolean
  /** Only a selection handler calls this. */
  setSelected(selected: boolean): void
  showHoverEffect?(): void
  hideHoverEffect?(): void
  /** Whether a click on the object leaves the selection as it is. */
  isUnrelatedToSelection?(): boolean
}

/** An object that can have the keyboard focus. */
export interface KroKeyboardNavigable {
  /** Returns the object that gets the focus next. For a click, this is the clicked object. */
  getNextNavigable(event: KroKeyboardEvent | KroMouseEvent): KroKeyboardNavigable | undefined
  /** In stage coordinates, like the boxes of all other objects. */
  getKeyboardBoundingBox(): KroRectangle
  showKeyboardFocusEffect(): void
  hideKeyboardFocusEffect(): void
  isShowingKeyboardFocusEffect(): boolean
  /** In stage coordinates. Without this, a menu opens at the corner of the box. */
  getContextMenuLocation?(): KroPoint
}

export interface KroCategoricalObject {
  getCategories(): unknown[]
}

export interface KroContextMenuSource {
  getContextMenuId?(): unknown
  getContextMenuLocation?(): KroPoint
}

/** An object that opens popups of the page, or runs its commands. */
export interface KroPopupSource {
  /** Returns the object's key in the data of the page. */
  getId(): unknown
  getShowPopupBehaviors?(): KroShowPopupBehavior[] | undefined
  /** In stage coordinates. Without bounds, a popup opens next to the pointer. */
  getPopupBounds?(behavior: KroShowPopupBehavior): KroRectangle | undefined
  /** Whether a click on the object fires an action event. */
  isCommandComponent?(): boolean
  /** Adds information about the object to events. Without this, events carry the object's id. */
  getContextCallback?(): ComponentCallback | undefined
  getContextCallbackObj?(): unknown
}

/** An object that handles clicks in its own way. */
export interface ClickTarget {
  isDoubleClickable?(): boolean
  isClickEventPropagationStopped?(): boolean
}

/** Simulates user input on a part of a widget. */
export interface KroAutomationContainer {
  dispatchTestEvent(subId: number, type: string, params?: string): void
}

/** Any object that a shape can represent. */
export interface LogicalObject
  extends Partial<KroLogicalObject>,
    KroTooltipSource,
    Partial<KroSelectable>,
    Partial<KroKeyboardNavigable>,
    Partial<KroCategoricalObject>,
    KroContextMenuSource,
    Partial<KroPopupSource>,
    ClickTarget {}

export function isSelectable(obj: LogicalObject | undefined): obj is LogicalObject & KroSelectable {
  return !!obj?.isSelectable?.()
}

export function isNavigable(obj: LogicalObject | undefined): obj is LogicalObject & KroKeyboardNavigable {
  return !!obj?.getNextNavigable
}

/** Gives a shape a tooltip, and nothing else. */
export class KroSimpleObjPeer extends KroObj implements KroTooltipSource {
  declare _tooltip: string | undefined
  declare _datatip: string | undefined
  declare _datatipColor: string | undefined

  constructor(tooltip?: string, datatip?: string, datatipColor?: string) {
    super()
    if (new.target === KroSimpleObjPeer) this.Init(tooltip, datatip, datatipColor)
  }

  Init(tooltip?: string, datatip?: string, datatipColor?: string): void {
    this._tooltip = tooltip
    this._datatip = datatip
    this._datatipColor = datatipColor
  }

  getTooltip(): string | undefined {
    return this._tooltip
  }

  setTooltip(tooltip: string | undefined): void {
    this._tooltip = tooltip
  }

  getDatatip(): string | undefined {
    return this._datatip
  }

  setDatatip(datatip: string | undefined): void {
    this._datatip = datatip
  }

  getDatatipColor(): string | undefined {
    return this._datatipColor
  }

  setDatatipColor(color: string | undefined): void {
    this._datatipColor = color
  }
}
KroObj.createSubclass(KroSimpleObjPeer, KroObj, 'KroSimpleObjPeer')
