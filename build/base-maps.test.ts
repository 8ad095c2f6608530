import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import facts from '../maps/facts/base-maps.json'
import { buildBaseMaps, type Layer, readBaseMaps } from './base-maps.ts'

type Registered = Required<Omit<Layer, 'points'>> & { points: Record<string, Point> }
type Point = [x: number, y: number]

let folder: string
let files: string[]
const maps: Record<string, Record<string, Registered>> = {}

/** Runs the scripts as a page does, and collects what they register. */
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'base-maps-'))
  await buildBaseMaps(await readBaseMaps('maps/data/maps'), folder)
  files = (await readdir(folder)).sort()
  const registry = {
    registerBaseMapLayer(map: string, name: string, ...[labels, paths, children, boxes, index]: any[]) {
      const layer = { labels, outlines: paths, points: paths, children, boxes, index }
      maps[map] = { ...maps[map], [name]: layer }
    },
  }
  for (const file of files) {
    new Function('KroBaseMapManager', await readFile(join(folder, file), 'utf8'))(registry)
  }
})
afterAll(() => rm(folder, { recursive: true }))

test('each layer has a script named after its map and layer', () => {
  const names = Object.entries(maps).flatMap(([map, layers]) => Object.keys(layers).map(layer => map + layer))
  const inLowerCase = (texts: string[]) => texts.map(text => text.toLowerCase()).sort()
  expect(inLowerCase(files)).toEqual(inLowerCase(names.map(name => `KroBaseMap${name}.js`)))
  expect(files).toContain('KroBaseMapUsaAndCanadaRegion.js')
  expect(Object.keys(maps['usa']!)).toEqual(['cities', 'counties', 'country', 'states'])
})

test('drilling down finds the areas of the layer below by the id of the area above', () => {
  const childrenOf = (map: string, layer: string, id: string) =>
    maps[map]![layer]!.children[id]!.split(',').map(child => maps[map]![layer]!.labels[child]![1])
  expect(childrenOf('usa', 'counties', 'TX')).toHaveLength(254)
  expect(childrenOf('usa', 'counties', 'TX')[0]).toBe('Lipscomb')
  expect(childrenOf('usa', 'states', 'USA')[0]).toBe('Rhode Island')
  expect(childrenOf('europe', 'countries', 'EU')).toHaveLength(46)
  expect(childrenOf('world', 'countries', 'AU')).toContain('Fiji')
  expect(childrenOf('world', 'countries', 'EU')).toContain('Svalbard And Jan Mayen')
  expect(childrenOf('worldRegions', 'countries', 'EMEA')).toContain('Greenland')
  const placed = ['world', 'worldRegions'].map(map =>
    Object.values(maps[map]!['countries']!.children).join().split(','),
  )
  for (const ids of placed) expect([ids.length, new Set(ids).size]).toEqual([230, 230])
})

test('every place has an outline or a point, however small it is', () => {
  for (const { labels, outlines } of Object.values(maps).flatMap(layers => Object.values(layers))) {
    expect(Object.keys(labels).filter(id => !/^m.+Z$|^-?\d+,-?\d+$/.test(`${outlines[id]}`))).toEqual([])
  }
})

test('a map fills its bounds', () => {
  for (const [map, { areas, ...fixed }] of Object.entries(facts)) {
    if (!('bounds' in fixed)) continue
    const points = Object.values(maps[map]![areas.layer]!.outlines).flatMap(ringsOf).flat()
    const [xs, ys] = [points.map(([x]) => x), points.map(([, y]) => y)]
    const sides = [least(xs), least(ys), -least(xs.map(x => -x)), -least(ys.map(y => -y))]
    const leeway = map === 'usa' ? 25 : 12
    const isNear = (side: number, at: number) => Math.abs(side - fixed.bounds[at]!) <= leeway
    expect(sides.every(isNear), `${map} ${sides}`).toBe(true)
  }
})

