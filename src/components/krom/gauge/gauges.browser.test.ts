import $ from 'jquery'
import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { KroAgent } from '#toolkit'
import { finger, mouse } from '../../../page/gestures/test-support.ts'
import { showSales } from '../test-support.ts'
import { DefaultDialGaugeStyle } from './dial-styles.ts'

afterEach(() => vi.restoreAllMocks())

const svg = () => document.querySelector('#gauge svg')!
const texts = () => Array.from(svg()?.querySelectorAll('text') ?? [], ({ textContent }) => textContent)

test.each([
  ['', '65'],
  ['value="#{shop.reached}"', '40'],
  ['value="#{shop.unknown}"', 'None yet'],
  ['value="#{shop.missing}"', 'None yet'],
  ['value="#{shop.word}"', 'None yet'],
  ['value="#{shop.blank}"', 'None yet'],
])('a gauge with the value %j shows %s', async (value, text) => {
  await showSales(`<krom:dialGauge id="gauge" ${value} labelDisplay="on" emptyText="None yet"/>`, [], {
    reached: 40,
    unknown: null,
    word: 'many',
    blank: '',
  })
  await vi.waitFor(() => expect(texts()).toEqual([text]))
})

test('thresholds can come from the model', async () => {
  const limits = [100, 70, 30].map(limit => ({ limit, color: `rgb(0,0,${limit})` }))
  await showSales(
    `<krom:ledGauge id="gauge" value="50">
      <zov:iterator var="row" value="#{shop.limits}">
        <krom:threshold maxValue="#{row.limit}" color="#{row.color}"/>
      </zov:iterator>
    </krom:ledGauge>`,
    [],
    { limits },
  )
  await vi.waitFor(() => expect(svg().querySelector('circle')!.getAttribute('fill')).toBe('rgb(0,0,70)'))
})

test('a value with more digits than the limits of its range is shown completely', async () => {
  const gauge = (attributes: string) =>
    `<krom:statusMeterGauge ${attributes} labelDisplay="on" inlineStyle="width: 300px; height: 40px">
      <krom:gaugeLabelFormat><zov:convertNumber maxFractionDigits="2"/></krom:gaugeLabelFormat>
    </krom:statusMeterGauge>`
  await showSales(gauge('value="9.25" maxValue="10"') + gauge('value="1500" maxValue="100"'), [])
  const shown = () => Array.from(document.querySelectorAll('svg text'), ({ textContent }) => textContent)
  await vi.waitFor(() => expect(shown()).toEqual(['9.25', '1,500']))
})

test('a scaled value that is too long for a dial is shortened', async () => {
  await showSales(
    `<krom:dialGauge id="gauge" value="4000" maxValue="9000" labelDisplay="on" inlineStyle="width: 100px; height: 100px">
      <krom:gaugeLabelFormat scaling="thousand"/>
    </krom:dialGauge>`,
    [],
  )
  await vi.waitFor(() => expect(texts()).toEqual(['4K']))
})

test('a label follows the currency of the model, until the model hides its format', async () => {
  const { container } = await showSales(
    `<krom:dialGauge id="gauge" value="40" labelDisplay="on">
      <krom:gaugeLabelFormat rendered="#{shop.isAmount}">
        <zov:convertNumber type="currency" currencyCode="#{shop.currency}"/>
      </krom:gaugeLabelFormat>
    </krom:dialGauge>`,
    [],
    { currency: 'EUR', isAmount: true },
  )
  await vi.waitFor(() => expect(texts()).toEqual(['€40.00']))
  container.write('#{shop.currency}', 'USD')
  await vi.waitFor(() => expect(texts()).toEqual(['$40.00']))
  container.write('#{shop.isAmount}', false)
  await vi.waitFor(() => expect(texts()).toEqual(['40']))
})

