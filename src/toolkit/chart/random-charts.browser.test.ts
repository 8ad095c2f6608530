import { afterEach, expect, test, vi } from 'vitest'
import { KroChart, type KroChartImpl } from '#chart'
import '#legend'
import { type KroDisplayable, KroStyleUtils } from '#toolkit'
import { clearPage, testDrawing } from '../svg/test-drawing.ts'
import type { ChartData, ChartSeries, DataItemRecord } from './data/chart-data.ts'
import type { ChartOptions, ChartType, Partially } from './options/chart-options.ts'
import { getPointGroups } from './plot/runs.ts'

const CHART_COUNT = 400
/** In pixels. */
const TOLERANCE = 2
const DAY = 24 * 60 * 60 * 1000

afterEach(() => {
  vi.restoreAllMocks()
  clearPage()
})

test('every bar, point and label of random charts is where the axis on screen shows its value', () => {
  const faults: string[] = []
  for (let seed = 0; seed < CHART_COUNT; seed++) {
    const sample = createSample(seed)
    // The chart has shown other data before.
    const chart = draw(sample, createSample(seed + 1))
    for (const fault of findFaults(sample, chart)) faults.push(`Chart ${seed}: ${fault}`)
    clearPage()
  }
  expect(faults).toEqual([])
})

interface Sample {
  type: ChartType
  isStacked: boolean
  isR2L: boolean
  options: Partially<ChartOptions>
  timeAxisType: ChartData['timeAxisType']
  groups: (string | number)[]
  series: (Omit<ChartSeries, 'data'> & { data: DataItemRecord[] })[]
  width: number
  height: number
}

/** Returns a generator of numbers from 0 to 1 that depend only on the seed. */
function randomOf(seed: number): () => number {
  let state = seed * 7919 + 1
  return () => {
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31
    return state / 2 ** 31
  }
}

function createSample(seed: number): Sample {
  const random = randomOf(seed)
  const below = (end: number) => Math.floor(random() * end)
  const chance = (share: number) => random() < share
  const oneOf = <Entry>(...entries: Entry[]): Entry => entries[below(entries.length)]!
  const listOf = <Entry>(length: number, create: (index: number) => Entry): Entry[] =>
    Array.from({ length }, (_, index) => create(index))

  const type = oneOf<ChartType>('bar', 'horizontalBar', 'line', 'area', 'combo', 'scatter', 'bubble')
  const timeAxisType = isOfPoints(type)
    ? undefined
    : oneOf<ChartData['timeAxisType']>(undefined, undefined, undefined, 'enabled', 'mixedFrequency')
  const isStacked = !isOfPoints(type) && timeAxisType !== 'mixedFrequency' && chance(0.5)
  const size = 10 ** (below(7) - 2)
  const negativeShare = oneOf(0, 0, 0.3, 1)
  const newNumber = () => Number((size * random() * (chance(negativeShare) ? -1 : 1)).toPrecision(3))
  const start = Date.UTC(2026, below(12), 1 + below(28))
  const newX = (group: number) => {
    if (isOfPoints(type)) return chance(0.1) ? undefined : newNumber()
    return timeAxisType && start + (group + (timeAxisType === 'mixedFrequency' ? below(3) : 0)) * DAY
  }

  const groupCount = 1 + below(9)
  const series = listOf(1 + below(4), index => ({
    name: `S${index}`,
    data: listOf(groupCount, group => ({
      x: newX(group),
      y: oneOf(null, 0, ...listOf(18, newNumber)),
      z: 1 + below(50),
    })),
    type: oneOf('bar', 'line', 'area'),
    assignedToY2: !isOfPoints(type) && chance(0.25),
    visibility: chance(0.1) ? 'hidden' : 'visible',
    markerDisplayed: chance(0.5),
  }))
  const options = {
    chart: {
      type,
      stack: isStacked ? 'on' : 'off',
      animationOnDataChange: oneOf('none', 'auto'),
      dataSelection: oneOf('none', 'single'),
    },
    legend: { position: oneOf('none', 'auto') },
    yAxis: {
      scaledFromBaseline: oneOf('on', 'on', 'off'),
      minValue: chance(0.1) ? -size / 2 : null,
      maxValue: chance(0.1) ? size / 2 : null,
    },
    y2Axis: { alignTickMarks: chance(0.7) },
  } as const
  const groups = listOf(groupCount, group => (timeAxisType ? start + group * DAY : `G${group}`))
  const [isR2L, width, height] = [chance(0.3), 200 + below(500), 150 + below(400)]
  return { type, isStacked, isR2L, options, timeAxisType, groups, series, width, height } as Sample
}

