import type { ComponentCallback } from '../browser/event-dispatcher.ts'
import { KroObj } from '../core/obj.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import type { KroPoint, KroRectangle } from '../draw/values.ts'
import type { KroKeyboardEvent, KroMouseEvent } from '../events/input-events.ts'
import type { KroShowPopupBehavior } from '../popups/popup-behavior.ts'

// A component's shapes stand for logical objects: data items, titles, labels. Each plays the roles that it likes, by
// offering their operations. Whoever needs one asks whether it is there; what is optional in a role may be missing
// even where the role is played.

export interface KroLogicalObject {
  /** All that draws the object. */
  getDisplayables(): KroDisplayable[]
}

/** Positions count from the stage's top left corner. */
export interface KroTooltipSource {
  getTooltip?(target?: KroDisplayable, x?: number, y?: number): string | undefined
  /** Wins over the tooltip, and has a coloured border. */
  getDatatip?(target?: KroDisplayable, x?: number, y?: number): string | undefined
  getDatatipColor?(target?: KroDisplayable): string | undefined
}

export interface KroSelectable {
  /** What a selection is known by outside: a string, or an object that has `equals`. */
  getId(): unknown
  /** What tells it from others in old and new data, where its id says only where it stands. */
  getKey?(): unknown
  isSelectable(): boolean
  isSelected(): boolean
  /** Only a selection handler calls this. */
  setSelected(selected: boolean): void
  showHoverEffect?(): void
  hideHoverEffect?(): void
  /** A click on such an object leaves the selection as it is. */
  isUnrelatedToSelection?(): boolean
}

/** What can have the keyboard focus. */
export interface KroKeyboardNavigable {
  /** Who gets the focus next. For a click this is the object that was clicked. */
  getNextNavigable(event: KroKeyboardEvent | KroMouseEvent): KroKeyboardNavigable | undefined
  /** On the stage, as for all objects of the component. */
  getKeyboardBoundingBox(): KroRectangle
  showKeyboardFocusEffect(): void
  hideKeyboardFocusEffect(): void
  isShowingKeyboardFocusEffect(): boolean
  /** On the stage; without it a menu opens at the corner of the box. */
  getContextMenuLocation?(): KroPoint
}

export interface KroCategoricalObject {
  getCategories(): unknown[]
}

export interface KroContextMenuSource {
  getContextMenuId?(): unknown
  getContextMenuLocation?(): KroPoint
}

/** What opens popups of the page, or runs its commands. */
export interface KroPopupSource {
  /** The object's key in the data of the page. */
  getId(): unknown
  getShowPopupBehaviors?(): KroShowPopupBehavior[] | undefined
  /** On the stage; without it a popup opens next to the pointer. */
  getPopupBounds?(behavior: KroShowPopupBehavior): KroRectangle | undefined
  /** A click on a command component is reported as its action. */
  isCommandComponent?(): boolean
  /** Tells events who they are about; without it they carry the object's id. */
  getContextCallback?(): ComponentCallback | undefined
  getContextCallbackObj?(): unknown
}

/** What takes clicks in a way of its own. */
export interface ClickTarget {
  isDoubleClickable?(): boolean
  isClickEventPropagationStopped?(): boolean
}

/** Makes input as a user would, on one part of a widget. */
export interface KroAutomationContainer {
  dispatchTestEvent(subId: number, type: string, params?: string): void
}

/** Any object that stands behind a shape. */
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

/** Gives a shape a tip, and nothing else. */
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
