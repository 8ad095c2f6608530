import type { Locator, Page } from 'playwright-core'
import { describe, expect } from 'vitest'
import type { Collection as CollectionClass } from '../src/container/index.ts'
import { flow, openFeature, read, view, waitUntilIdle } from './feature.ts'
import { createFinger, middleOf, type Place } from './finger.ts'
import { PHONE, TABLET, test } from './harness.ts'

declare const Collection: typeof CollectionClass
declare const ValidationException: new (message: string) => Error

const SLOW = 200

/** Opens an order on a phone with a slow Java layer. `order.heard` records the calls of its listeners. */
async function openOrder(page: Page, content: string, query = ''): Promise<void> {
  const application = () => {
    const heard: string[] = []
    let discount = 60
    const order = {
      customer: 'Ada',
      amount: 1234.5,
      urgent: false,
      colour: null,
      gift: '',
      street: '',
      get discount() {
        return discount
      },
      set discount(percent: number) {
        if (percent > 50) throw new ValidationException('At most 50 percent.')
        discount = percent
      },
      noteChange: () => heard.push(`changed to ${order.customer}`),
      noteAction: () => heard.push(`saved ${order.customer}`),
      heard,
    }
    return { beans: { order } }
  }
  const files = {
    'pages/order.xml': view(content, 'inlineStyle="height: 100%; overflow: auto"'),
    'pages/thanks.xml': view('<zov:outputText id="t" value="Thank you"/>'),
    'tavoc-mobile-config.xml': flow('order', 'thanks'),
  }
  await openFeature(page, { files, application }, query)
  await page.getByText('Save').waitFor()
  await page.evaluate(`container.standIn.delay = ${SLOW}`)
}

const space = (height: number) => `<zov:outputText inlineStyle="display: block; height: ${height}px"/>`

const SAVE = '<zov:commandButton id="save" text="Save" actionListener="#{order.noteAction}" action="thanks"/>'

describe('gestures', () => {
  for (const [name, device, press] of [
    ['finger', PHONE, (button: Locator) => button.tap()],
    ['mouse', TABLET, (button: Locator) => button.dblclick()],
    ['key', TABLET, (button: Locator) => button.press('Enter')],
  ] as const) {
    test(`a button pressed by ${name} while a field is being edited acts once, after the value`, async ({
      open,
    }) => {
      const page = await open(device)
      await openOrder(
        page,
        `<zov:inputText id="customer" label="Customer" value="#{order.customer}"
          valueChangeListener="#{order.noteChange}"/>${SAVE}`,
      )
      await page.getByLabel('Customer').click()
      await page.keyboard.press('End')
      await page.keyboard.type(' Lovelace')
      await press(page.getByRole('button', { name: 'Save' }))
      await page.getByText('Thank you').waitFor()
      expect(await read(page, '#{order.heard}')).toEqual(['changed to Ada Lovelace', 'saved Ada Lovelace'])
    })
  }

  test('scrolling with a finger presses nothing, and tapping twice acts once', async ({ phone }) => {
    await openOrder(
      phone,
      `${space(400)}
       <zov:selectBooleanSwitch id="urgent" label="Urgent" value="#{order.urgent}"/>
       <zov:listView id="list">
         <zov:listItem id="row" actionListener="#{order.noteAction}"><zov:outputText id="text" value="Row"/></zov:listItem>
       </zov:listView>
       ${SAVE.replace(' action="thanks"', '')}${space(2000)}`,
    )
    const scrollTop = () => phone.locator('.zov-view').evaluate(root => Math.round(root.scrollTop))
    const button = phone.getByText('Save')
    for (const start of [button, phone.getByText('Row'), phone.locator('.zov-selectBooleanSwitch .switch')]) {
      await slide(phone, await middleOf(start), -300)
      await expect.poll(scrollTop).toBeGreaterThan(100)
      await phone.locator('.zov-view').evaluate(root => root.scrollTo(0, 0))
    }
    const { x, y } = await middleOf(button)
    await phone.touchscreen.tap(x, y)
    await phone.touchscreen.tap(x, y)
    await phone.locator('body:not([aria-busy])').waitFor()
    await phone.touchscreen.tap(x, y)
    await expect.poll(() => read(phone, '#{order.heard}')).toEqual(['saved Ada', 'saved Ada'])
    expect(await read(phone, '#{order.urgent}')).toBe(false)
  })
})

