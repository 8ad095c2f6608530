import { KroObj } from '../core/obj.ts'
import type { KroStage } from '../display/container.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import type { KroPoint } from '../draw/values.ts'

/** Document functions that differ between back ends. These defaults are for a back end that has none of its own. */
export const KroDocumentUtils = {
  /** Returns the object that is drawn under a touch. The touch is given by its client position. */
  elementFromTouch(_touch: { clientX: number; clientY: number }): KroDisplayable | undefined {
    return undefined
  },

  /** Returns the page position of the stage's top left corner. */
  getStageAbsolutePosition(_stage: KroStage): KroPoint | undefined {
    return undefined
  },

  getStageRelativePosition(_stage: KroStage, _pageX: number, _pageY: number): KroPoint | undefined {
    return undefined
  },

  /** Whether draw effects are visible. */
  isFilterSupported(): boolean {
    return false
  },

  /** Whether strokes that change while an event is handled must be changed in a timeout to become visible. */
  isStrokeTimeoutRequired(): boolean {
    return false
  },

  /** Redraws the filtered ancestors of an element, for browsers that would otherwise keep showing their old image. */
  fixWebkitFilters(_element: Element | undefined): void {},
  fixWebkitFiltersForDisplayable(_displayable: KroDisplayable | undefined): void {},

  cancelDomEvent(_event: Event | undefined): void {},
}
KroObj.createSubclass(KroDocumentUtils, KroObj, 'KroDocumentUtils')
