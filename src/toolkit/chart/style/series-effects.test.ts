import { expect, test } from 'vitest'
import { KroGradientFill, KroLinearGradientFill, type KroSolidFill } from '#toolkit'
import type { ChartOptions } from '../options/chart-options.ts'
import { chartOf } from '../test-support.ts'
import { KroChartSeriesEffectUtils as effects } from './series-effects.ts'

const chartWith = (chart: Partial<ChartOptions['chart']>, seriesEffect: 'gradient' | 'color' = 'gradient') =>
  chartOf(
    { chart, styleDefaults: { seriesEffect } },
    { series: [{ data: [1, { y: 1, markerShape: 'human' }] }] },
  )

const look = (fill: object) =>
  fill instanceof KroGradientFill
    ? [fill instanceof KroLinearGradientFill ? fill.getAngle() : 'radial', ...fill.getColors()!]
    : (fill as KroSolidFill).getColor()

test('bars, areas and bubbles are shaded from their colour', () => {
  const bar = [
    'rgba(38,81,124,1)',
    'rgba(114,142,170,1)',
    'rgba(63,102,140,1)',
    '#003366',
    'rgba(38,81,124,1)',
  ]
  const area = ['rgba(127,153,178,1)', '#003366', 'rgba(0,35,71,1)']
  const spark = ['rgba(0,25,51,1)', '#003366', 'rgba(127,153,178,1)']
  const bubble = ['rgba(38,81,124,1)', '#003366', 'rgba(0,45,91,1)', 'rgba(0,40,81,1)']
  const human = ['rgba(51,91,132,1)', 'rgba(25,71,117,1)', '#003366', 'rgba(0,40,81,1)']
  expect(look(effects.getBarFill(chartWith({}), 0, 0, false))).toEqual([0, ...bar, 'rgba(0,45,91,1)'])
  expect(look(effects.getBarFill(chartWith({}), 0, 0, true))).toEqual([270, ...bar, 'rgba(0,45,91,1)'])
  expect(look(effects.getAreaFill(chartWith({ type: 'area' }), 0))).toEqual([270, ...area])
  expect(look(effects.getAreaFill(chartWith({ type: 'area', __spark: true }), 0))).toEqual([270, ...spark])
  expect(look(effects.getMarkerFill(chartWith({ type: 'bubble' }), 0, 0))).toEqual(['radial', ...bubble])
  expect(look(effects.getMarkerFill(chartWith({ type: 'bubble' }), 0, 1))).toEqual([315, ...human])
})

test('other markers are flat, and so is everything without the effect', () => {
  const flat = 'rgb(0,51,102)'
  expect(look(effects.getMarkerFill(chartWith({ type: 'scatter' }), 0, 0))).toBe(flat)
  expect(look(effects.getBarFill(chartWith({}, 'color'), 0, 0, false))).toBe(flat)
  expect(look(effects.getAreaFill(chartWith({}, 'color'), 0))).toBe(flat)
  expect(look(effects.getMarkerFill(chartWith({ type: 'bubble' }, 'color'), 0, 0))).toBe(flat)
})
