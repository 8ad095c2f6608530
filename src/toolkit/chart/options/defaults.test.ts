import { expect, test } from 'vitest'
import { chartOf } from '../test-support.ts'
import { KroChartDefaults } from './defaults.ts'

test("the caller's options override the defaults, which stay unchanged", () => {
  const before = structuredClone(KroChartDefaults.VERSION_1)
  const options = KroChartDefaults.calcOptions({
    chart: { type: { misplaced: true } as never },
    title: { hAlign: 'center' },
    legend: { position: null },
    styleDefaults: { colors: ['red'] },
  })
  expect(options.chart.type).toBe('bar')
  expect(options.title).toEqual({ ...before.title, hAlign: 'center' })
  expect(options.legend.position).toBeNull()
  expect(options.styleDefaults.colors).toEqual(['red'])
  options.styleDefaults.shapes.push('star')
  expect(KroChartDefaults.VERSION_1).toEqual(before)
  expect(KroChartDefaults.calcOptions()).toEqual(before)
})

test.each([
  [200, 300, null, 5, 4],
  [300, 300, null, 8, 6],
  [800, 600, null, 10, 7],
  [800, 600, 0, 0, 0],
])(
  'in a chart of %d by %d pixels with gap ratio %s, gaps of 10 and 7 become %d and %d',
  (w, h, gapRatio, ten, seven) => {
    const chart = chartOf({ layout: { gapRatio } })
    Object.assign(chart, { Width: w, Height: h })
    expect([10, 7].map(gap => KroChartDefaults.getGapSize(chart, gap))).toEqual([ten, seven])
  },
)
