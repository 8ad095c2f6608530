import { expect, test } from 'vitest'
import { KroGradientStroke, KroLinearGradientStroke, KroSolidStroke, KroStroke } from './strokes.ts'

test('a stroke is an opaque solid line of width 1 by default', () => {
  const stroke = new KroSolidStroke('#000000')
  expect([stroke.getAlpha(), stroke.getWidth(), stroke.getType(), stroke.getDash()]).toEqual([
    1,
    1,
    0,
    undefined,
  ])
  expect(new KroSolidStroke('#000000', 0, 0).getAlpha()).toBe(0)
  expect(new KroSolidStroke('#000000', 0, 0).getWidth()).toBe(0)
  expect(new KroSolidStroke('#000000', 1, Number.NaN).getWidth()).toBe(1)
})

test.each([
  ['3', 3],
  ['3px', 1],
  ['', 1],
])('a width may be a string: %j', (width, expected) => {
  expect(new KroSolidStroke('#000000', 1, width as unknown as number).getWidth()).toBe(expected)
})

test.each([
  [KroStroke.DASHED, undefined, '6', '6'],
  [KroStroke.DOTTED, '', '3', '3'],
  [KroStroke.DASHED_DOTTED, undefined, '6,4,3,4', '6,4,3,4'],
  [KroStroke.DASHED, '5,3,9,2', '5,3,9,2', '5,3,9,2'],
  [KroStroke.SOLID, '3', undefined, '3'],
])('line style %s with dashes %j: setType %j, setStyle %j', (type, dash, byType, byStyle) => {
  const stroke = new KroSolidStroke('red')
  stroke.setType(type, dash)
  expect([stroke.getType(), stroke.getDash()]).toEqual([type, byType])
  stroke.setLineJoin('round')
  stroke.setStyle(type, dash)
  expect([stroke.getDash(), stroke.getLineJoin()]).toEqual([byStyle, 'round'])
})

test('a locked stroke only accepts a new id, but its copy can be changed', () => {
  const stroke = new KroSolidStroke('red', 0.5, 2)
  stroke.setStyle(KroStroke.DASHED, '1', 'miter', 'butt', 4)
  stroke.__lock()
  stroke.setColor('blue')
  stroke.setAlpha(1)
  stroke.setWidth(9)
  stroke.setType(KroStroke.DOTTED)
  stroke.setStyle(KroStroke.SOLID, '9', 'round', 'round', 9)
  stroke.setLineJoin(undefined)
  stroke.setId('s1')
  const copy = stroke.clone()
  const looks = (s: KroSolidStroke) => [
    ...[s.getColor(), s.getAlpha(), s.getWidth(), s.getType()],
    ...[s.getDash(), s.getLineJoin(), s.getLineEnd(), s.getMiterLimit()],
  ]
  expect(looks(stroke)).toEqual(['red', 0.5, 2, 1, '1', 'miter', 'butt', 4])
  expect(looks(copy)).toEqual(looks(stroke))
  expect([stroke.getId(), copy.getId()]).toEqual(['s1', undefined])
  copy.setWidth(9)
  expect(copy.getWidth()).toBe(9)
})

test('a gradient stroke spreads its colours evenly, and copies are complete', () => {
  const stroke = new KroLinearGradientStroke(45, ['red', 'green', 'blue'], undefined, undefined, undefined, 3)
  stroke.setAngle(-400)
  const copy = stroke.clone()
  expect([copy.getAngle(), copy.getAlphas(), copy.getStops(), copy.getWidth()]).toEqual([
    -40,
    [1, 1, 1],
    [0, 0.5, 1],
    3,
  ])
  expect([copy.getAlpha(), copy.getType()]).toEqual([1, undefined])
  copy.setAngle(0)
  expect(copy.getAngle()).toBe(0)
  expect(new KroLinearGradientStroke(0, []).getStops()).toEqual([0, 1])
  expect(KroGradientStroke.createDefaultAlphas(-1)).toBeUndefined()
})

test('names are converted to line styles', () => {
  expect(['dashed', 'dotted', 'solid', 'Dashed', undefined].map(KroStroke.convertTypeString)).toEqual([
    1, 2, 0, 0, 0,
  ])
})
