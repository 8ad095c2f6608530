/** Generates the place names of every language, ../data/names/LANGUAGE.json, from open data and ../facts/names. */

import { Converter } from 'opencc-js'
import { layerFileName, readBaseMaps } from '../../build/base-maps.ts'
import { type Name, type NameTable, type PlaceNames, TABLES } from '../../build/place-names.ts'
import { TRANSLATIONS } from '../../src/el/core/locales.ts'
import { readJson, writeJson } from './files.ts'
import { readSources } from './name-sources.ts'
import { PLACES } from './places.ts'

/** The names that are set by hand for a language, by the ids of places. */
interface NameFacts extends Partial<PlaceNames> {
  /** Counties by their English names. */
  counties?: NameTable
  /** Layers in which only these places have translated names. The others keep their English names. */
  listed?: Record<string, string>
}

/** Languages with a script of their own, which name every place. Others name those that differ from English. */
const FULL = ['ar', 'el', 'iw', 'ja', 'ko', 'ru', 'zh_CN', 'zh_TW']

/** Languages that have only the names set by hand. Other places on Thai maps keep their English names. */
const BY_HAND = ['th']

const toTraditional = Converter({ from: 'cn', to: 'tw' })

/** The spelling conventions of single languages for these labels. */
const HABITS: Record<string, (name: string) => string> = {
  fr: name => name.replace(/^[ÉÈ]/, 'E').replace(/^Î/, 'I'),
  ro: name => name.replace(/[șțȘȚ]/g, letter => ({ ș: 'ş', ț: 'ţ', Ș: 'Ş', Ț: 'Ţ' })[letter]!),
  ru: name => name.replaceAll('ё', 'е'),
  zh_CN: Converter({ from: 'tw', to: 'cn' }),
  zh_TW: name => toTraditional(name).replaceAll('裡', '里').replace('烏幹達', '烏干達'),
}

/** The word that tells an independent city from the county of the same name. */
const WORD_FOR_CITY: Record<string, string> = {
  ar: 'مدينة',
  da: 'by',
  el: 'Πόλη',
  fr: 'ville',
  ja: '市',
  no: 'by',
  pl: 'miasto',
  pt: 'Cidade',
  pt_BR: 'Cidade',
  ro: 'Localitate',
  ru: 'город',
  sv: 'ort',
  tr: 'Şehir',
}

/** Languages that name counties in their own script. */
const WITH_COUNTIES = ['ar', 'el', 'iw', 'ru']

/** Countries that the world maps name but do not show. */
const WITHOUT_AREA = ['NRU', 'TKL']

function nameAll(language: string): { names: PlaceNames; open: string[] } {
  const facts = readJson<NameFacts>(`../facts/names/${language}.json`)
  const sources = BY_HAND.includes(language) ? undefined : readSources(language)
  const isFull = FULL.includes(language)
  const habit = HABITS[language] ?? (name => name)
  const foreign = isFull ? /[A-Za-z]/ : /\p{Script=Cyrillic}/u
  const firstWritten = (names: (string | undefined)[] = []) => {
    const name = names.find(name => name && !foreign.test(name))
    return name && habit(withPlainMarks(name))
  }

  const country = (id: string) => facts.countries?.[id] ?? firstWritten([sources?.country(id)])
  const state = (id: string) => facts.states?.[id] ?? firstWritten([sources?.state(id)])
  const city = (id: string) => facts.cities?.[id] ?? firstWritten(sources?.city(id))

  /** Cities with the same English name get the same name. Only their ids tell them apart. */
  const byEnglish = new Map<string, string>()
  const keep = (english: string, name: Name | undefined) => {
    if (name && !byEnglish.has(english)) byEnglish.set(english, typeof name === 'string' ? name : name[1])
  }
  for (const [id, english] of Object.entries(PLACES.usaCities)) keep(english, city(id))
  for (const [id, english] of Object.entries(PLACES.states)) keep(english, state(id))
  const cityOfUsa = (id: string) => facts.cities?.[id] ?? byEnglish.get(PLACES.usaCities[id]!)

  /** A county gets the name of the city or state that has the same English name. */
  const county = (id: string) => {
    const english = PLACES.counties[id]!
    if (facts.counties?.[english]) return facts.counties[english]
    const [name, ofCity] = english.split(' (City)')
    const own = WITH_COUNTIES.includes(language)
      ? (facts.counties?.[name!] ?? byEnglish.get(name!) ?? firstWritten([sources?.placeOfUsa(name!)]))
      : latinForm(language, name!)
    return own && (ofCity === undefined ? own : `${own} (${WORD_FOR_CITY[language] ?? 'City'})`)
  }

  const all: Omit<PlaceNames, 'layers'> = {
    continents: facts.continents ?? {},
    regions: facts.regions ?? {},
    country: facts.country ?? {},
    countries: nameTable(PLACES.countries, country),
    states: nameTable(PLACES.states, state),
    counties: nameTable(PLACES.counties, county),
    cities: { ...nameTable(PLACES.cities, city), ...nameTable(PLACES.usaCities, cityOfUsa) },
  }
  return select(all, facts, isFull)
}

