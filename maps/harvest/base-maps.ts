/** Generates every base map, ../data/maps/MAP.json, from open data. */

import type { BaseMap, Layer } from '../../build/base-maps.ts'
import { type MapPoint, project } from '../../src/toolkit/thematic-map/projections.ts'
import { findCity } from './cities.ts'
import { readCountries, withWholeRussia } from './countries.ts'
import { readJson, writeJson } from './files.ts'
import {
  type Land,
  middleOf,
  moved,
  type Point,
  type Polygon,
  type Ring,
  signedSize,
  sizeOf,
} from './geometry.ts'
import { type Box, type BoxSize, centred, labelBox, largestBox, upperPart } from './label-box.ts'
import { pathData } from './path-data.ts'
import { PLACES } from './places.ts'
import { landOf, type Shapes, SMALLEST_RING, shareBorders, simplify } from './shared-borders.ts'
import { readCounties } from './united-states.ts'

interface MapFacts {
  /** The whole map as one area. */
  top?: Top
  /** For each table, the ids of its areas in order. */
  areas: { layer: string; labels: string; outlines: string; children?: string }
  cities: string
  /** How many islands and lakes to keep of an area, from the largest down. */
  rings?: Record<string, number>
  /** What is set by hand, by the ids of places. */
  boxes?: NonNullable<Layer['boxes']>
  boxSizes?: Record<string, BoxSize>
  points?: Record<string, [x: number | null, y: number | null]>
}

interface Top {
  layer: string
  id: string
  name: string
  short?: string
  box?: Box
  /** The area whose label takes the upper part of this one's box. */
  labelOver?: string
}

const FACTS = readJson<Record<string, MapFacts>>('../facts/base-maps.json')

/** Corners are dropped if their triangle is smaller than this, in square units. */
const GRAIN: Record<string, number> = {
  africa: 25,
  apac: 20,
  asia: 12,
  emea: 8,
  northAmerica: 20,
  world: 12,
}
const USUAL_GRAIN = 40
const STATE_GRAIN = 20
const COUNTY_GRAIN = 150

/** Maps that end at the date line. Land beyond it is left out. */
const EASTERN = ['apac', 'asia', 'emea']

/**
 * The areas in the top layers of the world maps. Each has the countries of the base map of the same name, and those
 * listed here, which that map does not show. All countries that remain are islands of the Pacific and belong to the
 * area `pacific`.
 */
const WORLD_TOPS: Record<string, { layer: string; tops: Record<string, string[]>; pacific: string }> = {
  world: {
    layer: 'continents',
    tops: {
      africa: [],
      asia: [],
      australia: [],
      europe: ['SJM'],
      northAmerica: ['GRL', 'ANT'],
      southAmerica: [],
    },
    pacific: 'australia',
  },
  worldRegions: {
    layer: 'regions',
    tops: { apac: [], emea: ['GRL', 'SJM'], latinAmerica: [], usaAndCanada: ['SPM'] },
    pacific: 'apac',
  },
}

const idsOf = (list: string) => list.split(' ')

function table<Value>(ids: string[], get: (id: string) => Value): Record<string, Value> {
  return Object.fromEntries(ids.map(id => [id, get(id)]))
}

/** Projects the land of an area to the units of a map. */
function projected(map: string, polygons: Polygon[]): Polygon[] {
  const thousandth = (value: number) => Math.round(value * 1000) / 1000 // clipping may have moved the last digits
  return moved(polygons, ([longitude, latitude]) => {
    const [x, y] = project(longitude, latitude, map) as MapPoint
    return [thousandth(x), thousandth(y)]
  }).map(([shore, ...holes]) => [wound(shore!, false), ...holes.map(hole => wound(hole, true))])
}

/** Makes shores run anticlockwise as drawn, and holes clockwise, so that the default fill leaves holes empty. */
function wound(ring: Ring, isHole: boolean): Ring {
  return signedSize(ring) > 0 === isHole ? ring : ring.toReversed()
}

/**
 * Returns the joined land of some areas in whole units. If it was rounded earlier, coasts would touch, and areas could
 * no longer be joined.
 */