describe('validation', () => {
  const field = (id: string, label: string, more = '') =>
    `<zov:inputText id="${id}" label="${label}" value="#{order.${id}}" ${more}/>`
  const colour = `
    <zov:selectOneChoice id="colour" label="Colour" required="true" value="#{order.colour}">
      <zov:selectItem label="Red" value="red"/>
    </zov:selectOneChoice>`
  const group = (id: string, content: string) =>
    `<zov:validationGroup id="${id}">${content}</zov:validationGroup>`
  const save = SAVE.replace(
    '/>',
    `><zov:validationBehavior group="address"/><zov:validationBehavior group="price"/>
      <zov:validationBehavior group="gifts" disabled="#{order.gift == ''}"/></zov:commandButton>`,
  )

  test('lists the mistakes in the groups of a button, which acts once they have been corrected', async ({
    phone,
  }) => {
    const page = [
      group('address', field('street', 'Street', 'required="true"') + field('customer', 'Customer')),
      group('price', colour + field('discount', 'Discount')),
      group('gifts', field('gift', 'Gift', 'required="true"')),
    ]
    await openOrder(phone, page.join('') + save)
    await phone.getByText('Save').tap()
    const message = phone.getByRole('alertdialog', { name: 'Error' })
    await message.waitFor()
    expect(await message.getByRole('listitem').allTextContents()).toEqual([
      'Street: You must enter a value.',
      'At most 50 percent.',
      'Colour: You must make at least one selection.',
    ])
    expect(await phone.locator('.zov-view-container').getAttribute('aria-hidden')).toBe('true')
    await message.getByText('OK').tap()
    await message.waitFor({ state: 'detached' })

    await phone.getByLabel('Street').fill('12 Byron Road')
    await phone.getByLabel('Colour').selectOption('Red')
    await phone.getByLabel('Discount').fill('10')
    await phone.getByText('Save').tap()
    await phone.getByText('Thank you').waitFor()
    expect(await read(phone, '#{order.heard}')).toEqual(['saved Ada'])
  })
})

describe('generic Android web view', () => {
  test('areas scroll with the finger, the inner one first', async ({ open }) => {
    const phone = await open({
      viewport: { width: 390, height: 844 },
      hasTouch: true,
      userAgent: 'Mozilla/5.0 (Linux; U; Android 4.4) AppleWebKit/534.30 Version/4.0 Mobile Safari/534.30',
    })
    const area = (id: string, height: number, content: string) =>
      `<zov:panelGroupLayout id="${id}" inlineStyle="height: ${height}px">${content}</zov:panelGroupLayout>`
    await openOrder(phone, area('outer', 600, area('inner', 300, SAVE + space(400)) + space(1000)))
    const places = () =>
      phone.evaluate(`['outer', 'inner'].map(id => document.getElementById(id).scrollTop)`) as Promise<
        number[]
      >
    await slide(phone, { x: 200, y: 250 }, -100)
    expect(await places()).toEqual([0, 100])
    await slide(phone, { x: 200, y: 250 }, -200)
    const [outer, inner] = await places()
    expect(inner).toBeLessThan(200)
    expect(outer! + inner!).toBeGreaterThan(250)
    expect(await read(phone, '#{order.heard}')).toEqual([])
  })
})

