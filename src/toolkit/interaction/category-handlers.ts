import { KroObj } from '../core/obj.ts'
import { KroArrayUtils } from '../core/utils.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroCategoryRolloverEvent, KroHideShowCategoryEvent } from '../events/component-events.ts'
import type { LogicalObject } from './logical-object.ts'

// What happens to a component's objects when the user points at a category, such as a series, or switches it off.

type Objects = readonly (LogicalObject | null | undefined)[]

const DIM_ALPHA = 0.35

/** Dims all objects outside the category under the pointer. */
export const KroCategoryRolloverHandler = {
  processEvent(event?: KroCategoryRolloverEvent | null, objects?: Objects | null, dimAlpha?: number): void {
    if (!event) return
    const isOver = event.getType() === KroCategoryRolloverEvent.TYPE_OVER
    const alpha = isOver ? dimAlpha || DIM_ALPHA : 1
    for (const obj of withCategories(objects)) {
      if (!isIn(event.getCategory(), obj))
        KroCategoryRolloverHandler._updateAlpha(obj.getDisplayables?.(), alpha)
    }
  },

  _updateAlpha(displayables: readonly KroDisplayable[] | undefined, alpha: number): void {
    for (const displayable of displayables ?? []) displayable.setAlpha(alpha)
  },
}
KroObj.createSubclass(KroCategoryRolloverHandler, KroObj, 'KroCategoryRolloverHandler')

/** Hides or shows all objects of a category. */
export const KroHideShowCategoryHandler = {
  processEvent(event?: KroHideShowCategoryEvent | null, objects?: Objects | null): void {
    if (!event) return
    const visible = event.getType() !== KroHideShowCategoryEvent.TYPE_HIDE
    for (const obj of withCategories(objects)) {
      if (isIn(event.getCategory(), obj))
        KroHideShowCategoryHandler._updateVisible(obj.getDisplayables?.(), visible)
    }
  },

  _updateVisible(displayables: readonly KroDisplayable[] | undefined, visible: boolean): void {
    for (const displayable of displayables ?? []) displayable.setVisible(visible)
  },
}
KroObj.createSubclass(KroHideShowCategoryHandler, KroObj, 'KroHideShowCategoryHandler')

function withCategories(objects: Objects | null | undefined): LogicalObject[] {
  return (objects ?? []).filter((obj): obj is LogicalObject => !!obj?.getCategories)
}

function isIn(category: unknown, obj: LogicalObject): boolean {
  return KroArrayUtils.indexOf(obj.getCategories!(), category) >= 0
}
