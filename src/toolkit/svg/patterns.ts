import { KroColorUtils, type KroImageFill, KroObj, type KroPatternFill } from '#toolkit'
import { type Attributes, setAttributes, transformOf, writeLink } from './elements.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

/** The picture repeats as a tile of the fill's bound. */
export const KroSvgImageFillUtils = {
  createElem(fill: KroImageFill, id: string): SVGPatternElement {
    const pattern = KroSvgShapeUtils.createElement('pattern', id)
    const image = KroSvgShapeUtils.createElement('image')
    pattern.append(image)
    const bound = fill.getBound()
    if (bound) {
      const box = { x: bound.x, y: bound.y, width: bound.w, height: bound.h }
      setAttributes(pattern, { ...box, patternUnits: 'userSpaceOnUse' })
      setAttributes(image, box)
      const src = fill.getSrc()
      if (src) writeLink(image, src)
    }
    return pattern
  },
}
KroObj.createSubclass(KroSvgImageFillUtils, KroObj, 'KroSvgImageFillUtils')

const SMALL_SIZE = 8
const LARGE_SIZE = 16

export const KroSvgPatternFillUtils = {
  createElem(fill: KroPatternFill, id: string): SVGPatternElement {
    const size = sizeOf(fill)
    const pattern = KroSvgShapeUtils.createElement('pattern', id)
    setAttributes(pattern, {
      x: 0,
      y: 0,
      width: size,
      height: size,
      patternUnits: 'userSpaceOnUse',
      patternTransform: transformOf(fill.getMatrix()),
    })
    KroSvgPatternFillUtils.CreatePatternElems(fill, pattern)
    return pattern
  },

  IsSmallPattern: (code: string): boolean => code.startsWith('s'),

  /** Draws one tile: its background, if that can be seen, and the figure. */
  CreatePatternElems(fill: KroPatternFill, parent: SVGElement): void {
    const size = sizeOf(fill)
    const background = colorOf(fill.getBackgroundColor())
    if (background.alpha > 0) {
      appendFigure(parent, 'rect', background, true, { x: 0, y: 0, width: size, height: size })
    }
    const figure = FIGURES.get(fill.getPattern().slice(1))?.(size, size / 2)
    if (!figure) return
    const isFilled = fill.getPattern().endsWith('Ch')
    appendFigure(parent, 'd' in figure ? 'path' : 'polygon', colorOf(fill.getColor()), isFilled, figure)
  },
}
KroObj.createSubclass(KroSvgPatternFillUtils, KroObj, 'KroSvgPatternFillUtils')

/** By the code without its size. Lines end beyond the edges of the tile, so that they go on in the next one. */
const FIGURES = new Map<string, (size: number, half: number) => Attributes>([
  ['DUL', (s, h) => ({ 'stroke-linecap': 'square', d: `M${h},0L${s},${h}M0,${h}L${h},${s}` })],
  ['DUR', (s, h) => ({ 'stroke-linecap': 'square', d: `M0,${h}L${h},0M${h},${s}L${s},${h}` })],
  ['C', s => ({ d: `M0,0L${s},${s}M${s},0L0,${s}` })],
  ['Ch', (s, h) => ({ d: `M${h},0L${s},0L${s},${h}L${h},${h}ZM0,${h}L${h},${h}L${h},${s}L0,${s}Z` })],
  ['TCh', s => ({ points: `0,${s} ${s},0 ${s},${s}` })],
  ['DCh', (s, h) => ({ points: `0,${h} ${h},0 ${s},${h} ${h},${s}` })],
])

function sizeOf(fill: KroPatternFill): number {
  return KroSvgPatternFillUtils.IsSmallPattern(fill.getPattern()) ? SMALL_SIZE : LARGE_SIZE
}

function colorOf(text: string): { color: string; alpha: number } {
  return { color: KroColorUtils.getRGB(text), alpha: KroColorUtils.getAlpha(text) }
}

function appendFigure(
  parent: SVGElement,
  name: 'rect' | 'path' | 'polygon',
  { color, alpha }: { color: string; alpha: number },
  isFilled: boolean,
  geometry: Attributes,
): void {
  const elem = KroSvgShapeUtils.createElement(name)
  setAttributes(elem, { stroke: color, 'stroke-opacity': alpha, 'stroke-width': 1 })
  if (isFilled) setAttributes(elem, { fill: color, 'fill-opacity': alpha })
  setAttributes(elem, geometry)
  parent.append(elem)
}
