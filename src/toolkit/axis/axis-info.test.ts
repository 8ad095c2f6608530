import { afterEach, expect, test, vi } from 'vitest'
import { KroRectangle, KroStyleUtils } from '#toolkit'
import { testContext } from '../display/test-back-end.ts'
import {
  type AxisData,
  type AxisUserOptions,
  KroAxisDefaults,
  KroAxisInfo,
  KroDataAxisInfo,
  KroGroupAxisInfo,
  KroTimeAxisInfo,
} from './index.ts'

afterEach(() => vi.restoreAllMocks())

/** The model of a left axis, or of a bottom axis, of the given length in pixels. */
const vertical = (data: AxisData, length: number, options?: AxisUserOptions) =>
  modelOf(data, new KroRectangle(0, 0, 100, length), { position: 'left', ...options })
const horizontal = (data: AxisData, length: number, options?: AxisUserOptions) =>
  modelOf(data, new KroRectangle(0, 0, length, 100), { position: 'bottom', ...options })

function modelOf(data: AxisData, space: KroRectangle, options: AxisUserOptions): KroAxisInfo {
  return KroAxisInfo.newInstance(data, KroAxisDefaults.calcOptions(options), space)
}

/** Every character is 10 wide and 12 high. */
const labelsOf = (model: KroAxisInfo) =>
  model.getLabels(testContext().context).map(label => label.getTextString())
const gridOf = (model: KroAxisInfo) =>
  model.getGridLines(testContext().context).map(line => Math.round(line.getX1()))

const values = (minDataValue: number, maxDataValue: number) => ({ minDataValue, maxDataValue })

test.each([
  [values(0, 9), 300, {}, '0.0 1.5 3.0 4.5 6.0 7.5 9.0 10.5'],
  [values(-30, 70), 300, {}, '-40 -20 0 20 40 60 80'],
  [values(-80, -20), 300, {}, '-80 -70 -60 -50 -40 -30 -20 -10 0'],
  [values(-80, -20), 300, { scaledFromBaseline: 'off' }, '-80 -70 -60 -50 -40 -30 -20 -10'],
  [
    values(-21.5, -20.4),
    300,
    { scaledFromBaseline: 'off' },
    '-21.6 -21.4 -21.2 -21.0 -20.8 -20.6 -20.4 -20.2',
  ],
  [values(50, 80), 300, { scaledFromBaseline: 'off' }, '50 55 60 65 70 75 80 85'],
  [values(93, 93.1), 300, { scaledFromBaseline: 'off' }, '93.00 93.02 93.04 93.06 93.08 93.10 93.12'],
  [values(0, 1), 300, {}, '0.0 0.2 0.4 0.6 0.8 1.0 1.2'],
  [values(0, 0.6), 300, {}, '0.0 0.1 0.2 0.3 0.4 0.5 0.6 0.7'],
  [values(0, 100), 50, {}, '0 40 80 120'],
  [values(0, 100), 300, { majorIncrement: 25 }, '0 25 50 75 100'],
  [values(0, 100), 300, { minValue: 0, maxValue: 100, majorIncrement: 100 / 3 }, '0.0 33.3 66.7 100.0'],
  [values(0, 9), 300, { minValue: 0.25, majorIncrement: 3 }, '0.25 3.25 6.25 9.25'],
  [values(0, 0.6), 300, { majorIncrement: 1 }, '0.0 0.1 0.2 0.3 0.4 0.5 0.6 0.7'],
  [values(0, 0.6), 300, { majorIncrement: -1 }, '0.0 0.1 0.2 0.3 0.4 0.5 0.6 0.7'],
  [values(500, 500), 300, { scaledFromBaseline: 'off' }, '0 100 200 300 400 500 600'],
  [values(0, 0), 300, {}, '0 10 20 30 40 50 60 70 80 90 100'],
  [values(Infinity, -Infinity), 300, {}, '0 10 20 30 40 50 60 70 80 90 100'],
  [values(0, 20), 300, { minValue: 500 }, '500 510 520 530 540 550 560 570 580 590 600'],
  [
    values(50, 80),
    300,
    { scaledFromBaseline: 'off', maxValue: 20 },
    '-80 -70 -60 -50 -40 -30 -20 -10 0 10 20',
  ],
] as const)('numbers %j on %s pixels with %j', (data, length, options, labels) => {
  const model = vertical(data, length, options)
  expect(labelsOf(model).join(' ')).toBe(labels)
})

test('a numeric axis has its smallest value at the bottom, and returns null outside of its length', () => {
  const model = vertical(values(0, 9), 300)
  expect(model.getCoordAt(0)).toBe(300)
  expect(model.getCoordAt(10.5)).toBe(0)
  expect([model.getCoordAt(11), model.getBoundedCoordAt(11), model.getUnboundedCoordAt(21)]).toEqual([
    null,
    0,
    -300,
  ])
  expect(model.getValueAt(150)).toBe(5.25)
  expect([model.getValueAt(-1), model.getValueAt(301), model.getBoundedValueAt(400)]).toEqual([null, null, 0])
})

