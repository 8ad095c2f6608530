import { KroObj } from '../core/obj.ts'
import type { KroStage } from '../display/container.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import type { KroPoint } from '../draw/values.ts'

/** What differs between back ends about the document. These answers are those of a back end that knows nothing. */
export const KroDocumentUtils = {
  /** What is drawn under a touch, given with its client position. */
  elementFromTouch(_touch: { clientX: number; clientY: number }): KroDisplayable | undefined {
    return undefined
  },

  /** The page position of the stage's top left corner. */
  getStageAbsolutePosition(_stage: KroStage): KroPoint | undefined {
    return undefined
  },

  getStageRelativePosition(_stage: KroStage, _pageX: number, _pageY: number): KroPoint | undefined {
    return undefined
  },

  /** Whether draw effects show. */
  isFilterSupported(): boolean {
    return false
  },

  /** Whether strokes that change while an event is handled show only when they change in a later turn. */
  isStrokeTimeoutRequired(): boolean {
    return false
  },

  /** Draws the filtered ancestors of an element again, where the browser would keep their old picture. */
  fixWebkitFilters(_element: Element | undefined): void {},
  fixWebkitFiltersForDisplayable(_displayable: KroDisplayable | undefined): void {},

  cancelDomEvent(_event: Event | undefined): void {},
}
KroObj.createSubclass(KroDocumentUtils, KroObj, 'KroDocumentUtils')
