import { expect, test } from 'vitest'
import { Geometry } from './geometry.ts'
import type { CarouselSettings } from './settings.ts'

const settings: CarouselSettings = {
  orientation: 'horizontal',
  displayItems: 'circular',
  controlArea: 'full',
  halign: 'center',
  valign: 'middle',
  auxiliaryScale: 0.8,
  auxiliaryOffset: 0.45,
  auxiliaryPopOut: 'off',
  shortDesc: '',
}
/** A view in which the current item has a size of 200 pixels. */
const room = { width: 600, height: 220, captionHeight: 0, isRtl: false }

function lefts(changes: Partial<CarouselSettings>, isRtl: boolean): number[] {
  const geometry = new Geometry({ ...settings, ...changes }, { ...room, isRtl })
  return [-1, 0, 1, 2].map(offset => geometry.placeAt(offset).left)
}

test.each([
  [{}, false, [130, 200, 310, 398]],
  [{}, true, [310, 200, 130, 74]],
  [{ halign: 'start' }, false, [-2, 80, 178, 256]],
  [{ halign: 'end' }, true, [178, 80, -2, -68]],
  [{ displayItems: 'oneByOne' }, false, [-200, 0, 200, 200]],
  [{ displayItems: 'oneByOne' }, true, [-200, 0, 200, 200]],
  [{ auxiliaryOffset: 0 }, false, [220, 200, 220, 236]],
] as const)('the items are in the right places with %j, right to left: %s', (changes, isRtl, expected) => {
  expect(lefts(changes, isRtl)).toEqual(expected)
})

test('items are smaller and paler the farther away they are', () => {
  const geometry = new Geometry(settings, room)
  expect(geometry.placeAt(1)).toEqual({ left: 310, top: 30, size: 160, shade: expect.closeTo(0.2) })
  expect(geometry.placeAt(2)).toEqual({ left: 398, top: 46, size: 128, shade: expect.closeTo(0.36) })
})

test('a vertical strip leaves room for the caption under the current item', () => {
  const captionHeight = 20
  const vertical = { ...settings, orientation: 'vertical' } as const
  const geometry = new Geometry(vertical, { width: 220, height: 520, captionHeight, isRtl: false })
  expect([-1, 0, 1].map(offset => geometry.placeAt(offset).top)).toEqual([80, 150, 280])
  const lefts = (['start', 'center', 'end'] as const).map(
    halign => new Geometry({ ...vertical, halign }, { ...room, width: 220, height: 520 }).placeAt(1).left,
  )
  expect(lefts).toEqual([10, 30, 50])
})

test('a dragged item is between two places', () => {
  expect(new Geometry(settings, room).placeAt(0.5)).toMatchObject({ left: 255, size: 180 })
})

test.each([
  [{ width: 320, height: 239 }, 219],
  [{ width: 40, height: 25 }, 30],
  [{ width: 200, height: 400 }, 160],
])('the current item is as large as %j allows', (size, expected) => {
  expect(new Geometry(settings, { ...room, ...size }).current.size).toBe(expected)
})

test('only visible items have places, however many items there are', () => {
  const places = new Geometry(settings, room).findVisible(500, 1000)
  expect([...places.keys()].sort()).toEqual([495, 496, 497, 498, 499, 500, 501, 502, 503, 504, 505])
})
