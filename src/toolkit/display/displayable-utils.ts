import { KroObj } from '../core/obj.ts'
import type { KroRectangle } from '../draw/values.ts'
import type { KroContext } from './context.ts'
import type { KroDisplayable } from './displayable.ts'

/** Measures objects that may not be on the page, and caches their boxes. */
export const KroDisplayableUtils = {
  /** Puts the object on the stage to measure it, unless its box is cached. Without a context only the cache is used. */
  _getDimForced(context: KroContext | undefined, obj: KroDisplayable): KroRectangle | undefined {
    if (obj._dim || !context) return obj._dim
    const parent = obj.getParent()
    const index = parent?.getChildIndex(obj)
    const stage = context.getStage()
    stage.addChild(obj)
    const box = obj.getDimensions()
    stage.removeChild(obj)
    parent?.addChildAt(obj, index!)
    // An object has no size until it is rendered, so an empty box is not cached.
    if (box.w || box.h) obj._dim = box
    return box
  },

  _setDimForced(obj: KroDisplayable, box: KroRectangle): void {
    obj._dim = box
  },
}
KroObj.createSubclass(KroDisplayableUtils, KroObj, 'KroDisplayableUtils')
