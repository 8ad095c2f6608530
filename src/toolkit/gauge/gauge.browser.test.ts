import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { KroAgent, KroColorUtils } from '#toolkit'
import { finger, mouse } from '../../page/gestures/test-support.ts'
import { clearPage, testDrawing } from '../svg/test-drawing.ts'
import { type GaugeData, KroDialGauge, KroLedGauge, KroStatusMeterGauge } from './index.ts'

afterEach(() => {
  vi.restoreAllMocks()
  clearPage()
})

/** Renders a gauge in the corner of the page. `heard` collects the events that its host receives. */
function show(Gauge: any, width: number, height: number, data: GaugeData, options = {}) {
  const drawing = testDrawing()
  Object.assign(drawing.host.style, { width: `${width}px`, height: `${height}px` })
  const heard: [string, unknown, unknown][] = []
  const hear = (event: any) => heard.push([event.getType(), event.getOldValue(), event.getNewValue()])
  const gauge = Gauge.newInstance(drawing.context, hear, null, options)
  drawing.stage.addChild(gauge)
  gauge.render(data, width, height)
  return { ...drawing, gauge, heard }
}

test.each([
  [0, 1, 0],
  [90, 0, -1],
  [180, -1, 0],
  ['270', 0, 1],
  [-90, 0, 1],
  [45, 1, 0],
])('a lamp with the rotation %s points in that direction and fills its space', (rotation, right, down) => {
  for (const type of ['triangle', 'arrow']) {
    const { root } = show(KroLedGauge, 102, 62, { value: 1, rotation }, { type })
    for (const [i, path] of root.querySelectorAll('path').entries()) {
      const box = path.getBoundingClientRect()
      expect([box.x + box.width / 2, box.y + box.height / 2].map(Math.round)).toEqual([51, 31])
      expect(box.height).toBeCloseTo(i ? 54 : 60, 1)
      const { c, d } = path.getScreenCTM()!
      const up = [-c, -d].map(part => part / Math.hypot(c, d))
      expect(up).toEqual([right, down].map(part => expect.closeTo(part)))
    }
    clearPage()
  }
})

test('a value is readable beside a small lamp, where its letters may have the colour of the page', () => {
  const colorsOn = (color: string) => {
    const options = { labelDisplay: 'on', color }
    const { root } = show(KroLedGauge, 200, 30, { value: 12345, maxValue: 20000 }, options)
    return ['fill', 'stroke'].map(name => root.querySelector('text')!.getAttribute(name))
  }
  const [letters, line] = colorsOn('#003366')
  expect(KroColorUtils.getContrast(letters!, line!)).toBeGreaterThan(4.5)
  // Dark letters are readable there, and a line would only be a stain on the gloss of the lamp.
  expect(colorsOn('#51A351')).toEqual(['rgb(0,0,0)', null])
})

const onTouchDevice = () => vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
const range = { minValue: -50, maxValue: 50 }
const editable = { readOnly: false, animationOnDataChange: 'alphaFade' }

test('pressing the mouse moves the value there, and releasing it reports the value', async () => {
  const { gauge, heard } = show(KroStatusMeterGauge, 202, 40, { ...range, value: -20 }, editable)
  await mouse.click({ x: 151, y: 20 })
  expect(heard).toEqual([['valueChange', -20, 25]])
  expect(gauge.getNumChildren()).toBe(1)

  // Also outside the gauge.
  await mouse.press({ x: 101, y: 20 })
  await mouse.move({ x: 300, y: 200 })
  expect(gauge.__getData().value).toBe(50)
  await mouse.lift({ x: 1, y: 200 })
  await mouse.move({ x: 101, y: 20 })
  expect(heard.slice(1)).toEqual([['valueChange', 25, -50]])
  expect(gauge.__getData().value).toBe(-50)
})

test.each([
  [{ readOnly: 'false' }, range],
  [{ readOnly: false }, { minValue: 5, maxValue: 5 }],
])('neither mouse nor keys change the value with the options %j and the range %j', async (options, ends) => {
  const data = { ...ends, value: -20, tooltip: 'Load' }
  const { gauge, heard, host } = show(KroStatusMeterGauge, 202, 40, data, options)
  await mouse.click({ x: 151, y: 20 })
  host.tabIndex = 0
  host.focus()
  await userEvent.keyboard('{End}')
  expect([heard, gauge.__getData().value]).toEqual([[], -20])
})

test('a finger drags the value, also past the end, and a cancelled touch restores it', async () => {
  onTouchDevice()
  const { gauge, heard } = show(KroStatusMeterGauge, 202, 40, { ...range, value: -20 }, editable)
  await finger.press({ x: 151, y: 20 })
  await finger.move({ x: 300, y: 90 })
  await finger.lift()
  expect(heard).toEqual([['valueChange', -20, 50]])
  await finger.press({ x: 101, y: 20 })
  await finger.cancel()
  await expect.poll(() => gauge.__getData().value).toBe(50)
  expect(heard).toHaveLength(1)
})

test('a second finger is ignored', () => {
  onTouchDevice()
  const { root, heard } = show(KroStatusMeterGauge, 202, 40, { ...range, value: -20 }, editable)
  const target = root.querySelector('[id^=gauge] > rect')!
  const fingers = new Map<number, Touch>()
  const send = (type: string, identifier: number, x: number) => {
    const touch = new Touch({ identifier, target, pageX: x, pageY: 20 })
    if (type === 'touchend') fingers.delete(identifier)
    else fingers.set(identifier, touch)
    const touches = [...fingers.values()]
    target.dispatchEvent(new TouchEvent(type, { bubbles: true, touches, changedTouches: [touch] }))
  }
  send('touchstart', 1, 101)
  send('touchstart', 2, 1)
  send('touchmove', 2, 11)
  send('touchend', 2, 11)
  send('touchmove', 1, 151)
  send('touchend', 1, 151)
  expect(heard).toEqual([['valueChange', -20, 25]])
})

