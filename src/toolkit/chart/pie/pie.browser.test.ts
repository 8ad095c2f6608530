import { afterEach, expect, test, vi } from 'vitest'
import { KroChart, type KroChartImpl } from '#chart'
import '#legend'
import { KroAgent, KroColorUtils, type KroSolidFill } from '#toolkit'
import { finger, mouse } from '../../../page/gestures/test-support.ts'
import { clearPage, testDrawing } from '../../svg/test-drawing.ts'
import type { ChartData } from '../data/chart-data.ts'
import type { ChartOptions, Partially } from '../options/chart-options.ts'

afterEach(() => {
  vi.restoreAllMocks()
  document.documentElement.dir = ''
  clearPage()
})

type Values = Record<string, number | null>

const dataOf = (values: Values): ChartData => ({
  groups: [''],
  series: Object.entries(values).map(([name, value]) => ({ name, data: [value] })),
})

/** Renders a chart of 300 by 200 pixels in the top left corner of the page. */
function testPie(values: Values, options: Partially<ChartOptions> = {}) {
  const drawing = testDrawing()
  const heard: unknown[] = []
  const hear = (event: any) => heard.push(event.getSelection?.() ?? event.getCategory?.())
  const chart = KroChart.newInstance(drawing.context, hear, undefined, {
    ...options,
    chart: { type: 'pie', ...options.chart },
    legend: { position: 'none' },
    layout: { gapRatio: 0 },
  }) as KroChartImpl
  drawing.stage.addChild(chart)
  chart.render(dataOf(values), 300, 200)
  return { ...drawing, chart, heard }
}

const slicesOf = (chart: KroChartImpl) => chart.pieChart!.__getSlices()
const sliceOf = (chart: KroChartImpl, id: string) => slicesOf(chart).find(slice => slice.getId() === id)!
const elementOf = (chart: KroChartImpl, id: string): Element =>
  (sliceOf(chart, id).getTopShapes()[0]!.getImpl() as any).getElem()

/** Returns the id of the slice that is visible at a point. */
function sliceAt(chart: KroChartImpl, x: number, y: number): unknown {
  const element = document.elementFromPoint(x, y)
  const slice = slicesOf(chart).find(slice =>
    slice.getDisplayables().some(shape => (shape.getImpl() as any).getElem() === element),
  )
  return slice?.getId()
}

test.each([
  ['ltr', ['A', 'B', 'B', 'C']],
  ['rtl', ['C', 'B', 'B', 'A']],
])('slices run from the top in reading direction: %s', (direction, expected) => {
  document.documentElement.dir = direction
  const { chart, root } = testPie({ A: 25, B: 50, C: 25 })
  const corners = [
    [151, 35],
    [151, 165],
    [149, 165],
    [149, 35],
  ]
  expect(corners.map(([x, y]) => sliceAt(chart, x!, y!))).toEqual(expected)
  expect(sliceAt(chart, 151, 33)).toBeUndefined()

  const labels = [...root.querySelectorAll('text')]
  expect(labels.map(label => label.textContent).sort()).toEqual(['25.00%', '25.00%', '50.00%'])
  expect(root.querySelectorAll('line').length).toBe(3)
  for (const label of labels) {
    const { left, right, top, bottom } = label.getBoundingClientRect()
    const nearest = [Math.min(Math.max(150, left), right) - 150, Math.min(Math.max(100, top), bottom) - 100]
    expect(Math.hypot(nearest[0]!, nearest[1]!)).toBeGreaterThan(66)
  }
})

test('the tooltip of a cut label shows its full text, that of the slice its value', () => {
  const name = 'Incomprehensibilities'
  const options = { styleDefaults: { sliceLabel: { textType: 'textAndPercent' } } } as const
  const { chart } = testPie({ [name]: 1, Tea: 1 }, options)
  const slice = sliceOf(chart, name)
  const label = slice.getSliceLabel()!
  expect(label.getTextString()).toMatch(/^Incom.*\.\.\.$/)
  expect(slice.getDatatip(label)).toBe(`${name}, 50.00%`)
  expect(slice.getDatatip(slice.getTopShapes()[0])).toBe(`Series: ${name}\nValue: 1`)
  expect(sliceOf(chart, 'Tea').getDatatip(sliceOf(chart, 'Tea').getSliceLabel())).toMatch('Value')
})

