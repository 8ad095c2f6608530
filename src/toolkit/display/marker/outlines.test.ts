import { expect, test } from 'vitest'
import { KroRectangle } from '../../draw/values.ts'
import { KroMarker } from './marker.ts'
import { markerOutline, underlayOutline } from './outlines.ts'

test.each([
  [KroMarker.SQUARE, 9, 9, 'M0 0 9 0 9 9 0 9Z'],
  [
    KroMarker.ROUNDED_RECTANGLE,
    40,
    20,
    'M5 0h30a5 5 0 0 1 5 5v10a5 5 0 0 1 -5 5h-30a5 5 0 0 1 -5 -5v-10a5 5 0 0 1 5 -5Z',
  ],
  [KroMarker.ROUNDED_RECTANGLE, 24, 24, expect.stringContaining('a6 6 0')],
  [KroMarker.CIRCLE, 10, 8, 'M0 4A5 4 0 0 1 10 4A5 4 0 0 1 0 4Z'],
  [KroMarker.TRIANGLE_UP, 10, 20, 'M0 20 10 20 5 0Z'],
  [KroMarker.TRIANGLE_DOWN, 10, 10, 'M0 0 10 0 5 10Z'],
  [KroMarker.DIAMOND, 10, 10, 'M5 0 10 5 5 10 0 5Z'],
  [KroMarker.PLUS, 9, 9, 'M3 0 6 0 6 3 9 3 9 6 6 6 6 9 3 9 3 6 0 6 0 3 3 3Z'],
])('a marker of type %d, %d by %d', (type, w, h, expected) => {
  expect(markerOutline(type, new KroRectangle(0, 0, w, h))).toEqual(expected)
})

test('an underlay surrounds its marker, more closely for the human figure', () => {
  const box = new KroRectangle(10, 10, 20, 20)
  expect(underlayOutline(KroMarker.SQUARE, box, false)).toBe('M5 5 35 5 35 35 5 35Z')
  expect(underlayOutline(KroMarker.SQUARE, box, true)).toBe('M8.5 8.5 31.5 8.5 31.5 31.5 8.5 31.5Z')
})