function isOfPoints(type: ChartType): boolean {
  return type === 'scatter' || type === 'bubble'
}

function draw(sample: Sample, former: Sample): KroChartImpl {
  const { options, isR2L, width, height } = sample
  vi.spyOn(KroStyleUtils, 'isLocaleR2L').mockReturnValue(isR2L)
  const { context, stage } = testDrawing()
  const chart = KroChart.newInstance(context, null, null, options) as KroChartImpl
  stage.addChild(chart)
  for (const { groups, series, timeAxisType } of [former, sample]) {
    chart.render({ groups, series, timeAxisType }, width, height)
  }
  chart._animation?.stop(true)
  return chart
}

/** In screen coordinates. */
interface Box {
  x: Extent
  y: Extent
}
type Extent = [start: number, end: number]

const elementOf = (obj: KroDisplayable): Element => (obj.getImpl() as any).getElem()
const middleOf = ([start, end]: Extent) => (start + end) / 2
const isNear = (one: number, other: number) => Math.abs(one - other) <= TOLERANCE

function boxOf(element: Element): Box {
  const { left, right, top, bottom } = element.getBoundingClientRect()
  return { x: [left, right], y: [top, bottom] }
}

type Expect = (what: string, at: number, expected: number) => void

/** Reads what a user compares the data with: the labels of the axes, and the edges of the plot area. */
function readScreen({ type, series, timeAxisType }: Sample, chart: KroChartImpl, expectNear: Expect) {
  const [along, across] = type === 'horizontalBar' ? (['x', 'y'] as const) : (['y', 'x'] as const)
  const readScale = (axis: KroDisplayable | undefined, side: keyof Box) =>
    axis?.getParent() && scaleOf(readLabels(axis, side), side, expectNear)
  const [y, y2] = [readScale(chart.yAxis, along), readScale(chart.y2Axis, along)]
  const [start, end] = boxOf(elementOf(chart._drawing!.plot!.background!))[along]
  return {
    along,
    across,
    scaleFor: (at: number) => (series[at]!.assignedToY2 ? y2 : y),
    xScale: isOfPoints(type) ? readScale(chart.xAxis, 'x') : undefined,
    groupLabels: isOfPoints(type) || timeAxisType ? [] : readLabels(chart.xAxis!, across),
    withinPlot: (place: number) => Math.min(Math.max(place, start), end),
    isInPlot: (place: number) => place > start + TOLERANCE && place < end - TOLERANCE,
  }
}

/** Compares the shapes on screen with the data. */
function findFaults(sample: Sample, chart: KroChartImpl): string[] {
  const { isStacked, isR2L, series, groups, timeAxisType } = sample
  const faults: string[] = []
  const expectNear: Expect = (what, at, expected) => {
    if (!isNear(at, expected)) faults.push(`${what} stands at ${at}, not ${expected}`)
  }
  const screen = readScreen(sample, chart, expectNear)
  const { along, across, withinPlot } = screen
  const spans = spansOf(sample)
  const times: [time: number, place: number][] = []
  const bars: Extent[][] = groups.map(() => [])
  const seen = new Set<string>()

  for (const object of chart.getObjects()) {
    const [at, group] = [object.getSeriesIndex(), object.getGroupIndex()]
    const shape = object.getDisplayables()[0]!
    const element = elementOf(shape)
    const scale = screen.scaleFor(at)
    // A small chart may have room for too few numbers.
    if (!scale) continue
    const name = `${element.tagName} ${at} ${group}`
    if (group < 0) {
      const points = readPoints(element as SVGPolylineElement)
      for (const [index, pointGroup] of getPointGroups(shape).entries()) {
        expectNear(`${name} ${pointGroup}`, points[index]!.y, scale(spans[at]![pointGroup]![1]))
      }
      if (element.tagName === 'polygon') expectNear(name, points.at(-1)!.y, withinPlot(scale(0)))
      continue
    }

    // A bar without length is invisible, and only there for the pointer.
    const isBar = kindOf(sample, at) === 'bar'
    if (isBar && Number(element.getAttribute('fill-opacity') ?? 1) < 0.01) continue
    const [box, span] = [boxOf(element), spans[at]![group]]
    seen.add(`${at} ${group}`)
    if (!span) {
      faults.push(`${name} has no value`)
      continue
    }
    if (isBar) {
      const ends = span.map(value => withinPlot(scale(value))).sort((a, b) => a - b)
      for (const [index, end] of ends.entries()) expectNear(name, box[along][index]!, end)
      bars[group]![at] = box[across]
    } else expectNear(name, middleOf(box[along]), scale(span[1]))

    const { x } = series[at]!.data[group]!
    const place = middleOf(box[across])
    if (screen.xScale) expectNear(name, place, screen.xScale(x!))
    else if (timeAxisType && !isBar) times.push([x!, place])
    const distanceTo = (label: Label) => Math.abs(label.at - place)
    const nearest = screen.groupLabels.toSorted((a, b) => distanceTo(a) - distanceTo(b))[0]
    const hasLabel = screen.groupLabels.some(label => label.text === groups[group])
    if (hasLabel && nearest!.text !== groups[group]) faults.push(`${name} stands at ${nearest!.text}`)
  }

  for (const [at, ofSeries] of spans.entries()) {
    for (const [group, span] of ofSeries.entries()) {
      const scale = screen.scaleFor(at)
      if (!span || !scale || seen.has(`${at} ${group}`)) continue
      const [from, to] = span.map(scale) as Extent
      const isBar = kindOf(sample, at) === 'bar'
      const isToBeSeen = isBar ? !isNear(withinPlot(from), withinPlot(to)) : screen.isInPlot(to)
      if (isToBeSeen) faults.push(`${at} ${group} is missing`)
    }
  }

  const timeScale = lineThrough(times.toSorted(([a], [b]) => a - b))
  for (const [time, place] of times) expectNear(new Date(time).toISOString(), place, timeScale(time))

  // The bars of a group are in the order of the legend.
  if (isStacked || timeAxisType === 'mixedFrequency') return faults
  for (const [group, ofSeries] of bars.entries()) {
    const list = ofSeries.filter(bar => bar)
    if (isR2L && across === 'x') list.reverse()
    const isInOrder = list.every((bar, index) => !index || bar[0] >= list[index - 1]![1] - TOLERANCE)
    if (!isInOrder) faults.push(`the bars of ${groups[group]} stand at ${list.join(' and ')}`)
  }
  return faults
}

