import { type KroContainer, KroRect, type KroRectangle, KroSolidFill } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'

/**
 * Lies behind the chart, and behind its plot area. Without a colour it is not seen, but answers the pointer where nothing
 * else does; a spark chart answers by itself.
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
