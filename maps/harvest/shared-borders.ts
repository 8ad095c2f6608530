import type { FeatureCollection } from 'geojson'
import { topology } from 'topojson-server'
import { presimplify } from 'topojson-simplify'
import type { GeometryCollection, MultiPolygon, Topology } from 'topojson-specification'
import {
  contains,
  type Land,
  middleOf,
  type Point,
  type Polygon,
  type Ring,
  signedSize,
  sizeOf,
} from './geometry.ts'

/**
 * Areas of one plane that share their borders: each border is one line, an arc, that two areas refer to. So whatever
 * happens to a border happens to both, and areas can be joined without a gap.
 */
export type Shapes = Topology<{ areas: GeometryCollection }>

/** Smaller islands and lakes are left out, in square units. */
export const SMALLEST_RING = 12

export function shareBorders(land: Land): Shapes {
  const areas: FeatureCollection = {
    type: 'FeatureCollection',
    features: Object.entries(land).map(([id, coordinates]) => ({
      type: 'Feature',
      id,
      properties: {},
      geometry: { type: 'MultiPolygon', coordinates },
    })),
  }
  return topology({ areas }) as Shapes
}

/** The land of some areas as one: its coast is theirs, corner for corner. */
export function landOf(shapes: Shapes, ids: string[]): Polygon[] {
  const coast: Point[][] = []
  for (const [arc, times] of directionsOf(shapes, ids)) {
    const line = shapes.arcs[arc]!.map(([x, y]): Point => [x!, y!])
    for (let i = 0; i < Math.abs(times); i++) coast.push(times < 0 ? line.toReversed() : line)
  }
  const rings = linkedRings(coast).filter(ring => sizeOf(ring) > 0)
  const holes = rings.filter(ring => signedSize(ring) >= SMALLEST_RING)
  const shores = rings.filter(ring => signedSize(ring) < 0)
  const main = shores.filter(shore => sizeOf(shore) >= SMALLEST_RING)
  // Where an atlas is not exact, slivers are left between neighbours.
  const isSliver = (shore: Ring) =>
    !main.includes(shore) && main.some(other => contains(other, middleOf(shore)))
  return shores
    .filter(shore => !isSliver(shore))
    .map(shore => [shore, ...holes.filter(hole => contains(shore, hole[0]!))])
}

/**
 * How often the areas' rings follow each arc, less how often they follow it the other way round: what lies between
 * two of the areas comes to nothing. Atlases have spikes, where one ring goes out and back.
 */
function directionsOf(shapes: Shapes, ids: string[]): Map<number, number> {
  const times = new Map<number, number>()
  for (const area of geometriesOf(shapes, ids)) {
    for (const arc of area.arcs.flat(2)) {
      const [index, step] = arc < 0 ? [~arc, -1] : [arc, 1]
      times.set(index, (times.get(index) ?? 0) + step)
    }
  }
  return times
}

function geometriesOf(shapes: Shapes, ids: string[]): MultiPolygon[] {
  const wanted = new Set(ids)
  return shapes.objects.areas.geometries.filter(area => wanted.has(area.id as string)) as MultiPolygon[]
}

/** Closes lines to rings: wherever one ends, another begins. */
function linkedRings(lines: Point[][]): Ring[] {
  const byStart = new Map<string, Point[][]>()
  for (const line of lines) {
    const others = byStart.get(`${line[0]}`)
    if (others) others.push(line)
    else byStart.set(`${line[0]}`, [line])
  }
  const rings: Ring[] = []
  for (const waiting of byStart.values()) {
    while (waiting.length) {
      const ring = waiting.pop()!.slice()
      while (`${ring.at(-1)}` !== `${ring[0]}`)
        ring.push(
          ...byStart
            .get(`${ring.at(-1)}`)!
            .pop()!
            .slice(1),
        )
      rings.push(ring)
    }
  }
  return rings
}

/**
 * Drops the corners whose triangles are smaller than the grain of their border, which depends on the areas on either
 * side. Small islands and countries are drawn finer, so that they keep their shape.
 */
export function simplify(shapes: Shapes, grainOf: (areas: string[]) => number): Shapes {
  const borders = bordersOf(shapes)
  const weighed = presimplify(shapes) // gives each point the size of its triangle
  const arcs = weighed.arcs.map((arc, index) => {
    const { areas, smallestRing } = borders[index]!
    const grain = Math.min(grainOf(areas), smallestRing / 10)
    return arc.filter((point, i) => i === 0 || i === arc.length - 1 || point[2]! >= grain)
  })
  return { ...weighed, arcs }
}

/** For each arc the areas that it bounds, and the size of the smallest ring that it is part of. */
function bordersOf(shapes: Shapes): { areas: string[]; smallestRing: number }[] {
  const borders = shapes.arcs.map(() => ({ areas: [] as string[], smallestRing: Infinity }))
  for (const area of shapes.objects.areas.geometries as MultiPolygon[]) {
    for (const ring of area.arcs.flat()) {
      const size = sizeOf(
        ring.flatMap(arc => (arc < 0 ? shapes.arcs[~arc]!.toReversed() : shapes.arcs[arc]!) as Ring),
      )
      for (const arc of ring) {
        const border = borders[arc < 0 ? ~arc : arc]!
        border.areas.push(area.id as string)
        border.smallestRing = Math.min(border.smallestRing, size)
      }
    }
  }
  return borders
}
