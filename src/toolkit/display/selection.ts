import { KroTimer } from '../animation/timer.ts'
import { KroSvgContext } from '../back-end/svg-context.ts'
import { KroAgent } from '../browser/agent.ts'
import { KroObj } from '../core/obj.ts'
import { KroColorUtils } from '../draw/color.ts'
import { type KroBaseDrawEffect, KroGlow, KroShadow } from '../draw/effects.ts'
import { type KroFill, KroLinearGradientFill, KroRadialGradientFill, KroSolidFill } from '../draw/fills.ts'
import { KroSolidStroke, type KroStroke } from '../draw/strokes.ts'
import type { KroShape } from './container.ts'
import type { KroContext } from './context.ts'

const SELECTED_COLOR = '#ffff00'

/** The looks of data objects while they are hovered ("selecting") or selected, derived from the colour of the data. */
export const KroSelectionEffectUtils = {
  /** Hover shows as a stroke, selection as glows. */
  SEL_TYPE_STROKE_FILTERS: 0,
  /** Both show as strokes, for a back end that cannot draw filters. */
  SEL_TYPE_STROKE_NO_FILTERS: 1,
  /** The type for new objects, if their back end can draw filters. */
  DEFAULT_SEL_TYPE: 0,

  /** Touch devices never use filters, so it does not matter if they do not support them. */
  getSelectionType(context: KroContext): number {
    const lacksFilters = context.getDocumentUtils()?.isFilterSupported() === false
    return lacksFilters && !KroAgent.getAgent().isTouchDevice()
      ? KroSelectionEffectUtils.SEL_TYPE_STROKE_NO_FILTERS
      : KroSelectionEffectUtils.DEFAULT_SEL_TYPE
  },

  getSelectingCursor: (): string => 'pointer',

  /** Returns the data colour at full saturation, and at full brightness or, if it is already bright, clearly darker. */
  getSelectingBorderColor(color: string): string {
    const { getRed, getGreen, getBlue, rgb2hsv, hsv2rgb, makeRGB } = KroColorUtils
    const { h, v } = rgb2hsv(getRed(color), getGreen(color), getBlue(color))
    const { r, g, b } = hsv2rgb(h, 100, KroSelectionEffectUtils.ModBrightness(v))
    return makeRGB(r, g, b)
  },

  ModBrightness: (brightness: number): number => (brightness < 95 ? 100 : brightness - 25),

  createSelectingStroke(dataColor: string): KroSolidStroke {
    const stroke = new KroSolidStroke(KroSelectionEffectUtils.getSelectingBorderColor(dataColor), 1, 1.5)
    stroke.setMiterLimit(1)
    return stroke
  },

  createSelectionFill(dataColor: string, isHovered: boolean, isSelected: boolean): KroLinearGradientFill {
    const borderColor = KroSelectionEffectUtils.getSelectingBorderColor(dataColor)
    if (isHovered && isSelected) {
      return new KroLinearGradientFill(-65, [SELECTED_COLOR, dataColor, borderColor], [1, 1, 1], [0, 0.5, 1])
    }
    if (isHovered) return new KroLinearGradientFill(-65, [dataColor, borderColor], [1, 1], [0.5, 1])
    if (isSelected) return new KroLinearGradientFill(-65, [SELECTED_COLOR, dataColor], [1, 1], [0, 0.5])
    return new KroLinearGradientFill(-65)
  },

  createSelectedRadialGradientFill(dataColor: string): KroRadialGradientFill {
    return new KroRadialGradientFill([dataColor, '#ffffff'], [1, 1], [0, 1])
  },

  /** Returns two glows inside the edges and a shadow. */
  createSelectionEffects(dataColor: string): KroBaseDrawEffect[] {
    const { setAlpha } = KroColorUtils
    const borderColor = KroSelectionEffectUtils.getSelectingBorderColor(dataColor)
    return [
      new KroGlow(setAlpha(borderColor, 1), 4, 4, 10, 3, true),
      new KroGlow(setAlpha('#000000', 1), 2, 2, 12, 3, true),
      new KroShadow(setAlpha('#05283f', 0.7), 2, 10, 7, 35, 1),
    ]
  },

  /** Returns three glows around the edges. In SVG, later ones cover earlier ones, so the widest comes first there. */
  createMarkerSelectionEffects(context: KroContext, dataColor: string): KroBaseDrawEffect[] {
    const { setAlpha, getDarker, getBrighter } = KroColorUtils
    const isSvg = context instanceof KroSvgContext
    const glow = (color: string, alpha: number, blur: number, strength: number) =>
      new KroGlow(setAlpha(color, alpha), blur, blur, strength, 3)
    const glows = [
      glow('#ffffff', 0.8, isSvg ? 3 : 2, 10),
      glow(getDarker(dataColor, 0.8), 0.8, isSvg ? 6 : 2, 12),
      glow(getBrighter(dataColor, 0.5), 0.5, isSvg ? 16 : 7, isSvg ? 6 : 3),
    ]
    return isSvg ? glows.reverse() : glows
  },

  /**
   * Adds the effect, or applies it again at the same position. Touch devices are too slow for filters and get a stroke
   * instead.
   */
  applyDrawEffect(obj: KroShape, effect: KroBaseDrawEffect): void {
    if (KroAgent.getAgent().isTouchDevice()) {
      obj.setStroke(touchStroke())
      return
    }
    const index = obj.getDrawEffectIndex(effect)
    if (index < 0) {
      obj.addDrawEffect(effect)
    } else {
      obj.removeDrawEffectAt(index)
      obj.addDrawEffectAt(effect, index)
    }
  },

  /** Updates the look of a shape when hover has started or ended. */
  applySelectingState(shape: Selectable, dataColor: string): void {
    const normalLook = normalLookOf(shape)
    if (shape._bSelecting) {
      shape._hoverStroke = KroSelectionEffectUtils.createSelectingStroke(dataColor)
      showLook(shape, { stroke: shape._hoverStroke })
    } else {
      showLook(shape, (shape._bSelected && shape._selectedLook) || normalLook)
    }
  },

  /** Updates the look of a shape that was selected or deselected. */
  applySelectionState(shape: Selectable, dataColor: string): void {
    const { stroke, fill } = normalLookOf(shape)
    const hasFilters = shape._selectionType !== KroSelectionEffectUtils.SEL_TYPE_STROKE_NO_FILTERS
    const isTouch = KroAgent.getAgent().isTouchDevice()
    if (hasFilters && !isTouch) applySelectionEffects(shape, dataColor)

    let look = { stroke: shape._bSelecting ? shape._hoverStroke : stroke, fill }
    if (shape._bSelected) {
      if (!hasFilters) {
        look = { stroke: new KroSolidStroke(dataColor, 1, 1), fill: new KroSolidFill('#ffffff', 1) }
      } else if (isTouch) {
        look = { stroke: touchStroke(), fill }
      }
      shape._selectedLook = look
    }
    showLook(shape, look)
  },
}
KroObj.createSubclass(KroSelectionEffectUtils, KroObj, 'KroSelectionEffectUtils')

