import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { TRANSLATIONS } from '../src/el/core/locales.ts'
import { asciiJson } from './ascii.ts'
import { type Layer, layerFileName } from './base-maps.ts'

/** The name of a place in a language. A pair also has a short label, which otherwise is the English one. */
export type Name = string | [short: string, long: string]
export type NameTable = Record<string, Name>

/** The names of one language by the ids of places, as far as they differ from the English ones. */
export interface PlaceNames {
  continents: NameTable
  regions: NameTable
  country: NameTable
  countries: NameTable
  states: NameTable
  counties: NameTable
  cities: NameTable
  /** Exceptions for single layers, such as "AfricaCities". Null stands for the English name. */
  layers: Record<string, Record<string, Name | null>>
}

/** The table with the names for a layer, by the name of the layer. */
export const TABLES: Record<string, Exclude<keyof PlaceNames, 'layers'>> = {
  continent: 'continents',
  continents: 'continents',
  region: 'regions',
  regions: 'regions',
  country: 'country',
  countries: 'countries',
  states: 'states',
  counties: 'counties',
  cities: 'cities',
}

/** Writes a script for each layer and language that replaces the English names by those of the language. */
export async function buildPlaceNames(
  maps: Map<string, Record<string, Layer>>,
  from: string,
  to: string,
): Promise<void> {
  await mkdir(to, { recursive: true })
  const write = async (language: string) => {
    const names: PlaceNames = JSON.parse(await readFile(join(from, `${language}.json`), 'utf8'))
    const scripts = [...maps].flatMap(([map, layers]) =>
      Object.entries(layers).map(([name, layer]) => {
        const file = layerFileName(map, name)
        const labels = asciiJson(translate(layer, names[TABLES[name]!], names.layers[file]))
        const call = `KroBaseMapManager.updateResourceBundle("${map}","${name}",l);`
        return writeFile(join(to, `${file}Bundle_${language}.js`), `var l=${labels};${call}`)
      }),
    )
    await Promise.all(scripts)
  }
  await Promise.all(TRANSLATIONS.map(write))
}

function translate(layer: Layer, names: NameTable, own: Record<string, Name | null> = {}): Layer['labels'] {
  const labels: Layer['labels'] = {}
  for (const id of new Set([...Object.keys(layer.labels), ...Object.keys(own)])) {
    const name = id in own ? own[id] : names[id]
    if (name) labels[id] = typeof name === 'string' ? [layer.labels[id]![0], name] : name
  }
  return labels
}