test('labels have their boxes', () => {
  expect(maps['usa']!['states']!.boxes['RI']).toEqual([
    [7457, 1437, 38, 99],
    [
      [7791, 1612, 268, 102],
      [7482, 1493, 7652, 1663, 7761, 1663],
    ],
  ])
  expect(maps['emea']!['countries']!.boxes['MLT']).toEqual([[2081, 2704, 0, 0]])
})

test.each([
  ['europe', 'countries', 'SMR', 'SMR'],
  ['world', 'countries', 'NZL', 'NZL'],
  ['world', 'countries', 'FJI', 'FJI'],
  ['worldRegions', 'regions', 'EMEA', 'EMEA'],
  ['usa', 'states', 'AK_JUNEAU', 'AK'],
  ['northAmerica', 'countries', 'CAN_TORONTO', 'CAN'],
])('on map "%s", layer "%s", the place of %s lies only on the land of %s', (map, layer, place, area) => {
  const { boxes, outlines } = maps[map]![layer]!
  const [x, y, width, height] = boxes[place]?.[0] ?? [...maps[map]!['cities']!.points[place]!, 0, 0]
  const middle: Point = [x + width / 2 + 0.1, y + height / 2 + 0.1]
  expect(Object.keys(outlines).filter(id => covers(outlines[id]!, middle))).toEqual([area])
})

test.each([
  ['usa', 'country', 'states'],
  ['usa', 'states', 'counties'],
  ['europe', 'continent', 'countries'],
  ['africa', 'continent', 'countries'],
])('on "%s", each area of "%s" consists exactly of its "%s": no gap, no overlap', (map, above, below) => {
  const { outlines } = maps[map]![below]!
  for (const [id, whole] of Object.entries(maps[map]![above]!.outlines)) {
    const parts = maps[map]![below]!.children[id]!.split(',').map(child => outlines[child]!)
    const [coast, wanted] = [coastOf(parts), coastOf([whole])]
    const differences = [...coast, ...wanted].filter(line => !(coast.has(line) && wanted.has(line)))
    expect(differences, id).toEqual([])
  }
})

test('the scripts are small enough for a page to load', async () => {
  const sizes = await Promise.all(files.map(async file => (await readFile(join(folder, file))).length))
  expect(sizes.reduce((sum, size) => sum + size)).toBeLessThan(1.7e6)
  expect(Math.max(...sizes)).toBeLessThan(490_000)
})

const least = (numbers: number[]) => numbers.reduce((one, other) => Math.min(one, other))

function ringsOf(path: string): Point[][] {
  let [x, y] = [0, 0]
  return path
    .split('Z')
    .slice(0, -1)
    .map(ring => {
      const points: Point[] = []
      for (const [, command, numbers] of ring.matchAll(/([mlhv])([-\d ]+)/g)) {
        const steps = numbers!.split(' ').map(Number)
        while (steps.length) {
          if (command !== 'v') x += steps.shift()!
          if (command !== 'h') y += steps.shift()!
          points.push([x, y])
        }
      }
      return points
    })
}

/** Whether the point is inside the path by the nonzero fill rule: shores and lakes run in opposite directions. */
function covers(path: string, [x, y]: Point): boolean {
  let turns = 0
  for (const ring of ringsOf(path)) {
    for (const [i, [x1, y1]] of ring.entries()) {
      const [x2, y2] = ring[(i + 1) % ring.length]!
      if (y1 > y !== y2 > y && x < ((x2 - x1) * (y - y1)) / (y2 - y1) + x1) turns += y1 > y2 ? 1 : -1
    }
  }
  return turns !== 0
}

/** Returns the lines of all rings without shared borders, whose two directions cancel each other out. */
function coastOf(paths: string[]): Set<string> {
  const lines = new Map<string, number>()
  for (const ring of paths.flatMap(ringsOf)) {
    for (const [i, to] of ring.entries()) {
      const from = ring.at(i - 1)!
      if (`${from}` === `${to}`) continue
      const [line, step] = `${from}` < `${to}` ? [`${from} ${to}`, 1] : [`${to} ${from}`, -1]
      lines.set(line, (lines.get(line) ?? 0) + step)
    }
  }
  return new Set([...lines].filter(([, count]) => count !== 0).map(([line, count]) => `${line} ${count}`))
}
