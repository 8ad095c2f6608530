import { expect, test } from 'vitest'
import { type KroMarker, KroPolygon, KroPolyline } from '#toolkit'
import type { KroChartImpl } from '../chart.ts'
import type { DataItem } from '../data/chart-data.ts'
import type { ChartType } from '../options/chart-options.ts'
import { drawnChart } from '../test-support.ts'
import { layoutMarkers } from './markers.ts'

function chartWith(type: ChartType, values: unknown[], stack: 'on' | 'off' = 'off') {
  const series = [{ data: values as DataItem[] }, { data: values.map(() => 2) }]
  return drawnChart({ chart: { type, stack } }, { series })
}

/** The markers of the first series. */
const markersOf = (chart: KroChartImpl) => layoutMarkers(chart, chart._drawing!.axes!, 0)

const areasOf = (chart: KroChartImpl) =>
  chart
    .getObjects()
    .flatMap(peer => peer.getDisplayables())
    .filter(shape => shape instanceof KroPolygon)

const pointCounts = (shapes: { getPoints(): number[] }[]) => shapes.map(shape => shape.getPoints().length / 2)

test('a line breaks at missing values, and a single value is shown by its marker', () => {
  const chart = chartWith('line', [1, null, 3, Number.NaN, 5, 6])
  const lines = chart
    .getObjects()
    .filter(peer => peer.getSeriesIndex() === 0)
    .flatMap(peer => peer.getDisplayables())
  expect(pointCounts(lines.filter(shape => shape instanceof KroPolyline))).toEqual([1, 1, 2])
  expect(markersOf(chart).map(({ groupIndex, isDisplayed }) => [groupIndex, isDisplayed])).toEqual([
    [0, true],
    [2, true],
    [4, false],
    [5, false],
  ])
  expect(markersOf(chartWith('area', [7]))).toMatchObject([{ isDisplayed: true }])
})

test('an area extends to the baseline, and the first one of a stack is on top', () => {
  const chart = chartWith('area', [1, null, 3, 4], 'on')
  const areas = areasOf(chart)
  expect(pointCounts(areas)).toEqual([6, 4])
  expect(areas[1]!.getPoints().slice(-4)).toEqual([358, 284, expect.closeTo(238.67, 1), 284])
})

test('an area of the second value axis extends to the zero of that axis', () => {
  const series = [{ data: [-5, 5] }, { data: [5, 5], assignedToY2: true }]
  const chart = drawnChart({ chart: { type: 'area' }, y2Axis: { minValue: 0 } }, { series })
  expect(areasOf(chart).map(area => area.getPoints().at(-1))).toEqual([142, 284])
})

test('a point without an x is not drawn, and does not extend the axes', () => {
  const data = [{ x: 5, y: 5 }, { y: 900 }, 800, { x: 700 }, { x: null, y: 600 }]
  const chart = drawnChart({ chart: { type: 'scatter' } }, { series: [{ data }] })
  expect(markersOf(chart).map(({ groupIndex }) => groupIndex)).toEqual([0])
  expect([chart.xAxis!.getCoordAt(10), chart.yAxis!.getCoordAt(10)]).toEqual([null, null])
})

test('markers are centred on their values, and only bubbles may be outside the axes', () => {
  const data = {
    series: [
      {
        data: [
          { x: 5, y: 5, z: 1 },
          { x: 5, y: 20, z: 3 },
        ],
      },
    ],
  }
  const options = { xAxis: { minValue: 0, maxValue: 10 }, yAxis: { minValue: 0, maxValue: 10 } }
  const [marker, ...others] = markersOf(drawnChart({ ...options, chart: { type: 'scatter' } }, data))
  expect(marker!.box).toMatchObject({ x: 175, y: 138, w: 8, h: 8 })
  expect(others).toEqual([])

  const bubbles = drawnChart({ ...options, chart: { type: 'bubble' } }, data)
  expect(markersOf(bubbles)).toHaveLength(2)
  // Large bubbles are below small ones.
  const drawn = bubbles.getObjects()[0]!.getDisplayables()[0]!.getParent()!._getChildren()!
  const sizes = drawn.map(marker => (marker as KroMarker).getSize())
  expect(sizes).toHaveLength(2)
  expect(sizes).toEqual(sizes.toSorted((a, b) => b - a))
})
