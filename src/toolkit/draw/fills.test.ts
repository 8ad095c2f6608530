import { expect, test } from 'vitest'
import {
  KroGradientFill,
  KroImageFill,
  KroLinearGradientFill,
  KroPatternFill,
  KroRadialGradientFill,
  KroSolidFill,
} from './fills.ts'
import { KroMatrix } from './values.ts'

test.each([
  [undefined, undefined, 'none', 0],
  ['', 0.5, 'none', 0.5],
  ['#ff0000', undefined, 'rgb(255,0,0)', 1],
  ['#80ff0000', undefined, 'rgb(255,0,0)', 128 / 255],
  ['rgba(1,2,3,0.5)', undefined, 'rgb(1,2,3)', 0.5],
  ['rgba(1,2,3,0.5)', 0, 'rgba(1,2,3,0.5)', 0],
  ['white', undefined, 'white', 1],
])('a solid fill of %s and %s is %s at %s', (color, alpha, expectedColor, expectedAlpha) => {
  const fill = new KroSolidFill(color, alpha)
  expect([fill.getColor(), fill.getAlpha()]).toEqual([expectedColor, expectedAlpha])
})

test('a locked fill only accepts a new id, and its copy is unlocked and has no id', () => {
  const fill = new KroSolidFill('#ff0000', 0.5)
  fill.__lock()
  fill.setColor('blue')
  fill.setAlpha(1)
  fill.setId('f1')
  expect([fill.getColor(), fill.getAlpha(), fill.getId()]).toEqual(['#ff0000', 0.5, 'f1'])
  const copy = fill.clone()
  expect(copy).toBeInstanceOf(KroSolidFill)
  expect([copy.getColor(), copy.getAlpha(), copy.getId()]).toEqual(['#ff0000', 0.5, undefined])
  copy.setColor('blue')
  expect(copy.getColor()).toBe('blue')
})

test.each([
  [undefined, [], [0, 1]],
  [1, [1], [0, 1]],
  [3, [1, 1, 1], [0, 0.5, 1]],
  [
    11,
    Array(11).fill(1),
    [0, 0.1, 0.2, 0.30000000000000004, 0.4, 0.5, 0.6, 0.7, 0.7999999999999999, 0.8999999999999999, 1],
  ],
])('a gradient of %s colours is opaque and evenly spaced by default', (count, alphas, stops) => {
  const fill = new KroGradientFill(count ? Array(count).fill('red') : undefined)
  expect(fill.getAlphas()).toEqual(alphas)
  expect(fill.getStops()).toEqual(stops)
  expect(fill.clone()).toBeUndefined()
})

test('the angle of a gradient stays within one turn', () => {
  const fill = new KroLinearGradientFill(Number.NaN, ['red', 'blue'])
  expect(fill.getAngle()).toBe(0)
  for (const [degrees, expected] of [
    [450, 90],
    [-400, -40],
    [360, 360],
    [0, 0],
  ] as const) {
    fill.setAngle(degrees)
    expect(fill.getAngle()).toBe(expected)
  }
  fill.__lock()
  fill.setAngle(45)
  expect(fill.getAngle()).toBe(0)
})

test('copies of gradients share their lists', () => {
  const colors = ['red', 'blue']
  const linear = new KroLinearGradientFill(30, colors, [1, 0], [0, 0.5], [0, 0, 9, 9]).clone()
  expect(linear.getColors()).toBe(colors)
  expect([linear.getAngle(), linear.getAlphas(), linear.getStops(), linear.getBounds()]).toEqual([
    30,
    [1, 0],
    [0, 0.5],
    [0, 0, 9, 9],
  ])
  const radial = new KroRadialGradientFill(colors, undefined, undefined, 1, 2, 3).clone()
  expect(radial.getColors()).toBe(colors)
  expect([radial.getCx(), radial.getCy(), radial.getRadius()]).toEqual([1, 2, 3])
})

test('a pattern locks its matrix, and ignores one that is already in use', () => {
  const fill = new KroPatternFill('', '', '')
  expect([fill.getPattern(), fill.getColor(), fill.getBackgroundColor()]).toEqual([
    'sDUL',
    '#000000',
    '#ffffff',
  ])
  expect(fill.getMatrix().isIdentity()).toBe(true)
  const first = new KroMatrix(undefined, 2)
  const second = new KroMatrix(undefined, 3)
  fill.__lock()
  fill.setMatrix(first)
  fill.setMatrix(second)
  expect(fill.getMatrix()).toBe(second)
  expect([first.isLocked(), second.isLocked()]).toEqual([false, true])
  const other = new KroPatternFill()
  other.setMatrix(second)
  expect(other.getMatrix()).not.toBe(second)
  fill.setMatrix(undefined)
  expect(second.isLocked()).toBe(false)
})

test('fills that cannot be cloned can still be copied with `mergeProps`', () => {
  const blank = new KroImageFill()
  new KroImageFill('a.png', undefined, 'repeat-x').mergeProps(blank)
  expect([blank.getSrc(), blank.getRepeat()]).toEqual(['a.png', 'repeat-x'])
  expect(new KroImageFill('a.png').clone()).toBeUndefined()
})
