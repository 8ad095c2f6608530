import { KroAxisInfo } from '#axis'
import {
  type KroContainer,
  KroCSSStyle,
  KroGeomUtils,
  KroLayoutUtils,
  KroObj,
  KroRect,
  KroRectangle,
  KroSimpleObjPeer,
  KroSolidFill,
  KroSolidStroke,
  KroStyleUtils,
  KroText,
} from '#toolkit'
import { KroGaugeRenderer } from './gauge-renderer.ts'
import type { KroStatusMeterGauge } from './status-meter-gauge.ts'
import { KroStatusMeterGaugeIndicator } from './status-meter-indicator.ts'
import { layOutStatusMeter, type StatusMeterLayout } from './status-meter-layout.ts'
import { KroGaugeDataUtils, KroGaugeStyleUtils } from './thresholds.ts'

/** Draws the value, the bar with its gloss and, if it is needed, an invisible target for the pointer above them. */
export const KroStatusMeterGaugeRenderer = {
  render(gauge: KroStatusMeterGauge, container: KroContainer, width: number, height: number): void {
    const whole = new KroRectangle(0, 0, width, height)
    if (!KroGaugeDataUtils.hasData(gauge)) {
      KroGaugeRenderer.renderEmptyText(gauge, container, whole)
      return
    }
    const { __layout: layout, labelDisplay } = gauge.Options
    let space = KroGeomUtils.getPaddedRectangle(whole, -layout.outerGap)
    if (labelDisplay === 'on') {
      const parts = layOut(gauge, space)
      renderLabel(gauge, container, parts)
      space = parts.barSpace
    }
    renderBar(gauge, container, space)
  },
}
KroObj.createSubclass(KroStatusMeterGaugeRenderer, KroObj, 'KroStatusMeterGaugeRenderer')

function layOut(gauge: KroStatusMeterGauge, space: KroRectangle): StatusMeterLayout {
  const { labelStyle, __layout: layout } = gauge.Options
  const meter = new KroText(gauge.getContext())
  meter.setCSSStyle(new KroCSSStyle(labelStyle))
  const widthOf = (value: number) => meter.measureText(KroGaugeRenderer.labelOf(value, gauge)).w
  return layOutStatusMeter(gauge.__getData(), space, layout.labelGap, KroStyleUtils.isLocaleR2L(), widthOf)
}

function renderLabel(
  gauge: KroStatusMeterGauge,
  container: KroContainer,
  { label, barSpace }: StatusMeterLayout,
): void {
  const middle = barSpace.getCenter().y
  const text = KroGaugeRenderer.createLabel(gauge, container, label.right, middle, label.width, barSpace.h)
  if (text) KroLayoutUtils.alignTextEnd(text)
}

function renderBar(gauge: KroStatusMeterGauge, container: KroContainer, space: KroRectangle): void {
  const context = gauge.getContext()
  const { value, minValue, maxValue, tooltip } = gauge.__getData()
  const color = KroGaugeStyleUtils.getColor(gauge)
  gauge.__axisInfo = undefined
  if (minValue! < maxValue!) {
    const range = { minDataValue: minValue, maxDataValue: maxValue }
    const axis = KroAxisInfo.newInstance(range, { position: 'bottom', minValue, maxValue }, space)
    gauge.__axisInfo = axis
    const ends = [
      axis.getBoundedCoordAt(0)!,
      axis.getBoundedCoordAt(value!)!,
      space.y,
      space.y + space.h,
    ] as const
    const bar = new KroStatusMeterGaugeIndicator(context, ...ends)
    bar.setFill(new KroSolidFill(color))
    const borderColor = KroGaugeStyleUtils.getBorderColor(gauge)
    if (borderColor) bar.setStroke(new KroSolidStroke(borderColor))
    gauge.__shapes.push(bar)
    if (gauge.Options.visualEffects !== 'none') {
      const gloss = new KroStatusMeterGaugeIndicator(context, ...ends)
      gloss.setFill(gauge._gloss)
      gauge.__shapes.push(gloss)
    }
    for (const shape of gauge.__shapes) container.addChild(shape)
  }

  if (!tooltip && gauge.Options.readOnly !== false) return
  // The tooltip and dragging have to work even where there is no bar.
  const target = new KroRect(context, space.x, space.y, space.w, space.h)
  target.setFill(new KroSolidFill('#000000', 0.001))
  const peer = new KroSimpleObjPeer(undefined, tooltip ?? undefined, color)
  gauge.__getEventManager().associate(target, peer)
  container.addChild(target)
}
