import type { LabelSpace, OutsideLabel } from './label-space.ts'

/** A column that fills at least this share of its room is stacked as one block. */
const FULL_SHARE = 0.9
/** The gap between the ellipse and a label on the left side. */
const LEFT_GUTTER = 2
/** Labels that have moved are placed on an ellipse that is higher by this factor. */
const ELLIPSE_STRETCH = 1.1
const SHORTEST_FEELER = 9
/** Labels within this angle of the top or the bottom return to their best distance from the pie. */
const NUDGED_ANGLE = 30
const NUDGES = 20

/**
 * Separates overlapping labels of a column, first vertically, then by moving them away from the pie. The column is
 * sorted from top to bottom.
 */
export function partLabels(space: LabelSpace, column: readonly OutsideLabel[]): void {
  if (!hasCollision(space, column)) return
  const height = column.reduce((sum, label) => sum + label.height, 0)
  if (height < FULL_SHARE * (space.bottom - space.top)) {
    partClusters(space, column)
    moveOut(space, column, space.radiusY, true)
  } else {
    stack(column, column.length >> 1, space.centerY)
    moveOut(space, column, column.at(-1)!.y - column[0]!.y, false)
  }
}

function hasCollision(space: LabelSpace, column: readonly OutsideLabel[]): boolean {
  let bottom = space.top
  return column.some(({ y, height }) => {
    const collides = y < bottom
    bottom = Math.max(bottom, y + height)
    return collides
  })
}

/**
 * Combines overlapping labels into clusters around their mean position. A cluster absorbs those that it then overlaps.
 */
function partClusters(space: LabelSpace, column: readonly OutsideLabel[]): void {
  const clusters: OutsideLabel[][] = []
  for (const label of column) {
    let cluster = [label]
    for (let above = clusters.at(-1); above && overlaps(above, cluster); above = clusters.at(-1)) {
      clusters.pop()
      cluster = [...above, ...cluster]
      centerCluster(space, cluster)
    }
    clusters.push(cluster)
  }
}

function overlaps(above: readonly OutsideLabel[], below: readonly OutsideLabel[]): boolean {
  const { y, height } = above.at(-1)!
  return below[0]!.y < y + height
}

function centerCluster(space: LabelSpace, cluster: readonly OutsideLabel[]): void {
  const mean = cluster.reduce((sum, { y }) => sum + y, 0) / cluster.length
  const middle = cluster.length >> 1
  stack(cluster, middle, cluster.length % 2 ? mean : mean + cluster[middle]!.height / 2)
  const last = cluster.at(-1)!
  const excess = Math.max(0, last.y + last.height - space.bottom)
  const deficit = Math.max(0, space.top - (cluster[0]!.y - excess))
  for (const label of cluster) label.y += deficit - excess
}

/** Puts the label with the index `middle` at the given height, and the others directly above and below it. */
function stack(labels: readonly OutsideLabel[], middle: number, y: number): void {
  let edge = y
  for (const label of labels.slice(0, middle).reverse()) edge = label.y = edge - label.height
  edge = y
  for (const label of labels.slice(middle)) {
    label.y = edge
    edge += label.height
  }
  for (const label of labels) label.isMoved = true
}

/** Sets the distance of the moved labels from the pie, and wraps them again for it. */
function moveOut(
  space: LabelSpace,
  column: readonly OutsideLabel[],
  radiusY: number,
  hasNudges: boolean,
): void {
  let above: OutsideLabel | undefined
  for (const [index, label] of column.entries()) {
    if (!label.isMoved) {
      above = undefined
      continue
    }
    const { y, height } = label
    returnToOptimum(label, above, index === 0, index === column.length - 1)
    const hasReturned = label.y !== y
    const standsOnPoint = space.standsOnPoint(label.angle)
    const pointY = standsOnPoint ? label.y + height : label.y
    const down = pointY - space.getDrop(label.angle) - space.centerY
    const share = down / (ELLIPSE_STRETCH * radiusY)
    label.out = space.radiusX * Math.sqrt(Math.max(0, 1 - share ** 2) || 0) + gutterOf(space)
    space.wrap(label)
    if (standsOnPoint) label.y = pointY - label.height
    above = hasReturned || label.height !== height ? label : undefined
  }
  repairEnd(space, column, hasNudges, true)
  repairEnd(space, column.toReversed(), hasNudges, false)
}

/** Moves a label back towards its best position if its neighbour has made room. */
function returnToOptimum(
  label: OutsideLabel,
  above: OutsideLabel | undefined,
  isTop: boolean,
  isBottom: boolean,
): void {
  if (label.y > label.optimalY) {
    if (above) label.y = Math.min(label.y, Math.max(label.optimalY, above.y + above.height))
    else if (isTop) label.y = label.optimalY
  }
  if (label.y < label.optimalY && isBottom) label.y = label.optimalY
}

/** Keeps feelers from crossing the pie. The labels are sorted from the end that is repaired. */
function repairEnd(
  space: LabelSpace,
  labels: readonly OutsideLabel[],
  hasNudges: boolean,
  isTop: boolean,
): void {
  const gutter = gutterOf(space)
  const leadsAway = (label: OutsideLabel) => label.out >= space.getFeelerStart(label).out
  const place = (label: OutsideLabel, out: number) => {
    label.out = out
    space.wrap(label)
  }
  if (labels[0]!.out === gutter || !leadsAway(labels[0]!)) {
    const good = labels.findIndex((label, index) => index > 0 && leadsAway(label))
    const goodOut = labels[good]?.out ?? 0
    for (const [index, label] of labels.slice(0, good < 0 ? undefined : good).entries()) {
      // Without a good neighbour to align with, the feeler is vertical.
      const out =
        good < 0 ? space.getFeelerStart(label).out : gutter + (goodOut - gutter) * ((index + 1) / (good + 1))
      place(label, out)
    }
  } else if (hasNudges) {
    for (const label of labels) {
      const isNear = isTop ? label.angle <= NUDGED_ANGLE : label.angle >= 180 - NUDGED_ANGLE
      const leadsUp = space.getFeelerEnd(label).y < space.getFeelerStart(label).y
      if (isNear && leadsUp === isTop) place(label, nudgedOut(space, label))
    }
  }
}

/** Returns the best distance of a label above or below the pie, corrected if the feeler would be too short. */
function nudgedOut(space: LabelSpace, label: OutsideLabel): number {
  const start = space.getFeelerStart(label)
  const { y } = space.getFeelerEnd(label)
  const step = (label.optimalOut - label.out) / NUDGES
  let out = label.optimalOut
  for (let i = 0; i < 2 * NUDGES && Math.hypot(out - start.out, y - start.y) < SHORTEST_FEELER; i++)
    out -= step
  return out
}

function gutterOf(space: LabelSpace): number {
  return space.isLeft ? LEFT_GUTTER : 0
}
