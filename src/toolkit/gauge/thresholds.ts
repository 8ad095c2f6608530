import { KroObj } from '#toolkit'
import type { KroGauge } from './gauge.ts'
import type { GaugeThreshold } from './options.ts'

/** The gauge keeps its thresholds in ascending order. */
export const KroGaugeDataUtils = {
  hasData(gauge: KroGauge): boolean {
    const { value } = gauge.__getData()
    return typeof value === 'number' && !Number.isNaN(value)
  },

  /** Which threshold the value falls in: the first that reaches up to it, else the last. -1 without any. */
  getValueThresholdIndex(gauge: KroGauge): number {
    const { value, thresholds } = gauge.__getData()
    if (!thresholds) return -1
    const index = thresholds.findIndex(({ maxValue }) => maxValue != null && value! <= maxValue)
    return index < 0 ? thresholds.length - 1 : index
  },

  getThreshold(gauge: KroGauge, index: number): GaugeThreshold | null {
    return gauge.__getData().thresholds?.[index] ?? null
  },
}
KroObj.createSubclass(KroGaugeDataUtils, KroObj, 'KroGaugeDataUtils')

export const KroGaugeStyleUtils = {
  /** The first thresholds have colours of their own: red, yellow and green. */
  _THRESHOLD_COLOR_RAMP: ['#D62800', '#FFCF21', '#84AE31'],

  getColor(gauge: KroGauge): string {
    const index = KroGaugeDataUtils.getValueThresholdIndex(gauge)
    const threshold = KroGaugeDataUtils.getThreshold(gauge, index)
    return threshold?.color || KroGaugeStyleUtils._THRESHOLD_COLOR_RAMP[index] || gauge.Options.color
  },

  /** Null without a border. */
  getBorderColor(gauge: KroGauge): string | null {
    const index = KroGaugeDataUtils.getValueThresholdIndex(gauge)
    const threshold = KroGaugeDataUtils.getThreshold(gauge, index)
    return threshold?.borderColor || gauge.Options.borderColor || null
  },
}
KroObj.createSubclass(KroGaugeStyleUtils, KroObj, 'KroGaugeStyleUtils')
