import { beforeEach, expect, test } from 'vitest'
import type { KroContext, KroText } from '#toolkit'
import { testContext } from '../display/test-back-end.ts'
import { type AxisData, type AxisUserOptions, KroAxis } from './index.ts'

// Every character is 10 wide and 12 high.

let context: KroContext

beforeEach(() => {
  ;({ context } = testContext())
})

function newAxis(options: AxisUserOptions): KroAxis {
  const axis = KroAxis.newInstance(context, null, null, options)
  context.getStage().addChild(axis)
  return axis
}

const textsOf = (axis: KroAxis) => (axis._getChildren() ?? []) as KroText[]
const tipOf = (axis: KroAxis, text: KroText) =>
  axis.__getEventManager().GetLogicalObject(text)?.getTooltip?.()

test.each([
  ['bottom', { title: 'Title', groups: ['A', 'B'] }, {}, { width: 300, height: 12 + 9 + 12 }],
  [
    'bottom',
    { title: 'Title', groups: ['A', 'B'] },
    { layout: { gapRatio: 0.5 } },
    { width: 300, height: 29 },
  ],
  ['bottom', {}, {}, { width: 300, height: 0 }],
  ['left', { groups: ['x'.repeat(20)] }, {}, { width: 220, height: 200 }],
  ['left', { groups: ['x'.repeat(40)] }, {}, { width: 300, height: 200 }],
  ['right', { title: 'Title', groups: ['abc'] }, {}, { width: (12 + 9 + 30) * 1.1, height: 200 }],
  ['right', { groups: ['abc'] }, { tickLabel: { rendered: false } }, { width: 1, height: 200 }],
] as const)('the preferred size of an axis at the %s with %j', (position, data, options, size) => {
  const axis = newAxis({ position, ...options })
  expect(axis.getPreferredSize(data as unknown as AxisData, 300, 200)).toEqual(size)
  expect([axis.getNumChildren(), context.getStage().getNumChildren()]).toEqual([0, 1])
})

test('labels are next to the plot area, and the title is on the other side', () => {
  const data = { title: 'Title', groups: ['A', 'B'] }
  const places = (position: 'top' | 'bottom') => {
    const axis = newAxis({ position })
    axis.render(data, 200, 100, 10, 20)
    return textsOf(axis).map(text => [text.getTextString(), text.getX(), text.getY() + text.getTranslateY()])
  }
  expect(places('bottom')).toEqual([
    ['Title', 0, 108],
    ['A', 10, 20],
    ['B', 210, 20],
  ])
  expect(places('top')).toEqual([
    ['Title', 0, 20],
    ['A', 10, 41],
    ['B', 210, 41],
  ])
})

test('truncated texts have their whole text as a tooltip, and texts without room are left out', () => {
  const axis = newAxis({ position: 'left' })
  axis.render({ title: 'abcdefghijklm', groups: ['ab', 'abcdefghij'] }, 81, 100)
  const [title, short, long] = textsOf(axis)
  expect([title, short, long].map(text => text!.getTextString())).toEqual(['abcdefg...', 'ab', 'abc...'])
  expect([title, short, long].map(text => tipOf(axis, text!))).toEqual([
    'abcdefghijklm',
    undefined,
    'abcdefghij',
  ])
  axis.render({ title: 'abc', groups: ['ab', 'abcdefghij'] }, 30, 100)
  expect(textsOf(axis).map(text => text.getTextString())).toEqual(['abc'])
})

test("new options take effect on an existing axis, and the caller's data are not changed", () => {
  const data = { groups: ['A'] }
  const axis = newAxis({ position: 'left', tickLabel: { style: 'color: red' } })
  expect(axis.__getOptions().tickLabel).toEqual({ style: 'color: red', rendered: true })
  axis.render(data, 100, 100)
  axis.Init(context, null, null, { position: 'bottom', startGroupOffset: 1 })
  expect(axis.getNumChildren()).toBe(0)
  axis.render(data, 100, 100)
  expect(textsOf(axis).map(text => text.getX())).toEqual([100])
  expect(axis.__getInfo()!.getOptions()).toBe(axis.__getOptions())
  expect(data).toEqual({ groups: ['A'] })
})

test('an axis without data or space is empty', () => {
  const axis = newAxis({ position: 'bottom' })
  axis.render(null, 0, 0)
  axis.render({ minDataValue: 0, maxDataValue: 1, title: 'T' }, 0, 0)
  expect(textsOf(axis)).toEqual([])
})
