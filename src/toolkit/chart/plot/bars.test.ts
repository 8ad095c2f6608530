import { expect, test } from 'vitest'
import { KroLinearGradientFill, type KroPolygon, KroSolidFill } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { ChartData } from '../data/chart-data.ts'
import type { ChartOptions, Partially } from '../options/chart-options.ts'
import { drawnChart } from '../test-support.ts'
import { layoutBars } from './bars.ts'

const toHundred = { yAxis: { minValue: 0, maxValue: 100 }, y2Axis: { minValue: 0, maxValue: 100 } }

function cornersOf(options: Partially<ChartOptions>, data: ChartData): number[][] {
  const chart = drawnChart({ ...toHundred, ...options }, data)
  return layoutBars(chart, chart._drawing!.axes!).map(bar => bar.points)
}

test('bars of a group are side by side, and end at their values', () => {
  const data = { groups: ['a', 'b'], series: [{ data: [50, 100] }, { data: [25, 0] }] }
  expect(cornersOf({}, data)).toEqual([
    [22, 142, 89.125, 142, 89.125, 284, 22, 284],
    [201, 0, 268.125, 0, 268.125, 284, 201, 284],
    [90, 213, 157.125, 213, 157.125, 284, 90, 284],
    // A bar without length still receives pointer events.
    [269, 281, 336.125, 281, 336.125, 284, 269, 284],
  ])
})

test('bars are clipped at the ends of the value axis, and left out beyond it', () => {
  const heights = (options: Partially<ChartOptions>, values: (number | null)[]) =>
    cornersOf(options, { series: values.map(value => ({ data: [value] })) }).map(points => [
      points[1],
      points[5],
    ])
  expect(heights({}, [150, -20])).toEqual([[0, 284]])
  expect(heights({ chart: { stack: 'on' } }, [50, null, 75, 10])).toEqual([
    [142, 284],
    [139, 142],
    [0, 142],
  ])
})

test('on a time axis, an item without a value has no bar, not even at the beginning of 1970', () => {
  const years = [1950, 1960, 1970, 1980].map(year => Date.UTC(year))
  const series = [{ data: [5, null, 7, 9] }]
  expect(cornersOf({}, { timeAxisType: 'enabled', groups: years, series })).toHaveLength(3)
})

test('bars are at least one pixel wide, however many there are', () => {
  const data = Array.from({ length: 1000 }, () => 5)
  const widths = cornersOf({}, { series: [{ data }] }).map(([left, , right]) => right! - left!)
  expect(widths).toEqual(data.map(() => 1))
})

test('negative values stack downwards, each bar as long as its value', () => {
  const data = { series: [5, -3, 4, -7].map(value => ({ data: [value] })) }
  const axis = { yAxis: { minValue: -10, maxValue: 10 } }
  const ends = cornersOf({ chart: { stack: 'on' }, ...axis }, data).map(points => [points[1], points[5]])
  const at = (value: number) => 142 - value * 14.2
  expect(ends.flat()).toEqual([5, 0, -3, 0, 9, 5, -10, -3].map(value => expect.closeTo(at(value))))
})

test('when bars have the same time, the shorter ones are in front', () => {
  const at = (y: number) => ({ data: [{ x: Date.UTC(2026, 0, 1), y }] })
  const data: ChartData = { timeAxisType: 'mixedFrequency', series: [20, 80, 50].map(at) }
  expect(cornersOf({}, data).map(points => 100 - points[1]! / 2.84)).toEqual(
    [80, 50, 20].map(value => expect.closeTo(value)),
  )

  const [largest] = drawnChart({ chart: { dataSelection: 'single' } }, data).getObjects()
  const bar = largest!.getDisplayables()[0]!
  largest!.setSelected(true)
  expect(bar.getParent()!.getChildAt(0)).toBe(bar)
})

test('bars begin at the zero of their own value axis', () => {
  const series = [{ data: [50] }, { data: [50], assignedToY2: true }]
  const bars = cornersOf({ yAxis: { minValue: -100, maxValue: 100 } }, { series })
  expect(bars.map(points => [points[1], points[5]])).toEqual([
    [71, 142],
    [142, 284],
  ])
})

test('two bars on a time axis are placed like two on a group axis', () => {
  const groups = [Date.UTC(2026, 0, 1), Date.UTC(2026, 1, 1)]
  const bars = cornersOf({}, { timeAxisType: 'enabled', groups, series: [{ data: [40, 50] }] })
  const middles = bars.map(([left, , right]) => (left! + right!) / 2)
  expect(middles).toEqual([expect.closeTo(358 / 4, 0), expect.closeTo((3 * 358) / 4, 0)])
})

test('the stacks of the two value axes are side by side', () => {
  const series = [{ data: [10] }, { data: [10], assignedToY2: true }]
  const [first, second] = cornersOf({ chart: { stack: 'on' } }, { series })
  expect(first![2]).toBeCloseTo(second![0]!, 0)
})

test('horizontal bars start at the left, and their groups at the top', () => {
  const series = [{ data: [50, 100] }]
  const bars = cornersOf({ chart: { type: 'horizontalBar' } }, { series })
  expect(bars.map(([end, top, , , base]) => [end, top, base])).toEqual([
    [expect.closeTo(179, 0), expect.any(Number), 0],
    [expect.closeTo(358, 0), expect.any(Number), 0],
  ])
  expect(bars[0]![1]).toBeLessThan(bars[1]![1]!)
})

test('bars of one colour share one fill, also across renders, and thin ones are flat', () => {
  const fillsOf = (chart: KroChartImpl) =>
    new Set(chart.getObjects().map(peer => (peer.getDisplayables()[0] as KroPolygon).getFill()))
  const chart = drawnChart({}, { series: [{ data: [5, 6, 7] }] })
  const [fill, ...others] = fillsOf(chart)
  expect(fill).toBeInstanceOf(KroLinearGradientFill)
  expect(others).toEqual([])
  chart.render({ series: [{ data: [1, 2, 3] }] })
  expect(fillsOf(chart)).toEqual(new Set([fill]))

  chart.render({ series: [{ data: Array.from({ length: 300 }, () => 5) }] })
  expect([...fillsOf(chart)]).toEqual([expect.any(KroSolidFill)])
})

test('a hovered or selected bar is above the other bars, but not above lines', () => {
  const series = [1, 2, 3, 4].map(value => ({ data: [value], type: 'bar' as const }))
  const line = { data: [5, 6], type: 'line' as const }
  const chart = drawnChart(
    { chart: { type: 'combo', dataSelection: 'single' } },
    { series: [...series, line] },
  )
  const [a, b, c, d] = chart.getObjects()
  const order = () => {
    const bars = chart.getObjects().slice(0, 4)
    const shapes = a!.getDisplayables()[0]!.getParent()!._getChildren()!
    return shapes.map(shape => 'abcd'[bars.findIndex(bar => bar.getDisplayables()[0] === shape)]).join('')
  }
  b!.showHoverEffect()
  expect(order()).toBe('acdb')
  b!.setSelected(true)
  b!.hideHoverEffect()
  c!.showHoverEffect()
  expect(order()).toBe('adbc')
  c!.hideHoverEffect()
  expect(order()).toBe('acdb')
  b!.setSelected(false)
  expect(order()).toBe('abcd')
  d!.showHoverEffect()
  d!.hideHoverEffect()
  expect(order()).toBe('abcd')
})
