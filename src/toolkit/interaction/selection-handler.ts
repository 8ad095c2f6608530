import { KroObj } from '../core/obj.ts'
import { isSelectable, type KroSelectable, type LogicalObject } from './logical-object.ts'

/**
 * The selected objects of one component, and the rules by which clicks change them. It tells its caller whether a
 * selection has changed; who else is to know is the caller's business. Each object answers itself whether it is
 * selected.
 */
export class KroSelectionHandler extends KroObj {
  static readonly TYPE_SINGLE = 's'
  static readonly TYPE_MULTIPLE = 'm'

  declare _type: string
  /** In the order in which they were selected. */
  declare _selection: KroSelectable[]
  /** The keys of selected objects that the last drawing lacks. */
  declare _missing: unknown[]
  /** All objects of the last drawing. Those of a component that draws nothing anew live on. */
  declare _targets: readonly (LogicalObject | undefined)[] | undefined

  /** That of "single" or "multiple"; with any other mode nothing can be selected. */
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

  /** Selects what the data say. Their ids may name several objects even where users select one. */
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
   * Goes on with the objects of a new drawing: each that has the key of a selected one takes its place. What is hidden, or
   * still on its way, is selected again when it comes back, unless somebody has been told of another selection since.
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

  /** The data have a selection of their own. */
  forget(): void {
    this._selection = []
    this._missing = []
  }

  /** Whether the selection has changed. Without a target the click went beside all objects. */
  processClick(clicked: LogicalObject | undefined, isMultiSelect?: boolean): boolean {
    if (clicked?.isUnrelatedToSelection?.()) return false
    const target = clicked && this._findPresent(clicked)
    // What he has touched has gone meanwhile.
    if (clicked && !target) return false
    const isMultiple = !!isMultiSelect && this._type === KroSelectionHandler.TYPE_MULTIPLE
    if (!isSelectable(target)) return !isMultiple && this.clearSelection()
    if (!target.isSelected()) return this._addToSelection(target, isMultiple)
    return isMultiple && this.removeFromSelection(target)
  }

  /** A new drawing may have come between a press and its end. */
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

  /** Ids may be objects that know their equals. */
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

/** Finds the first selectable object of an id, without going through all of them for an id that is a text. */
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
