import { afterEach, expect, test, vi } from 'vitest'
import type { KroShape, KroSolidFill, KroText } from '#toolkit'
import { testContext } from '../display/test-back-end.ts'
import { type GaugeData, type GaugeUserOptions, KroGaugeRenderer, KroLedGauge } from './index.ts'

afterEach(() => vi.unstubAllGlobals())

/** Every character is 10 wide and 12 high. */
function ledGauge(data: GaugeData, options: GaugeUserOptions = {}): KroLedGauge {
  const { context } = testContext()
  const gauge = KroLedGauge.newInstance(context, null, null, options)
  context.getStage().addChild(gauge)
  gauge.render(data, 100, 60)
  return gauge
}

const shapesOf = (gauge: KroLedGauge) => gauge._container!._getChildren() as KroShape[]
const colorOf = (gauge: KroLedGauge) => (shapesOf(gauge)[0]!.getFill() as any).getColor()

const open = [{ maxValue: 30 }, { maxValue: 70 }, {}]
const falling = [
  { maxValue: 100, color: '#000001' },
  { maxValue: 70, color: '#000002' },
  { maxValue: 30, color: '#000003' },
]
const four = [...open.slice(0, 2), { maxValue: 90 }, {}]
test.each([
  [30, open, 'rgb(214,40,0)'],
  [50, open, 'rgb(255,207,33)'],
  [90, open, 'rgb(132,174,49)'],
  [95, four, 'rgb(0,128,0)'],
  [-5, [{ maxValue: null as any }, { maxValue: 30, color: '#0000FF' }], 'rgb(0,0,255)'],
  [30, falling, 'rgb(0,0,3)'],
  [31, falling, 'rgb(0,0,2)'],
  [101, falling, 'rgb(0,0,1)'],
  [5, [], 'rgb(0,128,0)'],
  [5, undefined, 'rgb(0,128,0)'],
])('%d within %j is %s', (value, thresholds, color) => {
  expect(colorOf(ledGauge({ value, thresholds }, { color: '#008000' }))).toBe(color)
})

test.each([
  [0, 100, 65.4, {}, '65'],
  [0, 50, 12.34, {}, '12.3'],
  [0, 50, 12, {}, '12.0'],
  [0, 99, 50, {}, '50.0'],
  [0.25, 100, 50, {}, '50.0'],
  [97, 105, 98.6, {}, '98.60'],
  [-50, 50, 12.34, {}, '12'],
  [0, 5000, 2500, { scaling: 'auto' }, '2.500K'],
  [0, 9e9, 3e9, { scaling: 'auto' }, '3.000B'],
  [0, 5000, 2500.5, { scaling: null }, '2500.5'],
  [0, 100, 65.4, { converter: { getAsString: () => 'never' } }, '65'],
  [
    0,
    100,
    65.4,
    { converter: { getAsString: (value: unknown) => `${value} °C`, getAsObject: Number } },
    '65.4 °C',
  ],
  [undefined, undefined, 65.4, {}, '65'],
] as const)('from %s to %s, %d with %j reads %s', (minValue, maxValue, value, labelFormat, text) => {
  const gauge = ledGauge({ value, minValue, maxValue }, { labelFormat })
  expect(KroGaugeRenderer.labelOf(value, gauge)).toBe(text)
})

test.each([
  [null, 300, 'Aucune donnée', undefined],
  [undefined, 300, 'Aucune donnée', undefined],
  [Number.NaN, 100, 'Aucune...', 'Aucune donnée'],
])('the value %s on %d pixels shows %s, with the tooltip %s', (value, width, words, tip) => {
  vi.stubGlobal('KroChartBundle_RB', { 'KroChartBundle.EMPTY_TEXT': 'Aucune donnée' })
  const gauge = ledGauge({ value })
  gauge.render(undefined, width, 60)
  const texts = gauge._container!._getChildren() as KroText[]
  expect(texts.map(text => text.getTextString())).toEqual([words])
  expect(gauge.__getEventManager().GetLogicalObject(texts[0])?.getTooltip?.()).toBe(tip)
})

test.each([
  ['#003366', 'rgb(255,255,255)'],
  ['rgba(0,51,102,0.2)', 'rgb(47,79,79)'],
  ['#FFCC00', 'rgb(47,79,79)'],
])('the value on a lamp of the colour %s is written in %s', (color, letters) => {
  const options = { color, labelDisplay: 'on', labelStyle: 'color:#2F4F4F' } as const
  const label = shapesOf(ledGauge({ value: 50 }, options)).at(-1) as KroText
  expect((label.getFill() as KroSolidFill).getColor()).toBe(letters)
})
