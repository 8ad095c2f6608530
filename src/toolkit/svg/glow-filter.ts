import { KroColorUtils, type KroGlow, KroObj } from '#toolkit'
import {
  appendColorMatrix,
  appendFlood,
  appendPrimitive,
  type KroSvgFilterContext,
  silhouette,
  strengthen,
} from './filter-context.ts'

export const KroSvgGlowUtils = {
  createFilterPrimitives(filter: SVGFilterElement, glow: KroGlow, context: KroSvgFilterContext): void {
    if (glow._bInner) KroSvgGlowUtils.CreateInnerFilterPrimitives2(filter, glow, context)
    else KroSvgGlowUtils.CreateOuterFilterPrimitives(filter, glow, context)
  },

  /** Paints the blurred silhouette of the object beneath it. */
  CreateOuterFilterPrimitives(filter: SVGFilterElement, glow: KroGlow, context: KroSvgFilterContext): void {
    const { _rgba: color, _blurX, _blurY } = glow
    const [blurX, blurY] = [_blurX / 3, _blurY / 3]
    const blur = context.createResultId('blur')
    const strong = context.createResultId('colMat')
    appendColorMatrix(filter, silhouette(color, KroColorUtils.getAlpha(color)), { in: 'SourceGraphic' })
    appendPrimitive(filter, 'feGaussianBlur', { stdDeviation: `${blurX} ${blurY}`, result: blur })
    appendColorMatrix(filter, strengthen(glow._strength), { in: blur, result: strong })
    context.getResultIdsUnder().push(strong)
  },

  /** Paints the area around the object, blurs it, and clips it to the object. */
  CreateInnerFilterPrimitives2(filter: SVGFilterElement, glow: KroGlow, context: KroSvgFilterContext): void {
    const { _rgba: color, _blurX, _blurY } = glow
    const flood = context.createResultId('flood')
    const outside = context.createResultId('comp')
    const blur = context.createResultId('blur')
    const strong = context.createResultId('colMat')
    const inside = context.createResultId('comp')
    const stdDeviation = `${_blurX / 2} ${_blurY / 2}`
    appendFlood(filter, 'SourceGraphic', color, KroColorUtils.getAlpha(color), flood)
    appendPrimitive(filter, 'feComposite', {
      in: flood,
      in2: 'SourceGraphic',
      operator: 'out',
      result: outside,
    })
    appendPrimitive(filter, 'feGaussianBlur', { in: outside, stdDeviation, result: blur })
    appendColorMatrix(filter, strengthen(glow._strength), { in: blur, result: strong })
    appendPrimitive(filter, 'feComposite', {
      in: strong,
      in2: 'SourceGraphic',
      operator: 'in',
      result: inside,
    })
    context.getResultIdsOver().push(inside)
  },
}
KroObj.createSubclass(KroSvgGlowUtils, KroObj, 'KroSvgGlowUtils')
