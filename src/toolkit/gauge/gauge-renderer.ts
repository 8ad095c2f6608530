import { KroChartBundle, KroChartTextUtils, KroLinearScaleAxisValueFormatter } from '#axis'
import {
  type KroContainer,
  KroCSSStyle,
  KroNumberText,
  KroObj,
  type KroRectangle,
  KroSimpleObjPeer,
  KroText,
} from '#toolkit'
import type { KroGauge } from './gauge.ts'

/** The built-in texts of gauges. They are those of charts, under the same keys. */
export class KroGaugeBundle extends KroChartBundle {
  get EMPTY_TEXT(): string {
    return KroChartBundle.EMPTY_TEXT
  }
}
KroObj.createSubclass(KroGaugeBundle, KroChartBundle, 'KroGaugeBundle')

/** Draws the texts of all gauges. If a text is cut or shortened, its tooltip shows it in full. */
export const KroGaugeRenderer = {
  _EMPTY_TEXT_GAP_WIDTH: 2,
  _EMPTY_TEXT_GAP_HEIGHT: 1,

  /** Draws a text in the middle of the space that says that there is no value. */
  renderEmptyText(gauge: KroGauge, container: KroContainer, { x, y, w, h }: KroRectangle): void {
    const { EMPTY_TEXT } = gauge.__getBundle()
    const words =
      gauge.Options.emptyText ||
      gauge.__getBundle().getRBString(EMPTY_TEXT, undefined, 'KroChartBundle.EMPTY_TEXT')
    const { _EMPTY_TEXT_GAP_WIDTH: gapWidth, _EMPTY_TEXT_GAP_HEIGHT: gapHeight } = KroGaugeRenderer
    const { labelStyle } = gauge.Options
    const manager = gauge.__getEventManager()
    const middle = [x + w / 2, y + h / 2] as const
    const [width, height] = [w - 2 * gapWidth, h - 2 * gapHeight]
    const text = KroChartTextUtils.createText(manager, container, words, labelStyle, ...middle, width, height)
    text?.alignMiddle()
    text?.alignCenter()
  },

  /** Draws the value in the middle of the space, if the gauge has a label. */
  renderLabel(gauge: KroGauge, container: KroContainer, { x, y, w, h }: KroRectangle): KroText | undefined {
    if (gauge.Options.labelDisplay !== 'on') return undefined
    const label = KroGaugeRenderer.createLabel(gauge, container, x + w / 2, y + h / 2, w, h)
    label?.alignMiddle()
    return label
  },

  /** Draws the value, vertically centred at `y`. Returns undefined if there is no room for it. */
  createLabel(
    gauge: KroGauge,
    container: KroContainer,
    x: number,
    y: number,
    width: number,
    height: number,
  ): KroText | undefined {
    const { value, minValue = 0, maxValue = 0 } = gauge.__getData()
    const whole = KroGaugeRenderer.labelOf(value!, gauge)
    const label = new KroText(gauge.getContext(), whole, x, y)
    label.setCSSStyle(new KroCSSStyle(gauge.Options.labelStyle))
    const fitted = KroNumberText.fit(
      KroNumberText.formsOf(value!, whole, Math.abs(maxValue - minValue)),
      text => {
        const { w, h } = label.measureText(text)
        return Math.min(width / w, height / h)
      },
    )
    if (!fitted) return undefined
    const { text, scale } = fitted
    if (scale < 1) label.scaleFont(scale)
    if (text !== whole) {
      label.setTextString(text)
      gauge.__getEventManager().associate(label, new KroSimpleObjPeer(whole))
    }
    label.alignCenter()
    container.addChild(label)
    return label
  },

  /** Returns the full text for a value. */
  labelOf(value: number, gauge: KroGauge): string {
    return KroChartTextUtils.keepSign(String(KroGaugeRenderer.formatLabelValue(value, gauge)), value)
  },

  /**
   * Formats a value with as many digits as matter on its range. On a range of 100 or more it is an integer, unless
   * scaled.
   */
  formatLabelValue(value: number, gauge: KroGauge): unknown {
    const { labelFormat } = gauge.Options
    const converter = KroChartTextUtils.usableConverter(labelFormat?.converter)
    if (converter) return converter.getAsString(value)
    const scaling = labelFormat?.scaling
    if (!scaling) return value
    const { minValue = 0, maxValue = 0 } = gauge.__getData()
    const largest = Math.max(Math.abs(minValue), Math.abs(maxValue))
    const length = maxValue - minValue
    const size = Math.floor(Math.log10(length))
    const step = length < 100 ? 10 ** (size - 2) : Math.max(1, 10 ** (size - 3))
    const bundle = gauge.__getBundle()
    return new KroLinearScaleAxisValueFormatter(bundle, 0, largest, step, scaling, 'on').format(value)
  },
}
KroObj.createSubclass(KroGaugeRenderer, KroObj, 'KroGaugeRenderer')
