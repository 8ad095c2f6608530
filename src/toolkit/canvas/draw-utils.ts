import {
  type KroClipPath,
  type KroFill,
  KroGradientFill,
  KroGradientStroke,
  KroImageFill,
  KroMath,
  KroObj,
  KroPatternFill,
  KroPolygonUtils,
  type KroShadow,
  KroSolidFill,
  KroSolidStroke,
  type KroStroke,
} from '#toolkit'
import { colorWith } from './colors.ts'
import { gradientStyle } from './gradients.ts'
import { imagePattern, tilePattern } from './patterns.ts'
import type { KroCanvasShape } from './shape.ts'

const NOACTION = 0
const FILL = 1
const STROKE = 2

/** Turns paints, clip paths and shadows into the state of a surface, and figures into outlines. */
export const KroCanvasDrawUtils = {
  /** What is to be done with an outline; both may be. */
  NOACTION,
  FILL,
  STROKE,

  /** Only the first rectangle clips. */
  applyClipRegion(surface: CanvasRenderingContext2D, clipPath: KroClipPath): void {
    const region = clipPath.getRegions().find(({ type }) => type === 1)
    if (region?.type !== 1) return
    surface.beginPath()
    surface.rect(Number(region.x), Number(region.y), Number(region.w), Number(region.h))
    surface.clip()
  },

  /** A surface measures shadows in pixels, whatever its transform. */
  applyShadow(surface: CanvasRenderingContext2D, shadow: KroShadow): void {
    const { a, b, c, d } = surface.getTransform()
    const angle = KroMath.degreesToRads(shadow._angle)
    const [dx, dy] = [Math.cos(angle) * shadow._distance, Math.sin(angle) * shadow._distance]
    surface.shadowOffsetX = a * dx + c * dy
    surface.shadowOffsetY = b * dx + d * dy
    const deviation = shadow._bInner ? shadow._blurX / 2 : shadow._blurX / 3
    surface.shadowBlur = shadow._blurX > 0 ? 2 * Math.max(deviation, 1) * Math.hypot(a, b) : 0
    surface.shadowColor = colorWith(shadow._rgba, shadow._strength)
  },

  applyFill(surface: CanvasRenderingContext2D, fill: KroFill | undefined, shape: KroCanvasShape): number {
    const style = fill && fillStyleOf(surface, fill, shape)
    if (!style) return NOACTION
    // A colour that cannot be read would leave the former one; in SVG it is black, and no stroke.
    if (typeof style === 'string') surface.fillStyle = 'black'
    surface.fillStyle = style
    return FILL
  },

  applyStroke(
    surface: CanvasRenderingContext2D,
    stroke: KroStroke | undefined,
    shape: KroCanvasShape,
  ): number {
    if (!stroke) return NOACTION
    const style =
      stroke instanceof KroSolidStroke
        ? solidStyle(stroke.getColor() ?? 'none', stroke.getAlpha())
        : stroke instanceof KroGradientStroke && gradientStyle(surface, stroke, shape)
    if (!style) return NOACTION
    surface.strokeStyle = 'transparent'
    surface.strokeStyle = style
    surface.lineWidth = stroke.getWidth()
    surface.lineCap = (stroke.getLineEnd() as CanvasLineCap) || 'butt'
    surface.lineJoin = LINE_JOINS.has(stroke.getLineJoin())
      ? (stroke.getLineJoin() as CanvasLineJoin)
      : 'miter'
    surface.miterLimit = stroke.getMiterLimit() || 4
    surface.setLineDash(dashesOf(stroke))
    return STROKE
  },

  /** A negative radius draws nothing. */
  drawEllipse(path: CanvasPath, cx: number, cy: number, rx: number, ry = rx): void {
    if (rx >= 0 && ry >= 0) path.ellipse(cx, cy, rx, ry, 0, 0, 2 * Math.PI)
  },

  /** Level and upright lines are sharp. */
  drawLine(path: CanvasPath, x1: number, y1: number, x2: number, y2: number, sharpen: Sharpen): void {
    const [dx, dy] = [x1 === x2 ? sharpen(x1, 'x') - x1 : 0, y1 === y2 ? sharpen(y1, 'y') - y1 : 0]
    path.moveTo(x1 + dx, y1 + dy)
    path.lineTo(x2 + dx, y2 + dy)
  },

  drawPolyline(path: CanvasPath, points: readonly number[]): void {
    const known = KroPolygonUtils.withoutGaps(points)
    for (let i = 0; i + 1 < known.length; i += 2) path.lineTo(known[i]!, known[i + 1]!)
  },

  drawPolygon(path: CanvasPath, points: readonly number[]): void {
    KroCanvasDrawUtils.drawPolyline(path, points)
    path.closePath()
  },

  /** Corners end at half the side. One radius counts for both. */
  drawRect(path: CanvasPath, x: number, y: number, w: number, h: number, rx = 0, ry = rx): void {
    if (rx > 0 && ry > 0) path.roundRect(x, y, w, h, { x: Math.min(rx, w / 2), y: Math.min(ry, h / 2) })
    else path.rect(x, y, w, h)
  },
}
KroObj.createSubclass(KroCanvasDrawUtils, KroObj, 'KroCanvasDrawUtils')

const LINE_JOINS = new Set<string | undefined>(['bevel', 'miter', 'round'])

/** Moves an edge or a line, so that its stroke covers whole pixels. */
type Sharpen = (position: number, axis: 'x' | 'y') => number

/** With pixel hinting all positions, else those that only lack the half pixel of an odd width. */
export function sharpenerFor(surface: CanvasRenderingContext2D, isHinted: boolean): Sharpen {
  const width = surface.lineWidth
  const { a, d, e, f } = surface.getTransform()
  return (position, axis) => {
    const [scale, shift] = axis === 'x' ? [a, e] : [d, f]
    if (!scale) return position
    const pixel = position * scale + shift
    if (!isHinted) {
      return (width * scale) % 2 === 1 && Number.isInteger(pixel) ? position + 0.5 / scale : position
    }
    const isOdd = Math.round(width * scale) % 2 === 1
    return ((isOdd ? Math.floor(pixel) + 0.5 : Math.round(pixel)) - shift) / scale
  }
}

function fillStyleOf(
  surface: CanvasRenderingContext2D,
  fill: KroFill,
  shape: KroCanvasShape,
): string | CanvasGradient | CanvasPattern | undefined {
  if (fill instanceof KroSolidFill) return solidStyle(fill.getColor(), fill.getAlpha())
  if (fill instanceof KroGradientFill) return gradientStyle(surface, fill, shape)
  if (fill instanceof KroPatternFill) return tilePattern(surface, fill)
  return fill instanceof KroImageFill ? imagePattern(surface, fill, shape) : undefined
}

function solidStyle(color: string, alpha: number): string | undefined {
  return color === 'none' ? undefined : colorWith(color, alpha)
}

/** What cannot be read draws a solid line. */
function dashesOf(stroke: KroStroke): number[] {
  if (!stroke.getType()) return []
  const dashes = stroke.getDash()?.split(',').map(Number.parseFloat) ?? []
  return dashes.every(length => length >= 0) ? dashes : []
}
