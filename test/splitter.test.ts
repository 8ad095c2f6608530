import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { openFeature, read, view, write } from './feature.ts'
import { test } from './harness.ts'

const PORTRAIT = { width: 768, height: 1024 }
const LANDSCAPE = { width: 1024, height: 768 }

const content = view(`
  <zov:panelPage>
    <zov:panelSplitter selectedItem="#{shop.shown}" animation="slideLeft">
      <zov:facet name="navigator">
        <zov:listView var="row" value="#{shop.topics}">
          <zov:listItem>
            <zov:setPropertyListener from="#{row.item}" to="#{shop.shown}"/>
            <zov:outputText value="#{row.name}"/>
          </zov:listItem>
        </zov:listView>
      </zov:facet>
      <zov:panelItem id="even"><zov:outputText value="Even content"/></zov:panelItem>
      <zov:panelItem id="odd"><zov:outputText value="Odd content"/></zov:panelItem>
    </zov:panelSplitter>
  </zov:panelPage>`)

/** Returns the parts that are visible, each with its left and right edge. */
const parts = (page: Page) =>
  page.evaluate(() => {
    const shown: Record<string, [number, number]> = {}
    for (const part of ['contentContainer', 'navLandscape', 'navPortrait', 'button']) {
      const element = document.querySelector(`.zov-panelSplitter_${part}`)!
      const { left, right, width } = element.getBoundingClientRect()
      const isSeen = width > 0 && right > 0 && getComputedStyle(element).visibility === 'visible'
      if (isSeen) shown[part] = [Math.round(left), Math.round(right)]
    }
    return shown
  })

test('other content of a page is placed above its splitter, not covered by it', async ({ phone }) => {
  const button =
    '<zov:commandButton text="Odd"><zov:setPropertyListener from="odd" to="#{shop.shown}"/></zov:commandButton>'
  await openFeature(phone, {
    files: { 'pages/shop.xml': content.replace('<zov:panelSplitter', `${button}$&`) },
    application: () => ({ beans: { shop: { shown: 'even', topics: [] } } }),
  })
  await phone.getByText('Even content').waitFor()
  await phone.getByRole('button', { name: 'Odd' }).tap()
  await phone.getByText('Odd content').waitFor()
})

test('the navigator follows the orientation of the device, and keeps its position', async ({ tablet }) => {
  await tablet.setViewportSize(PORTRAIT)
  await openFeature(tablet, {
    files: { 'pages/shop.xml': content },
    application: () => ({
      beans: {
        shop: {
          shown: 'even',
          topics: Array.from({ length: 60 }, (_, at) => ({
            name: `Topic ${at}`,
            item: at % 2 ? 'odd' : 'even',
          })),
        },
      },
    }),
  })
  const closed = { contentContainer: [30, 768], button: [0, 26] }
  await tablet.getByText('Even content').waitFor()
  expect(await parts(tablet)).toEqual(closed)

  const toggle = tablet.getByTitle('Navigator toggle')
  await toggle.click()
  await expect
    .poll(() => parts(tablet))
    .toEqual({ contentContainer: [30, 768], navPortrait: [0, 320], button: [320, 346] })
  await tablet.getByText('Topic 41').scrollIntoViewIfNeeded()
  const place = () => tablet.getByText('Topic 41').evaluate(element => element.getBoundingClientRect().top)
  const scrolled = () =>
    tablet.getByText('Topic 41').evaluate(element => element.closest('[role="navigation"]')!.scrollTop)
  const before = await scrolled()
  expect(before).toBeGreaterThan(0)
  await tablet.getByText('Topic 41').click()
  await tablet.getByText('Odd content').waitFor()
  await expect.poll(() => tablet.locator('.zov-panelItem').count()).toBe(1)
  await expect.poll(() => parts(tablet)).toEqual(closed)

  await tablet.setViewportSize(LANDSCAPE)
  await expect.poll(() => parts(tablet)).toEqual({ contentContainer: [320, 1024], navLandscape: [0, 320] })
  expect(await scrolled()).toBe(before)
  expect(await place()).toBeLessThan(LANDSCAPE.height)
  await tablet.setViewportSize(PORTRAIT)
  await expect.poll(() => parts(tablet)).toEqual(closed)
  expect(await scrolled()).toBe(before)
  await toggle.click()
  await tablet.getByText('Topic 40').click()
  await tablet.getByText('Even content').waitFor()
})

test('the keyboard of an upright tablet does not affect the navigator', async ({ tablet }) => {
  await tablet.setViewportSize(PORTRAIT)
  await openFeature(tablet, {
    files: {
      'pages/shop.xml': view(`
        <zov:panelPage>
          <zov:panelSplitter>
            <zov:facet name="navigator"><zov:inputText label="Find"/></zov:facet>
            <zov:panelItem id="item"><zov:outputText value="Content"/></zov:panelItem>
          </zov:panelSplitter>
        </zov:panelPage>`),
    },
    application: () => ({}),
  })
  await tablet.getByTitle('Navigator toggle').click()
  await tablet.getByLabel('Find').click()
  await tablet.keyboard.type('te')
  await tablet.setViewportSize({ ...PORTRAIT, height: 600 })
  // Observers have been notified by then.
  await tablet.evaluate(() => new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done))))
  await tablet.keyboard.type('a')
  expect(await tablet.getByLabel('Find').inputValue()).toBe('tea')
  await tablet.setViewportSize({ width: 1024, height: 500 })
  await expect.poll(() => parts(tablet)).toHaveProperty('navLandscape')
})