describe('amounts', () => {
  const amount = `
    <zov:inputText id="amount" label="Amount" value="#{order.amount}">
      <zov:convertNumber type="currency" currencyCode="EUR"/>
    </zov:inputText>`

  test.for([
    { lang: 'de', shown: '1.234,50 €', typed: '9.876,5' },
    { lang: 'fr', shown: '1 234,50 €', typed: '9 876,50 €' },
  ])('are read as $lang writes them', async ({ lang, shown, typed }, { phone }) => {
    await openOrder(phone, amount + SAVE, `&lang=${lang}`)
    const field = phone.getByLabel('Amount')
    expect((await field.inputValue()).replace(/\s/g, ' ')).toBe(shown)
    await field.fill(typed)
    await phone.getByText('Save').tap()
    await phone.locator('#t').waitFor()
    expect(await read(phone, '#{order.amount}')).toBe(9876.5)
  })

  test('text that is not an amount stays in its field and prevents saving', async ({ phone }) => {
    const save = SAVE.replace('/>', '><zov:validationBehavior group="price"/></zov:commandButton>')
    await openOrder(phone, `<zov:validationGroup id="price">${amount}</zov:validationGroup>${save}`)
    const field = phone.getByLabel('Amount')
    await field.fill('12x')
    for (const _ of ['first', 'second']) {
      await phone.getByText('Save').tap()
      const message = phone.getByRole('alertdialog')
      await message.getByText('Amount: "12x" is not a valid number.').waitFor()
      expect(await message.getByRole('listitem').count()).toBe(1)
      await message.getByText('OK').tap()
    }
    expect([await field.inputValue(), await read(phone, '#{order.amount}')]).toEqual(['12x', 1234.5])
    await field.fill('12')
    await phone.getByText('Save').tap()
    await phone.getByText('Thank you').waitFor()
    expect([await read(phone, '#{order.amount}'), await read(phone, '#{order.heard}')]).toEqual([
      12,
      ['saved Ada'],
    ])
  })
})

/** Moves a finger up or down the screen. It rests before it is lifted, so that scrolling stops there. */
async function slide(page: Page, { x, y }: Place, distance: number): Promise<void> {
  const finger = await createFinger(page)
  const start = Date.now() / 1000
  await finger.press({ x, y }, start)
  for (let step = 1; step <= 10; step++) {
    await finger.move({ x, y: y + (distance * step) / 10 }, start + step / 50)
  }
  await finger.move({ x, y: y + distance }, start + 1)
  await finger.lift(start + 1)
}

test.for([
  ['listView', (row: string) => `<zov:listItem>${row}</zov:listItem>`],
  ['iterator', (row: string) => row],
] as const)(
  'a command in a row (%s) is only stopped by the validation group of its own row',
  async ([tag, wrap], { phone }) => {
    await openFeature(phone, {
      files: {
        'pages/people.xml': view(`
        <zov:${tag} var="row" value="#{team.people.collectionModel}">${wrap(`
          <zov:validationGroup id="person">
            <zov:inputText label="Name" required="true" value="#{row.name}"/>
          </zov:validationGroup>
          <zov:commandButton text="Save #{row.id}" actionListener="#{team.save}">
            <zov:validationBehavior group="person"/>
          </zov:commandButton>`)}
        </zov:${tag}>`),
      },
      application: () => {
        const people = new Collection(
          [
            { id: 'a', name: 'Ann' },
            { id: 'b', name: '' },
          ],
          { key: 'id' },
        )
        const team = { people, saved: 0, save: () => void team.saved++ }
        return { beans: { team } }
      },
    })
    await phone.getByText('Save a').tap()
    await expect.poll(() => read(phone, '#{team.saved}')).toBe(1)
    await waitUntilIdle(phone)
    await phone.getByText('Save b').tap()
    await phone.getByRole('alertdialog').waitFor()
    expect(await read(phone, '#{team.saved}')).toBe(1)
  },
)

