import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Collection as CollectionClass, Container } from '../src/container/index.ts'
import { openFeature, view, write } from './feature.ts'
import { createFinger, middleOf, type Place } from './finger.ts'
import { test } from './harness.ts'

declare const Collection: typeof CollectionClass
declare const container: { standIn: Container }
declare const jQuery: JQueryStatic

const carousel = (attributes = '') => `
  <zov:carousel id="products" value="#{bindings.products.collectionModel}" var="row" ${attributes}>
    <zov:facet name="nodeStamp">
      <zov:carouselItem text="#{row.name}"><zov:outputText value="#{row.name}"/></zov:carouselItem>
    </zov:facet>
  </zov:carousel>`

/** Forty products, of which the web view gets 25 at a time. */
const application = () => {
  const rows = Array.from({ length: 40 }, (_, at) => ({ id: `P${at + 1}`, name: `Product ${at + 1}` }))
  const products = new Collection(rows, { key: 'id' })
  return {
    beans: { state: { locked: false, note: 'Old', shown: 'list' } },
    bindings: { 'pages/products.xml': { products } },
  }
}

async function open(page: Page, content: string, query?: string): Promise<void> {
  await openFeature(page, { files: { 'pages/products.xml': view(content) }, application }, query)
  await page.locator('.p_ZOVSelected').first().waitFor()
  await page.locator('.zov-loading').waitFor({ state: 'hidden' })
}

const current = (page: Page) => page.locator('.p_ZOVSelected')
const button = (page: Page, direction: 'next' | 'previous') => page.getByTitle(`to the ${direction} item`)

async function expectPosition(page: Page, number: number, count = 40): Promise<void> {
  await page.getByText(`${number} of ${count}`, { exact: true }).waitFor()
  await current(page).getByText(`Product ${number}`, { exact: true }).waitFor()
}

/** Returns the left edge of an item on each frame, until it stops moving. */
function watch(page: Page, item: number): Promise<number[]> {
  return page.evaluate(async key => {
    const element = document.querySelector(`[data-zovRk=${key}]`)!
    const seen: number[] = []
    while (seen.length < 5 || new Set(seen.slice(-5)).size > 1 || seen[0] === seen.at(-1)) {
      await new Promise(requestAnimationFrame)
      seen.push(element.getBoundingClientRect().left)
    }
    return [...new Set(seen)]
  }, `P${item}`)
}

test('tapping an arrow turns the strip by one item, frame by frame, to its exact place', async ({
  phone,
  tablet,
}) => {
  for (const page of [phone, tablet]) {
    await open(page, carousel())
    const place = await current(page).boundingBox()
    const frames = watch(page, 2)
    await (page === phone ? button(page, 'next').tap() : button(page, 'next').click())
    await expectPosition(page, 2)
    expect((await frames).length).toBeGreaterThan(3)
    expect(await current(page).boundingBox()).toEqual(place)
  }
})

test('missing rows are fetched, and no more are shown than the page allows', async ({ phone }) => {
  await open(phone, carousel('maxRows="10"'))
  await expectPosition(phone, 1, 10)
  expect(await phone.locator('.zov-carousel_item').count()).toBe(10)
})

test('a held button repeats its step, and releasing it adds one more', async ({ phone }) => {
  await phone.clock.install()
  await open(phone, carousel())
  await phone.clock.pauseAt(Date.now() + 60_000)
  const finger = await createFinger(phone)
  const { x, y } = (await button(phone, 'next').boundingBox())!
  const onButton = { x: x + 9, y: y + 9 }

  await finger.press(onButton)
  await phone.clock.runFor(1350)
  await expectPosition(phone, 4)
  await finger.lift()
  await expectPosition(phone, 5)

  await finger.press(onButton)
  await phone.clock.runFor(1150)
  await expectPosition(phone, 6)
  await finger.cancel()
  await phone.clock.runFor(5000)
  await expectPosition(phone, 6)
})

