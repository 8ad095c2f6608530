import { expect, test } from 'vitest'
import { KroLinearGradientFill, KroSolidFill } from '../draw/fills.ts'
import { KroMatrix, KroPoint, KroRectangle } from '../draw/values.ts'
import { KroEasing } from './easing.ts'
import { KroInterpolator } from './interpolator.ts'

const between = (type: string, start: unknown, destination: unknown, progress: number) =>
  KroInterpolator.interpolate(undefined, type, start, destination, progress)

test.each([
  ['typeNumber', 0, 10, 1.5, 15],
  ['typeNumberArray', [0, 10], [100], 0.5, [50, 55]],
  ['typeNumberArray', [0], [10, 20], 0.5, [5, 10]],
  ['typeNumberArray', [], [10, 20], 0.5, [10, 20]],
  ['typeColor', '#ff0000', 'rgb(0,0,255)', 0.5, 'rgba(128,0,128,1)'],
  ['typeColorArray', ['#000000'], ['#000000', 'rgba(0,0,100,0)'], 0.5, ['rgba(0,0,0,1)', 'rgba(0,0,50,0.5)']],
  ['typePolyline', [0, 0, 10, 0, 20, 0], [0, 10, 10, 10], 1, [0, 10, 10, 10]],
  ['typePolyline', [0, 0], [0, 0, 10, 10], 0.5, [0, 0, 5, 5]],
  ['typePath', ['M', 0, 0, 'L', 10, 10], ['M', 10, 10, 'L', 20, 20], 0.5, ['M', 5, 5, 'L', 15, 15]],
  ['typePath', ['M', 0, 0], ['M', 0, 0, 'L', 10, 10], 0.5, ['M', 0, 0, 'L', 10, 10]],
  ['typePath', ['M', 0, 0, 'L', 2, 2], ['M', 0, 0, 'M', 4, 4], 0.5, ['M', 0, 0, 3, 3]],
  ['typeUnknown', 1, 2, 0.5, 2],
])('%s from %j to %j at %d is %j', (type, start, destination, progress, expected) => {
  expect(between(type, start, destination, progress)).toEqual(expected)
})

const corner = [0, 0, 10, 0, 10, 10]
const curve = ['M', 0, 0, 'Q', 5, 8, 10, 0]

test.each([
  ['typeGrowPolyline', corner, 0, [0, 0]],
  ['typeGrowPolyline', corner, 0.75, [0, 0, 10, 0, 10, 5]],
  ['typeGrowPolyline', corner, 0.5, [0, 0, 10, 0, 10, 0]],
  ['typeGrowPolyline', corner, 1.2, corner],
  ['typeGrowPolyline', corner, -0.1, [0, 0, -2, 0]],
  ['typeGrowPath', ['M', 0, 0, 'L', 10, 0, 'L', 10, 10], 0.75, ['M', 0, 0, 'L', 10, 0, 'L', 10, 5]],
  ['typeGrowPath', curve, 0.5, ['M', 0, 0, 'Q', 2.5, 4, 5, 0]],
  ['typeGrowPath', curve, 0, ['M', 0, 0]],
  ['typeGrowPath', [...curve, 'Z'], 1.1, [...curve, 'Z']],
])('%s of %j at %d is %j', (type, destination, progress, expected) => {
  expect(between(type, undefined, destination, progress)).toEqual(expected)
})

test('control points do not affect the length of a path', () => {
  expect(KroInterpolator.CalcPathLength(['M', 0, 0, 'C', 0, 10, 10, 10, 10, 0])).toBe(10)
  expect(KroInterpolator.CalcPolylineLength(corner)).toBe(20)
  expect(KroInterpolator.CalcPolylineLength([3, 4])).toBe(0)
})

test('boxes, points and matrices result in new objects', () => {
  expect(between('typeRectangle', new KroRectangle(0, 0, 10, 10), new KroRectangle(4, 4, 0, 0), 0.5)).toEqual(
    new KroRectangle(2, 2, 5, 5),
  )
  expect(between('typePoint', new KroPoint(0, 0), new KroPoint(4, 8), 0.25)).toEqual(new KroPoint(1, 2))

  const [start, end] = [
    new KroMatrix(undefined, 1, 0, 0, 1, 0, 0),
    new KroMatrix(undefined, 3, 0, 0, 3, 8, 0),
  ]
  end.__lock()
  const matrix = between('typeMatrix', start, end, 1) as KroMatrix
  expect(matrix).not.toBe(end)
  expect([matrix.equals(end), matrix.isLocked()]).toEqual([true, false])
})

test('only solid fills are interpolated', () => {
  const red = new KroSolidFill('rgb(255,0,0)', 1)
  const mixed = between('typeFill', red, new KroSolidFill('rgb(0,0,255)', 0), 0.5) as KroSolidFill
  expect([mixed.getColor(), mixed.getAlpha()]).toEqual(['rgb(128,0,128)', 0.5])
  const gradient = new KroLinearGradientFill(0, ['red', 'blue'])
  expect(between('typeFill', red, gradient, 0.1)).toBe(gradient)
})

test.each([
  ['quadraticIn', [0.5], 0.25],
  ['quadraticIn', [-0.2], 0],
  ['quadraticOut', [0.5], 0.75],
  ['cubicOut', [0.25], 0.578125],
  ['cubicOut', [1.3], 1],
  ['cubicInOut', [0.25], 0.0625],
  ['cubicInOut', [0.75], 0.9375],
  ['linear', [1.7], 1.7],
  ['backOut', [0.5], 1.0876975],
  ['backOut', [0.5, 0], 1.0876975],
  ['backOut', [0.5, 0.7], 0.9625],
  ['backIn', [0.5, 2.5], -0.1875],
  ['elasticIn', [0.5], 0.0239389],
  ['elasticIn', [0.75, 0.5, 0], -0.1661158],
  ['elasticIn', [1.5], 1.5],
  ['elasticOut', [0.25], 1.1661158],
] as const)('%s of %j is %d', (name, args, expected) => {
  expect((KroEasing[name] as (...args: readonly number[]) => number)(...args)).toBeCloseTo(expected, 6)
})

test('every easing starts at 0 and ends at 1', () => {
  for (const name of Object.keys(KroEasing) as (keyof typeof KroEasing)[]) {
    expect([name, KroEasing[name](0), KroEasing[name](1)]).toEqual([name, expect.closeTo(0, 12), 1])
  }
})
