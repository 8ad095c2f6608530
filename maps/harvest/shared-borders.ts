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
 * Areas that share their borders. Each border is a single line, an arc, to which both areas refer. Changes to a border
 * therefore apply to both areas, and areas can be joined without gaps.
 */
export type Shapes = Topology<{ areas: GeometryCollection }>

/** Islands and lakes smaller than this are left out, in square units. */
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

/** Joins the land of some areas. Their common coast keeps every corner. */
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
  // Where an atlas is not exact, slivers remain between neighbours.
  const isSliver = (shore: Ring) =>
    !main.includes(shore) && main.some(other => contains(other, middleOf(shore)))
  return shores
    .filter(shore => !isSliver(shore))
    .map(shore => [shore, ...holes.filter(hole => contains(shore, hole[0]!))])
}

/**
 * Counts how often the rings of the areas follow each arc, minus how often they follow it backwards. Borders between
 * two of the areas cancel out, and so do spikes of the atlas, where a ring goes out and back.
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

/** Links lines to closed rings. Wherever one line ends, another begins. */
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
 * Drops corners whose triangle is smaller than the grain of their border. The grain depends on the areas on either
 * side. Small islands and countries have a finer one, so that they keep their shape.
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

/** Returns for each arc the areas that it bounds, and the size of the smallest ring that it is part of. */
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