test('a value is on the axis although its end is rounded, or the value is a sum with a floating-point error', () => {
  const off = { scaledFromBaseline: 'off' } as const
  expect(vertical(values(0.7 + 0.1, 1.05), 300, off).getCoordAt(0.7 + 0.1)).toBeCloseTo(300)
  expect(vertical(values(0, 1), 300, { maxValue: 0.3 }).getCoordAt(0.1 + 0.2)).toBeCloseTo(0)
  expect(vertical(values(-0.5, 9e6), 300, off).getCoordAt(-0.5)).toBeCloseTo(300)
})

test.each([
  [-80, -20, 0],
  [20, 80, 300],
  [-50, 50, 150],
])('bars on an axis from %s to %s begin at %s', (minValue, maxValue, coord) => {
  expect(vertical(values(0, 0), 300, { minValue, maxValue }).getBaselineCoord()).toBe(coord)
})

test('wrong attributes do not cause more ticks than pixels', () => {
  const minorTick = { rendered: true }
  for (const [data, options] of [
    [values(0, 100), { majorIncrement: 1e-6, minorTick }],
    [values(0, 100), { minorIncrement: 1e-6, minorTick }],
    [values(-1e9, 1 - 1e9), { scaledFromBaseline: 'off' }],
    [values(-200_000, -195_200), { scaledFromBaseline: 'off' }],
    [values(1e15, 1e15 + 1), { scaledFromBaseline: 'off' }],
  ] as const) {
    expect(gridOf(vertical(data, 300, options)).length).toBeLessThan(50)
  }
  expect(gridOf(horizontal(times(0, 1e15), 300, { majorTick: minorTick })).length).toBeLessThan(301)
  expect(labelsOf(vertical(values(0, 100), 0))).toEqual(['0'])
})

test('minor lines come before the major one that they follow', () => {
  const options = { minorTick: { rendered: true }, minorIncrement: 5 }
  expect(gridOf(horizontal(values(0, 9), 210, { ...options, majorIncrement: 10 }))).toEqual([100, 0, 200])
  const unequal = vertical(values(0, 100), 300, { minorIncrement: 15 })
  expect([unequal.getMinorTickCount(), unequal.getMinorIncrement()]).toEqual([2, 10])
})

test.each([
  [{}, values(0, 100), '0 15 30 45 60 75 90 105'],
  [{}, values(-3, 4), '-3.0 -1.5 0.0 1.5 3.0 4.5 6.0 7.5'],
  [{ scaledFromBaseline: 'off' }, values(-21.5, -20.4), '-21.6 -21.4 -21.2 -21.0 -20.8 -20.6 -20.4 -20.2'],
  [{ maxValue: 100 }, values(3, 80), '-5 10 25 40 55 70 85 100'],
  [{ minValue: 0, maxValue: 70 }, values(3, 80), '0 10 20 30 40 50 60 70'],
  [{}, values(Infinity, -Infinity), '0 15 30 45 60 75 90 105'],
] as const)('with %j and %j an axis has round steps, and as many as requested', (options, data, labels) => {
  const model = vertical({ ...data, tickCounts: { major: 7, minor: 2 } }, 300, options)
  expect(labelsOf(model).join(' ')).toBe(labels)
  expect([model.getMajorTickCount(), model.getMinorTickCount()]).toEqual([7, 2])
})

test('converters and scales format the labels', () => {
  const converter = { getAsString: (value: unknown) => `${value} km`, getAsObject: () => undefined }
  const labels = (tickLabel: AxisUserOptions['tickLabel']) =>
    labelsOf(vertical(values(0, 900_000), 300, { tickLabel })).slice(0, 2)
  expect(labels({ converter })).toEqual(['0 km', '150000 km'])
  expect(labels({ converter: { getAsString: converter.getAsString } })).toEqual(['0', '150,000'])
  expect(labels({ scaling: 'auto' })).toEqual(['0.00M', '0.15M'])
})

test.each([
  [1300, 500, '0 200 400 600 800 1,000 1,200 1,400'],
  [1300, 300, '0 400 800 1,200'],
  [1_300_000, 300, '0 0.4M 0.8M 1.2M'],
])(
  'below a plot, numbers up to %d on %d pixels are shortened only if not every second one has room',
  (end, length, labels) => {
    expect(labelsOf(horizontal(values(0, end), length)).join(' ')).toBe(labels)
  },
)

test('if a converter rounds the values, only the labels that are right are shown', () => {
  const converterOf = (getAsString: (value: any) => string) => ({
    tickLabel: { converter: { getAsString, getAsObject: () => undefined } },
  })
  const euros = converterOf((value: number) => `${Math.round(value)} €`)
  expect(labelsOf(vertical(values(0, 9), 300, euros)).join()).toBe('0 €,3 €,6 €,9 €')
  const months = converterOf((time: Date) => `${time.getMonth() + 1}`)
  expect(labelsOf(horizontal(times(day(2026, 1, 5), day(2026, 3, 8)), 2000, months))).toEqual(['2', '3'])
})

