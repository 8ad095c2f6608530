import { KroRectangle } from '#toolkit'
import type { GaugeData } from './options.ts'

export interface StatusMeterLayout {
  /** The space for the whole range of the bar. */
  barSpace: KroRectangle
  /** The right edge of the value, and the room for it. */
  label: { right: number; width: number }
}

/** The bar keeps at least this fraction of the width, as it shows the value too. */
const BAR_SHARE = 0.5

/**
 * Places the value at the end towards which the bar grows, in a slot with room for all values on that side of zero.
 * Slots stay reserved whatever the value is, so that the scale of the bar never changes.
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
  const isTwoSided = minValue! < 0 && maxValue! > 0
  const mostWidth = (w * (1 - BAR_SHARE)) / (isTwoSided ? 2 : 1)
  const takeSlot = (isLeft: boolean, end: number) => {
    // Eight ninths of a round number have as many digits as a value can have.
    const widest = [end, (end * 8) / 9, ...(Math.abs(value!) > Math.abs(end) ? [value!] : [])]
    const width = Math.min(mostWidth, Math.max(...widest.map(widthOf)))
    const slot = { right: isLeft ? left + width : right, width }
    if (isLeft) left += width + gap
    else right -= width + gap
    return slot
  }
  if (maxValue! > 0) {
    const slot = takeSlot(isR2L, maxValue!)
    if (value! >= 0 || minValue! >= 0) label = slot
  }
  if (minValue! < 0) {
    const slot = takeSlot(!isR2L, minValue!)
    if (value! < 0 || maxValue! <= 0) label = slot
  }
  return { barSpace: new KroRectangle(left, y, Math.max(0, right - left), h), label }
}
