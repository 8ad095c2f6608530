import {
  KroColorUtils,
  type KroFill,
  KroLinearGradientFill,
  KroObj,
  KroRadialGradientFill,
  KroSolidFill,
} from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import { KroChartTypeUtils } from '../data/type-utils.ts'
import { KroChartStyleUtils } from './style-utils.ts'

const { getPastel: pastel, getDarker: darker } = KroColorUtils

const LEFT_TO_RIGHT = 0
const TOP_TO_BOTTOM = 270
const TO_BOTTOM_RIGHT = 315

/** Creates the fills of the data shapes: gradients in shades of one colour, or that colour alone. */
export const KroChartSeriesEffectUtils = {
  getBarFill(chart: KroChartImpl, seriesIndex: number, groupIndex: number, isHorizontal: boolean): KroFill {
    const color = KroChartStyleUtils.getColor(chart, seriesIndex, groupIndex)
    if (!isShaded(chart)) return new KroSolidFill(color)
    return linear(isHorizontal ? TOP_TO_BOTTOM : LEFT_TO_RIGHT, [
      [0, pastel(color, 0.15)],
      [0.15, pastel(color, 0.45)],
      [0.3, pastel(color, 0.25)],
      [0.65, color],
      [0.85, pastel(color, 0.15)],
      [1, darker(color, 0.9)],
    ])
  },

  getAreaFill(chart: KroChartImpl, seriesIndex: number, groupIndex?: number): KroFill {
    const color = KroChartStyleUtils.getColor(chart, seriesIndex, groupIndex)
    if (!isShaded(chart)) return new KroSolidFill(color)
    const isSpark = KroChartTypeUtils.isSpark(chart)
    return linear(TOP_TO_BOTTOM, [
      [0, isSpark ? darker(color, 0.5) : pastel(color, 0.5)],
      [0.5, color],
      [1, isSpark ? pastel(color, 0.5) : darker(color, 0.7)],
    ])
  },

  getMarkerFill(chart: KroChartImpl, seriesIndex: number, groupIndex: number): KroFill {
    const color = KroChartStyleUtils.getMarkerColor(chart, seriesIndex, groupIndex)
    if (!isShaded(chart) || !KroChartTypeUtils.isBubble(chart)) return new KroSolidFill(color)
    if (KroChartStyleUtils.getMarkerShape(chart, seriesIndex, groupIndex) === 'human') {
      return linear(TO_BOTTOM_RIGHT, [
        [0, pastel(color, 0.2)],
        [0.3, pastel(color, 0.1)],
        [0.7, color],
        [1, darker(color, 0.8)],
      ])
    }
    const colors = [pastel(color, 0.15), color, darker(color, 0.9), darker(color, 0.8)]
    return new KroRadialGradientFill(colors, undefined, [0, 0.5, 0.75, 1])
  },
}
KroObj.createSubclass(KroChartSeriesEffectUtils, KroObj, 'KroChartSeriesEffectUtils')

function isShaded(chart: KroChartImpl): boolean {
  return KroChartStyleUtils.getSeriesEffect(chart) === 'gradient'
}

function linear(angle: number, stops: [place: number, color: string][]): KroFill {
  const places = stops.map(([place]) => place)
  const colors = stops.map(([, color]) => color)
  return new KroLinearGradientFill(angle, colors, undefined, places)
}