const groups = ['A', { name: 'B' }, 3, '<b>']

test.each([
  [groups, 0.5, false, [50, 150, 250, 350]],
  [groups, 0.5, true, [350, 250, 150, 50]],
  [['A', 'B', 'C', 'D', 'E'], 0, false, [0, 100, 200, 300, 400]],
  [['A'], 0, false, [200]],
  [['A'], 0.5, false, [200]],
])('groups %j with offsets of %s, mirrored: %s', (groups, offset, isR2L, coords) => {
  vi.spyOn(KroStyleUtils, 'isLocaleR2L').mockReturnValue(isR2L)
  const model = horizontal({ groups }, 400, { startGroupOffset: offset, endGroupOffset: offset })
  expect(groups.map((_, i) => model.getCoordAt(i))).toEqual(coords)
  expect(coords.map(coord => model.getValueAt(coord + 10)! + 0)).toEqual(groups.map((_, i) => i))
  expect(Math.abs(model.getCoordAt(1)! - model.getCoordAt(0)!)).toBe(groups.length > 1 ? 100 : 400)
})

test('groups show their names unchanged, and have grid lines only on request', () => {
  expect(labelsOf(horizontal({ groups }, 400))).toEqual(['A', 'B', '3', '<b>'])
  expect(gridOf(horizontal({ groups }, 300))).toEqual([])
  expect(gridOf(horizontal({ groups }, 300, { majorTick: { rendered: true } }))).toEqual([0, 100, 200, 300])
  expect(labelsOf(horizontal({}, 400))).toEqual([])
})

test('all remaining labels keep the gap', () => {
  const groups = ['abcd', 'abcd', 'abcd', 'abcd', 'abcd']
  const shown = (length: number) => labelsOf(horizontal({ groups }, length)).length
  expect([shown(4 * 50), shown(4 * 49), shown(4 * 25), shown(4 * 24)]).toEqual([5, 3, 3, 2])
})

/** Local times, on a day in December or at the start of a date. */
const hour = (hours: number, minutes = 0) => new Date(2026, 11, 1, hours, minutes).getTime()
const day = (year: number, month: number, date: number) => new Date(year, month - 1, date).getTime()
const times = (minDataValue: number, maxDataValue: number): AxisData => ({
  minDataValue,
  maxDataValue,
  timeAxisType: 'enabled',
})

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

test.each([
  [hour(8), hour(14), '08:00:00 09:00:00 10:00:00 11:00:00 12:00:00 13:00:00 14:00:00'],
  [hour(8, 5), hour(8, 7), '08:05:00 08:06:00 08:07:00'],
  [day(2026, 12, 1), day(2026, 12, 4), '01 Dec,02 Dec,03 Dec,04 Dec'],
  [day(2026, 1, 31), day(2026, 7, 31), 'Feb 2026,Mar 2026,Apr 2026,May 2026,Jun 2026,Jul 2026'],
  [day(2024, 1, 1), day(2027, 1, 1), '2024,2025,2026,2027'],
  [day(2024, 1, 1), day(2024, 12, 31), MONTHS.map(month => `${month} 2024`).join()],
  [hour(8), hour(8), '08:00:00'],
  [day(2026, 12, 1), day(2026, 12, 1), '01 Dec'],
  [hour(10), hour(38), '12:00:00,02 Dec,12:00:00'],
  [Number.NaN, Number.NaN, ''],
  [Infinity, -Infinity, ''],
  [-Infinity, Infinity, ''],
  [1e18, 1e18, ''],
])('times from %s to %s', (first, last, labels) => {
  const separator = labels.includes(',') ? ',' : ' '
  expect(labelsOf(horizontal(times(first, last), 2000)).join(separator)).toBe(labels)
})

test.each([
  [
    'some months if only one quarter begins',
    day(2026, 1, 10),
    day(2026, 6, 5),
    300,
    'Feb 2026 Apr 2026 Jun 2026',
  ],
  ['the day instead of noon on both days', hour(11), hour(40), 160, '02 Dec'],
])('a time axis with little room shows %s', (_, first, last, length, labels) => {
  expect(labelsOf(horizontal(times(first, last), length)).join(' ')).toBe(labels)
})

test('a time axis leaves its offsets free, and has grid lines at its steps on request', () => {
  const model = horizontal(times(hour(8), hour(10)), 600, {
    startGroupOffset: 10,
    endGroupOffset: 20,
    majorTick: { rendered: true },
  })
  expect(gridOf(model)).toEqual([10, 295, 580])
  expect(horizontal(times(hour(8), hour(8)), 600).getCoordAt(hour(8))).toBe(300)
})

test.each([
  [{ groups }, KroGroupAxisInfo],
  [{ groups, timeAxisType: 'disabled' }, KroGroupAxisInfo],
  [values(0, 1), KroDataAxisInfo],
  [times(0, 1), KroTimeAxisInfo],
])('%j make a %o', (data, type) => {
  expect(horizontal(data, 100)).toBeInstanceOf(type)
})