test.each(['ltr', 'rtl'])(
  'a drawing fills its element inside the padding, whatever the direction and alignment of texts (%s)',
  async dir => {
    const style = `direction: ${dir}; text-align: end; padding: 8px; width: 80px; height: 40px; box-sizing: content-box`
    await showSales(`<krom:statusMeterGauge value="50" inlineStyle="${style}"/>`, [])
    const box = () => document.querySelector('.krom-statusMeterGauge svg')?.getBoundingClientRect()
    await vi.waitFor(() => expect(box()).toMatchObject({ width: 80, height: 40 }))
    const place = document.querySelector('.krom-statusMeterGauge')!.getBoundingClientRect()
    expect(box()).toMatchObject({ x: place.x + 8, y: place.y + 8 })
  },
)

test('a drawing uses the styles that the classes of surrounding elements define', async () => {
  document.head.append(
    Object.assign(document.createElement('style'), { textContent: '.night .krom-gaugeLabel { color: red }' }),
  )
  const { container, shop } = await showSales(
    `<zov:group styleClass="#{shop.theme}"><zov:group>
      <krom:statusMeterGauge value="50" labelDisplay="on" inlineStyle="width: 80px; height: 40px"/>
    </zov:group></zov:group>`,
    [],
    { theme: 'day' },
  )
  const color = () => document.querySelector('.krom-statusMeterGauge text')?.getAttribute('fill')
  await vi.waitFor(() => expect(color()).toBe('rgb(47, 79, 79)'))
  container.change(() => (shop.theme = 'night'))
  await vi.waitFor(() => expect(color()).toBe('rgb(255, 0, 0)'))
})

test('a new value updates the drawing, a new background replaces it', async () => {
  const { container, shop } = await showSales(
    `<krom:dialGauge id="gauge" value="#{shop.reached}" background="#{shop.face}" labelDisplay="on">
      <krom:gaugeLabelFormat><zov:convertNumber type="percent"/></krom:gaugeLabelFormat>
    </krom:dialGauge>`,
    [],
    { reached: 0.4, face: 'domeDark' },
  )
  await vi.waitFor(() => expect(texts()).toEqual(['40%']))
  const drawing = svg()
  container.change(() => (shop.reached = 0.7))
  await vi.waitFor(() => expect(texts()).toEqual(['70%']))
  expect(svg()).toBe(drawing)
  container.change(() => (shop.face = 'circleLight'))
  await vi.waitFor(() => expect(svg().innerHTML).toContain('light/bg-circle'))
  // The value must be readable on its new background, and the needle must neither cover it nor have its colour.
  expect(svg().querySelector('text')!.getAttribute('fill')).toBe('rgb(0, 0, 0)')
  expect(svg().innerHTML).toContain('light/needle')
})

test.each(['needleLight', 'needleDark'])('around the value, the face shows through %s', async name => {
  const { anchorX, anchorY, images } = DefaultDialGaugeStyle.indicators[name]!
  const picture = new Image()
  picture.src = images[0]!.source.replace('css', '/src/styles')
  await picture.decode()
  const surface = document.createElement('canvas').getContext('2d')!
  surface.drawImage(picture, -anchorX, -anchorY)
  expect(surface.getImageData(0, 0, 1, 1).data[3]).toBe(0)
})

test('a custom dial picture without a source is reported once', async () => {
  const lines = vi.spyOn(console, 'error')
  const images = [{ width: 200, height: 200 }]
  vi.stubGlobal('CustomDialGaugeStyle', { backgrounds: { company: { images, indicatorLength: 1 } } })
  const { container, shop } = await showSales(
    '<krom:dialGauge id="gauge" value="#{shop.reached}" background="company" labelDisplay="on"/>',
    [],
    { reached: 40 },
  )
  await vi.waitFor(() => expect(texts()).toEqual(['40']))
  container.change(() => (shop.reached = 70))
  await vi.waitFor(() => expect(texts()).toEqual(['70']))
  const told = lines.mock.calls.flat().filter(line => String(line).includes('CustomDialGaugeStyle'))
  expect(told).toEqual([
    'ZOV-ERROR: CustomDialGaugeStyle.backgrounds.company has a picture without "source".',
  ])
  vi.unstubAllGlobals()
})

