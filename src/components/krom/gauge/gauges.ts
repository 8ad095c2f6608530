import { gaugeTag } from './gauge-tag.ts'

/** A lamp. */
export const ledGauge = gaugeTag('KroLedGauge', { width: 100, height: 80 })

/** A bar that fills. */
export const statusMeterGauge = gaugeTag('KroStatusMeterGauge', { width: 300, height: 40 })
