/** Where a slice lies: from its start anticlockwise, in degrees. 0 is at the right. */
export interface SliceAngles {
  start: number
  extent: number
}

const NOON = 90

/** Gives each value its part of the turn, clockwise from the anchor. What is negative takes room beside the whole. */
export function layoutSlices(values: readonly number[], anchor: number): SliceAngles[] {
  const total = computeTotal(values)
  let edge = anchor > 360 ? anchor - 360 : anchor
  if (edge < 0) edge += 360
  return values.map(value => {
    const percentage = total && (Math.abs(value) / total) * 100
    const extent = percentage * 3.6
    const start = edge - extent
    edge = start < 0 ? start + 360 : start
    return { start: edge, extent }
  })
}

export function computeTotal(values: readonly number[]): number {
  return values.reduce((total, value) => total + Math.max(value, 0), 0)
}

/**
 * The slices from back to front, by their places: from noon down on the right side, then down on the left, and last the
 * one at the bottom.
 */
export function orderForRendering(slices: readonly SliceAngles[]): number[] {
  const beforeNoon = ({ start, extent }: SliceAngles) => start + extent - NOON - (start > NOON ? 360 : 0)
  const first = Math.max(
    0,
    slices.findIndex(slice => beforeNoon(slice) >= 0 && beforeNoon(slice) < slice.extent),
  )
  const clockwise = slices.map((_, index) => (first + index) % slices.length)
  let reached = slices.length ? -beforeNoon(slices[first]!) : 0
  const bottom = clockwise.findIndex(index => (reached += slices[index]!.extent) > 180)
  if (bottom < 0) return clockwise
  return [...clockwise.slice(0, bottom), ...clockwise.slice(bottom).reverse()]
}
