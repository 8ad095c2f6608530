import { expect, test } from 'vitest'
import { KroSparkChartDefaults, type SparkChartUserOptions, type SparkItem } from './options.ts'
import { markerGap, toChartData, toChartOptions } from './to-chart.ts'

const all = { firstColor: 'first', lastColor: 'last', highColor: 'high', lowColor: 'low' }

/** Returns the marker colour of each item, or undefined for items without a marker. */
function markedBy(options: SparkChartUserOptions, items: (number | SparkItem)[]): (string | undefined)[] {
  const data = toChartData({ items }, KroSparkChartDefaults.calcOptions(options))
  return (data.series![0]!.data as any[]).map(item => (item?.markerDisplayed ? item.color : undefined))
}

test.each([
  [{ highColor: 'high', lowColor: 'low' }, [5, 3, 8, 3, 8], ',low,high,,'],
  [all, [8, 3, 5], 'high,low,last'],
  [all, [{ value: 8, color: 'own' }, 3, 5], 'own,low,last'],
  [all, [7], 'high'],
  [{ highColor: 'high', lowColor: 'low' }, [null, 3, 8], ',low,high'],
  [all, [null, undefined, Number.NaN, 2].map(value => ({ value })), 'first,,,high'],
  [all, [], ''],
] as const)('%j marks %j by %s', (options, items, colors) => {
  expect(markedBy(options, items as any).join()).toBe(colors)
})

test('floating bars are stacked on an invisible series', () => {
  const options = KroSparkChartDefaults.calcOptions({ type: 'floatingBar' })
  const { series } = toChartData({ items: [5, { value: 4, floatValue: 1 }, { value: 3 }] }, options)
  expect(series).toMatchObject([
    { data: [0, 1, 0], color: 'rgba(0, 0, 0, 0)' },
    { data: [5, { y: 4 }, { y: 3 }] },
  ])
})

test.each([
  [{ lastColor: 'red' }, [1, 2], 2.5],
  [{ type: 'area' }, [1, { value: 2, markerDisplayed: true }], 2.5],
  [{ type: 'bar', lastColor: 'red' }, [1, 2], 0],
  [{}, [1, { value: 2 }], 0],
] as const)('markers of %j on %j need a gap of %d', (options, items, gap) => {
  expect(markerGap({ items: [...items] }, KroSparkChartDefaults.calcOptions(options))).toBe(gap)
})

test('the axis always includes zero for bars and areas, but not for lines and floating bars', () => {
  const scaled = (['bar', 'area', 'line', 'floatingBar'] as const).map(
    type => toChartOptions(KroSparkChartDefaults.calcOptions({ type })).yAxis!.scaledFromBaseline,
  )
  expect(scaled).toEqual(['on', 'on', 'off', 'off'])
})
