import { type KroImageFill, KroObj, type KroPatternFill } from '#toolkit'
import { type Attributes, setAttributes, transformOf, writeLink } from './elements.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

/** Repeats an image as a tile with the fill's bound. */
export const KroSvgImageFillUtils = {
  createElem(fill: KroImageFill, id: string): SVGPatternElement {
    const pattern = KroSvgShapeUtils.createElement('pattern', id)
    const image = KroSvgShapeUtils.createElement('image')
    pattern.append(image)
    const bound = fill.getBound()
    if (bound) {
      const size = { width: bound.w, height: bound.h }
      setAttributes(pattern, { x: bound.x, y: bound.y, ...size, patternUnits: 'userSpaceOnUse' })
      // The position of the image is relative to the tile.
      setAttributes(image, size)
      const src = fill.getSrc()
      if (src) writeLink(image, src)
    }
    return pattern
  },
}
KroObj.createSubclass(KroSvgImageFillUtils, KroObj, 'KroSvgImageFillUtils')

export const KroSvgPatternFillUtils = {
  createElem(fill: KroPatternFill, id: string): SVGPatternElement {
    const { size } = fill.getTile()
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

  /** Draws a tile: its background, unless that is transparent, and the figure. */
  CreatePatternElems(fill: KroPatternFill, parent: SVGElement): void {
    const { size, background, figure } = fill.getTile()
    if (background.alpha > 0) {
      const { color, alpha } = background
      append(parent, 'rect', { width: size, height: size, fill: color, 'fill-opacity': alpha })
    }
    if (!figure) return
    const { color, alpha, d, isFilled } = figure
    append(parent, 'path', {
      stroke: color,
      'stroke-opacity': alpha,
      'stroke-linecap': 'square',
      fill: isFilled ? color : 'none',
      'fill-opacity': isFilled ? alpha : undefined,
      d,
    })
  },
}
KroObj.createSubclass(KroSvgPatternFillUtils, KroObj, 'KroSvgPatternFillUtils')

function append(parent: SVGElement, name: 'rect' | 'path', attributes: Attributes): void {
  const elem = KroSvgShapeUtils.createElement(name)
  setAttributes(elem, attributes)
  parent.append(elem)
}
