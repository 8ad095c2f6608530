import {
  type KroGradientFill,
  type KroGradientStroke,
  KroLinearGradientFill,
  KroLinearGradientStroke,
  KroObjDimUtils,
  KroRadialGradientFill,
  KroRectangle,
} from '#toolkit'
import { colorWith } from './colors.ts'
import type { KroCanvasShape } from './shape.ts'

/** Returns the gradient in the coordinates of the shape, or undefined if it has no extent. */
export function gradientStyle(
  surface: CanvasRenderingContext2D,
  gradient: KroGradientFill | KroGradientStroke,
  shape?: KroCanvasShape,
): CanvasGradient | undefined {
  if (gradient instanceof KroRadialGradientFill) {
    const circle = circleOf(gradient, shape)
    if (!circle?.every(Number.isFinite)) return undefined
    const [cx, cy, r] = circle
    return withStops(surface.createRadialGradient(cx, cy, 0, cx, cy, r), gradient)
  }
  if (!(gradient instanceof KroLinearGradientFill || gradient instanceof KroLinearGradientStroke)) {
    return undefined
  }
  const box = boxOf(gradient, shape)
  if (!box) return undefined
  const [x1, y1, x2, y2] = gradient.getVector()
  // The colours of a stretched gradient do not run along its vector, but at right angles to the lines of equal colour.
  const [acrossX, acrossY] = [(x2 - x1) / box.w, (y2 - y1) / box.h]
  const length = ((x2 - x1) ** 2 + (y2 - y1) ** 2) / (acrossX ** 2 + acrossY ** 2)
  const [startX, startY] = [box.x + x1 * box.w, box.y + y1 * box.h]
  const [endX, endY] = [startX + acrossX * length, startY + acrossY * length]
  if (!Number.isFinite(startX + startY + endX + endY)) return undefined
  return withStops(surface.createLinearGradient(startX, startY, endX, endY), gradient)
}

export function hasCentre(fill: KroRadialGradientFill): boolean {
  const radius = fill.getRadius()!
  return !!fill.getOwnBox() && [fill.getCx(), fill.getCy(), radius].every(Number.isFinite) && radius >= 0
}

function circleOf(
  fill: KroRadialGradientFill,
  shape?: KroCanvasShape,
): [cx: number, cy: number, r: number] | undefined {
  if (hasCentre(fill)) return [fill.getCx()!, fill.getCy()!, fill.getRadius()!]
  const box = boxOf(fill, shape)
  return box && [box.x + box.w / 2, box.y + box.h / 2, Math.max(box.w, box.h) / 2]
}

/**
 * Fills a shape with a radial gradient that has no centre of its own, and is therefore as wide and as high as its box.
 * A surface only supports circular gradients, so the surface is stretched instead.
 */
export function fillStretched(
  surface: CanvasRenderingContext2D,
  fill: KroRadialGradientFill,
  shape: KroCanvasShape,
): void {
  const { x, y, w, h } = boxOf(fill, shape)!
  const size = Math.max(w, h)
  const stretch = new DOMMatrix().scale(w / size, h / size, 1, x + w / 2, y + h / 2)
  const outline = new Path2D()
  outline.addPath(shape._getOutline(), stretch.inverse())
  surface.save()
  surface.transform(stretch.a, 0, 0, stretch.d, stretch.e, stretch.f)
  surface.fill(outline)
  surface.restore()
}

/** Returns the box that the gradient covers, or undefined if it is empty. */
function boxOf(
  gradient: KroGradientFill | KroGradientStroke,
  shape?: KroCanvasShape,
): KroRectangle | undefined {
  const bounds = gradient.getOwnBox()
  const box = bounds ? KroRectangle.create(bounds) : shape && KroObjDimUtils.getDimensionsSelf(shape)
  return box?.w && box.h ? box : undefined
}

function withStops(style: CanvasGradient, gradient: KroGradientFill | KroGradientStroke): CanvasGradient {
  const [stops, alphas] = [gradient.getStops(), gradient.getAlphas()]
  gradient.getColors()?.forEach((color, i) => {
    const stop = color && colorWith(color, alphas[i])
    // `addColorStop` throws for an invalid colour.
    if (!stop || !CSS.supports('color', stop)) return
    style.addColorStop(Math.min(Math.max(stops[i] || 0, 0), 1), stop)
  })
  return style
}
