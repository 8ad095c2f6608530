/** Where a slice starts, and how far it extends anticlockwise. In degrees, with 0 at the right. */
export interface SliceAngles {
  start: number
  extent: number
}

const NOON = 90

/**
 * Gives each value its angle, clockwise from the anchor. Negative values get one too, but do not count for the total.
 */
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
 * Returns the indexes of the slices from back to front: those on the right from top to bottom, then those on the left
 * from top to bottom, and last the one at the bottom.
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
