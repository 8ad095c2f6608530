import {
  type KroGradientFill,
  type KroGradientStroke,
  KroLinearGradientFill,
  KroLinearGradientStroke,
  KroObj,
  KroRadialGradientFill,
} from '#toolkit'
import { type Attributes, cssColor, setAttributes } from './elements.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

export const KroSvgGradientUtils = {
  createElem(gradient: KroGradientFill | KroGradientStroke, id: string): SVGGradientElement {
    const isLinear = gradient instanceof KroLinearGradientFill || gradient instanceof KroLinearGradientStroke
    const elem = KroSvgShapeUtils.createElement(isLinear ? 'linearGradient' : 'radialGradient', id)
    const alphas = gradient.getAlphas()
    gradient.getColors()?.forEach((color, i) => {
      const stop = KroSvgShapeUtils.createElement('stop')
      stop.setAttribute('offset', `${gradient.getStops()[i]! * 100}%`)
      if (color) setAttributes(stop, { 'stop-color': cssColor(color), 'stop-opacity': alphas[i] })
      elem.append(stop)
    })
    // Bounds of nothing but zeros stand for none: the gradient then fills the box of each shape.
    const bounds = gradient.getBounds()?.some(Boolean) ? gradient.getBounds() : undefined
    if (isLinear) {
      const angle = gradient.getAngle()
      setAttributes(elem, bounds ? linearWithin(bounds, angle) : linearInBox(angle))
    } else if (bounds && gradient instanceof KroRadialGradientFill) {
      const [cx, cy, r] = [gradient.getCx(), gradient.getCy(), gradient.getRadius()]
      setAttributes(elem, { gradientUnits: 'userSpaceOnUse', cx, cy, fx: cx, fy: cy, r })
    }
    return elem
  },
}
KroObj.createSubclass(KroSvgGradientUtils, KroObj, 'KroSvgGradientUtils')

/** Where the colours start and end for angles along the sides and diagonals of a box. */
const VECTORS = new Map([
  [0, ['0%', '0%', '100%', '0%']],
  [45, ['0%', '100%', '100%', '0%']],
  [90, ['0%', '100%', '0%', '0%']],
  [135, ['100%', '100%', '0%', '0%']],
  [270, ['0%', '0%', '0%', '100%']],
])

function linearInBox(angle: number): Attributes {
  const vector = VECTORS.get(angle)
  if (!vector) return { gradientTransform: `rotate(${-angle} .5 .5)` }
  const [x1, y1, x2, y2] = vector
  return { x1: x1!, y1: y1!, x2: x2!, y2: y2! }
}

/** The middle line of a unit square is turned, stretched to the bounds and moved there. */
function linearWithin([x, y, w, h]: readonly number[], angle: number): Attributes {
  const move = x || y ? `translate(${x} ${y}) ` : ''
  return {
    gradientUnits: 'userSpaceOnUse',
    gradientTransform: `${move}scale(${w} ${h}) rotate(${-angle} .5 .5)`,
    x1: 0,
    y1: 0.5,
    x2: 1,
    y2: 0.5,
  }
}