function kindOf({ type, series }: Sample, at: number): string {
  if (type === 'horizontalBar') return 'bar'
  return type === 'combo' ? series[at]!.type! : type
}

/** Returns the start and end of each value, by series and group. Undefined if it should not be visible. */
function spansOf(sample: Sample): (Extent | undefined)[][] {
  const totals = new Map<string, number>()
  return sample.series.map((series, at) =>
    series.data.map(({ x, y }, group) => {
      if (y == null || series.visibility === 'hidden') return undefined
      if (isOfPoints(sample.type) && x === undefined) return undefined
      if (!sample.isStacked) return [0, y]
      const kind = kindOf(sample, at)
      const stack = [kind, series.assignedToY2, group, kind === 'bar' && y < 0].join()
      const from = totals.get(stack) ?? 0
      totals.set(stack, from + y)
      return [from, from + y]
    }),
  )
}

interface Label {
  text: string
  at: number
}

function readLabels(axis: KroDisplayable, side: keyof Box): Label[] {
  const texts = Array.from(elementOf(axis).querySelectorAll('text'))
  return texts.map(text => ({ text: text.textContent, at: middleOf(boxOf(text)[side]) }))
}

/** Returns a function that converts a value to its position on the axis as shown on screen. */
function scaleOf(
  labels: Label[],
  side: keyof Box,
  expectNear: Expect,
): ((value: number) => number) | undefined {
  const ticks = labels.map(({ text, at }): [number, number] => [readNumber(text), at])
  // At the edge of the chart, a label may be moved inwards from its tick.
  const inner = side === 'x' ? ticks.slice(1, -1) : ticks
  if (inner.length < 2) return undefined
  const scale = lineThrough(inner)
  for (const [value, at] of inner) expectNear(`tick ${value}`, at, scale(value))
  return scale
}

/** Reads "-1,200" and "1.5K". */
function readNumber(text: string): number {
  const [, digits = '', suffix = ''] = /^\u200e?(-?[\d,.]+)([KMBT]?)$/.exec(text) ?? []
  return digits ? Number(digits.replaceAll(',', '')) * 1000 ** ' KMBT'.indexOf(suffix || ' ') : Number.NaN
}

function lineThrough(points: [value: number, place: number][]): (value: number) => number {
  const [[from, start], [to, end]] = [points[0] ?? [0, 0], points.at(-1) ?? [0, 0]]
  return value => start + (to === from ? 0 : ((value - from) * (end - start)) / (to - from))
}

function readPoints(element: SVGPolylineElement): DOMPoint[] {
  const matrix = element.getScreenCTM()!
  return Array.from(element.points, point => point.matrixTransform(matrix))
}
