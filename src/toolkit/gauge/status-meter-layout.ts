import { KroRectangle } from '#toolkit'
import type { GaugeData } from './options.ts'

export interface StatusMeterLayout {
  /** What the bar fills from end to end. */
  barSpace: KroRectangle
  /** The right edge of the value, and its room. */
  label: { right: number; width: number }
}

/**
 * A value stands at the end towards which its bar grows, in a slot as wide as that end of the range reads. Both slots
 * stay free whatever the value is, so that the bar keeps its scale.
 */
export function layOutStatusMeter(
  { value, minValue, maxValue }: GaugeData,
  { x, y, w, h }: KroRectangle,
  gap: number,
  isR2L: boolean,
  widthOf: (value: number) => number,
): StatusMeterLayout {
  let [left, right] = [x, x + w]
  let label = { right, width: w }
  const takeSlot = (isLeft: boolean, width: number) => {
    const slot = { right: isLeft ? left + width : right, width }
    if (isLeft) left += width + gap
    else right -= width + gap
    return slot
  }
  if (maxValue! > 0) {
    const slot = takeSlot(isR2L, widthOf(maxValue!))
    if (value! >= 0 || minValue! >= 0) label = slot
  }
  if (minValue! < 0) {
    const slot = takeSlot(!isR2L, widthOf(minValue!))
    if (value! < 0 || maxValue! <= 0) label = slot
  }
  return { barSpace: new KroRectangle(left, y, Math.max(0, right - left), h), label }
}
