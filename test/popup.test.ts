import { expect } from 'vitest'
import type { Collection as CollectionClass, Container } from '../src/container/index.ts'
import { flow, openFeature, read, view, write } from './feature.ts'
import { test } from './harness.ts'

declare const Collection: typeof CollectionClass
declare const container: { standIn: Container }

const files = {
  'pages/order.xml': view(`
    <zov:panelPage>
      <zov:facet name="secondary">
        <zov:commandButton id="help" text="Help">
          <zov:showPopupBehavior popupId="help" alignId="help" align="before"/>
        </zov:commandButton>
      </zov:facet>
    </zov:panelPage>
    <zov:popup id="help" autoDismiss="true" animation="slideUp">
      <zov:outputText value="Call the office"/>
      <zov:commandButton text="Check" actionListener="#{order.check}"/>
      <zov:commandButton text="Close"><zov:closePopupBehavior/></zov:commandButton>
      <zov:commandButton text="Go on" action="thanks"/>
    </zov:popup>`),
  'pages/thanks.xml': view('<zov:outputText value="Thank you"/>'),
  'tavoc-mobile-config.xml': flow('order', 'thanks'),
}

test('a popup lies within the page and beneath messages, and leaves nothing behind', async ({ tablet }) => {
  await openFeature(tablet, {
    files,
    application: () => ({
      beans: {
        order: {
          check() {
            throw new Error('Nothing is ordered.')
          },
        },
      },
    }),
  })
  const button = (name: string) => tablet.getByRole('button', { name, exact: true })
  const popup = tablet.getByRole('dialog')
  const covers = tablet.locator('.zov-popup:not(.popup-holder), .popupTransparentScreen')

  await button('Help').focus()
  await tablet.keyboard.press('Enter')
  await popup.getByText('Call the office').waitFor()
  // There is no room above the button.
  await expect.poll(async () => (await popup.boundingBox())!.y).toBeLessThan(20)
  const { x, y, width } = (await popup.boundingBox())!
  expect(y).toBeGreaterThanOrEqual(0)
  expect(x + width).toBeLessThanOrEqual(1024)

  await button('Check').click()
  await tablet.getByText('Nothing is ordered.').waitFor()
  await button('OK').click()
  await tablet.getByText('Nothing is ordered.').waitFor({ state: 'detached' })

  await button('Dismiss popup').click({ position: { x: 10, y: 700 } })
  await expect.poll(() => covers.count()).toBe(0)
  expect(await tablet.evaluate(() => document.activeElement!.textContent)).toBe('Help')

  await tablet.keyboard.press('Enter')
  await popup.waitFor()
  await tablet.keyboard.press('Escape')
  await expect.poll(() => covers.count()).toBe(0)

  for (const close of ['Close', 'Go on']) {
    await button('Help').click()
    await button(close).click()
    await expect.poll(() => covers.count()).toBe(0)
  }
  await tablet.getByText('Thank you').waitFor()
  const isHidden = await tablet
    .locator('.zov-view-container')
    .evaluate(element => (element as HTMLElement).inert)
  expect(isHidden).toBe(false)
})

test('navigating from a popup closes all popups, and does not affect the lists of the next view', async ({
  phone,
}) => {
  const list = (rows: string, attributes = '') => `
    <zov:listView id="rows" var="row" value="#{shop.${rows}}" ${attributes}>
      <zov:listItem action="stock"><zov:outputText value="#{row}"/></zov:listItem>
    </zov:listView>`
  const show = (id: string) => `
    <zov:commandButton text="Show ${id}"><zov:showPopupBehavior popupId="${id}"/></zov:commandButton>`
  await openFeature(phone, {
    files: {
      'pages/shop.xml': view(`
        ${show('menu')}
        <zov:popup id="menu">${show('more')}</zov:popup>
        <zov:popup id="more">${list('menu')}</zov:popup>`),
      'pages/stock.xml': view(list('stock', 'fetchSize="2"')),
      'tavoc-mobile-config.xml': flow('shop', 'stock'),
    },
    application: () => ({ beans: { shop: { menu: ['All'], stock: ['Tea', 'Milk', 'Salt'] } } }),
  })
  for (const text of ['Show menu', 'Show more', 'All']) await phone.getByText(text).tap()
  await phone.getByText('Milk').waitFor()
  await expect.poll(() => phone.locator('.zov-popup, .popupTransparentScreen').count()).toBe(0)

  // The popup had a list with the same id, which showed all of its rows.
  await phone.evaluate(() =>
    container.standIn.change(() => {
      const shop = container.standIn.read('#{shop}') as { stock: string[] }
      shop.stock = ['Rice', ...shop.stock]
    }),
  )
  await phone.getByText('Rice').waitFor()
  expect(await phone.locator('.zov-listItem').allTextContents()).toEqual(['Rice', 'Tea', 'Load More Rows...'])
})

