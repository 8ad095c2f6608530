import { expect, test } from 'vitest'
import { KroRectangle, KroTextArea } from '#toolkit'
import { randomNumbers } from '../../core/test-random.ts'
import type { PieBody } from './label-space.ts'
import type { SliceLabelText } from './label-text.ts'
import { type PlacedLabel, placeOutsideLabels } from './outside-labels.ts'
import { layoutSlices } from './pie-layout.ts'

/** Every character is 6 wide and 13 high. */
const meter = { measureText: (line: string) => new KroRectangle(0, 0, 6 * line.length, 13) }

const pieIn = (w: number, h: number, more: Partial<PieBody> = {}): PieBody => {
  const radius = Math.floor(0.33 * Math.min(w, h))
  const center = { x: w / 2, y: h / 2 }
  return {
    center,
    radiusX: radius,
    radiusY: radius,
    depth: 0,
    explode: 0,
    frame: { x: 0, y: 0, w, h },
    ...more,
  }
}

const wordsOf = (text: string): SliceLabelText => ({ whole: text, words: text, shorten: () => [] })

function labelsOf(pie: PieBody, values: number[], texts: string[]) {
  const slices = layoutSlices(values, 90).map(({ start, extent }, index) => ({
    label: wordsOf(texts[index % texts.length]!),
    angle: start + extent / 2,
  }))
  const labels = placeOutsideLabels(pie, slices, meter)
  return labels.map(label => label && { ...label, box: boxOf(label) })
}

function boxOf({ text, isLeft, x, y, width, lineCount }: PlacedLabel): KroRectangle {
  const { lines } = KroTextArea.wrapLines([text], { width, lines: lineCount }, meter)
  const w = Math.max(...lines.map(({ box }) => box.w))
  return new KroRectangle(isLeft ? x - w : x, y, w, 13 * lines.length - 1.8 * (lines.length - 1))
}

test('a label is next to the middle of its slice, on the same side of the pie', () => {
  const labels = labelsOf(pieIn(300, 200), [25, 50, 25], ['25.00%', '50.00%', '25.00%'])
  const places = labels.map(label => [label!.isLeft, Math.round(label!.x), Math.round(label!.y)])
  expect(places).toEqual([
    [false, 204, 33],
    [false, 152, 176],
    [true, 96, 33],
  ])
  const [start, end] = labels[0]!.feeler
  expect([start.x - 150, 100 - start.y]).toEqual([expect.closeTo(46.67), expect.closeTo(46.67)])
  expect(end).toEqual({ x: labels[0]!.x, y: labels[0]!.y + 13 })
})

test.each([
  ['flat', {}],
  ['solid', { radiusY: 60, depth: 30 }],
])('a short feeler leads from the edge of each slice to its label: %s', (_, more) => {
  const pie = pieIn(300, 300, more)
  const faults: unknown[] = []
  // The middles of the two slices go all the way around the pie.
  for (let share = 1; share < 100; share++) {
    for (const label of labelsOf(pie, [share, 100 - share], ['25 %'])) {
      const [start, end] = label!.feeler
      const { x, y, w, h } = label!.box
      const down = start.y - pie.center.y
      const rim = pie.radiusY * Math.sqrt(Math.max(0, 1 - ((start.x - pie.center.x) / pie.radiusX) ** 2))
      const fromEdge = down < 0 ? rim + down : Math.max(rim - down, down - rim - pie.depth, 0)
      const fromLabel = Math.hypot(
        Math.max(x - end.x, end.x - x - w, 0),
        Math.max(y - end.y, end.y - y - h, 0),
      )
      const length = Math.hypot(end.x - start.x, end.y - start.y)
      if (Math.abs(fromEdge) > ROUNDING || fromLabel > 2 + ROUNDING || length < 8 - ROUNDING || length > 13)
        faults.push({ share, fromEdge, fromLabel, length })
    }
  }
  expect(faults.slice(0, 1)).toEqual([])
})

test.each([
  ['broken where it is too wide', 'northern islands', 'northern|islands'],
  [
    'cut after three lines',
    'a northern island of great natural beauty',
    'a northern|island of|great natura...',
  ],
  ['cut in a long word', 'incomprehensibilities and more', 'incomprehens...'],
])('a text is %s', (_, text, expected) => {
  const [label] = labelsOf(pieIn(360, 240), [50, 50], [text])
  const { lines } = KroTextArea.wrapLines([text], { width: label!.width, lines: label!.lineCount }, meter)
  expect(lines.map(line => line.text).join('|')).toBe(expected)
})

test('a slice has no label if there is no room for it', () => {
  expect(labelsOf(pieIn(90, 300), [50, 50], ['northern islands'])).toEqual([undefined, undefined])
  const crowded = labelsOf(pieIn(200, 100), Array(40).fill(1), ['northern islands'])
  expect(crowded.filter(label => label).length).toBeGreaterThan(5)
  expect(crowded.filter(label => label).length).toBeLessThan(20)
})

test.each([
  ['flat', {}],
  ['solid', { radiusY: 60, depth: 30 }],
  ['with slices that stand out', { explode: 14 }],
])('labels overlap neither each other nor the pie, and stay in the frame: %s', (_, more) => {
  const pie = pieIn(300, 300, more)
  const random = randomNumbers(7)
  const words = 'a of tea wine coffee regions northern islands imported international'.split(' ')
  const faults: unknown[] = []
  for (let i = 0; i < 200; i++) {
    const values = Array.from({ length: 2 + Math.floor(29 * random()) }, () => random() ** 3 + 0.001)
    const texts = values.map(() =>
      Array.from({ length: 1 + Math.floor(4 * random()) }, () => words[Math.floor(10 * random())]).join(' '),
    )
    const boxes = labelsOf(pie, values, texts).flatMap(label => label?.box ?? [])
    for (const [index, box] of boxes.entries()) {
      if (
        !isWithin(box, pie) ||
        touches(box, pie) ||
        boxes.slice(index + 1).some(other => overlap(box, other))
      )
        faults.push({ values, texts, box })
    }
  }
  expect(faults.slice(0, 1)).toEqual([])
})

const ROUNDING = 0.001

const isWithin = ({ x, y, w, h }: KroRectangle, { frame }: PieBody) =>
  x > -ROUNDING && y > -ROUNDING && x + w < frame.w + ROUNDING && y + h < frame.h + ROUNDING

const overlap = (a: KroRectangle, b: KroRectangle) =>
  a.x < b.x + b.w - ROUNDING &&
  b.x < a.x + a.w - ROUNDING &&
  a.y < b.y + b.h - ROUNDING &&
  b.y < a.y + a.h - ROUNDING

/** Treats a solid pie as its top extended downwards by its depth. */
function touches(
  { x, y, w, h }: KroRectangle,
  { center, radiusX, radiusY, depth, explode }: PieBody,
): boolean {
  const across = Math.max(x - center.x, 0, center.x - x - w) / (radiusX + explode)
  const down = Math.max(y - center.y - depth, 0, center.y - y - h) / (radiusY + explode)
  return Math.hypot(across, down) < 1
}
