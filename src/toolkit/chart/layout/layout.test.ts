import { expect, test } from 'vitest'
import { KroText } from '#toolkit'
import '#legend'
import type { KroChartImpl } from '../chart.ts'
import { drawnChart } from '../test-support.ts'
import { KroChartTooltipUtils } from '../text/tooltip-utils.ts'
import { getLegendData } from './legend-data.ts'

const series = [
  { name: 'North', data: [1, 2] },
  { name: 'South', data: [3, 4] },
]

/** Returns the chart's own texts with their positions. Every character is 10 by 12. */
function textsOf(chart: KroChartImpl): [string, number, number][] {
  const texts = chart._drawing!.container._getChildren()!.filter(child => child instanceof KroText)
  return texts.map(text => [text.getTextString(), text.getX(), text.getY()])
}

const plotPlace = (chart: KroChartImpl) => [
  chart.getPlotArea()!.getTranslateX(),
  chart.getPlotArea()!.getTranslateY(),
  chart._drawing!.plot!.background!.getWidth(),
  chart._drawing!.plot!.background!.getHeight(),
]

test.each([
  [
    'on one line',
    { title: 'Title', subtitle: 'and more' },
    [
      ['Title', 10, 8],
      ['and more', 74, 8],
    ],
    30,
  ],
  [
    'on two lines, the second cut',
    { title: 'A title that fills its line', subtitle: 'a subtitle that is longer than the whole chart' },
    [
      ['A title that fills its line', 10, 8],
      [expect.stringMatching(/\.\.\.$/), 10, 20],
    ],
    42,
  ],
  ['without a title no subtitle', { subtitle: 'and more' }, [], 8],
])('titles: %s', (_, titles, texts, top) => {
  const chart = drawnChart({}, { ...titles, series })
  expect(textsOf(chart)).toEqual(texts)
  expect(chart.getPlotArea()!.getTranslateY()).toBe(top)
})

test('a footnote and a separator reduce the plot area', () => {
  const chart = drawnChart(
    { titleSeparator: { rendered: true }, footnote: { hAlign: 'right' } },
    { title: 'Title', footnote: 'Note', series },
  )
  expect(textsOf(chart)).toEqual([
    ['Title', 10, 8],
    ['Note', 350, 280],
  ])
  expect(plotPlace(chart).slice(1)).toEqual([38, 358, 235])
})

test('a chart without data shows a text that says so', () => {
  expect(textsOf(drawnChart({}, { title: 'Title', series: [{ data: [] }] }))).toEqual([
    ['No data to display', 200, 150],
  ])
})

test.each(['line', 'horizontalBar'] as const)(
  'long labels at the ends of a %s chart stay within it',
  type => {
    const tickLabel = { converter: { getAsString: () => 'A long name', getAsObject() {} }, rendered: true }
    const groups = ['A long name', 'A long name']
    const chart = drawnChart(
      { chart: { type }, xAxis: { tickLabel }, yAxis: { tickLabel } },
      { groups, series },
    )
    const axis = (type === 'line' ? chart.xAxis : chart.yAxis)!
    const middles = axis._getChildren()!.map(text => axis.getTranslateX() + (text as KroText).getX())
    expect(middles.length).toBeGreaterThan(1)
    expect(Math.min(...middles)).toBeGreaterThanOrEqual(55)
    expect(Math.max(...middles)).toBeLessThanOrEqual(400 - 55)
  },
)

test('the legend goes to the side where legible names take the least room', () => {
  const legendIn = (options: object, names: string[]) => {
    const chart = drawnChart(
      { legend: { position: 'auto', ...options } },
      { series: names.map(name => ({ name, data: [1] })) },
    )
    return chart.legend!.getTranslateY() > 200 ? 'bottom' : 'end'
  }
  expect(legendIn({}, ['One', 'Two'])).toBe('end')
  expect(legendIn({}, ['A', 'A much longer name'])).toBe('bottom')
  expect(legendIn({ scrolling: 'asNeeded' }, ['A', 'A much longer name'])).toBe('end')
})

test.each([
  ['bar', ['red', 'red'], 'red'],
  ['bar', ['red', 'lime'], 'blue'],
  ['line', ['red', 'red'], 'blue'],
] as const)('a %s series whose items are %j is %s in the legend', (type, colors, expected) => {
  const series = [{ name: 'North', color: 'blue', data: colors.map(color => ({ y: 1, color })) }]
  const { sections } = getLegendData(drawnChart({ chart: { type } }, { groups: ['A', 'B'], series }))
  expect(sections[0]!.items![0]).toMatchObject({ color: expected })
})

