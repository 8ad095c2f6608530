import { afterEach, expect, test, vi } from 'vitest'
import { KroChart, type KroChartImpl } from '#chart'
import '#legend'
import { KroAgent, KroTouchManager } from '#toolkit'
import { finger, mouse } from '../../page/gestures/test-support.ts'
import { clearPage, testDrawing } from '../svg/test-drawing.ts'
import type { ChartData } from './data/chart-data.ts'
import type { ChartOptions, Partially } from './options/chart-options.ts'

afterEach(() => {
  vi.restoreAllMocks()
  clearPage()
})

/** Keeps a busy machine from turning taps into holds. */
const withoutHolds = () => vi.spyOn(KroTouchManager.prototype, 'startTouchHold').mockReturnValue()

/** Renders a chart. `heard` collects the events that its host receives: the type, and the ids, command or category. */
function testChart(options: Partially<ChartOptions>, data: ChartData) {
  const drawing = testDrawing()
  Object.assign(drawing.host.style, { width: '380px', height: '300px' })
  const heard: [string, ...unknown[]][] = []
  const host = {
    hear(event: any) {
      const ids = event.getSelection?.().map((item: any) => item.getId?.() ?? item)
      heard.push([event.getType(), ids ?? event.getCommandId?.() ?? event.getCategory()])
    },
  }
  const chart = KroChart.newInstance(drawing.context, host.hear, host, options) as KroChartImpl
  drawing.stage.addChild(chart)
  chart.render(data, 380, 300)
  return { ...drawing, chart, heard }
}

/** Returns the element that currently shows a data item. */
function shapeOf(chart: KroChartImpl, series: number, group: number): Element {
  const peer = chart
    .getObjects()
    .find(({ _seriesIndex, _groupIndex }) => _seriesIndex === series && _groupIndex === group)
  return (peer!.getDisplayables()[0]!.getImpl() as any).getElem()
}

const tip = () => document.querySelector<HTMLElement>('[id^=_kroTooltip]')!
const tipText = () => tip().firstElementChild?.innerHTML
const click = (shape: Element, ctrlKey = false) =>
  shape.dispatchEvent(new MouseEvent('click', { bubbles: true, ctrlKey }))
const selected = (chart: KroChartImpl) =>
  chart.getObjects().flatMap(peer => (peer.isSelected() ? [peer.getDataItemId()] : []))
const rows = (...ids: string[]): ChartData => ({
  groups: ids,
  series: [{ name: 'Sales', data: ids.map(id => ({ id, y: 5, action: id === 'r1' ? 'open' : undefined })) }],
})

test('hovering over a data item shows its tooltip until the next render', async () => {
  const data = { groups: ['Q1'], series: [{ name: 'Sales', data: [7.891] }] }
  // Selectable shapes move to the front when hovered, which takes them from under the pointer for a moment.
  const { chart } = testChart({ chart: { dataSelection: 'single' } }, data)
  await mouse.move(shapeOf(chart, 0, 0))
  await expect.poll(() => tipText()).toBe('Series: Sales<br>Group: Q1<br>Value: 7.89')
  chart.render(data)
  expect(tip().style.visibility).toBe('hidden')
})

test('a click fires the action, then selects; items stay selected while the data contain them', async () => {
  const { chart, heard } = testChart({ chart: { dataSelection: 'multiple' } }, rows('r1', 'r2'))
  await mouse.move(shapeOf(chart, 0, 0))
  await mouse.click(shapeOf(chart, 0, 0))
  await expect
    .poll(() => heard)
    .toEqual([
      ['kroAct', 'open'],
      ['selection', ['r1']],
    ])
  click(shapeOf(chart, 0, 1), true)
  expect(heard.at(-1)).toEqual(['selection', ['r1', 'r2']])

  chart.render(undefined, 300, 380)
  expect(selected(chart)).toEqual(['r1', 'r2'])
  chart.render(rows('r0', 'r2'))
  expect(selected(chart)).toEqual(['r2'])
  click(shapeOf(chart, 0, 0), true)
  expect(heard.at(-1)).toEqual(['selection', ['r2', 'r0']])
})

