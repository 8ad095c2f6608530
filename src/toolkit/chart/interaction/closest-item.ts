import type { KroDisplayable, KroPoint, KroRectangle } from '#toolkit'

/** A data item with its place. */
export interface Match {
  obj: KroDisplayable
  matchRegion: KroRectangle
  gidx: number
  sidx: number
}

/**
 * What else counts beside the items nearest along the groups: all of their group, or what lies between their edges.
 * Without either nothing does, since x is a number of its own.
 */
export type Neighbours = 'group' | 'span' | 'none'

/** The item nearest to the point: first along the groups, then, among what is as near, along the values. */
export function getClosestMatch(
  matches: readonly Match[],
  { x, y }: KroPoint,
  isHorizontal: boolean,
  neighbours: Neighbours,
): Match | undefined {
  const [alongGroups, alongValues] = isHorizontal ? [down, across] : [across, down]
  const [group, value] = isHorizontal ? [y, x] : [x, y]
  const nearest = nearestOf(matches, match => Math.abs(middleOf(alongGroups(match)) - group))
  return nearestOf(widen(matches, nearest, alongGroups, neighbours), match =>
    Math.abs(middleOf(alongValues(match)) - value),
  )[0]
}

type Extent = [start: number, end: number]

const across = ({ matchRegion: { x, w } }: Match): Extent => [x, x + w]
const down = ({ matchRegion: { y, h } }: Match): Extent => [y, y + h]
const middleOf = ([start, end]: Extent): number => (start + end) / 2

/** All that are as near as the nearest. */
function nearestOf(matches: readonly Match[], distanceOf: (match: Match) => number): Match[] {
  let nearest: Match[] = []
  let least = Number.POSITIVE_INFINITY
  for (const match of matches) {
    const distance = distanceOf(match)
    if (distance < least) {
      nearest = []
      least = distance
    }
    if (distance === least) nearest.push(match)
  }
  return nearest
}

function widen(
  matches: readonly Match[],
  nearest: Match[],
  extentOf: (match: Match) => Extent,
  neighbours: Neighbours,
): Match[] {
  if (neighbours === 'none' || !nearest.length) return nearest
  if (neighbours === 'group') {
    const { gidx } = nearest.at(-1)!
    return matches.filter(match => match.gidx === gidx)
  }
  const start = Math.min(...nearest.map(match => extentOf(match)[0]))
  const end = Math.max(...nearest.map(match => extentOf(match)[1]))
  return matches.filter(match => {
    const middle = middleOf(extentOf(match))
    return start <= middle && middle <= end
  })
}
