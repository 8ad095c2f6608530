import { type KroDisplayable, KroImage, KroMarker, KroText } from '#toolkit'
import type { KroSvgDisplayable } from './displayable.ts'
import { findDisplayable } from './elements.ts'

/** How far beside the middle of a mark a finger still means it, in pixels of the screen. */
const REACH = 20
/** What is thinner than this is easily missed. */
const THIN = 24

/**
 * What a finger means: the nearest marker or picture within its reach that stands for something, before the area beneath
 * it. Where nothing lies under the finger, it means a thin bar or a small area beside it.
 */
export function findTouched(under: Element | undefined, x: number, y: number): KroDisplayable | undefined {
  const hit = findDisplayable(under)
  const known = thingAround(hit)
  const root = under instanceof SVGElement ? (under.ownerSVGElement ?? under) : undefined
  if (!(root instanceof SVGSVGElement) || known instanceof KroText) return hit
  let found = hit
  let least = REACH
  const offer = (thing: KroDisplayable, distance: number) => {
    if (distance > least) return
    found = thing
    least = distance
  }
  const others: KroDisplayable[] = []
  for (const elem of elementsAround(root, x, y)) {
    const thing = thingAround(findDisplayable(elem))
    if (thing instanceof KroMarker || thing instanceof KroImage) offer(thing, distanceToMiddle(thing, x, y))
    else if (thing && !known) others.push(thing)
  }
  if (found === hit)
    for (const thing of others) if (isSelectable(thing)) offer(thing, distanceToThin(thing, x, y))
  return found
}

/** The browser itself knows what it has drawn where, also among thousands of shapes. */
function elementsAround(root: SVGSVGElement, x: number, y: number): Iterable<Element> {
  const toRoot = root.getScreenCTM()?.inverse()
  if (!toRoot) return []
  const corner = new DOMPoint(x - REACH, y - REACH).matrixTransform(toRoot)
  const opposite = new DOMPoint(x + REACH, y + REACH).matrixTransform(toRoot)
  const area = root.createSVGRect()
  area.x = corner.x
  area.y = corner.y
  area.width = opposite.x - corner.x
  area.height = opposite.y - corner.y
  return root.getIntersectionList(area, null)
}

/** The shape, or the one around it, that stands for something. */
function thingAround(shape: KroDisplayable | undefined): KroDisplayable | undefined {
  let thing = shape
  while (thing && !thing._logicalObjects) thing = thing.getParent()
  return thing
}

function isSelectable({ _logicalObjects }: KroDisplayable): boolean {
  return !!_logicalObjects?.some(({ logicalObject }) => logicalObject.isSelectable?.())
}

/** That of its figure, without what hangs on it, such as a name. */
function boxOf(thing: KroDisplayable): DOMRect {
  return (thing.getImpl() as unknown as KroSvgDisplayable)._elem.getBoundingClientRect()
}

function distanceToMiddle(thing: KroDisplayable, x: number, y: number): number {
  const { left, top, width, height } = boxOf(thing)
  return Math.hypot(left + width / 2 - x, top + height / 2 - y)
}

function distanceToThin(thing: KroDisplayable, x: number, y: number): number {
  const { left, right, top, bottom, width, height } = boxOf(thing)
  if (Math.min(width, height) >= THIN) return Number.POSITIVE_INFINITY
  return Math.hypot(Math.max(left - x, 0, x - right), Math.max(top - y, 0, y - bottom))
}