test('selection can be turned on by changing the options', () => {
  const { chart, heard } = testChart({}, rows('r2', 'r3'))
  click(shapeOf(chart, 0, 0))
  expect(heard).toEqual([])
  chart.setOptions({ chart: { dataSelection: 'single' } })
  chart.render()
  click(shapeOf(chart, 0, 0))
  expect(heard).toEqual([['selection', ['r2']]])
})

test('the selection given with new data is applied once', () => {
  const { chart } = testChart({ chart: { dataSelection: 'single' } }, rows('r1', 'r2'))
  chart.render({ ...rows('r1', 'r2', 'r3'), selection: [{ id: 'r3' }] })
  expect(selected(chart)).toEqual(['r3'])
  click(shapeOf(chart, 0, 0))
  chart.render()
  expect(selected(chart)).toEqual(['r1'])
  chart.render({ ...rows('r1'), selection: [] })
  expect(selected(chart)).toEqual([])
})

test('hovering over a series dims the others and notifies the host once', async () => {
  const series = ['A', 'B', 'C'].map(name => ({ name, data: [5, 5] }))
  const { chart, heard } = testChart(
    { chart: { rolloverBehavior: 'dim', dataSelection: 'single' } },
    { series },
  )
  const alphas = () => chart.getObjects().map(peer => peer.getDisplayables()[0]!.getAlpha())
  await mouse.move(shapeOf(chart, 1, 0))
  await expect.poll(alphas).toEqual([0.35, 0.35, 1, 1, 0.35, 0.35])
  await mouse.move({ x: 200, y: 295 })
  await expect.poll(alphas).toEqual([1, 1, 1, 1, 1, 1])
  expect(heard).toEqual([
    ['categoryRollOver', 'B'],
    ['categoryRollOut', 'B'],
  ])

  chart.render({
    series: series.map(one => ({ ...one, visibility: one.name === 'B' ? 'hidden' : 'visible' })),
  })
  await mouse.move(legendText('B'))
  await expect.poll(() => heard.length).toBe(3)
  expect(alphas()).toEqual([1, 1, 1, 1])
})

const hideable = { chart: { hideAndShowBehavior: 'withRescale', dataSelection: 'single' } } as const
const twoSeries: ChartData = {
  groups: ['Q1', 'Q2'],
  series: [
    { name: 'S1', data: [40, 100] },
    { name: 'S2', data: [4, 10] },
  ],
}
const legendText = (name: string) =>
  [...document.querySelectorAll('text')].find(text => text.textContent === name)!
const drawnSeries = (chart: KroChartImpl) => new Set(chart.getObjects().map(peer => peer.getSeries()))
const highest = (chart: KroChartImpl) => chart.yAxis!.getValueAt(0)

test('a tap on the legend keeps the selection, even if new data arrive during the tap', async () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  const { chart } = testChart({ chart: { dataSelection: 'single' } }, rows('r1', 'r2'))
  await finger.tap(shapeOf(chart, 0, 0))
  await finger.press(legendText('Sales'))
  chart.render(rows('r1', 'r2'))
  await finger.lift()
  expect(selected(chart)).toEqual(['r1'])
})

test.each(['none', 'alphaFade'])(
  'a tap on the legend hides a series, even if new data arrive during the tap (animation: %s)',
  async animationOnDataChange => {
    withoutHolds()
    const options = { chart: { ...hideable.chart, animationOnDataChange } }
    const { chart } = testChart(options, twoSeries)
    await finger.press(legendText('S1'))
    chart.render(twoSeries)
    await finger.lift()
    await expect.poll(() => [...drawnSeries(chart)]).toEqual(['S2'])
  },
)

