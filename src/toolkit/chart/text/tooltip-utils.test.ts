import { afterEach, expect, test, vi } from 'vitest'
import german from '../../resource/KroChartBundle_de.json' with { type: 'json' }
import type { ChartData, ReferenceObject } from '../data/chart-data.ts'
import type { ChartOptions, Partially } from '../options/chart-options.ts'
import { chartOf, drawnChart } from '../test-support.ts'
import { KroChartTooltipUtils } from './tooltip-utils.ts'

const tip = (options: Partially<ChartOptions>, data: ChartData, series = 0, group = 0) =>
  KroChartTooltipUtils.getDatatip(null, chartOf(options, data), series, group)
const sales = (...data: unknown[]) =>
  ({ groups: ['Q1', 'Q2', 0], series: [{ name: 'Sales', data }] }) as ChartData
const euros = (text: string) => ({
  converter: { getAsString: (value: unknown) => `${text}${value}`, getAsObject() {} },
})
const noNames = { seriesTooltipType: 'none', groupTooltipType: 'none' } as const

afterEach(() => vi.unstubAllGlobals())

test('the tooltip of a data item shows its series, group and value', () => {
  expect(tip({}, sales(7.891))).toBe('Series: Sales\nGroup: Q1\nValue: 7.89')
  expect(tip({}, sales(1, null), 0, 1)).toBe('Series: Sales\nGroup: Q2')
  expect(tip({}, sales(1, 2, 3), 0, 2)).toBe('Series: Sales\nGroup: 0\nValue: 3')
  expect(tip({}, { groups: ['Q1'], series: [{ name: '', data: [5] }] })).toBe('Group: Q1\nValue: 5')
  expect(tip({}, sales({ y: 5, tooltip: 'Five' }))).toBe('Five')
  expect(tip({}, sales(5), 0, -1)).toBeNull()
})

test('names are shown literally, whatever they contain', () => {
  expect(tip({}, { series: [{ name: '<b>{0} $&</b>', data: [5] }] })).toContain('Series: <b>{0} $&</b>\n')
})

test('in a stack, the tooltip shows the value of the item alone', () => {
  const series = [{ data: [5] }, { data: [7] }]
  expect(tip({ chart: { stack: 'on' }, styleDefaults: noNames }, { series }, 1)).toBe('Value: 7')
})

test.each([
  [0.004, '0.004'],
  [-0.0475, '-0.0475'],
  [0.012345, '0.0123'],
  [0.3333, '0.333'],
  [98.765, '98.77'],
  [-1234.5, '-1,234.5'],
  [250, '250'],
  [0, '0'],
])('%d shows as %s', (value, shown) => {
  expect(tip({ styleDefaults: noNames }, sales(value))).toBe(`Value: ${shown}`)
})

test('each axis has its own converter, which gets the unrounded value', () => {
  const styleDefaults = {
    ...noNames,
    y1Format: euros('€'),
    y2Format: euros('$'),
    x1Format: euros('x'),
    zFormat: {},
  }
  const data = { series: [{ data: [1.234] }, { data: [5.678], assignedToY2: true }] }
  expect(tip({ styleDefaults }, data)).toBe('Value: €1.234')
  expect(tip({ styleDefaults }, data, 1)).toBe('Value: $5.678')
  const bubble = { series: [{ data: [{ x: 1.234, y: 2, z: 3.456 }] }] }
  expect(tip({ chart: { type: 'bubble' }, styleDefaults }, bubble)).toBe('X: x1.234\nY: €2\nZ: 3.46')
})

test.each<[ReferenceObject, string]>([
  [{ text: 'Goal', lineValue: 10.456 }, 'Goal\nValue: 10.46'],
  [{ type: 'area', lowValue: 1, highValue: 2 }, 'Low: 1\nHigh: 2'],
  [{ text: 'Goal', tooltip: 'Ours' }, 'Ours'],
])('reference objects', (refObj, expected) => {
  expect(KroChartTooltipUtils.getRefObjTooltip(chartOf({}), refObj)).toBe(expected)
})

test('the tooltip of a reference object on a time axis shows dates', () => {
  const groups = [1, 2, 9].map(day => new Date(2026, 11, day).getTime())
  const chart = drawnChart({}, { timeAxisType: 'enabled', groups, series: [{ data: [1, 2, 3] }] })
  expect(KroChartTooltipUtils.getRefObjTooltip(chart, { lineValue: groups[1]! }, chart.xAxis)).toBe(
    'Value: 02 Dec',
  )
})

test('the texts come from the catalog', () => {
  vi.stubGlobal('KroChartBundle_RB', german)
  expect(tip({}, { series: [{ name: 'Sales', data: [5] }] })).toBe('Reihe: Sales\nGruppe: Gruppe 1\nWert: 5')
})
