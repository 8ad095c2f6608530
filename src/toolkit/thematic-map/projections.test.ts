import { expect, test } from 'vitest'
import { project } from './projections.ts'

test.each([
  ['usa', 'Saint Paul', [-93.09, 44.95], [4481, 1258]],
  ['usa', 'Anchorage', [-149.9, 61.218], [754, 4380]],
  ['usa', 'Honolulu', [-157.858, 21.307], [2087, 4365]],
  ['europe', 'London', [-0.128, 51.507], [2373, 2728]],
  ['southAmerica', 'Buenos Aires', [-58.382, -34.604], [4161, 3414]],
  ['world', 'Oslo', [10.752, 59.914], [4127, 1260]],
  ['worldRegions', 'Oslo', [10.752, 59.914], [4127, 1260]],
  ['africa', 'Nairobi', [36.817, -1.283], [5280, 2681]],
  ['apac', 'Tokyo', [139.692, 35.69], [4673, 1090]],
  ['asia', 'Moscow', [37.6156, 55.7522], [2018, 1295]],
  ['australia', 'Canberra', [149.128, -35.283], [4380, 3205]],
  ['australia', 'Wellington', [174.78, -41.29], [6384, 3576]],
  ['emea', 'London', [-0.128, 51.507], [1640, 2045]],
] as const)('on "%s", %s is where the map shows it', (baseMap, _, [longitude, latitude], [x, y]) => {
  const [left, top] = project(longitude, latitude, baseMap)!
  expect(Math.hypot(left - x, top - y)).toBeLessThan(3)
})

test('the Aleutians beyond the date line are next to those before it', () => {
  const [[east], [west]] = [project(-179.9, 51.5, 'usa')!, project(179.9, 51.5, 'usa')!]
  expect(east - west).toBeCloseTo(6.84) // a fifth of a degree
})

test('the poles are on the world map, but not on that of Africa', () => {
  expect(project(0, -90, 'africa')).toBeNull()
  expect(project(0, 90, 'world')![1]).toBeCloseTo(2500 - (8000 / 349.8) * (180 * 0.5072 - 12.8))
  expect(project(0, -90, 'world')![1]).toBeCloseTo(2500 + (8000 / 349.8) * (180 * 0.5072 + 12.8))
})

test('the USA map has no place for Paris, and a custom map keeps its own coordinates', () => {
  expect(project(2.35, 48.86, 'usa')).toBeNull()
  expect(project(2.35, 48.86, 'constructor')).toEqual([2.35, 48.86])
})