test('a tap on a data item counts when new data fade in during it', async () => {
  withoutHolds()
  const options = { dataSelection: 'single', animationOnDataChange: 'alphaFade' } as const
  const { chart } = testChart({ chart: options }, rows('r1', 'r2'))
  await finger.press(shapeOf(chart, 0, 0))
  chart.render(rows('r2', 'r1'))
  await finger.lift()
  await expect.poll(() => selected(chart)).toEqual(['r1'])
})

test.each(['none', 'alphaFade'])(
  'a click counts when new data arrive before the release (animation: %s)',
  async animationOnDataChange => {
    const options = { chart: { dataSelection: 'single', animationOnDataChange } } as const
    const { chart } = testChart(options, rows('r1', 'r2'))
    for (const [find, expected] of [
      [() => shapeOf(chart, 0, 0), 'r1'],
      [() => legendText('Sales'), 'r1'],
      [() => shapeOf(chart, 0, 0), 'r2'],
    ] as const) {
      const { x, y, width, height } = find().getBoundingClientRect()
      const place = { x: x + width / 2, y: y + height / 2 }
      await mouse.move({ x: 1, y: 1 })
      await mouse.move(place)
      await mouse.press(place)
      chart.render(rows('r2', 'r1'))
      await mouse.lift(place)
      expect(selected(chart)).toEqual([expected])
    }
  },
)

test('the legend hides and shows series, but not the last one, and the host gets no events', () => {
  const before = structuredClone(twoSeries)
  const { chart, heard } = testChart(hideable, twoSeries)
  expect(highest(chart)).toBe(120)
  click(legendText('S1'))
  expect([...drawnSeries(chart)]).toEqual(['S2'])
  expect(highest(chart)).toBe(12)
  click(legendText('S2'))
  expect([...drawnSeries(chart)]).toEqual(['S2'])
  click(legendText('S1'))
  expect([...drawnSeries(chart)]).toEqual(['S1', 'S2'])
  click(legendText('S1'))
  chart.render(twoSeries)
  expect([...drawnSeries(chart)]).toEqual(['S1', 'S2'])
  expect(heard).toEqual([])
  expect(twoSeries).toEqual(before)
})

test('a tap that hides a series leaves the selection alone', async () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  const { chart, heard } = testChart(hideable, twoSeries)
  await finger.tap(shapeOf(chart, 1, 1))
  await expect.poll(() => heard.length).toBe(1)
  await finger.tap(legendText('S1'))
  await expect.poll(() => [...drawnSeries(chart)]).toEqual(['S2'])
  expect(chart.getObjects().map(peer => peer.isSelected())).toEqual([false, true])
  expect(heard.length).toBe(1)
})

test.each(['bar', 'pie'] as const)(
  'an item of a %s chart is selected again when its series is shown again, unless the selection changed meanwhile',
  type => {
    const data = { series: ['r1', 'r2', 'r3'].map(id => ({ id, name: id, data: [{ id, y: 5 }] })) }
    const options = { ...hideable.chart, type, dataSelection: 'multiple' } as const
    const { chart } = testChart({ chart: options, legend: { position: 'end' } }, data)
    const items = () => chart.pieChart?.__getSlices() ?? chart.getObjects()
    const tapItem = (id: string) => {
      const [shape] = items()
        .find(item => item.getCategories()[0] === id)!
        .getDisplayables()
      click((shape!.getImpl() as any).getElem(), true)
    }
    const selectedItems = () => items().map(item => item.isSelected())
    tapItem('r1')
    click(legendText('r1'))
    click(legendText('r1'))
    expect(selectedItems()).toEqual([true, false, false])
    click(legendText('r1'))
    tapItem('r2')
    click(legendText('r1'))
    expect(selectedItems()).toEqual([false, true, false])
  },
)

