import { KroColorUtils, KroObj, type KroShadow } from '#toolkit'
import {
  appendColorMatrix,
  appendFlood,
  appendPrimitive,
  type KroSvgFilterContext,
  offsetOf,
  silhouette,
  strengthen,
} from './filter-context.ts'

export const KroSvgShadowUtils = {
  createFilterPrimitives(filter: SVGFilterElement, shadow: KroShadow, context: KroSvgFilterContext): void {
    if (shadow._bInner) KroSvgShadowUtils.CreateInnerFilterPrimitives(filter, shadow, context)
    else KroSvgShadowUtils.CreateOuterFilterPrimitives(filter, shadow, context)
  },

  /** Paints the blurred silhouette of the object beneath it, shifted. */
  CreateOuterFilterPrimitives(
    filter: SVGFilterElement,
    shadow: KroShadow,
    context: KroSvgFilterContext,
  ): void {
    const { _rgba: color, _blurX, _blurY } = shadow
    const alpha = KroColorUtils.getAlpha(color) * shadow._strength
    const [blurX, blurY] = [_blurX, _blurY].map(blur => (blur > 0 ? Math.max(blur / 3, 1) : 0))
    const blur = context.createResultId('blur')
    const offset = context.createResultId('offset')
    appendColorMatrix(filter, silhouette(color, alpha), { in: 'SourceGraphic' })
    appendPrimitive(filter, 'feGaussianBlur', { stdDeviation: deviation(blurX!, blurY!), result: blur })
    appendPrimitive(filter, 'feOffset', { in: blur, ...offsetOf(shadow), result: offset })
    context.getResultIdsUnder().push(offset)
  },

  /** Paints the area around the object, blurs and shifts it, and clips it to the object. */
  CreateInnerFilterPrimitives(
    filter: SVGFilterElement,
    shadow: KroShadow,
    context: KroSvgFilterContext,
  ): void {
    const { _rgba: color, _blurX, _blurY } = shadow
    const flood = context.createResultId('flood')
    const blur = context.createResultId('blur')
    const strong = context.createResultId('colMat')
    const offset = context.createResultId('offset')
    const inside = context.createResultId('comp')
    const stdDeviation = deviation(Math.max(_blurX / 2, 1), Math.max(_blurY / 2, 1))
    appendFlood(filter, 'SourceGraphic', color, KroColorUtils.getAlpha(color), flood)
    appendPrimitive(filter, 'feComposite', { in: flood, in2: 'SourceGraphic', operator: 'out' })
    appendPrimitive(filter, 'feGaussianBlur', { stdDeviation, result: blur })
    appendColorMatrix(filter, strengthen(shadow._strength), { in: blur, result: strong })
    appendPrimitive(filter, 'feOffset', { in: strong, ...offsetOf(shadow), result: offset })
    appendPrimitive(filter, 'feComposite', {
      in: offset,
      in2: 'SourceGraphic',
      operator: 'in',
      result: inside,
    })
    context.getResultIdsOver().push(inside)
  },
}
KroObj.createSubclass(KroSvgShadowUtils, KroObj, 'KroSvgShadowUtils')

function deviation(x: number, y: number): string {
  return x === y ? `${x}` : `${x} ${y}`
}
