import { expect, test } from 'vitest'
import { drawnChart } from '../test-support.ts'
import { getEnds } from './reference-objects.ts'

test('reference objects are clipped at the ends of the axis, and left out beyond it', () => {
  const chart = drawnChart({ yAxis: { minValue: 0, maxValue: 100 } }, { series: [{ data: [1] }] })
  const area = (lowValue?: number, highValue?: number) =>
    getEnds(chart.yAxis!, { type: 'area', lowValue, highValue })
  expect(area(50, 150)).toEqual([142, 0])
  expect(area(-50, 150)).toEqual([284, 0])
  expect(area(120, 150)).toBeUndefined()
  expect(area(50)).toBeUndefined()
  expect(getEnds(chart.yAxis!, { lineValue: 100 })).toEqual([0, 0])
  expect(getEnds(chart.yAxis!, { lineValue: 101 })).toBeUndefined()
})