// On a busy machine, a tap can last as long as a press that shows a tip.
test.each(['line', 'area', 'scatter', 'bubble'] as const)(
  'a tap near a point selects that point in a chart of type %s',
  { retry: 3 },
  async type => {
    vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
    const data = [5, 8, 3].map((y, x) => ({ id: `r${x}`, x, y }))
    const { chart, heard } = testChart({ chart: { type, dataSelection: 'single' } }, { series: [{ data }] })
    const { x, y, width, height } = shapeOf(chart, 0, 1).getBoundingClientRect()
    for (const [across, down] of [
      [0, 0],
      [12, 0],
      [-12, -8],
      [0, 14],
    ] as const) {
      heard.length = 0
      await finger.tap({ x: x + width / 2 + across, y: y + height / 2 + down })
      await expect.poll(() => heard).toEqual([['selection', ['r1']]])
      await finger.tap({ x: 5, y: 295 })
      await expect.poll(() => heard.length).toBe(2)
    }
  },
)

test('a series keeps the focus across renders, until a click outside plot and legend or until it is removed', () => {
  const { chart, root } = testChart({ chart: { type: 'line', dataCursor: 'on' } }, twoSeries)
  const alphas = () =>
    [...chart.getObjects(), ...chart.legend!.__getObjects()].map(obj => [
      String(obj.getCategories()[0]),
      obj.getDisplayables()[0]!.getAlpha(),
    ])
  const dimmed = () => new Set(alphas().flatMap(([series, alpha]) => (alpha === 0.35 ? [series] : [])))
  const clickAt = (x: number, y: number) => {
    const target = document.elementFromPoint(x, y)!
    target.dispatchEvent(new MouseEvent('click', { bubbles: true, clientX: x, clientY: y }))
  }
  click(shapeOf(chart, 1, 0))
  expect([...dimmed()]).toEqual(['S1'])
  chart.render(twoSeries, 350, 300)
  expect([...dimmed()]).toEqual(['S1'])
  const plot = (chart._drawing!.plot!.background!.getImpl() as any).getElem().getBoundingClientRect()
  clickAt(plot.x + 40, plot.y + 40)
  expect([...dimmed()]).toEqual(['S1'])
  clickAt(root.getBoundingClientRect().x + 3, 3)
  expect([...dimmed()]).toEqual([])

  click(shapeOf(chart, 1, 0))
  chart.render({ series: [twoSeries.series![0]!, { name: 'S3', data: [7, 8] }] })
  expect([...dimmed()]).toEqual([])
})

test.each([
  ['data cursor', { dataCursor: 'off' }, {}],
  ['legend', {}, { position: 'none' }],
] as const)(
  'a series loses the focus with the %s, so that hovering dims again',
  async (_, change, legend) => {
    const options = { type: 'line', dataCursor: 'on', rolloverBehavior: 'dim' } as const
    const { chart } = testChart({ chart: options }, twoSeries)
    click(shapeOf(chart, 1, 0))
    chart.setOptions({ chart: { ...options, ...change }, legend })
    chart.render()
    await mouse.move(shapeOf(chart, 0, 0))
    await expect.poll(() => chart.getObjects().at(-1)!.getDisplayables()[0]!.getAlpha()).toBe(0.35)
  },
)

test('the data cursor stays when new data arrive, and shows the new value', async () => {
  const data = (...values: number[]) => ({ groups: ['Q1', 'Q2'], series: [{ name: 'Sales', data: values }] })
  const { chart, root } = testChart({ chart: { type: 'line', dataCursor: 'on' } }, data(5, 7))
  const cursor = () => {
    const texts = Array.from(root.querySelectorAll('[id=dc] text'))
    return texts
      .filter(text => text.checkVisibility({ visibilityProperty: true }))
      .map(text => text.textContent)
  }
  await mouse.move(shapeOf(chart, 0, 1))
  await expect.poll(cursor).toEqual(['Series: Sales', 'Group: Q2', 'Value: 7'])
  chart.render(data(5, 8))
  expect(cursor()).toEqual(['Series: Sales', 'Group: Q2', 'Value: 8'])
  await mouse.move({ x: 5, y: 5 })
  await expect.poll(cursor).toEqual([])
  chart.render(data(5, 9))
  expect(cursor()).toEqual([])
})