test('dragging along the strip turns it, and does not scroll the page', async ({ phone }) => {
  const filler = '<zov:outputText value="-" inlineStyle="display:block;height:300px"/>'
  await open(phone, filler + carousel('orientation="vertical"') + filler.repeat(3))
  const scroller = phone.locator('.zov-view')
  await scroller.evaluate(element => {
    element.style.cssText = 'height: 100%; overflow: auto'
    element.scrollTop = 200
  })
  await swipe(phone, current(phone), { x: 0, y: -150 })
  await expectPosition(phone, 2)
  expect(await scroller.evaluate(element => element.scrollTop)).toBe(200)

  // The bar can be tapped where it is visible, even when the page has scrolled.
  const bar = phone.locator('.zov-carousel_spin-bar')
  const { height } = (await bar.boundingBox())!
  await bar.tap({ position: { x: 16, y: height - 1 } })
  await expectPosition(phone, 40)
})

test('dragging out and back, or across the strip, keeps the current item', async ({ phone }) => {
  await open(phone, carousel('auxiliaryOffset="0"'))
  await swipe(phone, current(phone), { x: -200, y: 0 }, { x: 0, y: 0 })
  await expectPosition(phone, 1)
  await swipe(phone, current(phone), { x: 0, y: -100 })
  await expectPosition(phone, 1)
  await swipe(phone, current(phone), { x: -200, y: 0 })
  await expectPosition(phone, 2)
})

test('the first move of a drag stops a running spin', async ({ phone }) => {
  await open(phone, carousel())
  const running = () =>
    phone.evaluate(() => {
      const items = document.querySelector('.zov-carousel_view')!
      return items.getAnimations({ subtree: true }).length
    })
  const session = await phone.context().newCDPSession(phone)
  await session.send('Animation.enable')
  await session.send('Animation.setPlaybackRate', { playbackRate: 0.01 })
  const finger = await createFinger(phone)
  await button(phone, 'next').tap()
  expect(await running()).toBeGreaterThan(0)
  await finger.press({ x: 190, y: 100 })
  await finger.move({ x: 160, y: 100 })
  expect(await running()).toBe(0)
  await finger.lift()
  await expectPosition(phone, 2)
})

test('the bar, the thumb, the wheel and the items at the side turn the strip', async ({ tablet }) => {
  await open(tablet, carousel())
  const bar = tablet.locator('.zov-carousel_spin-bar')
  const { x, y, width } = (await bar.boundingBox())!
  await tablet.mouse.click(x + width / 2 + 5, y + 16)
  await expectPosition(tablet, 21)
  await tablet.mouse.click(x + width / 2 + 25, y + 16)
  await expectPosition(tablet, 22)

  const thumb = (await bar.locator('[role=presentation]').boundingBox())!
  await tablet.mouse.move(thumb.x + 9, thumb.y + 9)
  await tablet.mouse.down()
  await tablet.mouse.move(x + width, thumb.y + 9, { steps: 5 })
  await tablet.mouse.up()
  await expectPosition(tablet, 40)

  await tablet.mouse.move(x + width / 2, y - 100)
  await tablet.mouse.wheel(0, -100)
  await expectPosition(tablet, 39)
  await tablet.locator('[data-zovRk=P37]').click({ position: { x: 5, y: 50 } })
  await expectPosition(tablet, 37)
})

test.for([
  ['ltr', 'horizontal', ['ArrowRight', 'ArrowLeft']],
  ['rtl', 'horizontal', ['ArrowLeft', 'ArrowRight']],
  ['ltr', 'vertical', ['ArrowDown', 'ArrowUp']],
] as const)(
  'the arrow keys turn a strip: %s, %s',
  async ([dir, orientation, [next, previous]], { tablet }) => {
    await open(tablet, carousel(`orientation="${orientation}"`), `&dir=${dir}`)
    await tablet.locator('.zov-carousel').focus()
    for (const [key, number] of [
      [next, 2],
      [`Shift+${next}`, 40],
      [previous, 39],
      [`Shift+${previous}`, 1],
    ] as const) {
      await tablet.keyboard.press(key)
      await expectPosition(tablet, number)
    }
  },
)

