import { KroObj } from '../core/obj.ts'
import type { KroRectangle } from '../draw/values.ts'
import type { KroContext } from './context.ts'
import type { KroDisplayable } from './displayable.ts'

/** The box of an object that need not be on the page, measured once. */
export const KroDisplayableUtils = {
  /** Puts the object on the stage for a moment. Without a context it answers what is known already. */
  _getDimForced(context: KroContext | undefined, obj: KroDisplayable): KroRectangle | undefined {
    if (obj._dim || !context) return obj._dim
    const parent = obj.getParent()
    const index = parent?.getChildIndex(obj)
    const stage = context.getStage()
    stage.addChild(obj)
    const box = obj.getDimensions()
    stage.removeChild(obj)
    parent?.addChildAt(obj, index!)
    // Nothing has a size before it is rendered.
    if (box.w || box.h) obj._dim = box
    return box
  },

  _setDimForced(obj: KroDisplayable, box: KroRectangle): void {
    obj._dim = box
  },
}
KroObj.createSubclass(KroDisplayableUtils, KroObj, 'KroDisplayableUtils')