test('a transition shows both drawings until it ends', async () => {
  const { chart } = testChart(
    { chart: { animationOnDataChange: 'alphaFade' }, styleDefaults: { animationDuration: 200 } },
    rows('r1'),
  )
  const first = chart._drawing!.container
  chart.render(rows('r2'))
  expect(chart.getNumChildren()).toBe(2)
  chart.render(rows('r3'))
  expect(chart.getNumChildren()).toBe(2)
  expect(first.getParent()).toBeUndefined()
  await expect.poll(() => chart.getNumChildren()).toBe(1)
})

test('a destroyed chart stays fully drawn until it is discarded, and ignores clicks', () => {
  const options = { chart: { animationOnDisplay: 'auto', dataSelection: 'single' } } as const
  const whole = testChart({ chart: { dataSelection: 'single' } }, twoSeries)
  const pointsOf = (chart: KroChartImpl) => shapeOf(chart, 0, 1).getAttribute('points')
  const { chart, heard, root } = testChart(options, twoSeries)
  expect(pointsOf(chart)).not.toBe(pointsOf(whole.chart))
  chart.destroy()
  expect(pointsOf(chart)).toBe(pointsOf(whole.chart))
  expect(shapeOf(chart, 0, 1).getAttribute('fill')).toMatch('url')
  click(shapeOf(chart, 0, 1))
  expect(heard).toEqual([])
  chart.discard()
  expect(root.querySelector('defs')!.innerHTML).toBe('')
})

test('a hidden chart is drawn when it becomes visible, with its latest data', async () => {
  const drawing = testDrawing()
  drawing.host.hidden = true
  const chart = KroChart.newInstance(drawing.context) as KroChartImpl
  drawing.stage.addChild(chart)
  chart.render(rows('r1'), 380, 300)
  chart.render(rows('r1', 'r2'))
  expect(chart.getNumChildren()).toBe(0)
  drawing.host.hidden = false
  await expect.poll(() => chart.getObjects().length).toBe(2)
})

test('rendering again leaves no elements of the old drawing behind', () => {
  const data = { title: 'Sales', ...rows('r1', 'r2') }
  const { chart, root } = testChart(
    { chart: { dataSelection: 'multiple' } },
    { ...data, selection: [{ id: 'r1' }] },
  )
  const count = root.querySelectorAll('*').length
  for (let i = 0; i < 3; i++) chart.render(i % 2 ? rows('r1') : data, 380, 300)
  expect(root.querySelectorAll('*').length).toBe(count)
})

test('in right-to-left pages, negative numbers are formatted like others, with the minus before the digits', () => {
  document.documentElement.dir = 'rtl'
  const converter = {
    getAsString: (value: number) =>
      new Intl.NumberFormat('ar-AE', { style: 'currency', currency: 'EUR' }).format(value),
    getAsObject: Number,
  }
  const options = { yAxis: { tickLabel: { converter } } } as Partially<ChartOptions>
  const { root } = testChart(options, { groups: ['Q1', 'Q2'], series: [{ name: 'Sales', data: [-4, 6] }] })
  const ticks = [...root.querySelectorAll('text')].filter(({ textContent }) => textContent!.includes('€'))
  const readFromLeft = (tick: SVGTextElement) =>
    Array.from(tick.textContent!, (letter, i) => ({ letter, x: tick.getStartPositionOfChar(i).x }))
      .filter(({ letter }) => /[-€\d]/.test(letter))
      .sort((a, b) => a.x - b.x)
      .map(({ letter }) => letter)
      .join('')
      .replace(/\d+/, '0')
  document.documentElement.dir = ''
  expect(new Set(ticks.map(readFromLeft))).toEqual(new Set(['€0', '€-0']))
})