test('a page shows its latest values even while the popup that led to it is fading out', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: {
      'pages/order.xml': view(`
        <zov:commandButton text="More"><zov:showPopupBehavior popupId="more"/></zov:commandButton>
        <zov:popup id="more">
          <zov:outputText id="number" value="No number"/>
          <zov:commandButton text="Send" action="sent"/>
        </zov:popup>`),
      'pages/sent.xml': view('<zov:outputText id="number" value="Number: #{order.number}"/>'),
      'tavoc-mobile-config.xml': flow('order', 'sent'),
    },
    application: () => ({ beans: { order: { number: 0 } } }),
  })
  await phone.evaluate(`zov.registerTransitionHandler('turn', async (current, next) => {
    current.remove()
    container.standIn.write('#{order.number}', 5065)
  })`)
  await phone.getByText('More').tap()
  await phone.getByText('Send').tap()
  await phone.getByText('Number: 5065').waitFor()
  await expect.poll(() => phone.locator('.zov-popup').count()).toBe(0)
  await phone.getByText('Number: 5065').waitFor()
})

test('the user can type in a popup while the page beneath is rendered again, and closing it loses nothing', async ({
  tablet,
}) => {
  await openFeature(tablet, {
    files: {
      'pages/order.xml': view(`
        <zov:commandButton text="Remark"><zov:showPopupBehavior popupId="remark"/></zov:commandButton>
        <zov:outputText value="Sold out" rendered="#{order.isLate}"/>
        <zov:popup id="remark" autoDismiss="true" inlineStyle="height: 200px">
          <zov:spacer height="900"/>
          <zov:inputText label="Text" value="#{order.remark}"/>
        </zov:popup>`),
    },
    application: () => ({ beans: { order: { remark: '', isLate: false } } }),
  })
  await tablet.getByText('Remark').click()
  const text = tablet.getByRole('textbox')
  await text.click()
  await tablet.keyboard.type('Please ')
  const place = () => tablet.getByRole('dialog').evaluate(element => element.scrollTop)
  const before = await place()
  expect(before).toBeGreaterThan(0)
  await tablet.evaluate(() =>
    container.standIn.change(() => {
      const order = container.standIn.read('#{order}') as { isLate: boolean }
      order.isLate = true
    }),
  )
  await tablet.getByText('Sold out').waitFor()
  await tablet.keyboard.type('hurry')
  expect(await text.inputValue()).toBe('Please hurry')
  expect(await place()).toBe(before)
  const input = await text.elementHandle()
  await tablet.keyboard.press('Escape')
  // A popup that is fading out takes no more input.
  const hasFocus = await input!.evaluate(field => {
    field.focus()
    return field === document.activeElement
  })
  expect(hasFocus).toBe(false)
  await expect.poll(() => read(tablet, '#{order.remark}')).toBe('Please hurry')
})

