import type { Id } from '../data/chart-data.ts'

/** A point that moves from old to new data, as its index in both. One that exists in only one of them has one index. */
export interface Vertex {
  old?: number
  new?: number
}

/**
 * Pairs the points of an old and a new line by their groups. Added and removed points stay between their neighbours. If
 * the groups change their order, the new order applies.
 */
export function pairPoints(oldGroups: readonly (Id | null)[], newGroups: readonly (Id | null)[]): Vertex[] {
  const partners = partnersOf(oldGroups, newGroups)
  const kept = new Set(partners)
  const vertices: Vertex[] = []
  let [oldIndex, newIndex] = [0, 0]
  while (oldIndex < oldGroups.length || newIndex < newGroups.length) {
    if (oldIndex < oldGroups.length && !kept.has(oldIndex)) {
      vertices.push({ old: oldIndex++ })
    } else if (newIndex < newGroups.length) {
      const partner = partners[newIndex]
      vertices.push(partner === undefined ? { new: newIndex } : { old: partner, new: newIndex })
      newIndex++
      if (partner !== undefined) oldIndex++
    } else {
      oldIndex++
    }
  }
  return vertices
}

/** Returns the index of the old group with the same id for each new group. Repeated ids are matched in order. */
function partnersOf(
  oldGroups: readonly (Id | null)[],
  newGroups: readonly (Id | null)[],
): (number | undefined)[] {
  const places = new Map<Id | null, number[]>()
  oldGroups.forEach((id, index) => {
    const known = places.get(id)
    if (known) known.push(index)
    else places.set(id, [index])
  })
  return newGroups.map(id => places.get(id)?.shift())
}

type Point = [x: number, y: number]

/**
 * Returns the x and y of the vertices at the start or the end of the animation. Vertices without a point there are
 * placed on the line between their neighbours.
 */
export function placeVertices(
  vertices: readonly Vertex[],
  side: keyof Vertex,
  points: readonly number[],
): number[] {
  const places = vertices.map((vertex): Point | undefined => {
    const index = vertex[side]
    return index === undefined ? undefined : [points[2 * index]!, points[2 * index + 1]!]
  })
  const result: number[] = []
  let before: Point | undefined
  for (let index = 0; index < places.length; ) {
    let next = index
    while (next < places.length && !places[next]) next++
    const after = places[next] ?? before!
    const [fromX, fromY] = before ?? after
    const gap = next - index + 1
    for (let step = 1; step < gap; step++) {
      const share = step / gap
      result.push(fromX + share * (after[0] - fromX), fromY + share * (after[1] - fromY))
    }
    if (next < places.length) result.push(...after)
    before = after
    index = next + 1
  }
  return result
}
