import { expect, test } from 'vitest'
import { fairShares, type LegendLayout, layOutLegend, placeItem } from './legend-layout.ts'
import { KroLegendDefaults, type LegendData, type LegendItem, type LegendUserOptions } from './options.ts'

/** A number is as wide as it says, any other text is 40 wide. Rows are 13 high, titles 15 with their gap. */
const measure = (text: string) => ({ w: Number.parseFloat(text) || 40, h: 13 })
const measureTitle = (text: string) => ({ w: Number.parseFloat(text), h: 12 })
const meter = { item: measure, title: measureTitle, sectionTitle: measureTitle }

const itemsOf = (widths: number[]): LegendItem[] => widths.map(width => ({ text: String(width) }))
const section = (widths: number[], title?: string) => ({ title, items: itemsOf(widths) })
const same = (count: number, width = 40) => Array.from({ length: count }, () => width)

function layOut(sections: LegendData['sections'], w: number, h: number, options?: LegendUserOptions) {
  return layOutLegend({ sections }, KroLegendDefaults.calcOptions(options), { w, h }, meter)
}
const gridsOf = ({ sections }: LegendLayout) => sections.map(({ rows, columnWidths }) => [rows, columnWidths])
const sizeOf = ({ width, height }: LegendLayout) => [width, height]

test.each([
  [[40, 50, 60], 211, 100, [1, [55, 65, 75]], [211, 13]],
  [[40, 50, 60], 210, 100, [2, [75, 75]], [158, 26]],
  [[150, 150, 150], 300, 100, [3, [165]], [165, 39]],
  [[30, 400, 20], 300, 100, [3, [300]], [300, 39]],
  [same(5), 240, 100, [2, same(3, 55)], [181, 26]],
  [same(10, 120), 300, 30, [2, same(5, 53)], [297, 26]],
  [same(6, 150), 300, 70, [3, same(2, 146)], [300, 39]],
  [same(3), 300, 12, [0, []], [0, 0]],
  [same(3), 5, 100, [0, []], [0, 0]],
  [[], 300, 100, [0, []], [0, 0]],
])('a horizontal legend of %j in %s by %s', (widths, w, h, grid, size) => {
  const { width, height } = layOut([section(widths)], w, h)
  expect([width, height]).toEqual(size)
  expect(gridsOf(layOut([section(widths)], width, height))).toEqual([grid])
})

test.each([
  [20, 'off', [7, same(3, 55)], [181, 91], 91],
  [20, 'asNeeded', [20, [55]], [55, 100], 100],
  [5, 'asNeeded', [5, [55]], [55, 65], 65],
] as const)('a vertical legend of %s items, scrolling %s', (count, scrolling, grid, size, viewHeight) => {
  const layout = layOut([section(same(count))], 200, 100, { orientation: 'vertical', scrolling })
  expect([gridsOf(layout)[0], sizeOf(layout)]).toEqual([grid, size])
  expect(layout.sections[0]!.viewHeight).toBe(viewHeight)
})

test.each([
  [
    [100, 20, 300],
    [90, 20, 90],
  ],
  [
    [80, 20, 300],
    [80, 20, 100],
  ],
  [
    [50, 50],
    [50, 50],
  ],
])('200 pixels are divided among needs of %j as %j', (needs, shares) => {
  expect(fairShares(200, needs)).toEqual(shares)
})

test('the preferred size is within the room, and a legend drawn in it has the layout that was measured', () => {
  const cases = [
    { sections: [section([200]), section(same(4, 20)), section(same(2))], orientation: 'horizontal' },
    { sections: [section(same(9, 60)), section([90], '120')], orientation: 'horizontal' },
    { sections: [section(same(2), '600')], orientation: 'horizontal' },
    { sections: [section(same(20)), section(same(20), '30'), section(same(2))], orientation: 'vertical' },
    { sections: [section(same(2)), section(same(3), '80')], orientation: 'vertical' },
  ] as const
  for (const { sections, orientation } of cases) {
    const measured = layOut([...sections], 300, 140, { orientation })
    expect(measured.width).toBeLessThanOrEqual(300)
    const drawn = layOut([...sections], measured.width, measured.height, { orientation })
    expect(gridsOf(drawn)).toEqual(gridsOf(measured))
    expect(sizeOf(drawn)).toEqual(sizeOf(measured))
  }
})

test.each([
  [same(20), 200, true],
  [same(40), 200, false],
  [same(40, 10), 200, true],
  [same(3, 500), 60, true],
  [same(3, 500), 50, false],
  [[], 50, true],
])('whether names of widths %j are legible in %s pixels: %s', (widths, w, isLegible) => {
  expect(layOut([section(widths)], w, 100, { orientation: 'vertical' }).isLegible).toBe(isLegible)
})

test('sections side by side share spare room by their number of items', () => {
  const { sections } = layOut([section([20, 20]), section([20])], 300, 100)
  expect(sections.map(({ x, width }) => [x, width])).toEqual([
    [0, 195],
    [203, 97],
  ])
})

test('null sections are skipped, also below a title', () => {
  expect(sizeOf(layOut([null, { title: '30', sections: [null] }], 300, 100))).toEqual([30, 15])
})

test('titles make room for the items, and disappear when no item fits', () => {
  const sizeIn = (h: number) =>
    sizeOf(
      layOutLegend(
        { title: '30', sections: [section([20], '25')] },
        KroLegendDefaults.calcOptions(),
        { w: 300, h },
        meter,
      ),
    )
  expect([43, 42, 28, 27, 13, 12].map(h => sizeIn(h)[1])).toEqual([43, 28, 28, 13, 13, 0])
})

test('headings are above the sections nested in them', () => {
  const nested = [
    { title: '30', sections: [section([20], '20'), { title: '10', sections: [section([20])] }] },
    section([20]),
  ]
  const places = (orientation: 'horizontal' | 'vertical') =>
    layOut(nested, 400, 200, { orientation }).sections.map(({ x, y }) => [x, y])
  expect(places('vertical').map(([, y]) => y)).toEqual([0, 15, 49, 64, 83])
  const [first, second, third, fourth, fifth] = places('horizontal')
  expect([first, second, third![1], fourth![1], fifth![1]]).toEqual([[0, 0], [0, 15], 15, 30, 0])
  expect(fourth![0]).toBe(third![0])
})

test('items fill the columns from top to bottom, starting at the right in right-to-left pages', () => {
  const { sections, measures } = layOut([section(same(3), '20')], 120, 41)
  const places = (isR2L: boolean) => [0, 1, 2].map(i => placeItem(sections[0]!, i, measures, isR2L))
  expect(places(false)).toEqual([
    { markerX: 0, textX: 15, textWidth: 40, y: 15 },
    { markerX: 0, textX: 15, textWidth: 40, y: 28 },
    { markerX: 63, textX: 78, textWidth: 40, y: 15 },
  ])
  expect(places(true).map(({ markerX, textX }) => [markerX, textX])).toEqual([
    [110, 105],
    [110, 105],
    [47, 42],
  ])
})
