import { expect, test, vi } from 'vitest'
import { KroPathUtils, KroPolygonUtils } from './path.ts'
import { KroRectangle } from './values.ts'

test('commands are written without spaces and with exact numbers', () => {
  expect(KroPathUtils.moveTo(0.1 + 0.2, -0) + KroPathUtils.lineTo(1e-7, 2) + KroPathUtils.closePath()).toBe(
    'M0.30000000000000004,0L1e-7,2Z',
  )
  expect(KroPathUtils.arcTo(5, Math.PI, 1, 10, 0)).toBe('A5,5,0,0,1,10,0')
  expect(KroPathUtils.arcTo(5, 4, 0, 10, 0)).toBe('A5,5,0,1,0,10,0')
})

test.each([
  ['M10,20 L30,40Z', ['M', 10, 20, 'L', 30, 40, 'Z']],
  ['m-5-3.5.5', ['m', -5, -3.5, 0.5]],
  ['M1e-7,2E1\n\tL3 4', ['M', 1e-7, 20, 'L', 3, 4]],
  ['a5 5 0 01-10.5.5', ['a', 5, 5, 0, 0, 1, -10.5, 0.5]],
  [' , ', []],
  ['', undefined],
])('the path %j is parsed as in SVG', (path, commands) => {
  expect(KroPathUtils.createPathArray(path)).toEqual(commands)
})

test('a list of commands is written with spaces', () => {
  expect(KroPathUtils.getPathString(['M', 10, 20, null, 'L', 30, 40])).toBe('M 10 20 L 30 40')
})

test.each([
  ['M-10,-10 L-5,-2', [-10, -10, 5, 8]],
  ['m 5,5 l 10,0 l 0,10 z', [5, 5, 10, 10]],
  ['M 0,0 C 50,-50 60,-50 100,0', [0, 0, 100, 0]],
  ['M 0,0 L 10,0 20,5', [0, 0, 20, 5]],
  ['M 0,0 H 10 v 5 h -20', [-10, 0, 20, 5]],
  ['M 5,0 A 5,5,0,0,1,10,8', [5, 0, 5, 8]],
  ['M 0,0 L 10,0 10,10 z m 5,-5 l 1,1', [0, -5, 10, 15]],
])('the box of %s', (path, [x, y, w, h]) => {
  expect(KroPathUtils.getDimensions(KroPathUtils.createPathArray(path))).toEqual(new KroRectangle(x, y, w, h))
})

test('an unknown command is reported and skipped', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  expect(KroPathUtils.getDimensions(['M', 1, 1, 'X', 'L', 3, 4])).toEqual(new KroRectangle(1, 1, 2, 3))
  expect(log.mock.calls).toEqual([['Unknown path cmd=X  i=3']])
  log.mockRestore()
})

test('a point that is not a number is left out, and all others are kept', () => {
  const points = [1, 2, Number.NaN, 50, 7, Number.NaN, 5, 9]
  expect(KroPolygonUtils.withoutGaps(points)).toEqual([1, 2, 5, 9])
  expect(KroPolygonUtils.getDimensions(points)).toEqual(new KroRectangle(1, 2, 4, 7))
})

test('the box of a list of points', () => {
  expect(KroPolygonUtils.getDimensions([-3, -4, -1, -2])).toEqual(new KroRectangle(-3, -4, 2, 2))
  expect(KroPolygonUtils.getDimensions([])).toEqual(new KroRectangle())
})

test.each([
  ['M0,0 l10,5 A5,6 30 0 1 20,0 H7 v2 Z', 'M 100 50 l 20 15 A 10 18 30 0 1 140 50 H 114 v 6 Z '],
  ['m5-3 1,1', 'm 110 41 2 3 '],
  ['M1e1,0', 'M 120 50 '],
  ['10 20', ''],
  [undefined, undefined],
])('the path %j is scaled and moved', (path, result) => {
  expect(KroPathUtils.transformPath(path, 100, 50, 2, 3)).toBe(result)
})
