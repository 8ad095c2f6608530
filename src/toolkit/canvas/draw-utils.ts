import {
  type KroClipPath,
  type KroFill,
  KroGradientFill,
  KroGradientStroke,
  KroImageFill,
  KroMath,
  KroObj,
  KroPatternFill,
  type KroShadow,
  KroSolidFill,
  KroSolidStroke,
  type KroStroke,
} from '#toolkit'
import { colorWith } from './colors.ts'
import type { KroCanvasContainer } from './container.ts'
import { gradientStyle } from './gradients.ts'
import {
  continueLine,
  drawArc,
  drawDashedLine,
  drawEllipse,
  drawLine,
  drawPolygon,
  drawPolyline,
  drawRect,
  drawRoundRect,
  drawText,
  readDashes,
} from './outlines.ts'
import { drawPath } from './path-data.ts'
import { imagePattern, tilePattern } from './patterns.ts'
import type { KroCanvasShape } from './shape.ts'

const NOACTION = 0
const FILL = 1
const STROKE = 2

/** Applies paints, clip paths and shadows to a surface, and adds figures to its path. */
export const KroCanvasDrawUtils = {
  /** What to do with an outline. `FILL` and `STROKE` can be combined. */
  NOACTION,
  FILL,
  STROKE,

  /** Clips to the first rectangle of the clip path, and ignores all other regions. */
  applyClipRegion(surface: CanvasRenderingContext2D, clipPath: KroClipPath): void {
    const region = clipPath.getRegions().find(({ type }) => type === 1)
    if (region?.type !== 1) return
    surface.beginPath()
    surface.rect(Number(region.x), Number(region.y), Number(region.w), Number(region.h))
    surface.clip()
  },

  /** Converts the shadow to pixels, since a surface does not apply its transform to shadows. */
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

  /** Applies the shadow, fill and stroke of an object. Returns what to do with its outline. */
  applyDrawAttrs(surface: CanvasRenderingContext2D, obj: KroCanvasContainer | KroCanvasShape): number {
    if (obj._shadow && !obj._shadow._bInner) KroCanvasDrawUtils.applyShadow(surface, obj._shadow)
    if (!('getFill' in obj) || !(obj.getFill() || obj.getStroke())) return NOACTION
    const action = KroCanvasDrawUtils.applyFill(surface, obj.getFill(), obj)
    return action | KroCanvasDrawUtils.applyStroke(surface, obj.getStroke(), obj)
  },

  applyFill(surface: CanvasRenderingContext2D, fill: KroFill | undefined, shape: KroCanvasShape): number {
    const style = fill && fillStyleOf(surface, fill, shape)
    if (!style) {
      // `drawRect` fills in any case.
      surface.fillStyle = 'transparent'
      return NOACTION
    }
    // An invalid colour would keep the previous one. In SVG, such a fill is black, and such a stroke invisible.
    if (typeof style === 'string') surface.fillStyle = 'black'
    surface.fillStyle = style
    return FILL
  },

  applyStroke(
    surface: CanvasRenderingContext2D,
    stroke: KroStroke | undefined,
    shape?: KroCanvasShape,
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
    surface.setLineDash(stroke.getType() ? readDashes(stroke.getDash()) : [])
    return STROKE
  },

  drawDashedLine,
  drawArc,
  drawEllipse,
  continueLine,
  drawLine,
  drawPath,
  drawPolygon,
  drawPolyline,
  drawRect,
  drawRoundRect,
  drawText,
}
KroObj.createSubclass(KroCanvasDrawUtils, KroObj, 'KroCanvasDrawUtils')

const LINE_JOINS = new Set<string | undefined>(['bevel', 'miter', 'round'])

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
