import {
  type KroBaseDrawEffect,
  type KroDisplayable,
  type KroMatrix,
  KroShape,
  type KroStroke,
} from '#toolkit'
import type { KroSvgDisplayable } from './displayable.ts'
import { ownerOf, setAttributes } from './elements.ts'

/**
 * Reports a new size of a filtered element before it is painted: when it grows, when a group gets children, or when a
 * hidden drawing is shown. The region of the filter is then updated to contain the element with its strokes and
 * effects.
 */
let observer: ResizeObserver | undefined

export function observeFiltered(elem: SVGGraphicsElement): void {
  observer ??= new ResizeObserver(changes => {
    for (const { target } of changes) writeRegion(target as SVGGraphicsElement)
  })
  observer.observe(elem)
}

export function unobserveFiltered(elem: SVGGraphicsElement): void {
  observer!.unobserve(elem)
}

/** Updates the filter regions of an object and its ancestors. The observer does not notice changes of strokes. */
export function remeasureFiltered(obj: KroDisplayable): void {
  if (!observer) return
  for (let around: KroDisplayable | undefined = obj; around; around = around.getParent()) {
    const elem = (around.getImpl() as unknown as KroSvgDisplayable)._filteredElem
    if (!elem) continue
    observer.unobserve(elem)
    observer.observe(elem)
  }
}

/** Ignores elements that were removed from the page, since these are reported once more. */
function writeRegion(elem: SVGGraphicsElement): void {
  const displayable = ownerOf(elem)!
  const filter = displayable._filter
  if (!filter || !elem.isConnected) return
  const obj = displayable.getObj()
  const { x, y, width, height } = elem.getBBox()
  // The box of an outer group includes the transform of the object.
  const scale = elem === displayable._outerElem ? scaleOf(obj._matrix) : 1
  const strokes = reachOfStrokes(obj) * scale
  const roomX = strokes + reachOfEffects(obj._drawEffects!, '_blurX')
  const roomY = strokes + reachOfEffects(obj._drawEffects!, '_blurY')
  if (width && height) {
    // A region that is relative to the box moves with it.
    setAttributes(filter, {
      x: -roomX / width,
      y: -roomY / height,
      width: 1 + (2 * roomX) / width,
      height: 1 + (2 * roomY) / height,
      filterUnits: 'objectBoundingBox',
    })
    return
  }
  // That is not possible for a straight line. Its region lets it move by the size of the drawing.
  const { a, b } = elem.getScreenCTM()!
  const { clientWidth, clientHeight } = elem.ownerSVGElement!
  const reach = Math.max(clientWidth, clientHeight) / Math.hypot(a, b)
  setAttributes(filter, {
    x: x - reach,
    y: y - reach,
    width: width + 2 * reach,
    height: height + 2 * reach,
    filterUnits: 'userSpaceOnUse',
  })
}

/** Returns how far the effects extend. A blur ends after three standard deviations of at most half its size. */
function reachOfEffects(effects: readonly KroBaseDrawEffect[], blur: '_blurX' | '_blurY'): number {
  const reaches = effects.map(effect => {
    const distance = '_distance' in effect ? Math.abs(Number(effect._distance)) : 0
    return Math.max(1.5 * effect[blur], 3) + distance
  })
  return Math.max(...reaches)
}

/** Returns how far the strokes of the object and its descendants may extend beyond its box. */
function reachOfStrokes(obj: KroDisplayable): number {
  let reach = obj instanceof KroShape ? reachOfStroke(obj.getStroke()) : 0
  for (const child of obj._getChildren() ?? []) {
    reach = Math.max(reach, reachOfStrokes(child) * scaleOf(child._matrix))
  }
  return reach
}

/** Takes into account that pointed corners extend far beyond the line. */
function reachOfStroke(stroke: KroStroke | undefined): number {
  return stroke ? (stroke.getWidth() / 2) * (stroke.getMiterLimit() || 4) : 0
}

function scaleOf(matrix: KroMatrix | undefined): number {
  return matrix ? Math.max(Math.hypot(matrix._a, matrix._c), Math.hypot(matrix._b, matrix._d)) : 1
}