test.for([
  ['its group', '<zov:panelGroupLayout rendered="#{t.isOpen}">', '', '</zov:panelGroupLayout>'],
  ['the popup itself', '', 'rendered="#{t.isOpen}"', ''],
])(
  'a popup stores the typed text and closes when %s is no longer rendered',
  async ([, before, own, after], { phone }) => {
    await openFeature(phone, {
      files: {
        'pages/remark.xml': view(`
        <zov:commandButton text="Open"><zov:showPopupBehavior popupId="p"/></zov:commandButton>
        <zov:outputText value="#{t.note}"/>
        ${before}<zov:popup id="p" ${own}><zov:inputText value="#{t.remark}"/></zov:popup>${after}`),
      },
      application: () => ({ beans: { t: { isOpen: true, remark: 'Ring', note: 'Draft' } } }),
    })
    const open = phone.getByRole('button', { name: 'Open' })
    const input = phone.getByRole('textbox')
    await open.tap()
    await input.tap()
    await input.press('End')
    await phone.keyboard.type(' twice')
    // This only renders the surrounding group again.
    await write(phone, '#{t.note}', 'Sent')
    await phone.getByText('Sent').waitFor()
    expect(await input.inputValue()).toBe('Ring twice')

    await write(phone, '#{t.isOpen}', false)
    await expect.poll(() => phone.locator('.zov-popup, .popupTransparentScreen').count()).toBe(0)
    expect(await read(phone, '#{t.remark}')).toBe('Ring twice')
    await write(phone, '#{t.isOpen}', true)
    await open.tap()
    await expect.poll(() => input.inputValue()).toBe('Ring twice')
  },
)

