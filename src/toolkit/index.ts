export * from './browser/agent.ts'
export * from './browser/bounds.ts'
export * from './browser/canvas-context.ts'
export { KroBaseComponentEvent } from './browser/component-event.ts'
export * from './browser/component-events.ts'
export * from './browser/context-menu.ts'
export * from './browser/document-utils.ts'
export * from './browser/event-dispatcher.ts'
export * from './browser/html-factory.ts'
export * from './browser/js-ext.ts'
export * from './browser/keyboard.ts'
export * from './browser/other-contexts.ts'
export * from './browser/svg-context.ts'
export { KroDnDUtils, KroSvgUtils } from './browser/svg-utils.ts'
export {
  type Baseline,
  boxOfText,
  DEFAULT_FONT,
  measureText,
  type TextFont,
} from './browser/text-size.ts'
export {
  KroHtmlTooltipManager,
  KroTooltipManager,
  type Renderable,
  type RichTooltipManager,
} from './browser/tooltip.ts'
export * from './browser/xml.ts'
export * from './core/animation.ts'
export * from './core/animator.ts'
export type * from './core/callback.ts'
export * from './core/context.ts'
export * from './core/easing.ts'
export * from './core/effects/combined.ts'
export * from './core/effects/conveyor.ts'
export * from './core/effects/fade.ts'
export * from './core/effects/flip.ts'
export * from './core/effects/transform.ts'
export * from './core/factory.ts'
export * from './core/interpolator.ts'
export * from './core/iterator.ts'
export * from './core/lockable.ts'
export { KroObj } from './core/obj.ts'
export * from './core/playable.ts'
export * from './core/scheduler.ts'
export * from './core/timer.ts'
export * from './core/utils.ts'
export * from './display/container.ts'
export { KroCSSStyle } from './display/css-style.ts'
export * from './display/displayable.ts'
export * from './display/displayable-utils.ts'
export * from './display/links-and-images.ts'
export * from './display/marker.ts'
export type * from './display/platform-object.ts'
export * from './display/selectable.ts'
export * from './display/shapes.ts'
export * from './display/style-utils.ts'
export { KroText } from './display/text.ts'
export * from './display/text-area.ts'
export * from './display/text-formatted.ts'
export * from './draw/clip-path.ts'
export { KroColorUtils } from './draw/color.ts'
export * from './draw/effects.ts'
export * from './draw/fills.ts'
export * from './draw/font.ts'
export type { GradientBounds } from './draw/gradient.ts'
export * from './draw/json.ts'
export * from './draw/layout.ts'
export * from './draw/marker-definitions.ts'
export * from './draw/marker-gradient.ts'
export * from './draw/marker-templates.ts'
export { KroMath } from './draw/math.ts'
export { KroPathUtils, KroPolygonUtils, type PathCommands, withoutGaps } from './draw/path.ts'
export * from './draw/props.ts'
export { KroSelectionEffectUtils } from './draw/selection.ts'
export * from './draw/strokes.ts'
export * from './draw/svg-shapes.ts'
export * from './draw/values.ts'
export * from './interaction/category-handlers.ts'
export * from './interaction/component-events.ts'
export * from './interaction/data-animation.ts'
export * from './interaction/drag-and-drop.ts'
export * from './interaction/event-manager.ts'
export * from './interaction/input-events.ts'
export * from './interaction/keyboard-handler.ts'
export {
  type KroAutomationContainer,
  type KroCategoricalObject,
  type KroContextMenuSource,
  type KroKeyboardNavigable,
  type KroLogicalObject,
  type KroPopupSource,
  type KroSelectable,
  KroSimpleObjPeer,
  type KroTooltipSource,
  type KroZOrderManager,
  type LogicalObject,
} from './interaction/logical-object.ts'
export * from './interaction/named-transitions.ts'
export * from './interaction/selection-handler.ts'
export type { SavedTouchInfo, TouchWidget } from './interaction/touch-claims.ts'
export type { TouchInfo } from './interaction/touch-info.ts'
export * from './interaction/touch-manager.ts'
export * from './popups/context-menu.ts'
export { KroCustomTooltip } from './popups/custom-tooltip.ts'
export * from './popups/custom-tooltip-events.ts'
export * from './popups/custom-tooltip-items.ts'
export * from './popups/custom-tooltip-manager.ts'
export { KroPopupBehaviorHandler, KroShowPopupBehavior } from './popups/popup-behavior.ts'
export * from './widgets/bundle.ts'
export * from './widgets/button.ts'
export * from './widgets/handle.ts'
export * from './widgets/magnify-lens.ts'
export * from './widgets/marquee.ts'
export * from './widgets/scrollable-legend.ts'
export * from './widgets/scrollbar/scrollbar.ts'
export * from './widgets/scrollbar/scrollbar-event.ts'
export * from './widgets/scroller.ts'