test('in a strip from right to left, the next items are on the left and move in from there', async ({
  phone,
}) => {
  await open(phone, carousel(), '&dir=rtl')
  const [first, next] = await Promise.all(
    ['P1', 'P2'].map(key => phone.locator(`[data-zovRk=${key}]`).boundingBox()),
  )
  expect(next!.x).toBeLessThan(first!.x)
  await swipe(phone, current(phone), { x: 100, y: 0 })
  await expectPosition(phone, 2)
})

test('after a spin, contents are notified of their new size, even if the listener of another item throws', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(
    /Problem calling resize on a child of carouselItem id="products:P1:/,
    /Broken/,
    /JSHandle@node/,
  )
  await open(phone, carousel())
  await phone.evaluate(() => {
    const listen = (key: string, hear: () => void) =>
      jQuery(`[data-zovRk=${key}] .zov-outputText`).on('resize', hear)
    listen('P1', () => {
      throw new Error('Broken')
    })
    listen('P2', () => document.body.setAttribute('data-heard', 'true'))
  })
  await button(phone, 'next').tap()
  await phone.locator('[data-heard]').waitFor()
})

test('the text under the current item follows the model', async ({ phone }) => {
  const items = carousel('controlArea="none"').replace('text="#{row.name}"', 'text="#{state.note}"')
  await open(phone, items)
  await write(phone, '#{state.note}', 'New')
  await phone.locator('.zov-carousel_caption').getByText('New').waitFor()
})

test('changing one row keeps the items of the others and the position of the strip', async ({ phone }) => {
  await open(phone, carousel())
  await button(phone, 'next').tap()
  await expectPosition(phone, 2)
  const [strip, other] = await Promise.all(
    ['.zov-carousel', '[data-zovRk=P3] .zov-carouselItem'].map(part => phone.locator(part).elementHandle()),
  )
  const name = "#{bindings.products.collectionModel.treeNodeBindings.providers['P2'].name}"
  await write(phone, name, 'Changed')
  await phone.locator('.zov-carousel_caption').getByText('Changed').waitFor()
  await current(phone).getByText('Changed').waitFor()
  for (const element of [strip, other]) expect(await element!.evaluate(part => part.isConnected)).toBe(true)

  // The items also stay when the current one is removed and another one is added.
  await phone.evaluate(() =>
    container.standIn.change(() => {
      const products = container.standIn.read('#{bindings.products}') as CollectionClass<any>
      products.rows = [{ id: 'new', name: 'New' }, ...products.rows.toSpliced(1, 1)]
    }),
  )
  await current(phone).getByText('Product 3').waitFor()
  expect(await other!.evaluate(part => part.isConnected)).toBe(true)
})

test.for([
  ['controlArea="full"', ['products::sp', 'products::sti', 'products::sn']],
  ['controlArea="none"', []],
  ['disabled="true"', []],
] as const)(
  'with %s, Tab moves the focus only through the current item, and back',
  async ([attribute, controls], { tablet }) => {
    const items = carousel(attribute).replace('outputText', 'inputText')
    await open(tablet, `${items}<zov:inputText id="after"/>`)
    const focused = () => tablet.evaluate(() => document.activeElement!.id)
    const stops = ['products', 'products:P1:', ...controls, 'after']
    await tablet.locator('.zov-carousel').focus()
    for (const stop of stops.slice(1)) {
      await tablet.keyboard.press('Tab')
      expect(await focused()).toContain(stop)
    }
    for (const stop of stops.toReversed().slice(1)) {
      await tablet.keyboard.press('Shift+Tab')
      expect(await focused()).toContain(stop)
    }
    // Other keys and scripts cannot move the focus into the other items either.
    await tablet.locator('[data-zovRk=P3] input').evaluate((input: HTMLElement) => input.focus())
    expect(await focused()).toBe('products')
  },
)

