import { expect, test } from 'vitest'
import type { ChartOptions, Partially } from '../options/chart-options.ts'
import { chartOf } from '../test-support.ts'
import type { ChartSeries, DataItem } from './chart-data.ts'
import { KroChartAxisUtils } from './extents.ts'

type Branch = Partially<ChartOptions['chart']>
const none = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
const point = (z: number) => ({ x: 1, y: 1, z, _yAxisRadius: 2 })
const one = (...data: DataItem[]): ChartSeries[] => [{ data }]
const stack = (visibility?: 'hidden'): ChartSeries[] => [
  { data: [5], visibility },
  { data: [-3] },
  { data: [4] },
]

test.each<[string, 'x' | 'y' | 'y2' | 'z', Branch, ChartSeries[], number[]]>([
  ['a gap does not pull to zero', 'y', { type: 'line' }, one(3, null, 7), [3, 7]],
  ['side by side', 'y', {}, stack(), [-3, 5]],
  ['both ends of a stack', 'y', { stack: 'on' }, stack(), [-3, 9]],
  ['running totals', 'y', { type: 'area', stack: 'on' }, stack(), [2, 6]],
  [
    'without what is hidden',
    'y',
    { stack: 'on', hideAndShowBehavior: 'withRescale' },
    stack('hidden'),
    [-3, 4],
  ],
  [
    'with what is hidden',
    'y',
    { stack: 'on', hideAndShowBehavior: 'withoutRescale' },
    stack('hidden'),
    [-3, 9],
  ],
  ['nothing to count', 'y', {}, [{ data: [5], visibility: 'hidden' }], none],
  ['the other value axis', 'y', {}, [{ data: [5] }, { data: [90], assignedToY2: true }], [5, 5]],
  ['the second value axis', 'y2', {}, [{ data: [5] }, { data: [90], assignedToY2: true }], [90, 90]],
  [
    'a scatter chart has one',
    'y',
    { type: 'scatter' },
    [{ data: [{ x: 1, y: 5 }], assignedToY2: true }],
    [5, 5],
  ],
  ['bubbles whole', 'y', { type: 'bubble' }, one({ x: 1, y: 10, z: 1, _yAxisRadius: 2 }), [8, 12]],
  ['sizes', 'z', { type: 'bubble' }, one(point(0), point(4)), [0, 4]],
])('extents: %s', (_, axis, chart, series, [minValue, maxValue]) => {
  expect(KroChartAxisUtils.getMinMaxValue(chartOf({ chart }, { series }), axis)).toEqual({
    minValue,
    maxValue,
  })
})

test('the time axis covers all series, also those of the second value axis', () => {
  const chart = chartOf(
    { chart: { type: 'line' } },
    {
      timeAxisType: 'enabled',
      groups: [1000, 2000, 3000],
      series: [{ data: [1, { y: 2 }] }, { data: [1, 2, 3], assignedToY2: true }],
    },
  )
  expect(KroChartAxisUtils.getMinMaxValue(chart, 'x')).toEqual({ minValue: 1000, maxValue: 3000 })
})

test.each([
  ['the least step of a series', [[0, 10, 13], [1]], 3],
  ['single times', [[0], [7]], 7],
  ['one time', [[5], [5]], undefined],
])('bars on a time axis have the room of %s', (_, times, step) => {
  const series = times.map(list => ({ data: list.map(x => ({ x, y: 1 })) }))
  const chart = chartOf({}, { timeAxisType: 'mixedFrequency', series })
  expect(KroChartAxisUtils.getTimeStep(chart)).toBe(step)
})
