import { KroAgent } from '../browser/agent.ts'
import { KroObj } from '../core/obj.ts'
import { KroMath } from '../draw/math.ts'
import type { KroRectangle } from '../draw/values.ts'
import type { KroDisplayable } from './displayable.ts'
import { KroStyleUtils } from './style-utils.ts'
import type { KroText } from './text.ts'

/** Lays out the parts of a component one after another, each in the space that the previous ones have left. */
export const KroLayoutUtils = {
  /** Returns the factor for all gaps: the given one, or one that makes the gaps of small components smaller. */
  getGapRatio: (given: unknown, width: number, height: number): number =>
    KroMath.numberIn(given) ?? Math.min(width / 400, height / 300, 1),

  /** Moves the object to a side of the space, and subtracts its size and a gap (unless it is empty) from the space. */
  position(
    space: KroRectangle,
    side: string,
    obj: KroDisplayable | undefined,
    width: number,
    height: number,
    gap: number,
  ): void {
    if (!obj) return
    const usedGap = width * height > 0 ? gap : 0
    const center = { x: space.x + (space.w - width) / 2, y: space.y + (space.h - height) / 2 }
    const moveTo = (x: number, y: number) => {
      obj.setTranslateX(x)
      obj.setTranslateY(y)
    }
    switch (side) {
      case 'top':
        moveTo(center.x, space.y)
        space.y += height + usedGap
        space.h -= height + usedGap
        break
      case 'bottom':
        moveTo(center.x, space.y + space.h - height)
        space.h -= height + usedGap
        break
      case 'left':
        moveTo(space.x, center.y)
        space.x += width + usedGap
        space.w -= width + usedGap
        break
      case 'right':
        moveTo(space.x + space.w - width, center.y)
        space.w -= width + usedGap
        break
    }
  },

  /** Aligns the text horizontally within the space. "start" and "end" follow the reading direction. */
  align(space: KroRectangle, align: string, text: KroText | undefined, width: number): void {
    if (!text) return
    const isR2L = KroStyleUtils.isLocaleR2L()
    if (align === 'left' || align === (isR2L ? 'end' : 'start')) text.setX(space.x)
    else if (align === 'center') text.setX(space.x + space.w / 2 - width / 2)
    else if (align === 'right' || align === (isR2L ? 'start' : 'end')) text.setX(space.x + space.w - width)
  },

  alignTextStart(text: KroText): void {
    if (isAnchorMirrored()) text.alignEnd()
    else text.alignStart()
  },

  alignTextEnd(text: KroText): void {
    if (isAnchorMirrored()) text.alignStart()
    else text.alignEnd()
  },
}
KroObj.createSubclass(KroLayoutUtils, KroObj, 'KroLayoutUtils')

/** Whether the browser takes the right edge of a text for its start. Most browsers do in right-to-left pages. */
function isAnchorMirrored(): boolean {
  return KroStyleUtils.isLocaleR2L() && !KroAgent.getAgent().isGecko()
}
