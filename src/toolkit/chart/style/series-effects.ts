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

/** The fills of the data, shaded from one colour or flat. Shapes that look alike share their fill. */
export const KroChartSeriesEffectUtils = {
  getBarFill(chart: KroChartImpl, seriesIndex: number, groupIndex: number, isHorizontal: boolean): KroFill {
    const color = KroChartStyleUtils.getColor(chart, seriesIndex, groupIndex)
    if (!isShaded(chart)) return flat(chart, color)
    return shared(chart, `bar ${isHorizontal}`, color, () => {
      const colors = [
        pastel(color, 0.15),
        pastel(color, 0.45),
        pastel(color, 0.25),
        color,
        pastel(color, 0.15),
      ]
      const stops = [0, 0.15, 0.3, 0.65, 0.85, 1]
      return new KroLinearGradientFill(
        isHorizontal ? TOP_TO_BOTTOM : LEFT_TO_RIGHT,
        [...colors, darker(color, 0.9)],
        undefined,
        stops,
      )
    })
  },

  getAreaFill(chart: KroChartImpl, seriesIndex: number, groupIndex?: number): KroFill {
    const color = KroChartStyleUtils.getColor(chart, seriesIndex, groupIndex)
    if (!isShaded(chart)) return flat(chart, color)
    return shared(chart, 'area', color, () => {
      const colors = KroChartTypeUtils.isSpark(chart)
        ? [darker(color, 0.5), color, pastel(color, 0.5)]
        : [pastel(color, 0.5), color, darker(color, 0.7)]
      return new KroLinearGradientFill(TOP_TO_BOTTOM, colors, undefined, [0, 0.5, 1])
    })
  },

  getMarkerFill(chart: KroChartImpl, seriesIndex: number, groupIndex: number): KroFill {
    const color = KroChartStyleUtils.getMarkerColor(chart, seriesIndex, groupIndex)
    if (!isShaded(chart) || !KroChartTypeUtils.isBubble(chart)) return flat(chart, color)
    if (KroChartStyleUtils.getMarkerShape(chart, seriesIndex, groupIndex) === 'human') {
      return shared(chart, 'human', color, () => {
        const colors = [pastel(color, 0.2), pastel(color, 0.1), color, darker(color, 0.8)]
        return new KroLinearGradientFill(TO_BOTTOM_RIGHT, colors, undefined, [0, 0.3, 0.7, 1])
      })
    }
    return shared(chart, 'marker', color, () => {
      const colors = [pastel(color, 0.15), color, darker(color, 0.9), darker(color, 0.8)]
      return new KroRadialGradientFill(colors, undefined, [0, 0.5, 0.75, 1])
    })
  },
}
KroObj.createSubclass(KroChartSeriesEffectUtils, KroObj, 'KroChartSeriesEffectUtils')

function isShaded(chart: KroChartImpl): boolean {
  return KroChartStyleUtils.getSeriesEffect(chart) === 'gradient'
}

function flat(chart: KroChartImpl, color: string): KroFill {
  return shared(chart, 'flat', color, () => new KroSolidFill(color))
}

function shared(chart: KroChartImpl, kind: string, color: string, make: () => KroFill): KroFill {
  return chart.oncePerRender(`${kind} fill ${color}`, make)
}