test('the legend lists the series, then the sections in the data, then reference objects', () => {
  const data = {
    series: [...series, { name: 'Hidden', data: [1], displayInLegend: 'off' as const }],
    legend: {
      sections: [{ title: 'More', items: [{ id: 'm' }] }, { title: 'Without items' }],
      referenceObjectTitle: 'Limits',
    },
    yAxis: {
      referenceObjects: [
        { color: 'red', text: 'Limit', displayInLegend: 'on' as const },
        { color: 'red', text: 'None' },
      ],
    },
  }
  const textsIn = (stack: 'on' | 'off') =>
    getLegendData(drawnChart({ chart: { stack } }, data)).sections.map(({ title, items }) => [
      title,
      items!.map(item => (item as { text?: string }).text),
    ])
  expect(textsIn('off')).toEqual([
    [undefined, ['North', 'South']],
    ['More', [undefined]],
    ['Limits', ['Limit']],
  ])
  // The order of the stack, from top to bottom.
  expect(textsIn('on')[0]).toEqual([undefined, ['South', 'North']])
})

test('names that would be cut beyond recognition scroll, unless the page forbids it', () => {
  const many = Array.from({ length: 40 }, (_, index) => ({ name: `Series ${index}`, data: [1] }))
  const legendOf = (options: object) => drawnChart({ legend: options }, { series: many }).legend!
  const scrolling = legendOf({ position: 'auto' })
  expect(scrolling._scrollableSections).toHaveLength(1)
  const texts = scrolling.__getObjects().map(item => (item.getDisplayables()[1] as KroText).getTextString())
  expect(texts).toEqual(many.map(({ name }) => name))
  expect(legendOf({ position: 'auto', scrolling: 'off' })._scrollableSections).toEqual([])
})

test('a chart has no legend if there is nothing to explain', () => {
  const series = [{ name: 'North', displayInLegend: 'off' as const, data: [5, 7] }, { data: [3, 4] }]
  const legendOf = (title?: string) =>
    drawnChart({ legend: { position: 'auto' } }, { series, legend: { title } }).legend
  expect([!!legendOf(), !!legendOf('Regions')]).toEqual([false, true])
})

test('a legend stays scrolled when the chart is rendered again', () => {
  const many = Array.from({ length: 40 }, (_, index) => ({ name: `S${index}`, data: [1] }))
  const chart = drawnChart({ legend: { position: 'end', scrolling: 'asNeeded' } }, { series: many })
  chart.legend!._scrollableSections[0]!.scrollFromTop(100)
  chart.render()
  expect(chart.legend!._scrollableSections[0]!.getScrollOffset()).toBe(100)
})

test('a tooltip shows the time of an item in the unit by which the times differ', () => {
  const tipOf = (...times: Date[]) => {
    const data = times.map(time => ({ x: time.getTime(), y: 1 }))
    const chart = drawnChart({ chart: { type: 'line' } }, { timeAxisType: 'enabled', series: [{ data }] })
    return KroChartTooltipUtils.getDatatip(null, chart, 0, 0)
  }
  const days = Array.from({ length: 60 }, (_, i) => new Date(2026, 1, 1 + i))
  expect(tipOf(...days)).toBe('Group: 01 Feb\nValue: 1')
  expect(tipOf(new Date(2026, 1), new Date(2026, 2))).toBe('Group: Feb 2026\nValue: 1')
  expect(tipOf(new Date(2026, 1, 1, 20), new Date(2026, 1, 2, 6))).toBe('Group: 01 Feb 20:00:00\nValue: 1')
  expect(tipOf(new Date(2026, 1, 1))).toBe('Group: 01 Feb\nValue: 1')
})

test('the second value axis has as many round steps as the first, with room for their labels', () => {
  const labels = { yAxis: { tickLabel: { rendered: true } }, y2Axis: { tickLabel: { rendered: true } } }
  const chart = drawnChart(labels, { series: [{ data: [500] }, { data: [0.4], assignedToY2: true }] })
  const texts = chart.y2Axis!._getChildren()!.map(text => (text as KroText).getTextString())
  expect(texts).toEqual(['0.00', '0.08', '0.16', '0.24', '0.32', '0.40', '0.48'])
})