test('holding a finger on a cut label shows its full text', async () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  const name = 'Incomprehensibilities'
  const { chart } = testPie({ [name]: 1, Tea: 1 }, { styleDefaults: { sliceLabel: { textType: 'text' } } })
  await finger.press((sliceOf(chart, name).getSliceLabel()!.getImpl() as any).getElem())
  const tip = () => document.querySelector<HTMLElement>('[id^=_kroTooltip]')
  await expect.poll(() => tip()?.textContent).toBe(name)
  await finger.lift()
})

test('a number is shown in full, shortened or left out', () => {
  const converter = { getAsString: (share: number) => `${(100 * share).toFixed(2)} %`, getAsObject: Number }
  const styleDefaults = { sliceLabel: { converter } }
  const { chart } = testPie({ A: 85, B: 15 }, { styleDefaults })
  const label = () => sliceOf(chart, 'B').getSliceLabel()
  const shown = [300, 120, 80].map(width => {
    chart.render(undefined, width, 200)
    return [label()?.getTextString(), sliceOf(chart, 'B').getDatatip(label())]
  })
  const tip = 'Series: B\nValue: 15'
  expect(shown).toEqual([
    ['15.00\u00a0%', tip],
    ['15\u00a0%', '15.00\u00a0%'],
    [undefined, tip],
  ])
})

test.each(['outside', 'inside'] as const)('numbers %s the slices all have the same format', position => {
  const converter = { getAsString: (value: number) => `€${value.toFixed(2)}`, getAsObject: Number }
  const styleDefaults = { sliceLabel: { position, textType: 'value', converter } } as const
  const { chart } = testPie({ A: 6_000_000, B: 7_234_567, C: 8_469_135, D: 9_703_703 }, { styleDefaults })
  const shown = () => slicesOf(chart).map(slice => slice.getSliceLabel()?.getTextString())
  expect(shown()).toEqual(['€6000000.00', '€7234567.00', '€8469135.00', '€9703703.00'])
  chart.render(undefined, 190, 120)
  expect(shown()).toEqual(['€6.00M', '€7.23M', '€8.47M', '€9.70M'])
})

test('a label inside its slice is readable or left out', () => {
  const options = { styleDefaults: { sliceLabel: { position: 'inside' } } } as const
  const { chart } = testPie({ A: 60, B: 1, C: 39, D: 60, E: 60, F: 9 }, options)
  const shown = slicesOf(chart).map(slice => {
    const label = slice.getSliceLabel()
    const fill = label?.getFill() as KroSolidFill | undefined
    if (!label) return undefined
    const ground = slice.getSliceInfo().getFillColor()!
    return [label.getTextString(), KroColorUtils.getContrast(fill!.getColor(), ground) >= 4.5]
  })
  expect(shown).toEqual([
    ['26.20%', true],
    undefined,
    ['17.03%', true],
    ['26.20%', true],
    ['26.20%', true],
    undefined,
  ])
})

test('labels on patterns, which are mostly white, are dark, and no line of the pattern crosses them', () => {
  const styleDefaults = { seriesEffect: 'pattern', sliceLabel: { position: 'inside' } } as const
  const { chart } = testPie({ A: 60, B: 40 }, { styleDefaults })
  const colors = slicesOf(chart).map(slice => {
    const letters = (slice.getSliceLabel()!.getImpl() as any).getElem() as SVGTextElement
    return ['fill', 'stroke'].map(name => letters.getAttribute(name))
  })
  const readable = ['rgb(51,51,51)', 'rgba(255,255,255,1)']
  expect(colors).toEqual([readable, readable])
})

test.each(['gradient', 'pattern', 'color'] as const)(
  'a slice with a transparent colour is invisible with the effect "%s"',
  seriesEffect => {
    const colors = ['rgba(200,0,0,0)', 'navy']
    const { chart } = testPie({ A: 1, B: 1 }, { styleDefaults: { seriesEffect, threeDEffect: 'on', colors } })
    const shapes = sliceOf(chart, 'A').getTopShapes()
    expect(shapes.map(shape => (shape.getFill() as KroSolidFill).getAlpha())).toEqual([0])
  },
)

