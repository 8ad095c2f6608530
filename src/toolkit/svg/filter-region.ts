import { KroPolyline, type KroRectangle, KroShape } from '#toolkit'
import type { KroSvgDisplayable } from './displayable.ts'
import { KroSvgDocumentUtils } from './document-utils.ts'
import { setAttributes } from './elements.ts'
import type { KroSvgFilterContext } from './filter-context.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

/** What SVG takes for the region of a filter, in percent of the box of what is filtered. */
export const DEFAULT_REGION = { x: -10, y: -10, w: 120, h: 120 }

/** Room around an object, in pixels. */
export interface Room {
  left: number
  top: number
  right: number
  bottom: number
}

/** Says how far around the object the filter draws. */
export function writeFilterRegion(
  filter: SVGFilterElement,
  context: KroSvgFilterContext,
  displayable: KroSvgDisplayable,
): void {
  const box = displayable.getDimensions()
  if (box && (!box.w || !box.h)) {
    writeRegionOfLine(filter, box, context.getRoom(), displayable)
    return
  }
  const region = context.getRegionPctRect()
  const percent = (side: keyof typeof DEFAULT_REGION) =>
    region[side] === DEFAULT_REGION[side] ? undefined : `${region[side]}%`
  setAttributes(filter, { x: percent('x'), y: percent('y'), width: percent('w'), height: percent('h') })
}

/** No percentage makes room around a straight line, whose box has no height or no width. */
function writeRegionOfLine(
  filter: SVGFilterElement,
  box: KroRectangle,
  { left, top, right, bottom }: Room,
  displayable: KroSvgDisplayable,
): void {
  const obj = displayable.getObj()
  const margin = (obj instanceof KroShape && obj.getStroke()?.getWidth()) || 10
  setAttributes(filter, {
    x: box.x - left - margin,
    y: box.y - top - margin,
    width: box.w + left + right + 2 * margin,
    height: box.h + top + bottom + 2 * margin,
    filterUnits: 'userSpaceOnUse',
  })
  if (obj instanceof KroPolyline && KroSvgDocumentUtils.isFilterStraightLineAdjustmentNeeded()) {
    bend(displayable.getElem(), obj.getPoints(), box)
  }
}

/** Lets a straight line have a box that can be filtered. */
function bend(elem: SVGElement, [x = 0, y = 0, ...rest]: readonly number[], box: KroRectangle): void {
  const start = [box.w ? x : x + 0.01, box.h ? y : y + 0.01]
  elem.setAttribute('points', KroSvgShapeUtils.convertPointsArray([...start, ...rest]))
}
