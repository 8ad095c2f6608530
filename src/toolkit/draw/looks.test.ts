import { expect, test } from 'vitest'
import { KroColorUtils } from './color.ts'
import { KroLooks } from './looks.ts'

test('a new id gets an unused look, and present ids keep theirs', () => {
  const owners: (string | number)[] = []
  const places = (...ids: (string | number)[]) => {
    KroLooks.assign(owners, ids, 3)
    return ids.map(id => owners.findIndex(owner => String(owner) === String(id)))
  }
  expect(places('A', 'B')).toEqual([0, 1])
  expect(places('B', 'C')).toEqual([1, 2])
  // A is gone, but can return to its place until another id needs it.
  expect(places('C', 'A')).toEqual([2, 0])
  expect(places('C', 'D', 7)).toEqual([2, 0, 1])
  expect(places('7', 'E', 'C', 'D', 'F')).toEqual([1, 3, 2, 0, 4])
  expect(places('F', 'G')).toEqual([4, 0])
})

test('each place has a colour of its own', () => {
  const colors = ['#003366', '#EBEA79', 'rgba(255,0,0,0.5)']
  const shown = Array.from({ length: 60 }, (_, place) => KroLooks.colorAt(colors, place)!)
  expect(shown.slice(0, 3)).toEqual(colors)
  expect(new Set(shown).size).toBe(60)
  expect(KroColorUtils.getAlpha(shown[5]!)).toBe(0.5)
  for (const [place, color] of shown.slice(3).entries()) {
    expect(KroColorUtils.getContrast(color, colors[place % 3]!)).toBeGreaterThan(1.25)
  }
})
