import { KroChartBundle, KroChartTextUtils, KroLinearScaleAxisValueFormatter } from '#axis'
import { type KroContainer, KroObj, KroRectangle } from '#toolkit'
import type { KroGauge } from './gauge.ts'

/** The texts that gauges bring themselves are those of charts, under the same keys. */
export class KroGaugeBundle extends KroChartBundle {
  get EMPTY_TEXT(): string {
    return KroChartBundle.EMPTY_TEXT
  }
}
KroObj.createSubclass(KroGaugeBundle, KroChartBundle, 'KroGaugeBundle')

/** The texts of all gauges. What is cut has its whole text as a tip. */
export const KroGaugeRenderer = {
  _EMPTY_TEXT_GAP_WIDTH: 2,
  _EMPTY_TEXT_GAP_HEIGHT: 1,

  /** Says in the middle of the space that there is no value. */
  renderEmptyText(gauge: KroGauge, container: KroContainer, { x, y, w, h }: KroRectangle): void {
    const { EMPTY_TEXT } = gauge.__getBundle()
    const text =
      gauge.Options.emptyText ||
      gauge.__getBundle().getRBString(EMPTY_TEXT, undefined, 'KroChartBundle.EMPTY_TEXT')
    const { _EMPTY_TEXT_GAP_WIDTH: gapWidth, _EMPTY_TEXT_GAP_HEIGHT: gapHeight } = KroGaugeRenderer
    const space = new KroRectangle(x + gapWidth, y + gapHeight, w - 2 * gapWidth, h - 2 * gapHeight)
    renderInMiddle(gauge, container, text, space)
  },

  /** Writes the value in the middle of the space, when the gauge has labels. */
  renderLabel(gauge: KroGauge, container: KroContainer, space: KroRectangle): void {
    if (gauge.Options.labelDisplay !== 'on') return
    renderInMiddle(gauge, container, KroGaugeRenderer.labelOf(gauge.__getData().value!, gauge), space)
  },

  labelOf(value: number, gauge: KroGauge): string {
    return KroChartTextUtils.keepSign(String(KroGaugeRenderer.formatLabelValue(value, gauge)), value)
  },

  /** Values of a large range are whole numbers, those of a small one have as many digits as make a difference. */
  formatLabelValue(value: number, gauge: KroGauge): unknown {
    const { labelFormat } = gauge.Options
    const converter = KroChartTextUtils.usableConverter(labelFormat?.converter)
    if (converter) return converter.getAsString(value)
    const scaling = labelFormat?.scaling
    if (!scaling) return value
    const { minValue = 0, maxValue = 0 } = gauge.__getData()
    const largest = Math.max(Math.abs(minValue), Math.abs(maxValue))
    const step = largest < 100 ? 10 ** (Math.floor(Math.log10(largest)) - 2) : null
    const bundle = gauge.__getBundle()
    return new KroLinearScaleAxisValueFormatter(bundle, 0, largest, step, scaling, 'on').format(value)
  },
}
KroObj.createSubclass(KroGaugeRenderer, KroObj, 'KroGaugeRenderer')

function renderInMiddle(
  gauge: KroGauge,
  container: KroContainer,
  text: string,
  { x, y, w, h }: KroRectangle,
): void {
  const { labelStyle } = gauge.Options
  const manager = gauge.__getEventManager()
  const middle = [x + w / 2, y + h / 2] as const
  const label = KroChartTextUtils.createText(manager, container, text, labelStyle, ...middle, w, h)
  label?.alignMiddle()
  label?.alignCenter()
}