test('the current item is kept when rendered again and after visiting another page', async ({ phone }) => {
  const files = {
    'pages/products.xml': view(
      `${carousel('currentItemKey="P1" disabled="#{state.locked}"')}
      <zov:commandButton text="Details" action="details"/>`,
    ),
    'pages/details.xml': view('<zov:commandButton text="Back" action="__back"/>'),
    'tavoc-mobile-config.xml': `
      <tavoc-mobile-config>
        <view id="products"><page>/pages/products.xml</page></view>
        <view id="details"><page>/pages/details.xml</page></view>
        <control-flow-rule>
          <from-activity-id>products</from-activity-id>
          <control-flow-case>
            <from-outcome>details</from-outcome>
            <to-activity-id>details</to-activity-id>
          </control-flow-case>
        </control-flow-rule>
      </tavoc-mobile-config>`,
  }
  await openFeature(phone, { files, application })
  await button(phone, 'next').tap()
  await expectPosition(phone, 2)

  await write(phone, '#{state.locked}', true)
  await phone.locator('.zov-carousel.zov-disabled').waitFor()
  await expectPosition(phone, 2)
  await button(phone, 'next').tap({ force: true })
  expect(new URL(phone.url()).hash).toBe('')

  await phone.getByText('Details').tap()
  await phone.getByText('Back').tap()
  await expectPosition(phone, 2)
})

test.for([
  [
    'popup',
    '<zov:showPopupBehavior popupId="details"/>',
    (content: string) => `<zov:popup id="details">${content}</zov:popup>`,
    '<zov:closePopupBehavior/>',
  ],
  [
    'splitter',
    '<zov:setPropertyListener from="details" to="#{state.shown}"/>',
    (content: string) => `
      <zov:panelSplitter selectedItem="#{state.shown}" inlineStyle="height: 400px">
        <zov:panelItem id="list"/><zov:panelItem id="details">${content}</zov:panelItem>
      </zov:panelSplitter>`,
    '<zov:setPropertyListener from="list" to="#{state.shown}"/>',
  ],
] as const)(
  'a %s opens with the item that the user has chosen, even if they turned away from it last time',
  async ([, show, around, hide], { phone }) => {
    const close = `<zov:commandButton text="Close">${hide}</zov:commandButton>`
    const content = `
      <zov:commandButton text="Details">
        <zov:setPropertyListener from="P3" to="#{state.note}"/>${show}
      </zov:commandButton>
      ${around(carousel('currentItemKey="#{state.note}"') + close)}`
    await openFeature(phone, { files: { 'pages/products.xml': view(content) }, application })
    for (let time = 0; time < 2; time++) {
      await phone.getByText('Details').tap()
      await expectPosition(phone, 3)
      await button(phone, 'next').tap()
      await expectPosition(phone, 4)
      await phone.getByText('Close').tap()
      await phone.locator('.zov-carousel').waitFor({ state: 'detached' })
    }
  },
)

test('a carousel continues at the item that the user has edited in its place', async ({ phone }) => {
  const content = `
    <zov:panelGroupLayout rendered="#{not state.locked}">${carousel('currentItemKey="P1"')}</zov:panelGroupLayout>`
  await open(phone, content)
  await button(phone, 'next').tap()
  await expectPosition(phone, 2)
  await write(phone, '#{state.locked}', true)
  await phone.locator('.zov-carousel').waitFor({ state: 'detached' })
  await write(phone, '#{state.locked}', false)
  await expectPosition(phone, 2)
})

