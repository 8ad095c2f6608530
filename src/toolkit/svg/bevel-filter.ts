import { KroBevel, KroColorUtils, KroObj } from '#toolkit'
import { appendFlood, appendPrimitive, type KroSvgFilterContext, offsetOf } from './filter-context.ts'

/** Supports only inner bevels. */
export const KroSvgBevelUtils = {
  createFilterPrimitives(filter: SVGFilterElement, bevel: KroBevel, context: KroSvgFilterContext): void {
    if (bevel._type !== KroBevel.TYPE_INNER) return
    KroSvgBevelUtils.CreateInnerFilterPrimitives2(filter, bevel, context)
  },

  /**
   * Shifts the blurred silhouette of the object, which uncovers the edges on one side, and paints these as the
   * highlight. The opposite shift uncovers the edges for the shadow.
   */
  CreateInnerFilterPrimitives2(
    filter: SVGFilterElement,
    bevel: KroBevel,
    context: KroSvgFilterContext,
  ): void {
    const { _hilightRgba: light, _shadowRgba: dark } = bevel
    const [blurX, blurY] = [bevel._blurX / 2, bevel._blurY / 2]
    const { dx, dy } = offsetOf(bevel)

    const blur = context.createResultId('blur')
    appendPrimitive(filter, 'feGaussianBlur', {
      in: 'SourceAlpha',
      stdDeviation: `${blurX} ${blurY}`,
      result: blur,
    })
    const appendBand = (color: string, opacity: number, x: number, y: number) => {
      const offset = context.createResultId('offset')
      const flood = context.createResultId('flood')
      const bare = context.createResultId('comp')
      const band = context.createResultId('comp')
      appendPrimitive(filter, 'feOffset', { in: blur, dx: x, dy: y, result: offset })
      appendFlood(filter, 'SourceAlpha', color, opacity, flood)
      appendPrimitive(filter, 'feComposite', { in: flood, in2: offset, operator: 'out', result: bare })
      appendPrimitive(filter, 'feComposite', { in: bare, in2: 'SourceGraphic', operator: 'in', result: band })
      context.getResultIdsOver().push(band)
    }
    appendBand(light, KroColorUtils.getAlpha(light) / 3, dx, dy)
    appendBand(dark, KroColorUtils.getAlpha(dark) * 2, -dx, -dy)
  },
}
KroObj.createSubclass(KroSvgBevelUtils, KroObj, 'KroSvgBevelUtils')