/** A shape that shows its state. Its looks are stored in the shape itself. */
export interface Selectable extends KroShape {
  _bSelecting: boolean
  _bSelected: boolean
  _bSelectedShadow: boolean
  _selectionType: number
  /** Created when the shape is first selected, in the data colour of that moment. */
  _selectionEffects: KroBaseDrawEffect[] | undefined
  _normalLook: Look | undefined
  _hoverStroke: KroStroke | undefined
  _selectedLook: Look | undefined
  /** The look that a pending timeout will apply. */
  _pendingLook: Partial<Look> | undefined
  _applyStrokeTimer: KroTimer | undefined
}

export interface Look {
  stroke: KroStroke | undefined
  fill: KroFill | undefined
}

/** Returns the stroke that marks selected shapes on devices where filters are too slow. */
export function touchStroke(): KroSolidStroke {
  return new KroSolidStroke('black', 1, 2)
}

/** Returns the look without any state, which is saved before the first state is shown. */
function normalLookOf(shape: Selectable): Look {
  shape._normalLook ??= { stroke: shape.getStroke(), fill: shape.getFill() }
  return shape._normalLook
}

function applySelectionEffects(shape: Selectable, dataColor: string): void {
  shape._selectionEffects ??= KroSelectionEffectUtils.createSelectionEffects(dataColor)
  for (const effect of shape._selectionEffects) {
    if (!shape._bSelected) shape.removeDrawEffect(effect)
    else if (shape._bSelectedShadow || !(effect instanceof KroShadow)) {
      KroSelectionEffectUtils.applyDrawEffect(shape, effect)
    }
  }
}

/**
 * Applies a look immediately, unless the browser would not show it. Then a timeout applies it, together with all other
 * changes made until then.
 */
function showLook(shape: Selectable, look: Partial<Look>): void {
  shape._pendingLook = { ...shape._pendingLook, ...look }
  if (!shape.getContext().getDocumentUtils()?.isStrokeTimeoutRequired()) {
    showPendingLook(shape)
  } else if (!shape._applyStrokeTimer) {
    shape._applyStrokeTimer = new KroTimer(shape.getContext(), 0, () => showPendingLook(shape), undefined, 1)
    shape._applyStrokeTimer.start()
  }
}

function showPendingLook(shape: Selectable): void {
  const look = shape._pendingLook!
  shape._pendingLook = undefined
  shape._applyStrokeTimer = undefined
  if ('stroke' in look) shape.setStroke(look.stroke)
  if ('fill' in look) shape.setFill(look.fill)
  shape.getContext().getDocumentUtils()?.fixWebkitFiltersForDisplayable(shape)
}
