import {
  type KroBaseDrawEffect,
  KroBevel,
  KroGlow,
  KroObj,
  KroPolyline,
  type KroRectangle,
  KroShadow,
  KroShape,
} from '#toolkit'
import { KroSvgBevelUtils } from './bevel-filter.ts'
import type { KroSvgDisplayable } from './displayable.ts'
import { KroSvgDocumentUtils } from './document-utils.ts'
import { setAttributes } from './elements.ts'
import { buildFilter, type KroSvgFilterContext } from './filter-context.ts'
import { KroSvgGlowUtils } from './glow-filter.ts'
import { KroSvgShadowUtils } from './shadow-filter.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

let filterCount = 0

export const KroSvgFilterUtils = {
  /** One filter for all effects of a display object. */
  createFilter(
    effects: readonly (KroBaseDrawEffect | undefined)[],
    displayable: KroSvgDisplayable,
  ): SVGFilterElement {
    const filter = buildFilter(KroSvgFilterUtils.CreateFilterId(), (elem, context) => {
      for (const effect of effects) {
        KroSvgFilterUtils.CreateFilterPrimitives(elem, effect, displayable, context)
      }
    })
    const box = displayable.getDimensions()
    if (box && (!box.w || !box.h)) writeRegionOfLine(filter, box, displayable)
    return filter
  },

  CreateFilterPrimitives(
    filter: SVGFilterElement,
    effect: KroBaseDrawEffect | undefined,
    displayable: KroSvgDisplayable,
    context: KroSvgFilterContext,
  ): void {
    if (effect instanceof KroShadow) {
      KroSvgShadowUtils.createFilterPrimitives(filter, effect, displayable, context)
    } else if (effect instanceof KroGlow) {
      KroSvgGlowUtils.createFilterPrimitives(filter, effect, displayable, context)
    } else if (effect instanceof KroBevel) {
      KroSvgBevelUtils.createFilterPrimitives(filter, effect, displayable, context)
    }
  },

  CreateFilterId: (): string => `filt${filterCount++}`,
}
KroObj.createSubclass(KroSvgFilterUtils, KroObj, 'KroSvgFilterUtils')

/** No percentage makes room around a straight line, whose box has no height or no width. */
function writeRegionOfLine(
  filter: SVGFilterElement,
  box: KroRectangle,
  displayable: KroSvgDisplayable,
): void {
  const obj = displayable.getObj()
  const margin = (obj instanceof KroShape && obj.getStroke()?.getWidth()) || 10
  const [x, width] = box.w ? [box.x, box.w] : [box.x - margin, 2 * margin]
  const [y, height] = box.h ? [box.y, box.h] : [box.y - margin, 2 * margin]
  setAttributes(filter, { x, y, width, height, filterUnits: 'userSpaceOnUse' })
  if (obj instanceof KroPolyline && KroSvgDocumentUtils.isFilterStraightLineAdjustmentNeeded()) {
    bend(displayable.getElem(), obj.getPoints(), box)
  }
}

/** Lets a straight line have a box that can be filtered. */
function bend(elem: SVGElement, [x = 0, y = 0, ...rest]: readonly number[], box: KroRectangle): void {
  const start = [box.w ? x : x + 0.01, box.h ? y : y + 0.01]
  elem.setAttribute('points', KroSvgShapeUtils.convertPointsArray([...start, ...rest]))
}
