import { expect, test } from 'vitest'
import { KroBaseMapManager } from './base-map-manager.ts'

const { registerBaseMapLayer, updateResourceBundle, getLongAreaLabel } = KroBaseMapManager

registerBaseMapLayer(
  'test',
  'continent',
  { EU: ['EU', 'Europe'] },
  { EU: 'm0 0h9v9h-9Z' },
  {},
  { EU: [[0, 0, 8, 4]] },
  0,
)
registerBaseMapLayer('test', 'countries', { DEU: ['DEU', 'Germany'] }, {}, { EU: 'DEU,FRA' }, null, 1)
registerBaseMapLayer('test', 'cities', { DEU_BONN: [null, 'Bonn'] }, { DEU_BONN: [3, 4] }, null, null, 4)

test('layers have neighbours above and below, and the cities have none', () => {
  const { getChildLayerName, getParentLayerName, getChildrenForLayerAreas } = KroBaseMapManager
  const neighbours = ['continent', 'countries', 'cities', 'missing'].map(layer => [
    getParentLayerName('test', layer),
    getChildLayerName('test', layer),
  ])
  expect(neighbours).toEqual([
    [undefined, 'countries'],
    ['continent', undefined],
    [undefined, undefined],
    [undefined, undefined],
  ])
  expect(getChildrenForLayerAreas('test', 'continent')).toEqual({ EU: 'DEU,FRA' })
  expect(getChildrenForLayerAreas('test', 'cities')).toEqual({})
})

test('only registered places have names and points', () => {
  const { getAreaCenter, getCityCoordinates, getCityLabel } = KroBaseMapManager
  expect(getCityCoordinates('test', 'DEU_BONN')).toMatchObject({ x: 3, y: 4 })
  expect(getCityLabel('test', 'DEU_BONN')).toBe('Bonn')
  expect(getAreaCenter('test', 'continent', 'EU')).toMatchObject({ x: 4, y: 2 })
  expect(getAreaCenter('test', 'countries', 'DEU')).toBeUndefined()
  for (const id of ['constructor', '__proto__', 'FRA']) {
    expect([getLongAreaLabel('test', 'countries', id), getCityCoordinates('test', id)]).toEqual([
      undefined,
      undefined,
    ])
  }
})

test('the names of a language replace those of a layer, if it exists', () => {
  updateResourceBundle('test', 'countries', { DEU: ['DEU', 'Deutschland'], FRA: ['FRA', 'Frankreich'] })
  updateResourceBundle('test', 'counties', { X: [null, 'X'] })
  expect(['DEU', 'FRA'].map(id => getLongAreaLabel('test', 'countries', id))).toEqual([
    'Deutschland',
    'Frankreich',
  ])
  expect(KroBaseMapManager.getAreaNames('test', 'counties')).toBeUndefined()
})
