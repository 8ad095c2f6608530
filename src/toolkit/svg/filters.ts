import { type KroBaseDrawEffect, KroBevel, KroGlow, KroObj, KroShadow } from '#toolkit'
import { KroSvgBevelUtils } from './bevel-filter.ts'
import { KroSvgFilterContext } from './filter-context.ts'
import { KroSvgGlowUtils } from './glow-filter.ts'
import { KroSvgShadowUtils } from './shadow-filter.ts'
import { KroSvgShapeUtils } from './shape-utils.ts'

let filterCount = 0

export const KroSvgFilterUtils = {
  /** Creates a single filter for all effects of a display object. */
  createFilter(effects: readonly KroBaseDrawEffect[]): SVGFilterElement {
    const filter = KroSvgShapeUtils.createElement('filter', KroSvgFilterUtils.CreateFilterId())
    // Keeps the colours as given. By default, filters use linear RGB.
    filter.setAttribute('color-interpolation-filters', 'sRGB')
    const context = new KroSvgFilterContext()
    for (const effect of effects) KroSvgFilterUtils.CreateFilterPrimitives(filter, effect, context)
    context.appendMerge(filter)
    return filter
  },

  CreateFilterPrimitives(
    filter: SVGFilterElement,
    effect: KroBaseDrawEffect,
    context: KroSvgFilterContext,
  ): void {
    if (effect instanceof KroShadow) {
      KroSvgShadowUtils.createFilterPrimitives(filter, effect, context)
    } else if (effect instanceof KroGlow) {
      KroSvgGlowUtils.createFilterPrimitives(filter, effect, context)
    } else if (effect instanceof KroBevel) {
      KroSvgBevelUtils.createFilterPrimitives(filter, effect, context)
    }
  },

  CreateFilterId: (): string => `filt${filterCount++}`,
}
KroObj.createSubclass(KroSvgFilterUtils, KroObj, 'KroSvgFilterUtils')
