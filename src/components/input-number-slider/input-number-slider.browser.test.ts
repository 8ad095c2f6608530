import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { removeVariable } from '#el'
import { finger } from '../../page/gestures/test-support.ts'
import { showPage } from '../../page/test-support.ts'
import '../../styles/zov.css'
import '../common-tags/publish.ts'
import './index.ts'

/** Shows a slider for `#{offer.discount}`. Its value change events are collected in `heard`. */
async function showSlider(discount: unknown, attributes = '') {
  removeVariable('offer')
  const heard: unknown[][] = []
  const hear = ({ oldValue, newValue }: any) => heard.push([oldValue, newValue])
  const container = await showPage(
    `<zov:inputNumberSlider id="slider" label="#{offer.discount}%" value="#{offer.discount}"
       valueChangeListener="#{offer.hear}" ${attributes}/>`,
    { beans: { offer: { discount, hear, none: 0, most: 100 } } },
  )
  const find = (selector: string) => document.querySelector<HTMLElement>(`#slider ${selector}`)!
  await expect.poll(() => find('.slider')).not.toBe(null)
  /** Returns a point on the track, from 0 at its left end to 1 at its right one. */
  const at = (fraction: number) => {
    const { left, top, width, height } = find('.slider').getBoundingClientRect()
    return { x: left + fraction * width, y: top + height / 2 }
  }
  const shown = () => Number(find('.slider').dataset.value)
  return { container, find, at, shown, heard, read: () => container.read('#{offer.discount}') }
}

test.for([
  [7, '', 7],
  ['7.26', 'stepSize="0.5"', 7.5],
  [0.3, 'stepSize="0.1"', 0.3],
  [null, 'minimum="-5"', -5],
  [900, '', 100],
  [20, 'maximum="0" minimum="-10"', 0],
  [20, 'maximum="#{offer.none}" minimum="-10"', 0],
  [20, 'stepSize="0"', 20],
] as const)('the value %j with %j shows as %d', async ([value, attributes, expected]) => {
  const { shown, read } = await showSlider(value, attributes)
  expect(shown()).toBe(expected)
  expect(read()).toBe(value)
})

test('a tap chooses a multiple of the step, and both ends can be reached', async () => {
  const { at, find, heard, read } = await showSlider(4, 'minimum="1" maximum="10" stepSize="4"')
  await finger.tap(at(0.65))
  await expect.poll(read).toBe(8)
  await finger.tap(at(0.01))
  await expect.poll(read).toBe(1)
  await finger.press(find('.valve'))
  await finger.move(at(0.5))
  await finger.move(at(1.2))
  await finger.lift()
  await expect.poll(read).toBe(10)
  await expect
    .poll(() => heard)
    .toEqual([
      [4, 8],
      [8, 1],
      [1, 10],
    ])
})

test('the handle follows the finger, and the model only gets the final value', async () => {
  const { at, find, shown, heard, read } = await showSlider(20, 'stepSize="10"')
  await finger.press(find('.valve'))
  await finger.move(at(0.3))
  await finger.move(at(0.44))
  expect(shown()).toBe(40)
  expect(heard).toEqual([])
  const handle = find('.valve').getBoundingClientRect()
  expect(handle.left + handle.width / 2).toBeCloseTo(at(0.44).x, 0)
  await finger.lift()
  await expect.poll(read).toBe(40)
  await expect.poll(() => heard).toEqual([[20, 40]])
})

test('the handle stays with the finger when the model changes meanwhile', async () => {
  const { container, at, find, shown, read } = await showSlider(
    20,
    'minimum="#{offer.none}" maximum="#{offer.most}"',
  )
  await finger.press(find('.valve'))
  container.write('#{offer.none}', -100)
  await expect.poll(() => find('.slider').dataset.min).toBe('-100')
  container.write('#{offer.none}', 0)
  await expect.poll(() => find('.slider').dataset.min).toBe('0')
  await finger.move(at(0.3))
  container.write('#{offer.most}', 200)
  container.write('#{offer.discount}', 50)
  await expect.poll(() => document.querySelector('label')?.textContent).toBe('50%')
  expect(shown()).toBe(30)
  await finger.move(at(0.4))
  await finger.lift()
  await expect.poll(read).toBe(40)
  expect(find('.slider').dataset.max).toBe('200')
})

test('from right to left, taps and arrow keys are mirrored', async () => {
  document.documentElement.dir = 'rtl'
  try {
    const { at, find, read } = await showSlider(50)
    await finger.tap(at(0.25))
    await expect.poll(read).toBe(75)
    find('.valve').focus()
    await userEvent.keyboard('{ArrowLeft}')
    await expect.poll(read).toBe(76)
  } finally {
    document.documentElement.dir = ''
  }
})

test.for(['readOnly', 'disabled'])('a slider that is %s does not react', async flag => {
  const { at, read } = await showSlider(50, `${flag}="true"`)
  await finger.tap(at(0.9))
  await finger.press(at(0.5))
  await finger.move(at(0.8))
  await finger.lift()
  expect(read()).toBe(50)
})
