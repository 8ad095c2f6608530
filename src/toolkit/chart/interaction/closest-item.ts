import type { KroDisplayable, KroPoint, KroRectangle } from '#toolkit'

/** A data item and the region that it occupies. */
export interface Match {
  obj: KroDisplayable
  matchRegion: KroRectangle
  gidx: number
  sidx: number
}

/**
 * Which items compete with those nearest along the group axis: with `group` the rest of their group, with `span` the
 * items centred between their edges, with `none` no others. Charts whose x is a number have no groups and use `none`.
 */
export type Neighbours = 'group' | 'span' | 'none'

/** Returns the item nearest to the point along the group axis. Among its competitors, the value axis decides. */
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

/** Returns all matches at the smallest distance. */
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
