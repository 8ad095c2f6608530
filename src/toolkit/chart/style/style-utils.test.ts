import { describe, expect, test } from 'vitest'
import type { ChartData, ChartSeries } from '../data/chart-data.ts'
import type { ChartOptions, Partially } from '../options/chart-options.ts'
import { chartOf } from '../test-support.ts'
import { KroChartStyleUtils as styles } from './style-utils.ts'

const type = (name: ChartOptions['chart']['type']) => ({ chart: { type: name } })
const list = (count: number, more: ChartSeries = {}) =>
  Array.from({ length: count }, (): ChartSeries => ({ data: [1], ...more }))

test('the style of a data item overrides that of its series, which overrides the options', () => {
  const chart = chartOf(
    { ...type('line'), styleDefaults: { markerColor: '#000000', markerSize: 5, markerDisplayed: true } },
    {
      series: [
        { color: '#FF0000', data: [1, { y: 1, color: '#00FF00', markerSize: 9, markerDisplayed: false }] },
        { markerShape: 'human', markerSize: 0, data: [{ y: 1, color: '', markerShape: 'auto' }] },
      ],
    },
  )
  const look = (series: number, group?: number) => [
    styles.getColor(chart, series, group),
    styles.getMarkerColor(chart, series, group),
    styles.getMarkerShape(chart, series, group),
    styles.getMarkerSize(chart, series, group),
    styles.getMarkerDisplayed(chart, series, group),
  ]
  expect(look(0)).toEqual(['#FF0000', '#000000', 'square', 5, true])
  expect(look(0, 1)).toEqual(['#00FF00', '#00FF00', 'square', 9, false])
  expect(look(1, 0)).toEqual(['#CC3300', '#000000', 'circle', 5, true])
})

test('colours never repeat, but types and marker shapes do', () => {
  const chart = chartOf(type('combo'), { series: list(13) })
  expect(new Set(Array.from({ length: 13 }, (_, s) => styles.getColor(chart, s))).size).toBe(13)
  expect([0, 1, 2, 3].map(s => styles.getSeriesType(chart, s))).toEqual(['bar', 'line', 'area', 'bar'])
  expect([5, 6].map(s => styles.getMarkerShape(chart, s))).toEqual(['triangleUp', 'square'])
})

test('a series keeps its colour when the data change', () => {
  const chart = chartOf({}, { series: [{ name: 'A', data: [1] }, { name: 'B' }] })
  chart._setData({ series: [{ name: 'C', data: [1] }, { name: 'A' }] })
  expect([0, 1].map(s => styles.getColor(chart, s))).toEqual(['#666699', '#003366'])
})

describe('bars', () => {
  const stacked = { chart: { stack: 'on' } } as const
  const onY2 = [...list(1), ...list(1, { assignedToY2: true })]
  const pixels = { chart: { __sparkBarSpacing: 'pixel' } } as const
  test.each<[string, Partially<ChartOptions>, ChartData, number, number, number, number]>([
    ['a lone series', {}, { series: list(1) }, 100, 37.5, -18.75, 0],
    ['two series', {}, { series: list(2) }, 100, 37.5, -37.5, 0],
    ['three series', {}, { series: list(3) }, 100, 25, -37.5, 0],
    ['a stack', stacked, { series: list(3) }, 100, 37.5, -18.75, 37.5],
    ['two stacks', stacked, { series: onY2 }, 100, 37.5, -37.5, 37.5],
    ['whole pixels', pixels, { series: list(1) }, 10, 6, -3, 0],
    ['no room', pixels, { series: list(1) }, 1, 1, -0.5, 0],
  ])('%s', (_, options, data, groupWidth, width, offset, y2Offset) => {
    const chart = chartOf(options, data)
    const count = data.series!.length
    expect(styles.getBarWidth(chart, count, { getGroupWidth: () => groupWidth })).toBe(width)
    expect(styles.getBarOffset(chart, width, count)).toBe(offset)
    expect(styles.getY2BarOffset(chart, width)).toBe(y2Offset)
  })
})

test('an item is drawn unless its series or one of its categories is hidden', () => {
  const data = [1, { y: 1, categories: [7, 'k'] }]
  const chart = chartOf({}, { series: [{ data }, { data, visibility: 'hidden' }] })
  const drawn = () =>
    [0, 1].flatMap(series => [0, 1].map(group => styles.isDataItemRendered(chart, series, group)))
  expect(drawn()).toEqual([true, true, false, false])
  styles.getHiddenCategories(chart).push('7')
  expect(drawn()).toEqual([true, false, false, false])
})
