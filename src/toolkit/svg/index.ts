/** The SVG back end, which is a separate script. The toolkit looks up its classes by their type names. */

export { KroHtmlImageLoader as KroSvgImageLoader } from '#toolkit'
export { KroSvgBevelUtils } from './bevel-filter.ts'
export { KroSvgContainer, KroSvgStage } from './container.ts'
export { KroSvgDisplayable } from './displayable.ts'
export * from './document-utils.ts'
export {
  KroSvgBaseEvent,
  KroSvgEventFactory,
  KroSvgKeyboardEvent,
  KroSvgMouseEvent,
  KroSvgTouchEvent,
} from './events.ts'
export * from './factory.ts'
export { KroSvgFilterContext } from './filter-context.ts'
export { KroSvgFilterUtils } from './filters.ts'
export { KroSvgGlowUtils } from './glow-filter.ts'
export * from './go-link.ts'
export * from './gradients.ts'
export * from './marker.ts'
export * from './patterns.ts'
export * from './rich-tooltip.ts'
export { KroSvgShadowUtils } from './shadow-filter.ts'
export { KroSvgShape } from './shape.ts'
export * from './shape-utils.ts'
export * from './shapes.ts'
export { KroSvgText } from './text.ts'
export * from './text-area.ts'
export * from './text-formatted.ts'
