import { KroObj } from '../core/obj.ts'
import type { KroShape } from '../display/container.ts'
import type { KroDisplayable } from '../display/displayable.ts'
import { KroMarker } from '../display/marker/marker.ts'
import type { PlatformCircle, PlatformObject, PlatformRect } from '../display/platform-types.ts'
import {
  KroArc,
  KroCircle,
  KroImage,
  KroLine,
  KroOval,
  KroPath,
  KroPolygon,
  KroPolyline,
  KroRect,
} from '../display/shapes.ts'
import { KroText } from '../display/text.ts'
import { KroPathUtils, KroPolygonUtils } from '../draw/path.ts'
import { KroPoint, KroRectangle } from '../draw/values.ts'

/** Also has the geometry getters of its kind, and `getTextBox` for texts. */
interface Measured extends PlatformObject {
  getObj(): KroDisplayable
}

/** Measures display objects by their geometry, in their own coordinates. */
export const KroObjDimUtils = {
  /** Returns the box of an object including its children. */
  getDimensions: (impl: Measured): KroRectangle => measure(impl, false),
  getDimensionsWithStroke: (impl: Measured): KroRectangle => measure(impl, true),

  /** Returns the box of the object's own figure, or undefined for a container. */
  getDimensionsSelf(impl: Measured): KroRectangle | undefined {
    const obj = impl.getObj()
    return FIGURES.find(([kind]) => obj instanceof kind)?.[1](impl, obj)
  },

  getDimensionsSelfWithStroke(impl: Measured): KroRectangle | undefined {
    const box = KroObjDimUtils.getDimensionsSelf(impl)
    const width = (impl.getObj() as KroShape).getStroke?.()?.getWidth() ?? 0
    return box && new KroRectangle(box.x - width / 2, box.y - width / 2, box.w + width, box.h + width)
  },
}
KroObj.createSubclass(KroObjDimUtils, KroObj, 'KroObjDimUtils')

function measure(impl: Measured, withStroke: boolean): KroRectangle {
  const own = withStroke
    ? KroObjDimUtils.getDimensionsSelfWithStroke(impl)
    : KroObjDimUtils.getDimensionsSelf(impl)
  const corners = own ? cornersOf(own) : []
  for (const child of (impl.getObj() as KroShape)._getChildren() ?? []) {
    const box = withStroke ? measure(child.getImpl() as Measured, true) : child.getDimensions()
    // An empty box has no position and is skipped. A horizontal line has a width, so it counts.
    if (!box?.w && !box?.h) continue
    corners.push(...cornersOf(box).map(corner => child.getMatrix().transformPoint(corner)))
  }
  return KroPolygonUtils.getDimensions(corners.flatMap(({ x, y }) => [x, y]))
}

function cornersOf({ x, y, w, h }: KroRectangle): KroPoint[] {
  return [new KroPoint(x, y), new KroPoint(x + w, y), new KroPoint(x, y + h), new KroPoint(x + w, y + h)]
}

type Kind = abstract new (...args: any[]) => KroDisplayable

/** The first entry that matches an object measures it. */
const FIGURES: [Kind, (impl: any, obj: any) => KroRectangle | undefined][] = [
  [KroLine, impl => KroPolygonUtils.getDimensions([impl.getX1(), impl.getY1(), impl.getX2(), impl.getY2()])],
  [KroRect, boxOf],
  [KroImage, boxOf],
  [KroOval, impl => around(impl, impl.getRx() || impl.getRadius(), impl.getRy() || impl.getRadius())],
  [KroCircle, impl => around(impl, impl.getRadius(), impl.getRadius())],
  [KroMarker, impl => impl.getBounds()?.getUnion()],
  [KroText, impl => impl.getTextBox()],
  [KroPath, (_, path: KroPath) => KroPathUtils.getDimensions(path.getCommands())],
  [KroPolyline, (_, line: KroPolyline) => KroPolygonUtils.getDimensions(line.getPoints())],
  [KroPolygon, (_, polygon: KroPolygon) => KroPolygonUtils.getDimensions(polygon.getPoints())],
  // Measures the whole ellipse, whichever part of it is drawn.
  [KroArc, impl => around(impl, impl.getRx(), impl.getRy())],
]

function boxOf(impl: PlatformRect): KroRectangle {
  return new KroRectangle(impl.getX(), impl.getY(), impl.getWidth(), impl.getHeight())
}

function around(impl: PlatformCircle, rx: number, ry: number): KroRectangle {
  return new KroRectangle(impl.getCx() - rx, impl.getCy() - ry, 2 * rx, 2 * ry)
}
