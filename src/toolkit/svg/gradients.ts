import {
  type GradientBounds,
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
    const box = gradient.getOwnBox()
    if (isLinear) {
      const [x1, y1, x2, y2] = gradient.getVector()
      setAttributes(elem, { x1, y1, x2, y2 })
      if (box) setAttributes(elem, spaceOf(box))
    } else if (box && gradient instanceof KroRadialGradientFill) {
      const [cx, cy, r] = [gradient.getCx(), gradient.getCy(), gradient.getRadius()]
      setAttributes(elem, { gradientUnits: 'userSpaceOnUse', cx, cy, fx: cx, fy: cy, r })
    }
    return elem
  },
}
KroObj.createSubclass(KroSvgGradientUtils, KroObj, 'KroSvgGradientUtils')

function spaceOf([x, y, w, h]: GradientBounds): Attributes {
  return { gradientUnits: 'userSpaceOnUse', gradientTransform: `translate(${x} ${y}) scale(${w} ${h})` }
}