function wholeLandOf(shapes: Shapes, ids: string[]): Polygon[] {
  return moved(landOf(shapes, ids), ([x, y]) => [Math.round(x), Math.round(y)])
}

function drawCountries(map: string, { areas, rings = {} }: MapFacts, countries: Land): Shapes {
  const land = table(idsOf(areas.outlines), id => {
    const polygons = countries[id]!.filter(([shore]) => !EASTERN.includes(map) || middleOf(shore!)[0] > -30)
    return largest(projected(map, polygons), rings[id])
  })
  return simplify(shareBorders(land), () => GRAIN[map] ?? USUAL_GRAIN)
}

/** Returns the largest islands with their lakes: `count` rings in all, or else those large enough to be seen. */
function largest(polygons: Polygon[], count?: number): Polygon[] {
  const bySize = (a: Ring, b: Ring) => sizeOf(b) - sizeOf(a)
  const kept: Polygon[] = []
  let left = count ?? Infinity
  for (const [shore, ...holes] of polygons.toSorted((a, b) => bySize(a[0]!, b[0]!))) {
    const isTooSmall = count === undefined && sizeOf(shore!) < SMALLEST_RING
    if (left <= 0 || (isTooSmall && kept.length)) break
    const open = holes.filter(hole => sizeOf(hole) >= SMALLEST_RING).sort(bySize)
    const island = [shore!, ...open.slice(0, left - 1)]
    kept.push(island)
    left -= island.length
  }
  return kept
}

const stateOf = (county: string) => county.slice(0, 2)

/** Draws the counties of the USA. States are joined from them, so the borders of states are finer than those within. */
function drawCounties(): Shapes {
  const land = Object.fromEntries(
    Object.entries(readCounties()).map(([id, polygons]) => [id, projected('usa', polygons)]),
  )
  const isWithinState = ([here, there]: string[]) => there !== undefined && stateOf(here!) === stateOf(there)
  return simplify(shareBorders(withoutIslets(land)), areas =>
    isWithinState(areas) ? COUNTY_GRAIN : STATE_GRAIN,
  )
}

/** Removes islets as a whole, even if several counties share them. */
function withoutIslets(counties: Land): Land {
  const shapes = shareBorders(counties)
  const islets = new Set<string>()
  for (const state of Object.keys(PLACES.states)) {
    const members = Object.keys(counties).filter(id => stateOf(id) === state)
    for (const [shore] of landOf(shapes, members)) {
      if (sizeOf(shore!) < SMALLEST_RING) for (const point of shore!) islets.add(`${point}`)
    }
  }
  const isIslet = ([shore]: Polygon) =>
    sizeOf(shore!) < SMALLEST_RING && shore!.some((point: Point) => islets.has(`${point}`))
  return table(Object.keys(counties), id => counties[id]!.filter(polygon => !isIslet(polygon)))
}

/** Returns the layer with the areas of a map and, if there is one, the layer above with the whole map as one area. */
function areaLayers({ top, areas, ...fixed }: MapFacts, landFor: (ids: string[]) => Polygon[]): BaseMap {
  const labels = idsOf(areas.labels)
  const names = areas.layer === 'states' ? PLACES.states : PLACES.countries
  const whole = top && topLayer([top], () => landFor(labels))
  const boxes = { ...fixed.boxes }
  if (top?.labelOver) boxes[top.labelOver] = [upperPart(whole!.boxes![top.id]![0], landFor([top.labelOver]))]
  const boxOf = (id: string): Box => {
    const size = fixed.boxSizes?.[id]
    const box = size ? largestBox(landFor([id])) : labelBox(landFor([id]), names[id]!)
    return centred(box, size ?? [Math.max(box[2], 1), Math.max(box[3], 1)])
  }
  const layer: Layer = {
    index: 1,
    labels: table(labels, id => [id, names[id]!]),
    outlines: table(idsOf(areas.outlines), id => pathData(landFor([id]))),
    children: top ? { [top.id]: idsOf(areas.children ?? areas.outlines).join() } : {},
    boxes: table(labels, id => boxes[id] ?? [boxOf(id)]),
  }
  return whole ? { [top.layer]: whole, [areas.layer]: layer } : { [areas.layer]: layer }
}

