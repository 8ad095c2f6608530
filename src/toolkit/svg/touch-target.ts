import { type KroContext, type KroDisplayable, KroImage, KroMarker, KroText } from '#toolkit'
import type { KroSvgDisplayable } from './displayable.ts'
import { findDisplayable } from './elements.ts'

/** How far from the centre of a mark a touch still hits it, in pixels of the screen. */
const REACH = 20
/** Anything thinner than this is easily missed. */
const THIN = 24

/** The search is slower than looking up a single point, so drawings without marks mostly do without it. */
const drawingsWithMarks = new WeakSet<KroContext>()

export function searchForMarks(context: KroContext): void {
  drawingsWithMarks.add(context)
}

/**
 * Returns the object that a touch is meant for. The nearest marker or image within reach that has a logical object
 * takes precedence over the area beneath it. If nothing under the finger can be selected, a thin bar or small area
 * nearby is returned.
 */
export function findTouched(under: Element | undefined, x: number, y: number): KroDisplayable | undefined {
  const hit = findDisplayable(under)
  const known = thingAround(hit)
  const root = under instanceof SVGElement ? (under.ownerSVGElement ?? under) : undefined
  if (!(root instanceof SVGSVGElement) || known instanceof KroText) return hit
  const mayHaveMarks = !!hit && drawingsWithMarks.has(hit.getContext())
  if (isMark(known) ? isThin(known) : isSelectable(known) && !mayHaveMarks) return hit
  const things = thingsAround(root, x, y)
  const marks = things.filter(isMark)
  const mark = nearest(marks, ({ left, top, width, height }) =>
    Math.hypot(left + width / 2 - x, top + height / 2 - y),
  )
  if (mark || isSelectable(known)) return mark ?? hit
  const thin = things.filter(isSelectable).filter(isThin)
  const distanceTo = ({ left, right, top, bottom }: DOMRect) =>
    Math.hypot(Math.max(left - x, 0, x - right), Math.max(top - y, 0, y - bottom))
  return nearest(thin, distanceTo) ?? hit
}

/** Asks the browser for the shapes in an area, which is fast even among thousands of them. */
function thingsAround(root: SVGSVGElement, x: number, y: number): KroDisplayable[] {
  const toRoot = root.getScreenCTM()?.inverse()
  if (!toRoot) return []
  const corner = new DOMPoint(x - REACH, y - REACH).matrixTransform(toRoot)
  const opposite = new DOMPoint(x + REACH, y + REACH).matrixTransform(toRoot)
  const area = root.createSVGRect()
  area.x = corner.x
  area.y = corner.y
  area.width = opposite.x - corner.x
  area.height = opposite.y - corner.y
  const shapes = Array.from(root.getIntersectionList(area, null), findDisplayable)
  return shapes.map(thingAround).filter(thing => !!thing)
}

/** Returns the shape, or its closest ancestor, that has logical objects. */
function thingAround(shape: KroDisplayable | undefined): KroDisplayable | undefined {
  let thing = shape
  while (thing && !thing._logicalObjects) thing = thing.getParent()
  return thing
}

function nearest(things: KroDisplayable[], measure: (box: DOMRect) => number): KroDisplayable | undefined {
  let [found, least] = [undefined as KroDisplayable | undefined, REACH]
  for (const thing of things) {
    const distance = measure(boxOf(thing))
    if (distance <= least) [found, least] = [thing, distance]
  }
  return found
}

function isMark(thing: KroDisplayable | undefined): thing is KroMarker | KroImage {
  return thing instanceof KroMarker || thing instanceof KroImage
}

function isSelectable(thing: KroDisplayable | undefined): boolean {
  return !!thing?._logicalObjects?.some(({ logicalObject }) => logicalObject.isSelectable?.())
}

function isThin(thing: KroDisplayable): boolean {
  const { width, height } = boxOf(thing)
  return Math.min(width, height) < THIN
}

/** Returns the box of the figure itself, without its children, such as a label. */
function boxOf(thing: KroDisplayable): DOMRect {
  return (thing.getImpl() as unknown as KroSvgDisplayable)._elem.getBoundingClientRect()
}