test('a button pressed while a field is being edited follows what the bean makes of the new value', async ({
  phone,
}) => {
  const reason = (id: string, attributes: string, required = 'true') =>
    `<zov:validationGroup id="${id}" ${attributes}><zov:inputText value="" required="${required}"/></zov:validationGroup>`
  const pay = (name: string, attributes: string, group = '') =>
    `<zov:commandButton text="${name}" ${attributes} actionListener="#{bill.pay}">${group}</zov:commandButton>`
  const check = (group: string, attributes = '') => `<zov:validationBehavior group="${group}" ${attributes}/>`
  const buttons = {
    'required field': pay('required field', '', check('required')),
    'group that appears': pay('group that appears', '', check('shown')),
    'group that counts': pay('group that counts', '', check('always', 'disabled="#{!bill.isLarge}"')),
    disabled: pay('disabled', 'disabled="#{bill.isLarge}"'),
    'disabled after validation': pay(
      'disabled after validation',
      'disabled="#{bill.isLarge}"',
      check('valid'),
    ),
    'hidden after validation': pay('hidden after validation', 'rendered="#{!bill.isLarge}"', check('valid')),
    hidden: pay('hidden', 'rendered="#{!bill.isLarge}"'),
  }
  await openFeature(phone, {
    files: {
      'pages/bill.xml': view(`
        <zov:inputText label="Amount" value="#{bill.amount}"><zov:convertNumber/></zov:inputText>
        ${reason('required', '', '#{bill.isLarge}')}${reason('shown', 'rendered="#{bill.isLarge}"')}
        ${reason('always', '')}${reason('valid', '', 'false')}${Object.values(buttons).join('')}`),
    },
    application: () => {
      const bill = {
        amount: 5,
        paid: [] as number[],
        get isLarge() {
          return bill.amount > 100
        },
        pay: () => void bill.paid.push(bill.amount),
      }
      return { beans: { bill } }
    },
  })
  for (const name of Object.keys(buttons)) {
    await phone.getByLabel('Amount').fill('500')
    await phone.getByText(name, { exact: true }).tap()
    await expect.poll(() => read(phone, '#{bill.amount}')).toBe(500)
    await waitUntilIdle(phone)
    expect(await read(phone, '#{bill.paid}'), name).toEqual([])
    const ok = phone.getByText('OK')
    if (await ok.isVisible()) await ok.tap()
    await phone.getByLabel('Amount').fill('5')
    await phone.getByLabel('Amount').blur()
    await phone.getByText('hidden', { exact: true }).waitFor()
  }
})

