import { expect, test } from 'vitest'
import { pairPoints, placeVertices } from './point-pairs.ts'

/** Uses 0, 1, 2 … as the x and y of old points, and 10, 11, 12 … for new ones. Returns each y at the start and end. */
function morph(oldGroups: string, newGroups: string) {
  const vertices = pairPoints([...oldGroups], [...newGroups])
  const place = (side: 'old' | 'new', length: number, first: number) =>
    placeVertices(
      vertices,
      side,
      Array.from({ length }, (_, index) => [first + index, first + index]).flat(),
    ).filter((_, index) => index % 2)
  return { start: place('old', oldGroups.length, 0), end: place('new', newGroups.length, 10) }
}

test.each([
  ['the same groups', 'ABC', 'ABC', [0, 1, 2], [10, 11, 12]],
  ['a new one at the end', 'ABC', 'ABCD', [0, 1, 2, 2], [10, 11, 12, 13]],
  ['a new one at the start', 'AB', 'XAB', [0, 0, 1], [10, 11, 12]],
  ['old ones in the middle', 'ABCD', 'AD', [0, 1, 2, 3], [10, 10 + 1 / 3, 10 + 2 / 3, 11]],
  ['an old one at the end', 'ABC', 'AB', [0, 1, 2], [10, 11, 11]],
  ['others instead', 'ABC', 'AXYC', [0, 1, 1 + 1 / 3, 1 + 2 / 3, 2], [10, 10.5, 11, 12, 13]],
  ['nothing in common', 'A', 'X', [0, 0], [10, 10]],
  ['another order', 'ABC', 'CAB', [2, 0, 1], [10, 11, 12]],
  ['a group twice', 'AA', 'A', [0, 1], [10, 10]],
])('%s', (_, oldGroups, newGroups, start, end) => {
  const round = (places: number[]) => places.map(place => expect.closeTo(place))
  expect(morph(oldGroups, newGroups)).toEqual({ start: round(start), end: round(end) })
})
