import {
  KroArc,
  KroColorUtils,
  KroFill,
  KroLinearGradientFill,
  KroLinearGradientStroke,
  KroMath,
  KroPatternFill,
  KroSelectableArc,
  KroSelectablePath,
  KroSelectablePolygon,
  type KroShape,
  KroSolidFill,
  KroSolidStroke,
} from '#toolkit'
import { KroPieRenderUtils, type SliceSurface } from './render-utils.ts'
import type { KroPieSlice } from './slice.ts'

export type SelectableSurface = KroSelectableArc | KroSelectablePath | KroSelectablePolygon

/** The shapes of a slice. Only a solid one has walls: two sides from the centre to the rim, and the crust around it. */
export interface SliceSurfaces {
  top: SelectableSurface
  /**
   * Those that face the user. While no slice is pulled out there are no sides, as they would show through a dimmed pie.
   */
  walls: SelectableSurface[]
  /** The bright edge of a solid slice. */
  rim: KroArc[]
}

const WHOLE_TURN = 360
const WALL_SHADE = 0.6
const TOP_ANGLE = 297
const RIM_ANGLE = 120

export function createSurfaces(slice: KroPieSlice): SliceSurfaces {
  const pie = slice.getPieChart()
  const [start, extent] = [slice.getAngleStart(), slice.getAngleExtent()]
  const surfaces: SliceSurfaces = { top: createTop(slice), walls: [], rim: [] }
  const isSolid = pie.is3D() && (pie.getDepth() > 0 || pie.getRadiusX() !== pie.getRadiusY())
  if (!isSolid || !extent) return surfaces
  const front = frontPieces(start, extent)
  if (hasBrightRim(slice)) surfaces.rim = front.map(piece => createRim(slice, piece))
  if (slice.getSliceInfo().getFillAlpha()) {
    const sides = pie._isOpen ? frontSides(start, extent).map(angle => createSide(slice, angle)) : []
    surfaces.walls = [...sides, ...front.map(piece => createCrust(slice, piece))]
  }
  return surfaces
}

/** Returns the angles at which a slice has a side that faces the user, who looks at the pie from the front. */
export function frontSides(start: number, extent: number): number[] {
  const across = (angle: number) => Math.round(1e6 * Math.cos(KroMath.degreesToRads(angle)))
  const end = start + extent
  return [...(across(start) > 0 ? [start] : []), ...(across(end) < 0 ? [end] : [])]
}

/**
 * Returns the parts of a slice whose outer wall is visible at the front. A slice that extends around the back has two.
 */
export function frontPieces(start: number, extent: number): [from: number, to: number][] {
  const clip = (angle: number): [number, number] => [
    Math.max(start, angle),
    Math.min(start + extent, angle + 180),
  ]
  return [clip(180), clip(540)].filter(([from, to]) => from < to)
}

function createTop(slice: KroPieSlice): KroSelectableArc {
  const pie = slice.getPieChart()
  const { x, y } = pie.getCenter()
  const extent = slice.getAngleExtent()
  const closure = extent === WHOLE_TURN ? KroArc.OPEN : KroArc.PIE
  const [rx, ry] = slice.getRadii()
  const top = new KroSelectableArc(pie.getContext(), x, y, rx, ry, slice.getAngleStart(), extent, closure)
  return dress(slice, top, getTopFill(slice))
}

function createSide(slice: KroPieSlice, angle: number): KroSelectablePolygon {
  const pie = slice.getPieChart()
  const { x, y } = pie.getCenter()
  const outer = KroPieRenderUtils.reflectAngleOverYAxis(angle, x, y, ...slice.getRadii())
  const depth = pie.getDepth()
  const points = [x, y, outer.x, outer.y, outer.x, outer.y + depth, x, y + depth]
  return dress(slice, new KroSelectablePolygon(pie.getContext(), points), getWallFill(slice, 'SIDE'))
}

function createCrust(slice: KroPieSlice, [from, to]: [number, number]): KroSelectablePath {
  const pie = slice.getPieChart()
  const { x, y } = pie.getCenter()
  const [rx, ry] = slice.getRadii()
  const depth = pie.getDepth()
  const [first, last] = [from, to].map(angle =>
    KroPieRenderUtils.reflectAngleOverYAxis(angle, x, y, rx, ry),
  ) as [Point, Point]
  const outline = [
    `M${first.x},${first.y}`,
    `A${rx},${ry},0,0,0,${last.x},${last.y}`,
    `L${last.x},${last.y + depth}`,
    `A${rx},${ry},0,0,1,${first.x},${first.y + depth}`,
    'Z',
  ].join(' ')
  return dress(slice, new KroSelectablePath(pie.getContext(), outline), getWallFill(slice, 'CRUST'))
}

