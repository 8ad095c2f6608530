export type Point = [x: number, y: number]
/** A closed list of points: the last one equals the first. */
export type Ring = Point[]
/** A shore, followed by the holes in its land. */
export type Polygon = Ring[]
/** The land of each area, by its id. */
export type Land = Record<string, Polygon[]>

export function signedSize(ring: Ring): number {
  let sum = 0
  for (const [i, [x, y]] of ring.entries()) {
    const [nextX, nextY] = ring[(i + 1) % ring.length]!
    sum += x * nextY - nextX * y
  }
  return sum / 2
}

export const sizeOf = (ring: Ring) => Math.abs(signedSize(ring))

export function middleOf(ring: Ring): Point {
  const mean = (axis: 0 | 1) => ring.reduce((sum, point) => sum + point[axis], 0) / ring.length
  return [mean(0), mean(1)]
}

export function contains(ring: Ring, [x, y]: Point): boolean {
  let isInside = false
  for (const [i, [x1, y1]] of ring.entries()) {
    const [x2, y2] = ring[(i + 1) % ring.length]!
    if (y1 > y !== y2 > y && x < ((x2 - x1) * (y - y1)) / (y2 - y1) + x1) isInside = !isInside
  }
  return isInside
}

/** Returns land with every point replaced, for example by a projection. */
export function moved(polygons: Polygon[], place: (point: Point) => Point): Polygon[] {
  return polygons.map(polygon => polygon.map(ring => ring.map(place)))
}