function topLayer(tops: Top[], landFor: (id: string) => Polygon[]): Layer {
  return {
    index: 0,
    labels: Object.fromEntries(tops.map(({ id, short = id, name }) => [id, [short, name]])),
    outlines: Object.fromEntries(tops.map(({ id }) => [id, pathData(landFor(id))])),
    children: {},
    boxes: Object.fromEntries(tops.map(({ id, name, box }) => [id, [box ?? labelBox(landFor(id), name)]])),
  }
}

function cityLayer(map: string, { cities, points = {} }: MapFacts): Layer {
  const ids = idsOf(cities)
  return {
    index: 4,
    labels: table(ids, id => [null, (PLACES.cities[id] ?? PLACES.usaCities[id])!]),
    points: table(ids, id => {
      const [longitude, latitude] = findCity(id).loc.coordinates
      const [x, y] = project(longitude, latitude, map)!
      const [fixedX, fixedY] = points[id] ?? []
      return [fixedX ?? Math.trunc(x), fixedY ?? Math.trunc(y)]
    }),
  }
}

function countyLayer(shapes: Shapes): Layer {
  const ids = Object.keys(PLACES.counties)
  return {
    index: 2,
    labels: table(ids, id => [null, PLACES.counties[id]!]),
    outlines: table(ids, id => pathData(wholeLandOf(shapes, [id]))),
    children: table(Object.keys(PLACES.states), state => ids.filter(id => stateOf(id) === state).join()),
  }
}

/** Returns the top layer of a world map, and the countries in each of its areas. */
function worldTop(map: string, shapes: Shapes): { top: BaseMap; children: Record<string, string> } {
  const { layer, tops, pacific } = WORLD_TOPS[map]!
  const shown = idsOf(FACTS['world']!.areas.labels)
  const members = new Map(
    Object.entries(tops).map(([part, others]) => [part, [...idsOf(FACTS[part]!.areas.outlines), ...others]]),
  )
  const placed = new Set([...members.values()].flat())
  members.get(pacific)!.push(...shown.filter(id => !placed.has(id)))
  const children = Object.fromEntries(
    [...members].map(([part, ids]) => [FACTS[part]!.top!.id, ids.filter(id => shown.includes(id)).join()]),
  )
  const landFor = (id: string) => wholeLandOf(shapes, children[id]!.split(','))
  const areas = [...members.keys()].map(part => ({ ...FACTS[part]!.top!, box: undefined }))
  return { top: { [layer]: topLayer(areas, landFor) }, children }
}

function write(map: string, layers: BaseMap): void {
  writeJson(`../data/maps/${map}.json`, layers)
  const outlines = Object.values(layers).flatMap(layer =>
    'outlines' in layer ? Object.values(layer.outlines!) : [],
  )
  console.log(`${map}: ${outlines.length} areas, ${outlines.join('').match(/Z/g)?.length} rings`)
}

const countries = readCountries()
for (const [map, facts] of Object.entries(FACTS)) {
  if (map === 'world' || map === 'usa') continue
  const shapes = drawCountries(map, facts, countries)
  write(map, { ...areaLayers(facts, ids => wholeLandOf(shapes, ids)), cities: cityLayer(map, facts) })
}

const world = drawCountries('world', FACTS['world']!, withWholeRussia(countries))
const { top: continents, children: byContinent } = worldTop('world', world)
const { top: regions, children: byRegion } = worldTop('worldRegions', world)
const worldLayers = areaLayers(FACTS['world']!, ids => wholeLandOf(world, ids))
Object.assign(worldLayers['countries']!, { children: byContinent })
write('world', { ...continents, ...worldLayers, cities: cityLayer('world', FACTS['world']!) })
write('worldRegions', {
  ...regions,
  countries: { like: 'world', children: byRegion },
  cities: { like: 'world' },
})

const usa = drawCounties()
const ofStates = (states: string[]) =>
  wholeLandOf(
    usa,
    Object.keys(PLACES.counties).filter(id => states.includes(stateOf(id))),
  )
write('usa', {
  ...areaLayers(FACTS['usa']!, ofStates),
  counties: countyLayer(usa),
  cities: cityLayer('usa', FACTS['usa']!),
})