test.each(['finger', 'mouse'])(
  'dragging a value with a %s is neither a tap nor a swipe, and a value that the model refuses is reset',
  async pointer => {
    vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(pointer === 'finger')
    const { container, shop } = await showSales(
      '<krom:statusMeterGauge id="gauge" value="#{shop.reached}" readOnly="false" actionListener="#{shop.open}"/>',
      [],
      { reached: 40, open: vi.fn() },
    )
    await vi.waitFor(() => expect(svg()?.querySelector('rect')).toBeTruthy())
    const onSwipe = vi.fn()
    $(svg()).parents().eq(1).swipe(onSwipe)
    const { x, y, width } = svg().getBoundingClientRect()
    const at = (share: number) => ({ x: x + share * width, y: y + 10 })
    const hand = pointer === 'mouse' ? mouse : finger
    await hand.press(at(0.3))
    await hand.move(at(0.6))
    await hand.move(at(0.9))
    await hand.lift(at(1))
    await vi.waitFor(() => expect(shop.reached).toBeGreaterThan(80))
    expect([onSwipe.mock.calls.length, shop.open.mock.calls.length]).toEqual([0, 0])

    const { parentElement: gauge } = svg()
    await vi.waitFor(() => expect(gauge!.ariaValueText).toBe(String(Math.round(shop.reached))))
    const bar = () => svg().querySelector('rect')!.getBoundingClientRect().width
    const before = bar()
    container.failNext('setValue')
    await hand.press(at(0.9))
    await hand.move(at(0.3))
    expect(bar()).toBeLessThan(before)
    await hand.lift(at(0.3))
    await vi.waitFor(() => expect(bar()).toBe(before))
  },
)

test('a screen reader gets the value of the model when a drag is cancelled', async () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  const { container } = await showSales(
    '<krom:statusMeterGauge id="gauge" value="#{shop.reached}" maxValue="#{shop.most}" readOnly="false"/>',
    [],
    { reached: 40, most: 100 },
  )
  const gauge = document.querySelector('#gauge')!
  const heard = () => [gauge.ariaValueNow, gauge.ariaValueText, gauge.ariaValueMax]
  await vi.waitFor(() => expect(heard()).toEqual(['40', '40', '100']))
  await finger.press(svg())
  container.write('#{shop.most}', 200)
  await vi.waitFor(() => expect(heard()[2]).toBe('200'))
  await finger.cancel()
  expect(heard()).toEqual(['40', '40', '200'])
})

test('keys change the value as they do for a slider, and a screen reader gets the formatted value', async () => {
  const { shop } = await showSales(
    `<krom:dialGauge id="gauge" value="#{shop.reached}" readOnly="#{shop.isFixed}" shortDesc="Reached">
      <zov:convertNumber/>
    </krom:dialGauge>`,
    [],
    { reached: 54.8516866131485, isFixed: false },
  )
  const gauge = () => document.querySelector<HTMLElement>('#gauge')!
  const heard = () => [gauge().role, gauge().ariaLabel, gauge().ariaValueText]
  await vi.waitFor(() => expect(heard()).toEqual(['slider', 'Reached', '55']))
  await userEvent.tab()
  expect(document.activeElement).toBe(gauge())
  await userEvent.keyboard('{ArrowUp}{ArrowUp}')
  await vi.waitFor(() => expect(shop.reached).toBe(56))
  await userEvent.keyboard('{Home}{ArrowLeft}{ArrowRight}')
  await vi.waitFor(() => expect(shop.reached).toBe(1))
  await vi.waitFor(() => expect(heard()).toEqual(['slider', 'Reached', '1']))
})

test('a read-only gauge is a picture, and fires an action only if something listens to it', async () => {
  const { container } = await showSales(
    `<krom:ledGauge id="gauge" value="5" maxValue="10" shortDesc="Unpaid">
      <zov:setPropertyListener type="valueChange" from="#{shop.open}" to="#{shop.opened}"/>
    </krom:ledGauge>`,
    [],
    { open: 1, opened: 0 },
  )
  const gauge = document.querySelector<HTMLElement>('#gauge')!
  await vi.waitFor(() =>
    expect([gauge.role, gauge.ariaLabel, gauge.tabIndex]).toEqual(['img', 'Unpaid: 5.0', -1]),
  )
  container.requests.length = 0
  await mouse.click(gauge)
  expect([document.body.ariaBusy, container.requests]).toEqual([null, []])
})