test('hidden carousels are laid out when they are shown', async ({ phone }) => {
  const hidden = carousel('inlineStyle="display:none"')
  await openFeature(phone, {
    files: { 'pages/products.xml': view(hidden + hidden.replace('"products"', '"others"')) },
    application,
  })
  await phone.locator('.zov-carousel').nth(1).waitFor({ state: 'attached' })
  for (const element of await phone.locator('.zov-carousel').all()) {
    await element.evaluate(({ style }) => style.removeProperty('display'))
    await element.locator('.p_ZOVSelected').getByText('Product 1', { exact: true }).waitFor()
  }
})

test('a held item pops out, and does so again after a spin', async ({ phone }) => {
  await open(phone, carousel('auxiliaryPopOut="hover"'))
  const size = (await current(phone).boundingBox())!.width
  const atSide = phone.locator('[data-zovRk=P2]')
  for (let time = 0; time < 2; time++) {
    const { x, y, width } = (await atSide.boundingBox())!
    const finger = await createFinger(phone)
    await finger.press({ x: x + width - 9, y: y + 99 })
    await expect.poll(async () => (await atSide.boundingBox())!.width).toBe(size)
    await expectPosition(phone, 1)
    await finger.lift()
    await expectPosition(phone, 2)
    await button(phone, 'previous').tap()
    await expectPosition(phone, 1)
    await expect.poll(async () => (await atSide.boundingBox())!.width).toBe(width)
  }
})

test('a carousel without rows says so, and can be dragged without harm', async ({ phone }) => {
  const empty = carousel().replace('bindings.products.collectionModel', 'state.products')
  await openFeature(phone, {
    files: { 'pages/products.xml': view(empty) },
    application: () => ({ beans: { state: { products: [] } } }),
  })
  await swipe(phone, phone.getByText('No items to display'), { x: -100, y: 0 })
  await phone.getByText('No items to display').waitFor()
})

test('a preview has three items to show what the page will be like', async ({ phone, expectedErrors }) => {
  expectedErrors.push(/404/)
  await openFeature(phone, { files: { 'pages/products.xml': view(carousel()) } }, '&zov_dtmode=true')
  await phone.getByText('1 of 3').waitFor()
})

test('a mistake in the page is reported on the screen, and in short lines on the console of a phone', async ({
  open: openDevice,
  expectedErrors,
}) => {
  expectedErrors.push(/./)
  const phone = await openDevice({ userAgent: 'AppleWebKit/537.36 Chrome/140.0 Mobile Safari/537.36' })
  const lines: string[] = []
  phone.on('console', message => message.type() === 'error' && lines.push(...message.text().split('\n')))
  const alert = phone.waitForEvent('dialog')
  const opened = openFeature(phone, {
    files: { 'pages/products.xml': view(carousel().replace('nodeStamp', 'stamp')) },
    application,
  })
  const dialog = await alert
  expect(dialog.message()).toContain('nodeStamp facet missing from carousel')
  await dialog.dismiss()
  await opened
  await expect.poll(() => lines[0]).toMatch(/^\[1 of \d+\]: \[ASSERT\] Carousel: Assertion failed$/)
})

test('the sample shows pictures of its products', async ({ phone }) => {
  await phone.goto('bootstrap.html?featureRoot=catalogue&file=pages/catalogue.xml')
  const picture = phone.getByRole('img', { name: 'Arabica beans, light roast' })
  await button(phone, 'next').first().tap()
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0)
})

/** Presses a finger on the middle of an element, moves it to each offset in turn, and lifts it. */
async function swipe(page: Page, from: Locator, ...ways: Place[]): Promise<void> {
  const start = await middleOf(from)
  const finger = await createFinger(page)
  await finger.press(start)
  let last = { x: 0, y: 0 }
  for (const to of ways) {
    for (let step = 1; step <= 5; step++) {
      const along = (name: 'x' | 'y') => start[name] + last[name] + ((to[name] - last[name]) * step) / 5
      await finger.move({ x: along('x'), y: along('y') })
    }
    last = to
  }
  await finger.lift()
}
