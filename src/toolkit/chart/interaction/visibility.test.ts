import { expect, test } from 'vitest'
import type { ChartData, DataItem } from '../data/chart-data.ts'
import type { ChartOptions } from '../options/chart-options.ts'
import { KroChartStyleUtils } from '../style/style-utils.ts'
import { chartOf } from '../test-support.ts'
import { KroChartEventUtils } from './visibility.ts'

type Chart = Partial<ChartOptions['chart']>

const twoSeries: ChartData = {
  series: [
    { id: 1, data: [5] },
    { id: 2, data: [5] },
  ],
}

test.each<[string, Chart, boolean]>([
  ['of a chart that rescales stays', { hideAndShowBehavior: 'withRescale' }, false],
  ['of a pie stays', { type: 'pie', hideAndShowBehavior: 'withoutRescale' }, false],
  ['goes where the axes stay', { hideAndShowBehavior: 'withoutRescale' }, true],
])('the last series %s', (_, chart, isHidden) => {
  const { setVisibility } = KroChartEventUtils
  const impl = chartOf({ chart }, twoSeries)
  expect(setVisibility(impl, '1', 'hidden')).toBe(true)
  expect(setVisibility(impl, '2', 'hidden')).toBe(isHidden)
  expect(KroChartStyleUtils.isSeriesRendered(impl, 1)).toBe(!isHidden)
  expect(setVisibility(impl, '1', 'visible')).toBe(true)
})

test('other categories hide data items of scatter and bubble charts, unless none would be left', () => {
  const item = (...categories: string[]): DataItem => ({ x: 1, y: 1, categories })
  const data: ChartData = {
    series: [{ data: [item('new'), item('new', 'large')] }],
    legend: { sections: [{ items: [{ id: 'large' }, { id: 'new' }] }] },
  }
  const hide = (type: Chart['type'], category: string) => {
    const chart = chartOf({ chart: { type, hideAndShowBehavior: 'withRescale' } }, data)
    const changed = KroChartEventUtils.setVisibility(chart, category, 'hidden')
    const drawn = [0, 1].map(group => KroChartStyleUtils.isDataItemRendered(chart, 0, group))
    const marked = chart.getData().legend!.sections![0]!.items!.map(({ visibility }) => visibility)
    return [changed, drawn, marked]
  }
  expect(hide('scatter', 'large')).toEqual([true, [true, false], ['hidden', undefined]])
  expect(hide('scatter', 'new')).toEqual([false, [true, true], [undefined, undefined]])
  expect(hide('bar', 'large')).toEqual([false, [true, true], [undefined, undefined]])

  const chart = chartOf({ chart: { type: 'scatter' } }, data)
  KroChartEventUtils.setVisibility(chart, 'large', 'hidden')
  KroChartEventUtils.setVisibility(chart, 'large', 'visible')
  expect(KroChartStyleUtils.isDataItemRendered(chart, 0, 1)).toBe(true)
})
