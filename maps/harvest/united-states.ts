import clipping from 'polygon-clipping'
import { feature } from 'topojson-client'
import type { GeometryCollection, Topology } from 'topojson-specification'
import { polygonsOf } from './countries.ts'
import { readJson } from './files.ts'
import { type Land, middleOf, type Polygon, type Ring } from './geometry.ts'
import { PLACES, plain } from './places.ts'

interface LandFacts {
  /** Counties that have since been renamed or changed, by their number in the atlas. */
  formerCounty: Record<string, string>
  /** The land of cities that the atlas does not have, by the ids of the counties around them. */
  missingCities: Record<string, Record<string, Ring>>
}

type Named = GeometryCollection<{ name: string }>
type Atlas = Topology<{ counties: Named; states: Named }>

const facts = readJson<LandFacts>('../facts/land.json')

/** Returns the land of every county of the USA, in degrees. */
export function readCounties(): Land {
  const atlas = readJson<Atlas>('node_modules/us-atlas/counties-10m.json')
  const stateOf: Record<string, string> = { 11: 'DC' }
  for (const { id, properties } of feature(atlas, atlas.objects.states).features) {
    stateOf[id!] ??= Object.keys(PLACES.states).find(code => PLACES.states[code] === properties.name)!
  }
  const ids = new Map(
    Object.entries(PLACES.counties).map(([id, name]) => {
      const isCity = name.endsWith(' (City)')
      return [`${id.slice(0, 2)} ${plain(name.replace(' (City)', ''))} ${isCity}`, id]
    }),
  )
  const land: Land = {}
  for (const { id: number, properties, geometry } of feature(atlas, atlas.objects.counties).features) {
    const state = stateOf[`${number}`.slice(0, 2)]
    const isCity = Number(`${number}`.slice(2)) >= 510
    const id = facts.formerCounty[number!] ?? ids.get(`${state} ${plain(properties.name)} ${isCity}`)
    if (id) land[id] = polygonsOf(geometry).filter(polygon => !isRemote(polygon)) // otherwise it is in a territory
  }
  for (const [county, cities] of Object.entries(facts.missingCities)) {
    for (const [city, ring] of Object.entries(cities)) {
      land[county] = clipping.difference(land[county]!, [ring])
      land[city] = [[ring]]
    }
  }
  return land
}

/** Whether the map has no room for an island: the Florida Keys and Saint Matthew Island. */
function isRemote([shore]: Polygon): boolean {
  const [longitude, latitude] = middleOf(shore!)
  return (latitude < 25 && longitude > -100) || longitude < -172
}