test('series without a positive value have no slice', () => {
  const { chart } = testPie({ A: 0, B: -5, C: null, D: 10 })
  expect(slicesOf(chart).map(slice => slice.getId())).toEqual(['D'])
  for (const x of [85, 149, 151, 215]) expect(sliceAt(chart, x, 100)).toBe('D')
})

test.each([
  [{ A: 25, B: 50, C: 25 }],
  [{ A: 5, B: 8, C: 3, D: 7, E: 12, F: 10, G: 4, H: 4 }],
  [{ A: 1, B: 20, C: 1 }],
  [{ A: 20, B: 1, C: 1 }],
  [{ A: 1, B: 1, C: 20 }],
  [{ A: 7 }],
])('the slices of a solid pie cover each other in the right order: %j', values => {
  const options = { styleDefaults: { threeDEffect: 'on', sliceLabel: { position: 'none' } } } as const
  const { chart } = testPie(values, options)
  const pie = chart.pieChart!
  const { x: cx, y: cy } = pie.getCenter()
  for (const slice of slicesOf(chart)) {
    const [start, extent] = [slice.getAngleStart(), slice.getAngleExtent()]
    for (let angle = start + 2; angle < start + extent - 1; angle += 5) {
      const [cos, sin] = [Math.cos((angle * Math.PI) / 180), Math.sin((angle * Math.PI) / 180)]
      const at = (share: number, drop = 0) =>
        sliceAt(chart, cx + share * pie.getRadiusX() * cos, cy - share * pie.getRadiusY() * sin + drop)
      expect([angle, at(0.3), at(0.96)]).toEqual([angle, slice.getId(), slice.getId()])
      // The wall is visible at the front.
      if (sin < -0.2) expect([angle, at(1, pie.getDepth() / 2)]).toEqual([angle, slice.getId()])
    }
  }
})

test.each(['mouse', 'finger'])(
  'the %s selects a slice, which stays selected when the chart is rendered again',
  async pointer => {
    const isTouch = pointer === 'finger'
    vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(isTouch)
    const { chart, heard } = testPie({ A: 25, B: 50, C: 25 }, { chart: { dataSelection: 'single' } })
    const press = (id: string) =>
      isTouch ? finger.tap(elementOf(chart, id)) : mouse.click(elementOf(chart, id))
    const selected = () => slicesOf(chart).flatMap(slice => (slice.isSelected() ? [slice.getId()] : []))
    await press('A')
    await expect.poll(() => heard.length).toBe(1)
    await press('B')
    await expect.poll(selected).toEqual(['B'])
    chart.render(undefined, 200, 300)
    expect(selected()).toEqual(['B'])
    chart.render(dataOf({ B: 1, D: 2 }))
    expect(selected()).toEqual(['B'])
  },
)

test('hovered and selected slices are in front of the others', () => {
  const options = { chart: { dataSelection: 'single' }, styleDefaults: { threeDEffect: 'on' } } as const
  const { chart } = testPie({ A: 25, B: 50, C: 25 }, options)
  const pie = chart.pieChart!
  const highest = () => pie._shapesContainer._getChildren()!.at(-1)
  const edgeOf = (id: string) => sliceOf(chart, id).getTopShapes().at(-1)
  pie.__dispatchTestEvent('click', 1)
  expect(highest()).toBe(edgeOf('B'))
  pie.__dispatchTestEvent('mouseover', 0)
  expect(highest()).toBe(edgeOf('A'))
  pie.__dispatchTestEvent('mouseout', 0)
  expect(highest()).toBe(edgeOf('B'))
  pie.__dispatchTestEvent('click', 2)
  expect(highest()).toBe(edgeOf('C'))
  const count = pie._shapesContainer.getNumChildren()
  pie.render()
  expect([highest(), pie._shapesContainer.getNumChildren()]).toEqual([edgeOf('C'), count])
})

test('hovering over a slice dims the others', async () => {
  const { chart, heard } = testPie({ A: 25, B: 50, C: 25 }, { chart: { rolloverBehavior: 'dim' } })
  const alphas = () => slicesOf(chart).map(slice => slice.getDisplayables().map(part => part.getAlpha()))
  await mouse.move({ x: 5, y: 5 })
  heard.length = 0
  await mouse.move(elementOf(chart, 'B'))
  await expect.poll(alphas).toEqual([
    [0.35, 0.35, 0.35],
    [1, 1, 1],
    [0.35, 0.35, 0.35],
  ])
  await mouse.move({ x: 5, y: 5 })
  await expect.poll(() => new Set(alphas().flat())).toEqual(new Set([1]))
  expect(heard).toEqual(['B', 'B'])
})

