/** The points where the shapes of a new chart start, as flat lists of x and y. */

/** A stacked bar starts with both ends at the baseline, any other one grows from its base. */
export function flattenBar(
  points: readonly number[],
  baseline: number,
  isHorizontal: boolean,
  isStacked: boolean,
): number[] {
  const end = isStacked ? points.length : points.length / 2
  const coordinate = isHorizontal ? 0 : 1
  return points.map((value, index) => (index < end && index % 2 === coordinate ? baseline : value))
}

/** The last two points of an area lie on the baseline. */
export function flattenArea(points: readonly number[]): number[] {
  return points.map((value, index) => (index % 2 ? points.at(-1)! : value))
}

/** Starts at the mean height, without the extremes. A line of two points grows from the first. */
export function flattenLine(points: readonly number[]): number[] {
  const heights = points.filter((_, index) => index % 2)
  const [x, y] = points as [number, number]
  if (heights.length === 2) return [x, Math.round(y), x, Math.round(y)]
  const sum = heights.reduce((total, height) => total + height, 0)
  const mean =
    heights.length > 2 ? (sum - Math.min(...heights) - Math.max(...heights)) / (heights.length - 2) : y
  return points.map((value, index) => (index % 2 ? Math.round(mean) : value))
}
