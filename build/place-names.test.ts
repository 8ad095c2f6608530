import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Layer, layerFileName, readBaseMaps } from './base-maps.ts'
import { buildPlaceNames } from './place-names.ts'

type Labels = Layer['labels']

let folder: string
let maps: Map<string, Record<string, Layer>>
const scripts = new Map<string, string>()

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'place-names-'))
  maps = await readBaseMaps('maps/data/maps')
  await buildPlaceNames(maps, 'maps/data/names', folder)
  for (const file of await readdir(folder)) scripts.set(file, await readFile(join(folder, file), 'utf8'))
})
afterAll(() => rm(folder, { recursive: true }))

/** Runs a script and returns the labels that replace the English ones of its layer. */
function run(file: string): Labels {
  let updated: Labels | undefined
  const registry = {
    updateResourceBundle(map: string, layer: string, labels: Labels) {
      expect(file).toContain(`${layerFileName(map, layer)}Bundle_`)
      updated = labels
    },
  }
  new Function('KroBaseMapManager', scripts.get(file)!)(registry)
  return updated!
}

const longLabels = (file: string) =>
  Object.fromEntries(Object.entries(run(file)).map(([id, [, long]]) => [id, long]))

test('each layer has a script for each language, in ASCII and on one line', () => {
  const layers = [...maps].flatMap(([map, layers]) =>
    Object.keys(layers).map(name => layerFileName(map, name)),
  )
  expect(scripts.size).toBe(26 * layers.length)
  for (const layer of layers) expect(scripts.has(`${layer}Bundle_pt_BR.js`)).toBe(true)
  const all = [...scripts.values()].join('')
  expect(all).toMatch(/^[ -~]+$/)
  expect(all.length).toBeLessThan(2.5e6)
})

test('a name is left out if it equals the English one', () => {
  expect(longLabels('EuropeCountriesBundle_de.js')['CHE']).toBe('Schweiz')
  const cities = longLabels('EuropeCitiesBundle_de.js')
  expect(cities['DEU_MUNICH']).toBe('München')
  expect(cities).not.toHaveProperty('FRA_PARIS')
  expect(run('UsaCountiesBundle_hu.js')).toEqual({})
})

test('some languages have short labels of their own', () => {
  expect(run('WorldCountriesBundle_pt_BR.js')['USA']).toEqual(['EUA', 'Estados Unidos'])
  expect(run('WorldContinentsBundle_ru.js')['AF']).toEqual(['АФ', 'Африка'])
  expect(run('WorldContinentsBundle_ko.js')['AF']![1]).toBe('아프리카')
  expect(run('UsaStatesBundle_de.js')['CA']).toEqual(['CA', 'Kalifornien'])
})

test('a city has the same name on all maps', () => {
  for (const language of ['da', 'fi', 'it', 'nl', 'ro', 'sv']) {
    expect(run(`WorldRegionsCitiesBundle_${language}.js`)).toEqual(run(`WorldCitiesBundle_${language}.js`))
  }
})

test('a county and the city of the same name can be told apart', () => {
  const counties = longLabels('UsaCountiesBundle_ru.js')
  expect(Object.keys(counties)).toHaveLength(3142)
  expect(Object.values(counties).join('')).toMatch(/^[а-яА-Я '.,()-]+$/)
  expect([counties['VA_FAIRFAX'], counties['VA_FAIRFAX__CITY_']]).toEqual(['Фэрфакс', 'г. Фэрфакс'])
  expect(longLabels('UsaCountiesBundle_no.js')['VA_CHARLOTTESVILLE__CITY_']).toBe('Charlottesville (by)')
})