test('a solid pie has sides only while a slice is pulled out', () => {
  const options = { styleDefaults: { threeDEffect: 'on' } } as const
  const { chart, root } = testPie({ A: 25, B: 50, C: 25 }, options)
  const countSides = () => root.querySelectorAll('polygon').length
  expect(countSides()).toBe(0)
  sliceOf(chart, 'B').explodeSlice(9)
  expect(countSides()).toBeGreaterThan(0)
  expect(sliceOf(chart, 'B').getTopShapes()[0]!.getTranslateY()).toBeGreaterThan(0)
})

const moving = {
  chart: { animationOnDataChange: 'auto' },
  styleDefaults: { animationDuration: 200, threeDEffect: 'on' },
} as const

test('an old slice shrinks in its place while the new one grows there', async () => {
  const { chart, context, root } = testPie({ A: 1, B: 1, C: 1 }, moving)
  const count = root.querySelectorAll('*').length
  expect(sliceAt(chart, 150, 150)).toBe('B')
  const sizes = () => slicesOf(chart).map(slice => [slice.getId(), slice.getSize()])
  chart.render(dataOf({ A: 1, D: 1, C: 1 }))
  expect(sizes()).toEqual([
    ['A', 1],
    ['B', 1],
    ['D', 0],
    ['C', 1],
  ])
  // Labels show the final shares, not those of the animation.
  const labels = () => slicesOf(chart).map(slice => slice.getSliceLabel()?.getTextString())
  expect(labels()).toEqual(['33.33%', undefined, '33.33%', '33.33%'])
  // A removed slice cannot be selected.
  expect(sliceAt(chart, 150, 150)).toBeUndefined()
  const shares = () => slicesOf(chart).map(slice => slice.getAngleExtent())
  expect(shares()).toEqual([expect.closeTo(120), expect.closeTo(120), 0, expect.closeTo(120)])
  await expect.poll(() => slicesOf(chart).map(slice => slice.getId())).toEqual(['A', 'D', 'C'])
  await expect.poll(shares).toEqual([expect.closeTo(120), expect.closeTo(120), expect.closeTo(120)])

  for (let i = 0; i < 60; i++) {
    chart.render(dataOf(i % 2 ? { A: 1, D: 1, C: 1 } : { A: 1, B: 1, C: 1 }))
    // Some changes interrupt the previous animation.
    if (i % 3 === 0) context.getScheduler().HandleTimer()
  }
  await expect.poll(() => chart._animation).toBeUndefined()
  expect(root.querySelectorAll('*').length).toBe(count)
})

test('the labels of the first drawing fade in, and are fully visible at once when the chart is destroyed', () => {
  const { chart } = testPie({ A: 1, B: 1 }, { chart: { animationOnDisplay: 'auto' } })
  const alphas = () => slicesOf(chart).map(slice => slice.getSliceLabel()!.getAlpha())
  expect(alphas()).toEqual([0, 0])
  chart.destroy()
  expect(alphas()).toEqual([1, 1])
})

test('slices are pulled out in whole pixels, as far as there is room, and back', async () => {
  const { chart } = testPie({ A: 25, B: 50, C: 25 })
  const pie = chart.pieChart!
  const places = () =>
    slicesOf(chart).map(slice => {
      const top = slice.getTopShapes()[0]!
      return [top.getTranslateX(), top.getTranslateY()]
    })
  sliceOf(chart, 'A').explodeSlice(50)
  expect(places()).toEqual([
    [7, -7],
    [0, 0],
    [0, 0],
  ])
  pie.explodeAll()
  await expect.poll(places).toEqual([
    [7, -7],
    [0, 9],
    [-7, -7],
  ])
  await expect.poll(() => pie.isPieAllExploded()).toBe(true)
  pie.animateSingleSliceExplode(pie.isPieAllExploded() ? 1 : 0, 'A')
  pie.uniteAll()
  await expect.poll(() => pie.isPieAllUnited()).toBe(true)
})
