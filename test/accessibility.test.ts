import { source } from 'axe-core'
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { flow, openFeature, view, waitUntilIdle } from './feature.ts'
import { ANDROID, press, test } from './harness.ts'

declare const axe: typeof import('axe-core')

/** Returns the barriers for users of assistive technology that an automatic checker finds on a page. */
async function findBarriers(page: Page): Promise<string[]> {
  await page.waitForFunction(`!document.querySelector('.zov-view-container:not(.current)')`)
  await page.evaluate(source)
  return page.evaluate(async () => {
    // The checker knows one role per element. Screen readers treat these rows as list items that act as buttons.
    for (const row of document.querySelectorAll('[role="button listitem"]')) row.role = 'listitem'
    const { violations } = await axe.run({ resultTypes: ['violations'] })
    return violations
      .filter(({ impact }) => impact === 'critical' || impact === 'serious')
      .flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`))
  })
}

/** Pages of the sample, each with what to tap next and the text that appears then. */
test.for<[page: string, ...ways: [tapped: string, shown: string][]]>([
  ['home/home'],
  ['customers/customers', ['Alder & Finch', 'Website'], ['Call', 'Close']],
  ['customers/customers', ['Alder & Finch', 'Website'], ['Take an order', 'Quantity']],
  ['customers/customers', ['New', 'Company'], ['Save', 'OK']],
  ['orders/orders', ['Alder & Finch', 'Product']],
  ['delivery/delivery'],
  ['catalogue/catalogue'],
  ['sales/sales', ['Orders', 'Back']],
  ['maps/maps'],
  ['gallery/gallery', ['Remove…', 'Remove Earl Grey from this order?']],
])('blind users meet no barriers in the sample: %s', async ([path, ...ways], { phone }) => {
  const [feature, page] = path.split('/')
  await phone.goto(`bootstrap.html?featureRoot=${feature}&file=pages/${page}.xml`)
  await phone.locator('.zov-panelPage').waitFor()
  expect(await findBarriers(phone)).toEqual([])
  for (const [tapped, shown] of ways) {
    await phone.getByText(tapped, { exact: true }).first().tap()
    await phone.getByText(shown, { exact: true }).first().waitFor()
    expect(await findBarriers(phone)).toEqual([])
  }
})

const files = {
  'pages/a.xml': view(`
    <zov:commandButton text="Help"><zov:showPopupBehavior popupId="help"/></zov:commandButton>
    <zov:commandButton text="Next" action="b"/>
    <zov:popup id="help" animation="slideUp">
      <zov:outputText value="Call the office"/>
      <zov:commandButton text="Close"><zov:closePopupBehavior/></zov:commandButton>
    </zov:popup>
    <zov:carousel value="#{m.rows}" var="row">
      <zov:facet name="nodeStamp"><zov:carouselItem text="#{row}"><zov:inputText label="Note"/></zov:carouselItem></zov:facet>
    </zov:carousel>`),
  'pages/b.xml': view('<zov:commandButton text="Back" action="__back"/>'),
  'tavoc-mobile-config.xml': flow('a', 'b').replaceAll('turn', 'slide'),
}
const application = () => ({ beans: { m: { rows: ['One', 'Two', 'Three'] } } })

test('a popup has a role and a name, and returns the focus to its button, even after a touch', async ({
  phone,
}) => {
  await openFeature(phone, { files, application })
  await phone.locator('.p_ZOVSelected').waitFor()
  expect(await findBarriers(phone)).toEqual(['document-title: <html lang="en-US" class="zov-ios" dir="ltr">'])
  await press(phone, 'Help')
  await phone.getByRole('dialog', { name: 'Call the office' }).waitFor()
  await press(phone, 'Close')
  await expect.poll(() => phone.evaluate(() => document.activeElement!.textContent)).toBe('Help')
})

/**
 * Taps an element and returns how long the longest motion lasts that this starts, in hundredths of a second. Fading is
 * not motion, and neither is something that keeps turning while the user waits.
 */
async function timeMotion(page: Page, selector: string): Promise<number> {
  const longest = page.evaluate(async () => {
    const earlier = new Set(document.getAnimations())
    const times = [0]
    let end = Number.POSITIVE_INFINITY
    const start = () => {
      end = performance.now() + 700
    }
    window.addEventListener('touchend', start, { capture: true, once: true })
    while (performance.now() < end) {
      for (const animation of document.getAnimations()) {
        if (earlier.has(animation)) continue
        const { duration, iterations } = animation.effect!.getComputedTiming()
        const fades = (animation.effect as KeyframeEffect).getKeyframes().some(frame => 'opacity' in frame)
        if (!fades && iterations === 1) times.push(Number(duration))
      }
      await new Promise(requestAnimationFrame)
    }
    return Math.round(Math.max(...times) / 10)
  })
  await page.locator(selector).first().tap()
  return longest
}

test.for([
  ['no-preference', [50, 25, 25]],
  ['reduce', [0, 0, 0]],
] as const)('motion respects the setting of the system: %s', async ([reducedMotion, times], { phone }) => {
  await phone.emulateMedia({ reducedMotion })
  await openFeature(phone, { files, application })
  await phone.locator('.p_ZOVSelected').waitFor()
  const spin = await timeMotion(phone, '[title*="next item"]')
  const popup = await timeMotion(phone, 'text=Help')
  await press(phone, 'Close')
  await phone.getByRole('dialog').waitFor({ state: 'detached' })
  expect([spin, popup, await timeMotion(phone, 'text=Next')]).toEqual(times)
})

test('gauges in a row keep their size, also where motion is reduced', async ({ phone }) => {
  await phone.emulateMedia({ reducedMotion: 'reduce' })
  const row =
    '<zov:panelGroupLayout layout="horizontal"><krom:dialGauge/><krom:dialGauge/></zov:panelGroupLayout>'
  const page = view(row, 'xmlns:krom="urn:quorix:tavoqv:krom"')
  await openFeature(phone, { files: { 'pages/a.xml': page }, application: () => ({}) })
  await phone.locator('.krom-dialGauge svg').last().waitFor({ state: 'attached' })
  const widths = await phone.evaluate(async () => {
    const seen = new Set<number>()
    for (let frame = 0; frame < 20; frame++) {
      await new Promise(requestAnimationFrame)
      for (const gauge of document.querySelectorAll('.krom-dialGauge')) seen.add(gauge.clientWidth)
    }
    return [...seen]
  })
  expect(widths).toEqual([150])
})

test('in letters twice as large, buttons, labels and dates are still whole', async ({ phone }) => {
  const session = await phone.context().newCDPSession(phone)
  await session.send('Page.setFontSizes', { fontSizes: { standard: 32 } })
  const button = (facet: string, text: string) =>
    `<zov:facet name="${facet}"><zov:commandButton text="${text}"/></zov:facet>`
  const page = view(`
    <zov:panelPage>
      ${button('primary', 'Abbrechen')}${button('secondary', 'Absenden')}
      <zov:panelFormLayout>
        <zov:inputDate label="Besuch" inputType="datetime" value="2026-12-28T10:00:00Z"/>
        <zov:panelGroupLayout layout="horizontal">
          <zov:inputDate label="Von"/><zov:inputDate label="Bis"/>
        </zov:panelGroupLayout>
      </zov:panelFormLayout>
    </zov:panelPage>`)
  await openFeature(phone, { files: { 'pages/a.xml': page }, application: () => ({}) })
  await phone.locator('input').first().waitFor()
  const cut = await phone.locator('input, .field-label, .zov-commandButton-label').evaluateAll(elements =>
    (elements as HTMLElement[]).filter(element => {
      const { offsetWidth } = element
      element.style.cssText = 'flex: none; width: max-content; max-width: none'
      return element.offsetWidth > offsetWidth
    }),
  )
  expect(cut).toEqual([])
})

test('in letters twice as large, the picker of Android fits on the screen', async ({ open }) => {
  const phone = await open({ ...ANDROID, locale: 'de-DE' })
  const session = await phone.context().newCDPSession(phone)
  await session.send('Page.setFontSizes', { fontSizes: { standard: 32 } })
  const page = view('<zov:inputDate label="Besuch" inputType="datetime" value="2026-12-28T10:00:00Z"/>')
  await openFeature(phone, { files: { 'pages/a.xml': page }, application: () => ({}) })
  await phone.locator('.zov-inputDate-trigger-dateTime').tap()
  const picker = phone.locator('.zov-inputDate-picker-wrapper')
  expect(await picker.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0)
})

test('a browser that darkens light pages leaves these as they are', async ({ phone }) => {
  await phone.emulateMedia({ colorScheme: 'dark' })
  await openFeature(phone, { files: { 'pages/a.xml': view('<zov:outputText value="Sales"/>') }, application })
  await waitUntilIdle(phone)
  const light = await phone.screenshot()
  const session = await phone.context().newCDPSession(phone)
  await session.send('Emulation.setAutoDarkModeOverride', { enabled: true })
  expect(light.equals(await phone.screenshot())).toBe(true)
})