interface Point {
  x: number
  y: number
}

/** Whether the slice has a bright edge. A border replaces it. */
function hasBrightRim(slice: KroPieSlice): boolean {
  const pie = slice.getPieChart()
  const info = pie.getPieInfo()
  const hasGradient = info.hasVisualEffects() && info.getFillType() === KroFill.GRADIENT
  const colors = slice.getSliceInfo()
  return hasGradient && pie.getDepth() > 0 && !colors.getStrokeColor() && colors.getFillAlpha() !== 0
}

function createRim(slice: KroPieSlice, [from, to]: [number, number]): KroArc {
  const pie = slice.getPieChart()
  const { x, y } = pie.getCenter()
  const rim = new KroArc(pie.getContext(), x, y, ...slice.getRadii(), from, to - from, KroArc.OPEN)
  const newStroke = () =>
    new KroLinearGradientStroke(RIM_ANGLE, ...stopsOf('BORDER'), pie.getGradientBounds())
  rim.setStroke(pie._paints.get('rim', newStroke))
  return place(slice, rim)
}

/** Styles a shape and makes the slice its logical object. */
function dress<Shape extends SelectableSurface>(slice: KroPieSlice, shape: Shape, fill: KroFill): Shape {
  const info = slice.getSliceInfo()
  const [color, borderColor] = [info.getFillColor(), info.getStrokeColor()]
  if (color) shape.setDataColor(color)
  // The pie itself manages the drawing order.
  shape.setZorder(false)
  shape.setSelectedShadow(false)
  shape.setFill(fill)
  if (borderColor) {
    const alpha = info.getStrokeAlpha()
    const { _paints } = slice.getPieChart()
    shape.setStroke(
      _paints.get(`border ${borderColor} ${alpha}`, () => new KroSolidStroke(borderColor, alpha)),
    )
  }
  return place(slice, shape)
}

function place<Shape extends KroShape>(slice: KroPieSlice, shape: Shape): Shape {
  slice.moveOut(shape)
  slice.getPieChart().__getEventManager().associate(shape, slice)
  return shape
}

function getTopFill(slice: KroPieSlice): KroFill {
  const pie = slice.getPieChart()
  const info = slice.getSliceInfo()
  const [color, alpha, pattern] = [info.getFillColor() ?? '', info.getFillAlpha(), info.getFillPattern()]
  return pie._paints.get(`top ${color} ${alpha} ${pattern}`, () => {
    // Gradients and patterns would be opaque.
    if (alpha === 0) return new KroSolidFill(color, 0)
    switch (pie.getPieInfo().getFillType()) {
      case KroFill.GRADIENT: {
        const stops = stopsOf(pie.is3D() ? '3D' : '2D', color, alpha)
        return new KroLinearGradientFill(TOP_ANGLE, ...stops, pie.getGradientBounds())
      }
      case KroFill.PATTERN:
        return new KroPatternFill(pattern, color)
      default:
        return new KroSolidFill(color, alpha)
    }
  })
}

function getWallFill(slice: KroPieSlice, surface: 'SIDE' | 'CRUST'): KroFill {
  const pie = slice.getPieChart()
  const info = slice.getSliceInfo()
  const [color, alpha] = [info.getFillColor() ?? '', info.getFillAlpha()]
  return pie._paints.get(`${surface} ${color} ${alpha}`, () => {
    const fillType = pie.getPieInfo().getFillType()
    if (fillType !== KroFill.GRADIENT && fillType !== KroFill.PATTERN) {
      return new KroSolidFill(KroColorUtils.getRGB(KroColorUtils.getDarker(color, WALL_SHADE)), alpha)
    }
    const bounds = pie.getGradientBounds(surface === 'CRUST' ? pie.getDepth() : 0)
    return new KroLinearGradientFill(0, ...stopsOf(surface, color, alpha), bounds)
  })
}

function stopsOf(surface: SliceSurface, color = '', alpha?: number): [string[], number[], number[]] {
  return [
    KroPieRenderUtils.getGradientColors(color, surface),
    KroPieRenderUtils.getGradientAlphas(alpha, surface),
    KroPieRenderUtils.getGradientRatios(surface),
  ]
}
