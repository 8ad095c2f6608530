import { expect, test } from 'vitest'
import { KroRectangle } from '#toolkit'
import { placeNames } from './group-names.ts'
import { LabelRow } from './label-row.ts'

/** Every character is 10 wide and 12 high. */
const meter = { measureText: (line: string) => new KroRectangle(0, 0, 10 * line.length, 12) }

/** Returns the lines and the position of each name that is shown, for groups of the given length in pixels. */
function namesIn(
  groupLength: number,
  names: string[],
  room: { across: number; end?: number },
  isHorizontal = true,
) {
  const along = { start: 0, end: room.end ?? groupLength * names.length }
  const row = new LabelRow(meter, isHorizontal, { across: room.across, along }, 2)
  const labels = names.map((text, i) => ({ text, coord: (i + 0.5) * groupLength }))
  return placeNames(labels, groupLength, row).map(({ lines, coord }) => `${lines.join('/')} ${coord}`)
}

const LANDS = ['North Rhine-Westphalia', 'Bremen', 'Mecklenburg-Vorpommern', 'Hesse']

test.each([
  [
    'wrapped',
    140,
    36,
    ['North Rhine-/Westphalia 70', 'Bremen 210', 'Mecklenburg-/Vorpommern 350', 'Hesse 490'],
  ],
  ['cut in the last line', 110, 24, ['North/Rhine-... 55', 'Bremen 165', 'Mecklen... 275', 'Hesse 385']],
  ['cut in the only line', 110, 12, ['North... 55', 'Bremen 165', 'Mecklen... 275', 'Hesse 385']],
  ['left out, every second one', 70, 36, ['North/Rhine-/Westphalia 50', 'Mecklenburg-/Vorpommern 175']],
  ['nowhere', 140, 11, []],
])('names below a plot area are %s', (_, groupWidth, across, shown) => {
  expect(namesIn(groupWidth, LANDS, { across })).toEqual(shown)
})

test('numbers are left out rather than cut, and all names stay within the chart', () => {
  expect(namesIn(60, ['2024', '120,000', '2026'], { across: 12 })).toEqual(['2024 30', '2026 150'])
  expect(namesIn(100, ['January', 'February'], { across: 12, end: 180 })).toEqual([
    'January 50',
    'Febr... 145',
  ])
})

test('names beside a plot area fit the height of their group', () => {
  const shown = (groupHeight: number) => namesIn(groupHeight, LANDS, { across: 130 }, false)
  expect(shown(40)).toEqual([
    'North Rhine-/Westphalia 20',
    'Bremen 60',
    'Mecklenburg-/Vorpommern 100',
    'Hesse 140',
  ])
  expect(shown(20)).toEqual(['North Rhin... 10', 'Bremen 30', 'Mecklenbur... 50', 'Hesse 70'])
  expect(shown(10)).toEqual(['North Rhin... 5', 'Mecklenbur... 25'])
})
