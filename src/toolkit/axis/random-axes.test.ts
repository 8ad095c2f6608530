import { expect, test } from 'vitest'
import type { KroText } from '#toolkit'
import { randomNumbers } from '../core/test-random.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroAxis } from './index.ts'

const random = randomNumbers(5)
const oneOf = <Entry>(...entries: Entry[]): Entry => entries[Math.floor(random() * entries.length)]!

const CONVERTERS = [
  new Intl.NumberFormat('en', { style: 'currency', currency: 'EUR' }),
  new Intl.NumberFormat('en', { style: 'currency', currency: 'EUR', maximumFractionDigits: 0 }),
  new Intl.NumberFormat('en', { style: 'unit', unit: 'kilogram', maximumFractionDigits: 20 }),
].map(format => ({ getAsString: (value: unknown) => format.format(value as number), getAsObject() {} }))

/** A random numeric axis, drawn in the room that it asks for, or in less. Every character is 10 wide and 12 high. */
function newSample() {
  const magnitude = 10 ** Math.floor(14 * random() - 3)
  const ends = [random(), random()].map(
    share => (share - oneOf(0, 0.5, 1)) * magnitude + oneOf(0, 0, 9) * magnitude,
  )
  const data = { minDataValue: Math.min(...ends), maxDataValue: Math.max(...ends) }
  const position = oneOf('left', 'right', 'bottom', 'top')
  const isHorizontal = position === 'bottom' || position === 'top'
  const length = 40 + 600 * random()
  const room = 30 + 150 * random()
  const converter = oneOf(undefined, ...CONVERTERS)
  const options = {
    position,
    scaledFromBaseline: oneOf('on', 'off'),
    // The page may take the start of the axis from its data.
    minValue: oneOf(null, null, data.minDataValue),
    tickLabel: {
      converter: converter ?? null,
      scaling: oneOf(null, 'auto'),
      autoPrecision: oneOf('on', 'off'),
    },
  } as const
  const tickCounts = oneOf(undefined, { major: 5, minor: 2 }, { major: 6.5, minor: 2 })
  return { data: { ...data, ...(tickCounts && { tickCounts }) }, options, isHorizontal, length, room }
}

test('for any range, size and format, the numbers on an axis are complete, apart and at their values', () => {
  const { context } = testContext()
  const faults: unknown[] = []
  for (let i = 0; i < 1000; i++) {
    const sample = newSample()
    const { data, options, isHorizontal, length, room } = sample
    const axis = KroAxis.newInstance(context, null, null, options)
    const { width, height } = isHorizontal
      ? axis.getPreferredSize(data, length, room)
      : axis.getPreferredSize(data, room, length)
    axis.render(data, isHorizontal ? width : Math.min(width, room), height)
    const labels = (axis._getChildren() ?? []).map(child => {
      const text = (child as KroText).getTextString()
      const at = isHorizontal ? (child as KroText).getX() : (child as KroText).getY()
      return { text, at, value: readNumber(text), half: isHorizontal ? 5 * text.length : 6 }
    })
    const isFaulty = labels.some(({ value, at, half }, index) => {
      const former = labels[index - 1]
      const isAtValue = Math.abs(axis.Info!.getUnboundedCoordAt(value)! - at) < 2
      return !isAtValue || (former && Math.abs(former.at - at) < former.half + half)
    })
    // Labels may only be missing if they are wider than their room, or if a converter does not write the exact value.
    const hasRoom = isHorizontal ? length > 200 : width <= room
    if (isFaulty || (labels.length < 2 && hasRoom && !options.tickLabel.converter)) {
      faults.push({ sample, labels: labels.map(({ text, at }) => [text, at]) })
    }
  }
  expect(faults.slice(0, 1)).toEqual([])
})

/** Returns NaN for a number that is cut. */
function readNumber(text: string): number {
  const [, sign, digits, suffix = ''] = /^(-?)€?([\d,.]*\d)([KMBTQ]?)(?: kg)?$/.exec(text) ?? []
  return Number(`${sign}${digits?.replaceAll(',', '')}`) * 1000 ** ' KMBTQ'.indexOf(suffix || ' ')
}