test('a popup in a row belongs to that row, and is placed at its element', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/lines.xml': view(`
        <zov:iterator var="line" value="#{order.lines}">
          <zov:commandButton id="edit" text="Edit #{line.name}">
            <zov:showPopupBehavior popupId="line" alignId="edit"/>
          </zov:commandButton>
          <zov:popup id="line" autoDismiss="true"><zov:inputText value="#{line.name}"/></zov:popup>
        </zov:iterator>`),
    },
    application: () => ({ beans: { order: { lines: [{ name: 'Tea' }, { name: 'Jam' }] } } }),
  })
  const button = phone.getByText('Edit Jam')
  await button.tap()
  expect(await phone.getByRole('textbox').inputValue()).toBe('Jam')
  const below = (await button.boundingBox())!
  expect((await phone.getByRole('dialog').boundingBox())!.y).toBeGreaterThanOrEqual(below.y + below.height)
  // The popup is removed with its row.
  await write(phone, '#{order.lines}', [{ name: 'Tea' }])
  await expect
    .poll(() => phone.locator('.zov-popup:not(.popup-holder), .popupTransparentScreen').count())
    .toBe(0)
  await phone.getByText('Edit Tea').tap()
  expect(await phone.getByRole('textbox').inputValue()).toBe('Tea')
})

test('when a popup covers another one, only the upper one takes input', async ({ phone }) => {
  const button = (text: string, behavior = '') => `
    <zov:commandButton text="${text}" actionListener="#{t.press}">${behavior}</zov:commandButton>`
  await openFeature(phone, {
    files: {
      'pages/a.xml': view(`
        ${button('Open', '<zov:showPopupBehavior popupId="lower"/>')}
        <zov:popup id="lower" inlineStyle="height:300px">
          ${button('More', '<zov:showPopupBehavior popupId="upper" alignId="below"/>')}${button('Delete')}
        </zov:popup>
        <zov:spacer height="400"/><zov:outputText id="below" value="Below"/>
        <zov:popup id="upper">${button('Close', '<zov:closePopupBehavior/>')}</zov:popup>`),
    },
    application: () => {
      const t = { pressed: 0, press: () => void t.pressed++ }
      return { beans: { t } }
    },
  })
  await phone.getByText('Open').tap()
  await phone.getByText('More').tap()
  const close = phone.getByText('Close')
  await close.waitFor()
  await phone.getByText('Delete').tap({ force: true })
  await close.tap()
  await phone.locator('.zov-popup', { hasText: 'Close' }).waitFor({ state: 'detached' })
  expect(await read(phone, '#{t.pressed}')).toBe(3)
  await phone.getByText('Delete').tap()
  await expect.poll(() => read(phone, '#{t.pressed}')).toBe(4)
})

test('closing a popup returns the focus to what opened it, even through another popup', async ({
  tablet,
}) => {
  const show = (id: string) => `<zov:showPopupBehavior popupId="${id}"/>`
  await openFeature(tablet, {
    files: {
      'pages/a.xml': view(`
        <zov:commandButton text="Edit #{t.name}">${show('edit')}</zov:commandButton>
        <zov:popup id="edit" autoDismiss="true">
          <zov:inputText label="Name" value="#{t.name}"/>
          <zov:commandButton text="Show help">${show('help')}<zov:closePopupBehavior/></zov:commandButton>
          <zov:commandButton text="Close for help"><zov:closePopupBehavior/>${show('help')}</zov:commandButton>
        </zov:popup>
        <zov:commandButton text="Phone">${show('help')}</zov:commandButton>
        <zov:popup id="help" autoDismiss="true"><zov:outputText value="Call the office"/></zov:popup>`),
    },
    application: () => ({ beans: { t: { name: '' } } }),
  })
  const button = (name: string) => tablet.getByRole('button', { name })
  const focused = () => tablet.evaluate(() => document.activeElement!.textContent)
  for (const name of ['Show help', 'Close for help']) {
    await button('Edit').press('Enter')
    // This renders the button again.
    await tablet.getByRole('textbox').fill(name)
    await button(name).press('Enter')
    await tablet.getByText('Call the office').waitFor()
    await expect.poll(() => tablet.getByRole('dialog').count()).toBe(1)
    await tablet.keyboard.press('Escape')
    await expect.poll(() => tablet.getByRole('dialog').count()).toBe(0)
    expect(await focused()).toBe(`Edit ${name}`)
  }
  await button('Phone').press('Enter')
  await tablet.getByText('Call the office').waitFor()
  await tablet.keyboard.press('Escape')
  await expect.poll(focused).toBe('Phone')
})

// On a busy machine, the second tap can come too late for a double tap.
test('a double tap on the button that opens a popup does not dismiss the popup again', { retry: 3 }, async ({
  phone,
}) => {
  await openFeature(phone, { files, application: () => ({}) })
  const { x, y } = (await phone.getByText('Help').boundingBox())!
  for (let tap = 0; tap < 2; tap++) {
    await phone.touchscreen.tap(x + 5, y + 5)
    await phone.waitForTimeout(100)
  }
  await phone.waitForTimeout(400)
  const screen = phone.getByRole('button', { name: 'Dismiss popup' })
  expect(await screen.count()).toBe(1)
  await screen.tap({ position: { x: 10, y: 700 } })
  await screen.waitFor({ state: 'detached' })
})

test('a command closes the popup around it even if that removes its own row', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/order.xml': view(`
        <zov:commandButton text="Goods"><zov:showPopupBehavior popupId="goods"/></zov:commandButton>
        <zov:popup id="goods">
          <zov:listView var="row" value="#{order.goods.collectionModel}">
            <zov:listItem>
              <zov:commandButton text="Remove #{row.name}">
                <zov:setPropertyListener from="#{row.name}" to="#{order.removed}"/>
                <zov:actionListener binding="#{order.remove}"/>
                <zov:closePopupBehavior/>
              </zov:commandButton>
            </zov:listItem>
          </zov:listView>
        </zov:popup>`),
    },
    application: () => {
      const order = {
        goods: new Collection([{ name: 'Tea' }, { name: 'Milk' }], { key: 'name' }),
        removed: '',
        remove() {
          order.goods.rows = order.goods.rows.filter(({ name }) => name !== order.removed)
        },
      }
      return { beans: { order } }
    },
  })
  await phone.getByText('Goods').tap()
  await phone.getByText('Remove Tea').tap()
  await phone.getByText('Remove Tea').waitFor({ state: 'detached' })
  await expect.poll(() => phone.locator('.popupTransparentScreen').count()).toBe(0)
})

test('a popup validates its fields even if the one around it has been closed', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/order.xml': view(`
        <zov:commandButton text="Edit"><zov:showPopupBehavior popupId="order"/></zov:commandButton>
        <zov:popup id="order">
          <zov:commandButton text="Address">
            <zov:showPopupBehavior popupId="address"/><zov:closePopupBehavior popupId="order"/>
          </zov:commandButton>
          <zov:popup id="address">
            <zov:validationGroup id="fields">
              <zov:inputText label="Town" required="true" value="#{order.town}"/>
            </zov:validationGroup>
            <zov:commandButton text="Save"><zov:validationBehavior group="fields"/></zov:commandButton>
          </zov:popup>
        </zov:popup>`),
    },
    application: () => ({ beans: { order: { town: '' } } }),
  })
  for (const name of ['Edit', 'Address', 'Save']) await phone.getByText(name, { exact: true }).tap()
  await phone.getByText('Town: You must enter a value.').waitFor()
})
