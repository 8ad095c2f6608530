import { KroObj } from '#toolkit'
import type { KroGauge } from './gauge.ts'
import type { GaugeThreshold } from './options.ts'

/** Reads the value and the thresholds, which the gauge keeps in ascending order. */
export const KroGaugeDataUtils = {
  hasData(gauge: KroGauge): boolean {
    const { value } = gauge.__getData()
    return typeof value === 'number' && !Number.isNaN(value)
  },

  /**
   * Returns the index of the first threshold that reaches up to the value, or else of the last. -1 if there are none.
   */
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
  /** The default colours of the first three thresholds: red, yellow and green. */
  _THRESHOLD_COLOR_RAMP: ['#D62800', '#FFCF21', '#84AE31'],

  getColor(gauge: KroGauge): string {
    const index = KroGaugeDataUtils.getValueThresholdIndex(gauge)
    const threshold = KroGaugeDataUtils.getThreshold(gauge, index)
    return threshold?.color || KroGaugeStyleUtils._THRESHOLD_COLOR_RAMP[index] || gauge.Options.color
  },

  /** Returns null for no border. */
  getBorderColor(gauge: KroGauge): string | null {
    const index = KroGaugeDataUtils.getValueThresholdIndex(gauge)
    const threshold = KroGaugeDataUtils.getThreshold(gauge, index)
    return threshold?.borderColor || gauge.Options.borderColor || null
  },
}
KroObj.createSubclass(KroGaugeStyleUtils, KroObj, 'KroGaugeStyleUtils')
