import { findCity, findPlaceOfUsa } from './cities.ts'
import { SHORT_CODE } from './country-codes.ts'
import { readJson } from './files.ts'
import { readGeonames } from './geonames.ts'
import { PLACES, plain } from './places.ts'

/** The code of a language in each source, where it differs from ours. The best catalog comes first. */
const IN_CLDR: Record<string, string> = {
  iw: 'he',
  no: 'nb',
  pt: 'pt-PT',
  pt_BR: 'pt',
  zh_CN: 'zh',
  zh_TW: 'zh-Hant',
}
const IN_GEONAMES: Record<string, string[]> = {
  iw: ['he'],
  no: ['nb', 'no'],
  pt_BR: ['pt_BR', 'pt'],
  zh_CN: ['zh_CN', 'zh'],
  zh_TW: ['zh_TW', 'zh'],
}

/** Pairs of cities that are shown as one place, a county, and a city that the sources know by another name. */
const NOT_IN_SOURCES = [
  'GBR_WEST_YORKSHIRE',
  'KAZ_ASTANA',
  'SDN_KHARTOUM_UMM_DURMAN',
  'USA_RIVERSIDE_SAN_BERNARDINO',
  'ZAF_JOHANNESBURG_EKURHULENI',
]

export interface Sources {
  country(id: string): string | undefined
  state(id: string): string | undefined
  city(id: string): (string | undefined)[]
  /** The name of the largest place in the USA with this English name. */
  placeOfUsa(name: string): string | undefined
}

/** Returns what open data call places in a language. */
export function readSources(language: string): Sources {
  const inCldr = IN_CLDR[language] ?? language
  const territories = readTerritories(inCldr)
  const zones = readZones(inCldr)
  const catalogs = (IN_GEONAMES[language] ?? [language]).map(readGeonames)
  const inGeonames = (key: string | number | undefined) =>
    catalogs.map(names => names.get(`${key}`)).find(name => name !== undefined)
  const shortCode = (id: string) => (id === 'SCG' ? 'RS' : SHORT_CODE.get(id)!)
  return {
    country: id => territories[`${shortCode(id)}-alt-short`] ?? territories[shortCode(id)],
    state: id => inGeonames(`US.${id}`),
    city(id) {
      if (NOT_IN_SOURCES.includes(id)) return []
      const english = PLACES.cities[id] ?? PLACES.usaCities[id]!
      return [inGeonames(findCity(id).cityId), zones.get(plain(english))]
    },
    placeOfUsa: name => inGeonames(findPlaceOfUsa(name)?.cityId),
  }
}

function readTerritories(language: string): Record<string, string> {
  const { main } = readJson<any>(`node_modules/cldr-localenames-full/main/${language}/territories.json`)
  return main[language].localeDisplayNames.territories
}

/** Returns the names of the cities that time zones are named after, by their plain English names. */
function readZones(language: string): Map<string, string> {
  const { main } = readJson<any>(`node_modules/cldr-dates-full/main/${language}/timeZoneNames.json`)
  const names = new Map<string, string>()
  const visit = (zones: Record<string, any>) => {
    for (const [name, zone] of Object.entries(zones)) {
      if (typeof zone !== 'object') continue
      if (zone.exemplarCity) names.set(plain(name), zone.exemplarCity)
      else visit(zone)
    }
  }
  visit(main[language].dates.timeZoneNames.zone)
  return names
}
