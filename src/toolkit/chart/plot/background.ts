import { type KroContainer, KroRect, type KroRectangle, KroSolidFill } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'

/**
 * Draws the background of the chart or of its plot area. Without a colour it is invisible, but receives pointer events
 * where nothing else does. Spark charts do not need that, as their tooltip has an overlay of its own.
 */
export function renderBackground(
  chart: KroChartImpl,
  container: KroContainer,
  { x, y, w, h }: KroRectangle,
  color: string | null,
): KroRect | undefined {
  if (!color && KroChartTypeUtils.isSpark(chart)) return undefined
  const background = new KroRect(chart.getContext(), x, y, w, h)
  background.setFill(color ? new KroSolidFill(color) : new KroSolidFill('#000000', 0.001))
  container.addChild(background)
  return background
}
