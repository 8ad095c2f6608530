import { KroColorUtils, KroObj, KroPolyline, type KroShadow } from '#toolkit'
import type { KroSvgDisplayable } from './displayable.ts'
import {
  appendColorMatrix,
  appendFlood,
  appendPrimitive,
  buildFilter,
  type KroSvgFilterContext,
  offsetOf,
  silhouette,
  strengthen,
} from './filter-context.ts'

export const KroSvgShadowUtils = {
  /** A filter of this effect alone; none for a shadow that a display object holds. */
  createFilter(shadow: KroShadow, displayable: KroSvgDisplayable): SVGFilterElement | undefined {
    if (shadow.isLocked()) return undefined
    return buildFilter(shadow._Id, displayable, (filter, context) =>
      KroSvgShadowUtils.createFilterPrimitives(filter, shadow, displayable, context),
    )
  },

  createFilterPrimitives(
    filter: SVGFilterElement,
    shadow: KroShadow,
    displayable: KroSvgDisplayable,
    context: KroSvgFilterContext,
  ): void {
    if (shadow._bInner) KroSvgShadowUtils.CreateInnerFilterPrimitives(filter, shadow, displayable, context)
    else KroSvgShadowUtils.CreateOuterFilterPrimitives(filter, shadow, displayable, context)
  },

  /** The blurred silhouette of the object, moved and painted beneath it. */
  CreateOuterFilterPrimitives(
    filter: SVGFilterElement,
    shadow: KroShadow,
    displayable: KroSvgDisplayable,
    context: KroSvgFilterContext,
  ): void {
    makeRoom(shadow, displayable, context)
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

  /** The colour around the object, blurred, moved, and cut to the shape of the object. */
  CreateInnerFilterPrimitives(
    filter: SVGFilterElement,
    shadow: KroShadow,
    _displayable: KroSvgDisplayable,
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

/** The blur reaches out on all sides, the distance to the right and down. */
function makeRoom(shadow: KroShadow, displayable: KroSvgDisplayable, context: KroSvgFilterContext): void {
  const { _blurX, _blurY, _distance } = shadow
  const room = (blur: number, distance: number) => Math.max(2 * blur + distance, 0)
  context.makeRoom(displayable.getDimensions(), {
    left: room(_blurX, -_distance),
    top: room(_blurY, -_distance),
    right: room(_blurX, _distance),
    bottom: room(_blurY, _distance),
  })
  const obj = displayable.getObj()
  const strokeWidth = (obj instanceof KroPolyline && obj.getStroke()?.getWidth()) || 0
  if (strokeWidth > 1) {
    const region = context.getRegionPctRect()
    region.y -= strokeWidth
    region.h += strokeWidth
  }
}
