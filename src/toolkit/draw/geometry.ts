import { KroObj } from '../core/obj.ts'
import { KroPoint, KroRectangle } from './values.ts'

export const KroGeomUtils = {
  getCenterPoint(rect: KroRectangle): KroPoint {
    return rect.getCenter()
  },

  /** Unlike `intersects` of `KroRectangle`, this also works for empty boxes. */
  intersects(a: KroRectangle, b: KroRectangle): boolean {
    return a.x <= b.x + b.w && a.x + a.w >= b.x && a.y <= b.y + b.h && a.y + a.h >= b.y
  },

  getPaddedRectangle(rect: KroRectangle, buffer: number): KroRectangle {
    return KroGeomUtils.getSpecificPaddedRectangle(rect, buffer, buffer, buffer, buffer)
  },

  getSpecificPaddedRectangle(
    { x, y, w, h }: KroRectangle,
    top: number,
    bottom: number,
    left: number,
    right: number,
  ): KroRectangle {
    return new KroRectangle(x - left, y - top, w + left + right, h + top + bottom)
  },

  /** Returns how far to move a box so that it is inside a container whose origin is 0, 0. */
  GetOffsetValues(
    box: KroRectangle,
    container: KroRectangle,
    padding: number,
  ): { offsetX: number; offsetY: number } {
    return {
      offsetX: offsetWithin(box.x, box.w, container.w, padding),
      offsetY: offsetWithin(box.y, box.h, container.h, padding),
    }
  },
}
KroObj.createSubclass(KroGeomUtils, KroObj, 'KroGeomUtils')

/** A box that is too long ends up with its start inside or, if the start already was, with its end inside. */
function offsetWithin(start: number, length: number, containerLength: number, padding: number): number {
  if (start < padding) return padding - start
  return Math.min(0, containerLength - padding - (start + length))
}

type Point = { x: number; y: number }

export const KroLineUtils = {
  /**
   * Returns the intersection of the infinite lines through p1 and p2 and through p3 and p4, or undefined if they are
   * parallel. The result is written to `point`, if given.
   */
  intersect2Lines(p1: Point, p2: Point, p3: Point, p4: Point, point?: KroPoint): KroPoint | undefined {
    const dx1 = p2.x - p1.x
    const dx2 = p3.x - p4.x
    if (dx1 === 0 && dx2 === 0) return undefined
    const slope1 = (p2.y - p1.y) / dx1
    const slope2 = (p3.y - p4.y) / dx2
    if (dx1 === 0) return setPoint(point, p1.x, slope2 * (p1.x - p4.x) + p4.y)
    if (dx2 === 0) return setPoint(point, p4.x, slope1 * (p4.x - p1.x) + p1.y)
    if (slope1 === slope2) return undefined
    const x = (p4.y - slope2 * p4.x - (p1.y - slope1 * p1.x)) / (slope1 - slope2)
    return setPoint(point, x, slope1 * (x - p1.x) + p1.y)
  },

  lineLen(x1: number, y1: number, x2: number, y2: number): number {
    return Math.hypot(x2 - x1, y2 - y1)
  },

  midPt(x1: number, y1: number, x2: number, y2: number, point?: KroPoint): KroPoint {
    return setPoint(point, (x1 + x2) / 2, (y1 + y2) / 2)
  },
}
KroObj.createSubclass(KroLineUtils, KroObj, 'KroLineUtils')

function setPoint(point = new KroPoint(), x: number, y: number): KroPoint {
  point.x = x
  point.y = y
  return point
}
