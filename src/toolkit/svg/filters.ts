import { type KroBaseDrawEffect, KroBevel, KroGlow, KroObj, KroShadow } from '#toolkit'
import { KroSvgBevelUtils } from './bevel-filter.ts'
import type { KroSvgDisplayable } from './displayable.ts'
import { buildFilter, type KroSvgFilterContext } from './filter-context.ts'
import { KroSvgGlowUtils } from './glow-filter.ts'
import { KroSvgShadowUtils } from './shadow-filter.ts'

let filterCount = 0

export const KroSvgFilterUtils = {
  /** One filter for all effects of a display object. */
  createFilter(
    effects: readonly (KroBaseDrawEffect | undefined)[],
    displayable: KroSvgDisplayable,
  ): SVGFilterElement {
    return buildFilter(KroSvgFilterUtils.CreateFilterId(), displayable, (filter, context) => {
      for (const effect of effects) {
        KroSvgFilterUtils.CreateFilterPrimitives(filter, effect, displayable, context)
      }
    })
  },

  CreateFilterPrimitives(
    filter: SVGFilterElement,
    effect: KroBaseDrawEffect | undefined,
    displayable: KroSvgDisplayable,
    context: KroSvgFilterContext,
  ): void {
    if (effect instanceof KroShadow) {
      KroSvgShadowUtils.createFilterPrimitives(filter, effect, displayable, context)
    } else if (effect instanceof KroGlow) {
      KroSvgGlowUtils.createFilterPrimitives(filter, effect, displayable, context)
    } else if (effect instanceof KroBevel) {
      KroSvgBevelUtils.createFilterPrimitives(filter, effect, displayable, context)
    }
  },

  CreateFilterId: (): string => `filt${filterCount++}`,
}
KroObj.createSubclass(KroSvgFilterUtils, KroObj, 'KroSvgFilterUtils')
