import {
  KroCircle,
  type KroContainer,
  type KroFill,
  KroGeomUtils,
  KroLinearGradientFill,
  KroObj,
  KroOval,
  KroPath,
  KroPolygon,
  KroRadialGradientFill,
  KroRect,
  KroRectangle,
  type KroShape,
  KroSimpleObjPeer,
  KroSolidFill,
  KroSolidStroke,
} from '#toolkit'
import { KroGaugeRenderer } from './gauge-renderer.ts'
import type { KroLedGauge } from './led-gauge.ts'
import { LED_OUTLINES, placeOutline, readRotation } from './led-outlines.ts'
import { KroGaugeDataUtils, KroGaugeStyleUtils } from './thresholds.ts'

/** Draws the lamp, its gloss and the value, from back to front. */
export const KroLedGaugeRenderer = {
  render(gauge: KroLedGauge, container: KroContainer, width: number, height: number): void {
    const space = new KroRectangle(0, 0, width, height)
    if (!KroGaugeDataUtils.hasData(gauge)) {
      KroGaugeRenderer.renderEmptyText(gauge, container, space)
      return
    }
    const { __layout: layout, visualEffects } = gauge.Options
    const lampSpace = KroGeomUtils.getPaddedRectangle(space, -layout.outerGap)
    const lamp = newLamp(gauge, lampSpace)
    container.addChild(lamp)
    for (const gloss of visualEffects === 'none' ? [] : newGloss(gauge, lampSpace)) {
      gloss.setMouseEnabled(false)
      container.addChild(gloss)
    }
    KroGaugeRenderer.renderLabel(gauge, container, lampSpace)?._adaptTo(lamp.getFill(), true)
  },
}
KroObj.createSubclass(KroLedGaugeRenderer, KroObj, 'KroLedGaugeRenderer')

function newLamp(gauge: KroLedGauge, space: KroRectangle): KroShape {
  const lamp = newFigure(gauge, 'lamp', space)
  const color = KroGaugeStyleUtils.getColor(gauge)
  lamp.setFill(new KroSolidFill(color))
  const borderColor = KroGaugeStyleUtils.getBorderColor(gauge)
  // One pixel on the screen, whatever the scale of the figure.
  if (borderColor) lamp.setStroke(new KroSolidStroke(borderColor, 1, 1 / lamp.getScaleX()))
  const { tooltip } = gauge.__getData()
  if (tooltip) gauge.__getEventManager().associate(lamp, new KroSimpleObjPeer(undefined, tooltip, color))
  return lamp
}

function newFigure(gauge: KroLedGauge, part: 'lamp' | 'gloss', space: KroRectangle): KroShape {
  const context = gauge.getContext()
  const { x: cx, y: cy } = space.getCenter()
  const r = Math.min(space.w, space.h) / 2
  const { type } = gauge.Options
  switch (type) {
    case 'rectangle':
      return new KroRect(context, space.x, space.y, space.w, space.h)
    case 'diamond':
      return new KroPolygon(context, [cx - r, cy, cx, cy - r, cx + r, cy, cx, cy + r])
    case 'triangle':
    case 'arrow': {
      const { commands, box } = LED_OUTLINES[type][part]
      const path = new KroPath(context, commands)
      path.setMatrix(placeOutline(box, readRotation(gauge.__getData().rotation), space))
      return path
    }
    default:
      return new KroCircle(context, cx, cy, r)
  }
}

/** Creates the gloss, which is slightly smaller than the lamp and brightest at the top, wherever the lamp points. */
function newGloss(gauge: KroLedGauge, { x, y, w, h }: KroRectangle): KroShape[] {
  const space = new KroRectangle(x + 0.05 * w, y + 0.05 * h, 0.9 * w, 0.9 * h)
  const gloss = newFigure(gauge, 'gloss', space)
  switch (gauge.Options.type) {
    case 'rectangle':
    case 'diamond':
      gloss.setFill(whiteBand(270, [0.75, 0.5, 0.15, 0, 0.2, 0.4, 0.2], [0, 0.05, 0.4, 0.6, 0.8, 0.9, 1]))
      return [gloss]
    case 'triangle':
    case 'arrow': {
      // Compensates for the rotation of the figure, which also turns the gradient.
      const angle = 360 - readRotation(gauge.__getData().rotation)
      gloss.setFill(whiteBand(angle, [0.3, 0.55, 0, 0.25, 0.1], [0, 0.05, 0.4, 0.9, 1]))
      return [gloss]
    }
    default: {
      const { x: cx, y: cy } = space.getCenter()
      const r = Math.min(space.w, space.h) / 2
      gloss.setFill(whiteRing([0, 0.25, 0.5], [0.15, 0.7, 0.95], cx, cy - 0.6 * r, 1.5 * r, space))
      const [rx, ry] = [0.6 * r, 0.4 * r]
      const bottom = cy - 0.3 * ry
      const highlight = new KroOval(gauge.getContext(), cx, bottom - ry, rx, ry)
      highlight.setFill(whiteRing([0, 0.2, 0.5], [0.6, 0.8, 1], cx, bottom, rx, space))
      return [gloss, highlight]
    }
  }
}

function whiteBand(angle: number, alphas: number[], stops: number[]): KroFill {
  return new KroLinearGradientFill(angle, whites(alphas), alphas, stops)
}

function whiteRing(
  alphas: number[],
  stops: number[],
  cx: number,
  cy: number,
  r: number,
  { x, y, w, h }: KroRectangle,
): KroFill {
  return new KroRadialGradientFill(whites(alphas), alphas, stops, cx, cy, r, [x, y, w, h])
}

function whites(alphas: number[]): string[] {
  return alphas.map(() => '#FFFFFF')
}
