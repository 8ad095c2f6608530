import { describe, expect, test } from 'vitest'
import { chartOf } from '../test-support.ts'
import type { ChartData, ChartSeries } from './chart-data.ts'
import { KroChartDataUtils } from './data-utils.ts'

const stacked = { chart: { type: 'bar', stack: 'on' } } as const
const totals = (chart: ReturnType<typeof chartOf>, includeHidden?: boolean) =>
  chart.getData().series!.map((_, s) => KroChartDataUtils.getCumulativeValue(chart, s, 0, includeHidden))
const seriesWith = (...values: unknown[]) => values.map(value => ({ data: [value] })) as ChartSeries[]

describe('the copy of the data', () => {
  test("leaves the caller's record unchanged", () => {
    const data: ChartData = { timeAxisType: 'enabled', groups: ['1000'], series: [{ data: [5, { y: 6 }] }] }
    const before = structuredClone(data)
    chartOf({}, data)
    expect(data).toEqual(before)
  })

  test('has a group for each item and keeps the given ones', () => {
    const chart = chartOf({}, { groups: ['A', 'B', 'C'], series: [{ data: [1, 2, 3, 4, 5] }, null] })
    expect(KroChartDataUtils.getGroups(chart)).toEqual(['A', 'B', 'C', 'Group 4', 'Group 5'])
  })

  test('has numbers for values that read as one, and null for the rest', () => {
    const values = [7, '7.5', ' 8 ', '', 'many', Number.NaN, Number.POSITIVE_INFINITY, true, null, undefined]
    const data = { series: [{ data: values }, { data: values.map(y => ({ y })) }] } as ChartData
    const chart = chartOf({}, data)
    for (const series of [0, 1]) {
      const read = values.map((_, group) => KroChartDataUtils.getValue(chart, series, group))
      expect(read).toEqual([7, 7.5, 8, null, null, null, null, null, null, null])
    }
  })

  test('has the time of its group for each item on a time axis, unless it has its own', () => {
    const items = [5, { y: 5 }, { x: 7000, y: 5 }, null, 5, { y: 5 }]
    const times = { groups: [0, 2000, '3000', 4000, 'some day', ''], series: [{ data: items }] }
    const read = (timeAxisType: ChartData['timeAxisType']) =>
      chartOf({}, { ...times, timeAxisType }).getData().series![0]!.data
    expect(read('enabled')).toEqual([{ x: 0, y: 5 }, { x: 2000, y: 5 }, { x: 7000, y: 5 }, null, null, null])
    expect(read('disabled')).toEqual(items)
  })
})

test.each([
  ['a text', 'North', 'North', 'North'],
  ['midnight', 0, 0, 0],
  ['a record', { id: 'n', name: 'North' }, 'n', 'North'],
  ['a record without a name', { id: 'n' }, 'n', 'n'],
  ['a record without an id', { name: 'North' }, 'North', 'North'],
  ['nothing', null, null, null],
  ['an empty text', '', null, null],
])('a group: %s', (_, group, id, label) => {
  const chart = chartOf({}, { groups: [group], series: [{ data: [1] }] })
  expect(KroChartDataUtils.getGroup(chart, 0)).toBe(id)
  expect(KroChartDataUtils.getGroupLabel(chart, 0)).toBe(label)
})

test('a series is identified by its id, else its name, else its index, and the id 7 equals "7"', () => {
  const chart = chartOf({}, { series: [{ id: 7, name: 'Seven', data: [1] }, { name: '' }, {}, { id: '7' }] })
  expect([0, 1, 2, 3, 4].map(s => KroChartDataUtils.getSeries(chart, s))).toEqual([7, '', '2', '7', null])
  expect(KroChartDataUtils.getSeriesIndex(chart, '7')).toBe(0)
  expect(KroChartDataUtils.getSeriesIndex(chart, 'other')).toBe(-1)
})

test('series with the same name are identified by their index, and have different colours', () => {
  const named = (...names: string[]) => names.map(name => ({ name, data: [1] }))
  const chart = chartOf({}, { series: named('Sales', 'Sales', '1', '', '') })
  const ids = [0, 1, 2, 3, 4].map(s => KroChartDataUtils.getSeries(chart, s)!)
  expect(ids).toEqual(['Sales', '6', '1', '', '4'])
  expect(ids.map(id => KroChartDataUtils.getSeriesStyleIndex(chart, id))).toEqual([0, 1, 2, 3, 4])
})

test('a series keeps its style index when others are added or removed', () => {
  const chart = chartOf({}, { series: [{ id: 'A', data: [1] }, { id: 'B' }] })
  chart._setData({ series: [{ id: 'C', data: [1] }, { id: 'A' }, { name: '' }] })
  expect(['A', 'C', ''].map(id => KroChartDataUtils.getSeriesStyleIndex(chart, id))).toEqual([0, 2, 3])
})

describe('stacks', () => {
  test('of bars grow away from zero on both sides, and ignore invalid values', () => {
    expect(totals(chartOf(stacked, { series: seriesWith(5, -3, 4, -2) }))).toEqual([5, -3, 9, -5])
    expect(totals(chartOf(stacked, { series: seriesWith(5, Number.NaN, 'x', '4') }))).toEqual([5, 5, 5, 9])
  })

  test('of the floating bars of a spark chart begin where their floor ends', () => {
    const spark = { chart: { stack: 'on', __spark: true } } as const
    expect(totals(chartOf(spark, { series: seriesWith(-3, 5) }))).toEqual([-3, 2])
  })

  test('leave hidden series out, unless told otherwise', () => {
    const [first, second, third] = seriesWith(5, -3, 4)
    const chart = chartOf(stacked, { series: [first!, { ...second, visibility: 'hidden' }, third!] })
    expect(totals(chart)).toEqual([5, 5, 9])
    expect(totals(chart, true)).toEqual([5, -3, 9])
  })

  test('are separate for each value axis and, in a combination chart, for each type', () => {
    const [a, b, c] = seriesWith(1, 2, 4)
    expect(totals(chartOf(stacked, { series: [a!, { ...b, assignedToY2: true }, c!] }))).toEqual([1, 2, 5])
    const combo = { chart: { type: 'combo', stack: 'on' } } as const
    expect(totals(chartOf(combo, { series: [a!, b!, { ...c, type: 'bar' }] }))).toEqual([1, 2, 5])
  })

  test('need the option, and a time axis that is common to all series', () => {
    const series = seriesWith(5, -3)
    expect(totals(chartOf({}, { series }))).toEqual([5, -3])
    const timed = seriesWith({ x: 1000, y: 5 }, { x: 1000, y: -3 })
    expect(totals(chartOf(stacked, { series: timed, timeAxisType: 'mixedFrequency' }))).toEqual([5, -3])
  })
})
