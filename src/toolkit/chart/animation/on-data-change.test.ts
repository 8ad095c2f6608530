import { expect, test } from 'vitest'
import { KroPath, type KroPolygon, type KroSolidFill } from '#toolkit'
import type { ChartData } from '../data/chart-data.ts'
import type { ChartOptions, Partially } from '../options/chart-options.ts'
import { drawnChart, pictureOf } from '../test-support.ts'

const moving = { animationOnDataChange: 'auto' }

const OLD: ChartData = {
  groups: ['A', 'B', 'C', 'D'],
  series: [
    { name: 'x', data: [50, 20, 30, 40], markerDisplayed: true },
    { name: 'y', data: [10, 60, null, 35] },
    { name: 'z', data: [25, 15, 5, 45] },
  ],
}
/** Adds, removes and reorders series and groups. */
const NEW: ChartData = {
  groups: ['D', 'A', 'C', 'E', 'F'],
  series: [
    { name: 'z', data: [20, 35, null, 25, 0] },
    { name: 'x', data: [45, 80, 20, 30, 60], markerDisplayed: true },
    { name: 'w', data: [15, 5, 40, 20, 30] },
  ],
}
const point = (x: number, y: number, z: number) => ({ x, y, z })
const OLD_POINTS: ChartData = {
  series: [
    { name: 'x', data: [point(1, 2, 3), point(4, 5, 6), point(7, 3, 9)] },
    { name: 'y', data: [point(2, 8, 3)] },
  ],
}
const NEW_POINTS: ChartData = {
  series: [
    { name: 'y', data: [point(3, 6, 8), point(5, 1, 2)] },
    { name: 'x', data: [point(2, 2, 3)] },
  ],
}

test.each<[string, Partially<ChartOptions>['chart'], ChartData, ChartData]>([
  ['bars', {}, OLD, NEW],
  ['horizontal bars', { type: 'horizontalBar' }, OLD, NEW],
  ['stacked bars', { stack: 'on' }, OLD, NEW],
  ['lines with gaps', { type: 'line' }, OLD, NEW],
  ['areas', { type: 'area' }, OLD, NEW],
  ['a combination', { type: 'combo' }, OLD, NEW],
  ['scatter', { type: 'scatter' }, OLD_POINTS, NEW_POINTS],
  ['bubbles', { type: 'bubble' }, OLD_POINTS, NEW_POINTS],
])(
  '%s end up where a new chart would have them, even after changes in quick succession',
  (_, options, old, data) => {
    const chart = drawnChart({ chart: { ...moving, ...options } }, old)
    for (const next of [data, old, data]) chart.render(next)
    expect(chart._animation).toBeDefined()
    chart._animation!.stop(true)
    const fresh = drawnChart({ chart: options }, old)
    fresh.render(data)
    expect(pictureOf(chart)).toEqual(pictureOf(fresh))
  },
)

test('a triangle moves along with each value that rose or fell', () => {
  const chart = drawnChart({ chart: moving }, { series: [{ data: [50, 50, 50] }] })
  chart.render({ series: [{ data: [80, 50, 30] }] })
  const pointers = chart._passing[0]!._getChildren()!.filter(shape => shape instanceof KroPath)
  expect(
    pointers.map(pointer => [pointer.getCmds(), (pointer.getFill() as KroSolidFill).getColor()]),
  ).toEqual([
    ['M-5,0L5,0L0,-7Z', 'rgb(0,153,255)'],
    ['M-5,0L5,0L0,7Z', 'rgb(255,51,0)'],
  ])
  const [first] = chart.getObjects().map(peer => (peer.getDisplayables()[0] as KroPolygon).getPoints())
  expect(pointers[0]!.getTranslateY()).toBe(first![1]! - 10)
  chart._animation!.stop()
  expect(chart._passing).toEqual([])
})

test('shapes that leave a line chart are clipped to its plot area', () => {
  const chart = drawnChart({ chart: { ...moving, type: 'line' }, yAxis: { maxValue: 10 } }, OLD)
  chart.render({ ...OLD, series: OLD.series!.slice(1) })
  const [line] = chart._passing[0]!._getChildren()!
  expect(line!.getClipPath()!.getRegions()).toMatchObject([{ x: 0, y: 0, w: 358, h: 284 }])
})

test('equal data, another size or another type are not animated', () => {
  const data = { series: [{ data: [50, 20.1] }] }
  const chart = drawnChart({ chart: moving }, data)
  chart.render(data)
  expect(chart._animation).toBeUndefined()
  chart.render(undefined, 300, 200)
  expect(chart._animation).toBeUndefined()
  chart.setOptions({ chart: { ...moving, type: 'line' }, legend: { position: 'none' } })
  chart.render({ series: [{ data: [1, 2] }] })
  expect(chart._animation).toBeUndefined()
})
