import { expect, test } from 'vitest'
import { chartOf } from '../test-support.ts'
import { forgetBubbleSizes, KroChartMarkerUtils } from './bubble-sizes.ts'

const bubbles = (sizes: number[], width = 400, height = 300) => {
  const data = sizes.map((z, i) => ({ x: i, y: i, z }))
  const chart = chartOf({ chart: { type: 'bubble' } }, { series: [{ data }] })
  KroChartMarkerUtils.calcBubbleSizes(chart, width, height)
  return { chart, items: chart.getData().series![0]!.data as { markerSize: number }[] }
}
const diameters = (...args: Parameters<typeof bubbles>) =>
  bubbles(...args).items.map(item => item.markerSize && Math.round(item.markerSize * 100) / 100)
const upTo = (count: number) => Array.from({ length: count }, (_, index) => index + 1)

test.each([
  ['areas in proportion to values', [10, 20, 30, 40], [37.5, 53.03, 64.95, 75]],
  ['equal values', [5, 5, 5], [75, 75, 75]],
  ['a lone bubble', [3], [45]],
  ['no value', [0, 1, 2], [undefined, 53.63, 75]],
])('bubbles: %s', (_, values, expected) => {
  expect(diameters(values)).toEqual(expected)
})

test('many bubbles are smaller', () => {
  const sizes = diameters(upTo(50))
  expect([sizes[0], sizes.at(-1)]).toEqual([10.3, 66.13])
})

test('on a tiny plot a larger value never has a smaller bubble', () => {
  const sizes = diameters([1, 50, 100], 30, 30)
  expect(sizes).toEqual(sizes.toSorted((a, b) => a - b))
})

test('sizes are the same when the same data are laid out again', () => {
  const { chart } = bubbles([10, 20, 30])
  const first = structuredClone(chart.getData())
  forgetBubbleSizes(chart)
  KroChartMarkerUtils.calcBubbleSizes(chart, 400, 300)
  expect(chart.getData()).toEqual(first)
})
