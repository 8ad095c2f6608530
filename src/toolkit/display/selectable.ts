import type { KroTimer } from '../animation/timer.ts'
import { KroObj } from '../core/obj.ts'
import type { KroBaseDrawEffect } from '../draw/effects.ts'
import { KroSolidFill } from '../draw/fills.ts'
import type { PathCommands } from '../draw/path.ts'
import type { KroStroke } from '../draw/strokes.ts'
import type { KroShape } from './container.ts'
import type { KroContext } from './context.ts'
import type { KroDisplayable } from './displayable.ts'
import { KroMarker, type MarkerArgs } from './marker/marker.ts'
import type { ArcArgs } from './platform-types.ts'
import { KroSelectionEffectUtils, type Look } from './selection.ts'
import { KroArc, KroPath, KroPolygon } from './shapes.ts'

/** Keeps the data objects of a component in drawing order, with hovered and selected ones above the others. */
export interface KroZOrderManager {
  /** Called for an object that is now hovered or selected. */
  bringToFrontOfSelection(obj: KroDisplayable): void
  pushToBackOfSelection(obj: KroDisplayable): void
  /** Sets how many neighbours stay above the selected objects. */
  setNumFrontObjs?(count: number): void
}

/**
 * Adds the states hovered ("selecting") and selected to a shape class. Both change the stroke, fill and effects of the
 * shape, raise it above its neighbours, and also apply to its related objects.
 */
function selectable<Base extends new (...args: any[]) => KroShape>(Shape: Base) {
  return class extends Shape {
    declare _bSelecting: boolean
    declare _bSelected: boolean
    declare _dataColor: string
    declare _relatedLogicalObjects: KroDisplayable[]
    declare _bZorder: boolean
    declare _zOrderManager: KroZOrderManager | undefined

    declare _bSelectedShadow: boolean
    declare _selectionType: number
    declare _selectionEffects: KroBaseDrawEffect[] | undefined
    declare _normalLook: Look | undefined
    declare _hoverStroke: KroStroke | undefined
    declare _selectedLook: Look | undefined
    declare _pendingLook: Partial<Look> | undefined
    declare _applyStrokeTimer: KroTimer | undefined

    override Init(context: KroContext, ...args: any[]): void {
      super.Init(context, ...args)
      this._bSelecting = false
      this._bSelected = false
      this._dataColor = '#000000'
      this._relatedLogicalObjects = []
      this._bZorder = true
      this._bSelectedShadow = true
      this._selectionType = KroSelectionEffectUtils.getSelectionType(context)
    }

    isHoverEffectShown(): boolean {
      return this._bSelecting
    }

    showHoverEffect(): void {
      this.SetSelectionMouseOver(true)
    }

    hideHoverEffect(): void {
      this.SetSelectionMouseOver(false)
    }

    /** Also applies to the related objects, but not to theirs. */
    SetSelectionMouseOver(isHovered: boolean): void {
      this.SetSelectionMouseOverSelf(isHovered)
      for (const obj of this._relatedLogicalObjects as Partial<this>[])
        obj.SetSelectionMouseOverSelf?.(isHovered)
    }

    SetSelectionMouseOverSelf(isHovered: boolean): void {
      if (isHovered === this._bSelecting) return
      this._bSelecting = isHovered
      this._reorder(isHovered)
      this.ApplySelectingState()
    }

    isSelected(): boolean {
      return this._bSelected
    }

    /** Also applies to the related objects, but not to theirs. */
    setSelected(isSelected: boolean): void {
      this.SetSelectedSelf(isSelected)
      for (const obj of this._relatedLogicalObjects as Partial<this>[]) obj.SetSelectedSelf?.(isSelected)
    }

    SetSelectedSelf(isSelected: boolean): void {
      if (isSelected === this._bSelected) return
      this._bSelected = isSelected
      this._reorder(isSelected)
      this.ApplySelectionState()
    }

    ApplySelectingState(): void {
      KroSelectionEffectUtils.applySelectingState(this, this._dataColor)
    }

    ApplySelectionState(): void {
      KroSelectionEffectUtils.applySelectionState(this, this._dataColor)
    }

    /** Shapes that are still hovered or selected stay in front. */
    _reorder(isInFront: boolean): void {
      if (!this._bZorder) return
      if (isInFront) this._zOrderManager?.bringToFrontOfSelection(this)
      else if (!this._bSelecting && !this._bSelected) this._zOrderManager?.pushToBackOfSelection(this)
    }

    /** Makes an object follow the state of this one from now on. */
    addRelatedObject(obj: KroDisplayable): void {
      this._relatedLogicalObjects.push(obj)
    }

    /** Sets the colour that the looks of the states derive from. Takes effect at the next change of state. */
    setDataColor(color: string): void {
      this._dataColor = color
    }

    /** Sets whether the object casts a shadow while it is selected. */
    setSelectedShadow(hasShadow: boolean): void {
      this._bSelectedShadow = hasShadow
    }

    /** Sets whether the states change the drawing order. */
    setZorder(isReordered: boolean): void {
      this._bZorder = isReordered
    }

    setZOrderManager(manager: KroZOrderManager | undefined): void {
      this._zOrderManager = manager
    }

    override destroy(): void {
      this._applyStrokeTimer?.stop()
      super.destroy()
    }
  }
}