function withPlainMarks(name: string): string {
  return name
    .replace(/[’׳]/g, "'")
    .replaceAll('״', '"')
    .replace(/[\u200e\u200f]/g, '')
}

function nameTable(places: Record<string, string>, find: (id: string) => Name | undefined): NameTable {
  return Object.fromEntries(
    Object.keys(places).flatMap(id => {
      const name = find(id)
      return name ? [[id, name]] : []
    }),
  )
}

/** Some languages write English names with an additional full stop or capital. */
function latinForm(language: string, name: string): string {
  if (language === 'cs' || language === 'da') return name.replace(/^St /, 'St. ')
  if (language === 'fr') return name.replace(/^Mc(.)/, (_, letter) => `Mc${letter.toUpperCase()}`)
  return name
}

const ENGLISH: Record<string, string> = Object.assign({}, ...Object.values(PLACES))

interface ListedLayer {
  table: keyof Omit<PlaceNames, 'layers'>
  ids: string[]
}

/** The layers by the names that the facts use for them. */
const LAYERS = new Map<string, ListedLayer>()
for (const [map, layers] of await readBaseMaps('../data/maps')) {
  for (const [name, { labels }] of Object.entries(layers)) {
    LAYERS.set(layerFileName(map, name), { table: TABLES[name]!, ids: Object.keys(labels) })
  }
}

/** Leaves out the names that a language does not use. Also returns the places that still have to be named by hand. */
function select(
  all: Omit<PlaceNames, 'layers'>,
  facts: NameFacts,
  isFull: boolean,
): { names: PlaceNames; open: string[] } {
  const lists = Object.entries(facts.listed ?? {}).map(([file, ids]) => ({
    file,
    ...LAYERS.get(file)!,
    listed: new Set(ids.split(' ')),
  }))
  const isOwn = (name: Name | undefined, id: string) => name !== undefined && name !== ENGLISH[id]
  const names: PlaceNames = { ...all, layers: { ...facts.layers } }
  const open: string[] = []
  for (const table of Object.keys(all) as (keyof typeof all)[]) {
    const ofTable = lists.filter(list => list.table === table)
    const isNamed = (id: string) => {
      const deciding = ofTable.filter(list => list.ids.includes(id))
      return deciding.length
        ? deciding.some(list => list.listed.has(id))
        : isFull || isOwn(all[table][id], id)
    }
    const ids = [...LAYERS.values()].flatMap(layer => (layer.table === table ? layer.ids : []))
    const named = [...new Set([...ids, ...Object.keys(all[table])])].filter(isNamed)
    names[table] = Object.fromEntries(named.flatMap(id => (all[table][id] ? [[id, all[table][id]]] : [])))
    open.push(...named.filter(id => !isOwn(all[table][id], id) && !facts[table]?.[id]))
  }
  for (const { file, table, ids, listed } of lists) {
    const english = ids.filter(id => !listed.has(id) && names[table][id])
    if (english.length) {
      names.layers[file] = { ...Object.fromEntries(english.map(id => [id, null])), ...names.layers[file] }
    }
  }
  for (const file of ['WorldCountries', 'WorldRegionsCountries']) {
    const more = WITHOUT_AREA.filter(id => names.countries[id]).map(id => [id, [id, names.countries[id]]])
    if (more.length) names.layers[file] = { ...Object.fromEntries(more), ...names.layers[file] }
  }
  return { names, open }
}

for (const language of TRANSLATIONS) {
  const { names, open } = nameAll(language)
  writeJson(`../data/names/${language}.json`, { ...names })
  console.log(`${language}: ${open.length ? `to be written by hand: ${open.join(' ')}` : 'complete'}`)
}
