import { KroObj } from '../core/obj.ts'
import { isSelectable, type KroSelectable, type LogicalObject } from './logical-object.ts'

/**
 * The selected objects of one component, and the rules by which clicks change the selection. Methods return whether the
 * selection has changed; telling others is up to the caller. Each object knows whether it is selected.
 */
export class KroSelectionHandler extends KroObj {
  static readonly TYPE_SINGLE = 's'
  static readonly TYPE_MULTIPLE = 'm'

  declare _type: string
  /** In the order in which they were selected. */
  declare _selection: KroSelectable[]
  /** The keys of selected objects that are missing from the last drawing. */
  declare _missing: unknown[]
  /** All objects of the last drawing. Undefined for components that keep their objects. */
  declare _targets: readonly (LogicalObject | undefined)[] | undefined

  /** Returns the type for "single" or "multiple". Any other mode selects nothing. */
  static typeOf(mode: string | undefined): string | undefined {
    if (mode === 'single') return KroSelectionHandler.TYPE_SINGLE
    return mode === 'multiple' ? KroSelectionHandler.TYPE_MULTIPLE : undefined
  }

  constructor(type?: string) {
    super()
    if (new.target === KroSelectionHandler) this.Init(type)
  }

  Init(type?: string): void {
    this._type = type || KroSelectionHandler.TYPE_SINGLE
    this.forget()
  }

  getType(): string {
    return this._type
  }

  getSelectedCount(): number {
    return this._selection.length
  }

  getSelection(): KroSelectable[] {
    return this._selection.slice()
  }

  /** Selects the objects that the data name. There may be several even if the user can select only one. */
  processInitialSelections(
    selectedIds: readonly unknown[] | undefined,
    targets: readonly (LogicalObject | undefined)[] | undefined,
  ): void {
    if (!selectedIds?.length || !targets) return
    const find = finderOf(targets)
    for (const id of selectedIds) {
      const target = find(id)
      if (target) this._addToSelection(target, true)
    }
  }

  /**
   * Transfers the selection to the objects of a new drawing, by their keys. Objects that are hidden or not loaded yet
   * are selected again when they come back, unless the selection has changed since.
   */
  replaceTargets(targets: readonly (LogicalObject | undefined)[]): void {
    this._targets = targets
    const keys = [...this._selection.map(keyOf), ...this._missing]
    if (!keys.length) return
    const find = finderOf(targets, keyOf)
    this._missing = keys.filter(key => !find(key))
    this._selection = [...new Set(keys.flatMap(key => find(key) ?? []))]
    for (const target of this._selection) if (!target.isSelected()) target.setSelected(true)
  }

  /** Empties the selection, for new data that bring their own. */
  forget(): void {
    this._selection = []
    this._missing = []
  }

  /** Returns whether the selection has changed. The target is undefined when the click was outside all objects. */
  processClick(clicked: LogicalObject | undefined, isMultiSelect?: boolean): boolean {
    if (clicked?.isUnrelatedToSelection?.()) return false
    const target = clicked && this._findPresent(clicked)
    // The clicked object has been removed in the meantime.
    if (clicked && !target) return false
    const isMultiple = !!isMultiSelect && this._type === KroSelectionHandler.TYPE_MULTIPLE
    if (!isSelectable(target)) return !isMultiple && this.clearSelection()
    if (!target.isSelected()) return this._addToSelection(target, isMultiple)
    return isMultiple && this.removeFromSelection(target)
  }

  /** Returns the object that represents the same item in the last drawing, which may be newer than the press. */
  _findPresent(object: LogicalObject): LogicalObject | undefined {
    if (!this._targets || !isSelectable(object) || this._targets.includes(object)) return object
    return finderOf(this._targets, keyOf)(keyOf(object))
  }

  processMouseOver(target: LogicalObject | undefined): void {
    if (isSelectable(target)) target.showHoverEffect?.()
  }

  processMouseOut(target: LogicalObject | undefined): void {
    if (isSelectable(target)) target.hideHoverEffect?.()
  }

  _addToSelection(target: KroSelectable, addToExisting: boolean): boolean {
    if (target.isSelected()) return false
    if (!addToExisting) this.clearSelection()
    target.setSelected(true)
    this._selection.push(target)
    this._missing = []
    return true
  }

  removeFromSelection(target: KroSelectable): boolean {
    if (!target.isSelected()) return false
    target.setSelected(false)
    const index = this._selection.indexOf(target)
    if (index >= 0) this._selection.splice(index, 1)
    this._missing = []
    return true
  }

  clearSelection(): boolean {
    if (!this._selection.length) return false
    while (this._selection.length) this._selection.pop()!.setSelected(false)
    this._missing = []
    return true
  }

  /** Ids may be objects that have an `equals` method. */
  static _isEquals(a: unknown, b: unknown): boolean {
    return a === b || !!(a as Partial<Id> | undefined)?.equals?.(b)
  }
}
KroObj.createSubclass(KroSelectionHandler, KroObj, 'KroSelectionHandler')

interface Id {
  equals(other: unknown): boolean
}

function keyOf(object: LogicalObject): unknown {
  return object.getKey ? object.getKey() : object.getId?.()
}

/** Returns a function that finds the first selectable object by its id. String ids are found without a search. */
function finderOf(
  targets: readonly (LogicalObject | undefined)[],
  idOf: (target: LogicalObject) => unknown = target => target.getId?.(),
): (id: unknown) => KroSelectable | undefined {
  const byId = new Map<unknown, KroSelectable>()
  for (const target of targets) {
    const id = target && idOf(target)
    if (id != null && !byId.has(id) && isSelectable(target)) byId.set(id, target)
  }
  return id => {
    const same = byId.get(id)
    if (same || !(id as Partial<Id> | null)?.equals) return same
    for (const [other, target] of byId) if (KroSelectionHandler._isEquals(id, other)) return target
    return undefined
  }
}
