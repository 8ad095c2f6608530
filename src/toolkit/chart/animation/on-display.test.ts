import { expect, test } from 'vitest'
import type { ChartData } from '../data/chart-data.ts'
import type { ChartOptions, Partially } from '../options/chart-options.ts'
import { drawnChart, pictureOf } from '../test-support.ts'

const data: ChartData = {
  series: [
    { data: [50, 20, 30, 40], markerDisplayed: true },
    { data: [10, null, 60, 35], markerDisplayed: true },
  ],
}
const points: ChartData = {
  series: [
    {
      data: [
        { x: 1, y: 2, z: 3 },
        { x: 4, y: 5, z: 6 },
      ],
    },
  ],
}

test.each<[string, Partially<ChartOptions>['chart'], ChartData]>([
  ['bars', {}, data],
  ['stacked horizontal bars', { type: 'horizontalBar', stack: 'on' }, data],
  ['lines', { type: 'line' }, data],
  ['areas', { type: 'area' }, data],
  ['scatter', { type: 'scatter' }, points],
  ['bubbles', { type: 'bubble' }, points],
])('%s start elsewhere, and end as they are without an animation', (_, options, shown) => {
  const still = pictureOf(drawnChart({ chart: options }, shown))
  // Shorter than the default duration of a fade.
  const styleDefaults = { animationDuration: 400 }
  const chart = drawnChart({ chart: { ...options, animationOnDisplay: 'auto' }, styleDefaults }, shown)
  expect(pictureOf(chart)).not.toEqual(still)
  chart._animation!.stop(true)
  expect(pictureOf(chart)).toEqual(still)
})
