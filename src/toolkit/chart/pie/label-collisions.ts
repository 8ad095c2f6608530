import type { LabelSpace, OutsideLabel } from './label-space.ts'

/** A column that fills more of its room than this is stacked as one block. */
const FULL_SHARE = 0.9
/** Between the edge of the ellipse and a label at the left. */
const LEFT_GUTTER = 2
/** Labels that have moved keep on an ellipse that is higher by this. */
const ELLIPSE_STRETCH = 1.1
const SHORTEST_FEELER = 9
/** How near to noon, or to the bottom, labels go back to their best places. */
const NUDGED_ANGLE = 30
const NUDGES = 20

/**
 * Parts the labels of a column that overlap: first up and down, then away from the pie. The column runs from top to
 * bottom.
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

/** Labels that overlap form a cluster around their mean place, which takes in what it then touches. */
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

/** Puts one label at the given height, and the others right above and below it. */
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

/** Finds the moved labels their distance from the pie, and breaks them anew for it. */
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

/** Where a neighbour has given way, a label goes back as far as it can. */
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

/** No feeler is to run across the pie. The labels come from the top, or from the bottom. */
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
      // Without a neighbour to go by, the feeler just leads away.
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

/** Above or below the pie the best place is good again, as long as the feeler does not get too short. */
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