test('new data do not replace a value that is being dragged, but are reported as the old one', async () => {
  const { gauge, heard } = show(KroStatusMeterGauge, 202, 40, { ...range, value: -20 }, editable)
  await mouse.press({ x: 151, y: 20 })
  gauge.render({ ...range, value: 10 })
  expect(gauge.__getData().value).toBe(25)
  await mouse.move({ x: 61, y: 20 })
  gauge.render({ value: 10 })
  await mouse.lift({ x: 101, y: 20 })
  expect(heard).toEqual([['valueChange', 10, -20]])
})

test('a drag goes on when the gauge loses the focus', async () => {
  const { gauge, heard, host } = show(KroStatusMeterGauge, 202, 40, { ...range, value: -20 }, editable)
  host.tabIndex = 0
  for (const hand of [finger, mouse]) {
    host.focus()
    await hand.press({ x: 151, y: 20 })
    host.blur()
    await hand.move({ x: 101, y: 20 })
    await hand.lift({ x: 101, y: 20 })
    expect(heard.splice(0)).toEqual([['valueChange', -20, 0]])
    gauge.render({ ...range, value: -20 })
  }
})

const picture = {
  source: 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>',
  width: 10,
  height: 10,
}
const pictures = { background: { images: [picture] }, indicator: { images: [picture] } }

test('the needle of a dial follows the mouse', async () => {
  const options = { readOnly: false, ...pictures }
  const data = { minValue: 0, maxValue: 100, value: 0, tooltip: 'Speed' }
  const { heard, root } = show(KroDialGauge, 100, 100, data, options)
  await mouse.move({ x: 20, y: 20 })
  const tip = document.querySelector<HTMLElement>('[id^=_kroTooltip]')!
  expect(tip.textContent).toBe('Speed')
  await mouse.press({ x: 50, y: 5 })
  expect(tip.style.visibility).toBe('hidden')
  await mouse.lift({ x: 50, y: 95 })
  expect(heard).toEqual([['valueChange', 0, 100]])
  expect(root.outerHTML).not.toContain('NaN')
})

test('a read-only dial has a tooltip, and one without a tooltip can be dragged', async () => {
  const data = { minValue: 0, maxValue: 100, value: 0 }
  const fixed = show(KroDialGauge, 100, 100, { ...data, tooltip: 'Speed' }, pictures)
  await mouse.click({ x: 50, y: 95 })
  expect(document.querySelector('[id^=_kroTooltip]')!.textContent).toBe('Speed')
  expect(fixed.heard).toEqual([])
  clearPage()
  const { heard } = show(KroDialGauge, 100, 100, data, { readOnly: false, ...pictures })
  await mouse.click({ x: 50, y: 95 })
  expect(heard).toEqual([['valueChange', 0, 100]])
})

test('a gauge that has lost its value cannot be dragged', async () => {
  onTouchDevice()
  for (const Gauge of [KroStatusMeterGauge, KroDialGauge]) {
    const { gauge, heard } = show(Gauge, 100, 100, { ...range, value: 5 }, { readOnly: false, ...pictures })
    gauge.render({ ...range, value: null })
    await finger.tap({ x: 80, y: 50 })
    expect([heard, gauge.__getData().value]).toEqual([[], null])
    clearPage()
  }
})

test('a tooltip disappears with the lamp that it belongs to', async () => {
  const { gauge } = show(KroLedGauge, 100, 60, { value: 5, tooltip: 'Charge' })
  await mouse.move({ x: 50, y: 30 })
  const tip = document.querySelector<HTMLElement>('[id^=_kroTooltip]')!
  expect(tip.style.visibility).toBe('visible')
  gauge.render({ value: null })
  expect(tip.style.visibility).toBe('hidden')
})

test.each(['none', 'auto', 'alphaFade', 'flipLeft'])(
  'after many values with the animation "%s", a gauge has no more elements than after the first',
  async animationOnDataChange => {
    const options = { animationOnDataChange, animationDuration: 50, ...pictures }
    for (const Gauge of [KroLedGauge, KroStatusMeterGauge, KroDialGauge]) {
      const { gauge, root, defs } = show(Gauge, 100, 60, { ...range, value: 1 }, options)
      const count = () => [root.querySelectorAll('*').length, defs.childElementCount]
      const first = count()
      for (let value = 0; value < 100; value++) gauge.render({ ...range, value })
      await expect.poll(count).toEqual(first)
      clearPage()
    }
  },
)

test('a destroyed gauge stays fully drawn until it is discarded, and ignores input', async () => {
  const options = { ...editable, animationOnDisplay: 'auto' }
  const { gauge, heard, root } = show(KroStatusMeterGauge, 202, 40, { ...range, value: -20 }, options)
  const bar = root.querySelector('g > g > rect')!
  expect(bar.getAttribute('width')).toBe('0')
  await mouse.press({ x: 151, y: 20 })
  gauge.render({ ...range, value: -20 })
  gauge.destroy()
  await mouse.lift({ x: 101, y: 20 })
  expect(heard).toEqual([])
  expect(root.querySelector('[fill^=url]')).not.toBeNull()
  gauge.discard()
  expect(root.querySelector('defs')!.innerHTML).toBe('')
})