export class KroSelectableArc extends selectable(KroArc) {
  constructor(context?: KroContext, ...args: ArcArgs) {
    super()
    if (new.target === KroSelectableArc) this.Init(context!, ...args)
  }
}
KroObj.createSubclass(KroSelectableArc, KroArc, 'KroSelectableArc')

export class KroSelectablePath extends selectable(KroPath) {
  constructor(context?: KroContext, cmds?: string | PathCommands, id?: string) {
    super()
    if (new.target === KroSelectablePath) this.Init(context!, cmds, id)
  }
}
KroObj.createSubclass(KroSelectablePath, KroPath, 'KroSelectablePath')

export class KroSelectablePolygon extends selectable(KroPolygon) {
  constructor(context?: KroContext, points?: number[], id?: string) {
    super()
    if (new.target === KroSelectablePolygon) this.Init(context!, points, id)
  }
}
KroObj.createSubclass(KroSelectablePolygon, KroPolygon, 'KroSelectablePolygon')

/** A point of a line, which is invisible until it is hovered or selected. Then it is shown as a ring. */
export class KroSelectableLineMarker extends KroMarker {
  declare _zOrderManager: KroZOrderManager | undefined

  constructor(context?: KroContext, ...args: MarkerArgs) {
    super()
    if (new.target === KroSelectableLineMarker) this.Init(context!, ...args)
  }

  setZOrderManager(manager: KroZOrderManager | undefined): void {
    this._zOrderManager = manager
  }

  override ApplySelectingState(): void {
    this._applyRing()
  }

  override ApplySelectionState(): void {
    this._applyRing()
  }

  _applyRing(): void {
    if (this._bSelected || this._bSelecting) {
      this._zOrderManager?.bringToFrontOfSelection(this)
      if (!('stroke' in this._savedLook)) this._savedLook = { stroke: this.getStroke(), fill: this.getFill() }
      const color = this._bSelected ? '#000000' : this._dataColor
      this.setStroke(KroSelectionEffectUtils.createSelectingStroke(color))
      this.setFill(new KroSolidFill('#000000', 0.001))
    } else {
      this._zOrderManager?.pushToBackOfSelection(this)
      this.setStroke(this._savedLook.stroke)
      this.setFill(this._savedLook.fill)
      this._savedLook = {}
    }
  }
}
KroObj.createSubclass(KroSelectableLineMarker, KroMarker, 'KroSelectableLineMarker')