test('a command acts even if its own validation makes the model disable it', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/order.xml': view(`
        <zov:validationGroup id="fields"><zov:inputText value="#{order.amount}"/></zov:validationGroup>
        <zov:commandButton text="Send" disabled="#{order.isChanged}" actionListener="#{order.send}">
          <zov:validationBehavior group="fields"/>
        </zov:commandButton>`),
    },
    application: () => {
      const order = {
        get amount() {
          return 1
        },
        set amount(_same: number) {
          order.isChanged = true
        },
        isChanged: false,
        isSent: false,
        send: () => void (order.isSent = true),
      }
      return { beans: { order } }
    },
  })
  await phone.getByText('Send').tap()
  await expect.poll(() => read(phone, '#{order.isSent}')).toBe(true)
})

test('a refused entry is neither shown nor held against the value that a button sets instead', async ({
  phone,
}) => {
  const edit = (name: string) => `
    <zov:commandButton text="Edit ${name}">
      <zov:setPropertyListener from="#{shop.${name}}" to="#{shop.current}"/>
      <zov:setPropertyListener from="" to="#{shop.code}"/>
    </zov:commandButton>`
  await openFeature(phone, {
    files: {
      'pages/shop.xml': view(`${edit('tea')}${edit('rum')}
        <zov:validationGroup id="fields">
          <zov:inputText label="Discount" value="#{shop.current.discount}"/>
          <zov:inputText label="Code" value="#{shop.code}"/>
        </zov:validationGroup>
        <zov:commandButton text="Save" actionListener="#{shop.save}">
          <zov:validationBehavior group="fields"/>
        </zov:commandButton>`),
    },
    application: () => {
      const refuse = (text: string) => {
        if (text === 'wrong') throw new ValidationException('Refused.')
      }
      const createItem = (name: string) => ({
        name,
        get discount() {
          return '5'
        },
        set discount(text: string) {
          refuse(text)
        },
      })
      const items: Record<string, { name: string }> = { tea: createItem('tea'), rum: createItem('rum') }
      let current = items['tea']!
      const shop = {
        ...items,
        get current() {
          return current
        },
        set current({ name }) {
          current = items[name]!
        },
        get code() {
          return ''
        },
        set code(text: string) {
          refuse(text)
        },
        saved: [] as string[],
        save: () => void shop.saved.push(current.name),
      }
      return { beans: { shop } }
    },
  })
  const fields = [phone.getByLabel('Discount'), phone.getByLabel('Code')]
  for (const field of fields) {
    await field.fill('wrong')
    await field.blur()
    await phone.getByText('OK').tap()
  }
  await phone.getByText('Edit rum').tap()
  await expect.poll(() => Promise.all(fields.map(field => field.inputValue()))).toEqual(['5', ''])
  await phone.getByText('Save').tap()
  await expect.poll(() => read(phone, '#{shop.saved}')).toEqual(['rum'])
})

test('a hidden field does not show a refused entry again once the value in its place has been saved', async ({
  phone,
}) => {
  const field = (label: string) => `
    <zov:validationGroup id="${label}"><zov:inputText label="${label}" value="#{shop.code}"/></zov:validationGroup>`
  await openFeature(phone, {
    files: {
      'pages/shop.xml': view(`${field('Code')}
        <zov:commandButton text="Save" actionListener="#{shop.save}">
          <zov:validationBehavior group="Code"/>
        </zov:commandButton>
        <zov:commandButton text="Edit">
          <zov:setPropertyListener from="#{!shop.isEdited}" to="#{shop.isEdited}"/>
        </zov:commandButton>
        <zov:panelGroupLayout visible="#{shop.isEdited}">${field('New code')}</zov:panelGroupLayout>`),
    },
    application: () => {
      const shop = {
        get code() {
          return 'right'
        },
        set code(text: string) {
          if (text === 'wrong') throw new ValidationException('Refused.')
        },
        isEdited: true,
        saved: false,
        save: () => void (shop.saved = true),
      }
      return { beans: { shop } }
    },
  })
  await phone.getByLabel('New code').fill('wrong')
  await phone.getByLabel('New code').blur()
  for (const name of ['OK', 'Edit', 'Save']) await phone.getByText(name, { exact: true }).tap()
  await expect.poll(() => read(phone, '#{shop.saved}')).toBe(true)
  await phone.getByText('Edit').tap()
  expect(await phone.getByLabel('New code').inputValue()).toBe('right')
})

test('a popup opens without what has failed there before', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/shop.xml': view(`
        <zov:commandButton text="New"><zov:showPopupBehavior popupId="new"/></zov:commandButton>
        <zov:popup id="new">
          <zov:validationGroup id="fields"><zov:inputText label="Code" value="#{shop.code}"/></zov:validationGroup>
          <zov:commandButton text="Save"><zov:validationBehavior group="fields"/></zov:commandButton>
          <zov:commandButton text="Cancel"><zov:closePopupBehavior/></zov:commandButton>
        </zov:popup>`),
    },
    application: () => {
      const shop = {
        get code() {
          return 'right'
        },
        set code(_text: string) {
          throw new ValidationException('Refused.')
        },
      }
      return { beans: { shop } }
    },
  })
  await phone.getByText('New').tap()
  await phone.getByLabel('Code').fill('wrong')
  await phone.getByLabel('Code').blur()
  for (const name of ['OK', 'Save', 'OK', 'Cancel', 'New']) await phone.getByText(name).tap()
  expect(await phone.getByLabel('Code').inputValue()).toBe('right')
  expect(await phone.locator('.zov-failing').count()).toBe(0)
})