test('a text being typed in the navigator is stored when the device is rotated', async ({ phone }) => {
  // Simulates the browsers that do not notify a field that loses the focus by being moved.
  await phone.addInitScript(() => {
    const { append } = Element.prototype
    const ignore = (event: Event) => event.stopImmediatePropagation()
    Element.prototype.append = function (...nodes) {
      for (const type of ['change', 'blur']) addEventListener(type, ignore, true)
      append.apply(this, nodes)
      for (const type of ['change', 'blur']) removeEventListener(type, ignore, true)
    }
  })
  await phone.setViewportSize(LANDSCAPE)
  await openFeature(phone, {
    files: {
      'pages/shop.xml': view(`
        <zov:panelSplitter>
          <zov:facet name="navigator"><zov:inputText label="Search" value="#{shop.topic}"/></zov:facet>
          <zov:panelItem id="even"><zov:outputText value="Even content"/></zov:panelItem>
        </zov:panelSplitter>`),
    },
    application: () => ({ beans: { shop: { topic: '' } } }),
  })
  await phone.getByLabel('Search').fill('Bread')
  await phone.setViewportSize(PORTRAIT)
  await expect.poll(() => read(phone, '#{shop.topic}')).toBe('Bread')
})

test('a text being typed is stored when the model selects another item, and the old one takes no more input', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: {
      'pages/shop.xml': view(`
        <zov:panelSplitter selectedItem="#{shop.shown}" animation="slideLeft">
          <zov:panelItem id="search"><zov:inputText label="Search" value="#{shop.topic}"/></zov:panelItem>
          <zov:panelItem id="found"><zov:outputText value="Found"/></zov:panelItem>
        </zov:panelSplitter>`),
    },
    application: () => ({ beans: { shop: { topic: '', shown: 'search' } } }),
  })
  await phone.getByLabel('Search').fill('Bread')
  // On a slow machine, the transition may be over before the test hears of it.
  const isInert = phone.waitForFunction('document.querySelector(".zov-panelItem[inert]")')
  await write(phone, '#{shop.shown}', 'found')
  await isInert
  await phone.getByText('Found').waitFor()
  await expect.poll(() => phone.locator('.zov-panelItem').count()).toBe(1)
  expect(await read(phone, '#{shop.topic}')).toBe('Bread')
  expect(await phone.getByRole('alertdialog').count()).toBe(0)
})

test('a popup closes when the model selects another item than the one around it', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/shop.xml': view(`
        <zov:panelSplitter selectedItem="#{shop.shown}" animation="slideLeft">
          <zov:panelItem id="list">
            <zov:commandButton text="Sort"><zov:showPopupBehavior popupId="orders"/></zov:commandButton>
            <zov:popup id="orders"><zov:outputText value="By name"/></zov:popup>
          </zov:panelItem>
          <zov:panelItem id="details"><zov:commandButton text="Buy"/></zov:panelItem>
        </zov:panelSplitter>`),
    },
    application: () => ({ beans: { shop: { shown: 'list' } } }),
  })
  await phone.getByRole('button', { name: 'Sort' }).tap()
  await phone.getByRole('dialog').getByText('By name').waitFor()
  await write(phone, '#{shop.shown}', 'details')
  // It would also block the new item.
  await phone.getByRole('button', { name: 'Buy' }).tap()
  expect(await phone.getByRole('dialog').count()).toBe(0)
})

test('a map is still complete while the splitter turns from it', async ({ tablet }) => {
  await openFeature(tablet, {
    files: {
      'pages/shop.xml': view(
        `<zov:panelSplitter selectedItem="#{shop.shown}" animation="slideLeft">
          <zov:panelItem id="map">
            <krom:thematicMap basemap="usa"><krom:areaLayer layer="states"/></krom:thematicMap>
          </zov:panelItem>
          <zov:panelItem id="list"/>
        </zov:panelSplitter>`,
        'xmlns:krom="urn:quorix:tavoqv:krom"',
      ),
    },
    application: () => ({ beans: { shop: { shown: 'map' } } }),
  })
  await tablet.addStyleTag({ content: '.transitioning { transition-duration: 1s !important }' })
  const countStates = () =>
    tablet
      .locator('.krom-thematicMap path')
      .evaluateAll(paths => paths.filter(path => getComputedStyle(path).fill !== 'none').length)
  await expect.poll(countStates).toBeGreaterThan(50)
  const states = await countStates()
  await write(tablet, '#{shop.shown}', 'list')
  await tablet.locator('.zov-panelItem.transitioning').first().waitFor()
  expect(await countStates()).toBe(states)
})

test('a splitter in an item of another one fills that item', async ({ tablet }) => {
  await openFeature(tablet, {
    files: {
      'pages/shop.xml': view(`
        <zov:panelPage><zov:panelSplitter><zov:panelItem id="outer">
          <zov:panelSplitter><zov:panelItem id="inner"><zov:outputText value="Content"/></zov:panelItem></zov:panelSplitter>
        </zov:panelItem></zov:panelSplitter></zov:panelPage>`),
    },
    application: () => ({}),
  })
  await tablet.getByText('Content').waitFor()
  expect(await tablet.locator('#inner').boundingBox()).toEqual({ x: 0, y: 0, width: 1024, height: 768 })
})
