import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import { flow, openFeature, read, view, write } from './feature.ts'
import { ANDROID, PHONE, test } from './harness.ts'

const ITEMS = '<zov:selectItems value="#{trip.sizes}"/>'

/** One of each control. The Java layer has the choices as numbers. */
const controls = view(`
    <zov:selectBooleanCheckbox label="Parking" text="Needed" value="#{trip.parking}"/>
    <zov:selectBooleanSwitch label="Breakfast" value="#{trip.breakfast}"/>
    <zov:selectOneButton label="Bed" value="#{trip.bed}">${ITEMS}</zov:selectOneButton>
    <zov:selectOneRadio label="Room" value="#{trip.room}">${ITEMS}</zov:selectOneRadio>
    <zov:selectOneChoice label="Car" value="#{trip.car}">${ITEMS}</zov:selectOneChoice>
    <zov:selectManyCheckbox label="Towels" value="#{trip.towels}">${ITEMS}</zov:selectManyCheckbox>
    <zov:selectManyChoice label="Bags" value="#{trip.bags}">${ITEMS}</zov:selectManyChoice>`)

const trip = () => ({
  beans: {
    trip: {
      sizes: { Small: 1, Medium: 2, Large: 3 },
      parking: false,
      breakfast: true,
      bed: 1,
      room: 3,
      car: 9,
      towels: [3],
      bags: [2],
    },
  },
})

const hasFocus = (element: Locator) => element.evaluate(one => one === document.activeElement)

const readTrip = (page: Page, name: string) => read(page, `#{trip.${name}}`)

test('assistive technology gets the role, the name and the state of each control', async ({ tablet }) => {
  await openFeature(tablet, { files: { 'pages/trip.xml': controls }, application: trip })
  await tablet.getByText('Towels').waitFor()
  expect(await tablet.locator('.zov-view').ariaSnapshot()).toMatchInlineSnapshot(`
    "- text: Parking
    - checkbox "Parking"
    - text: Needed Breakfast
    - checkbox "Breakfast" [checked]
    - text: Bed
    - listbox "Bed":
      - option "Small" [selected]
      - option "Medium"
      - option "Large"
    - text: Room
    - radiogroup "Room":
      - radio "Small"
      - radio "Medium"
      - radio "Large" [checked]
    - text: Car
    - combobox "Car":
      - option "Small"
      - option "Medium"
      - option "Large"
    - text: Towels
    - group "Towels":
      - checkbox "Small"
      - text: Small
      - checkbox "Medium"
      - text: Medium
      - checkbox "Large" [checked]
      - text: Large
    - text: Bags
    - listbox "Bags":
      - option "Small"
      - option "Medium" [selected]
      - option "Large""
  `)
})

test('the keyboard alone operates every control', async ({ tablet }) => {
  await openFeature(tablet, { files: { 'pages/trip.xml': controls }, application: trip })
  await tablet.getByText('Towels').waitFor()
  await tablet.evaluate('container.standIn.delay = 200')
  const press = async (...keys: string[]) => {
    for (const key of keys) await tablet.keyboard.press(key)
  }
  const expectValue = (name: string, value: unknown) =>
    expect.poll(() => readTrip(tablet, name), { timeout: 10_000 }).toEqual(value)

  await press('Tab', 'Space')
  await expectValue('parking', true)
  await press('Space')
  await expectValue('parking', false)
  await press('Tab', 'Enter')
  await expectValue('breakfast', false)
  await press('Tab', 'ArrowRight', 'ArrowRight')
  await expectValue('bed', 3)
  await press('Tab', 'ArrowDown')
  await expectValue('room', 1)
  await press('Tab', 'S')
  await expectValue('car', 1)
  await press('Tab', 'Space', 'Tab', 'Tab', 'Space')
  await expectValue('towels', [1])
  await press('Tab', 'Shift+ArrowDown', 'Tab')
  await expectValue('bags', [2, 3])
})

test('all ticks are kept when the user is faster than the Java layer', async ({ phone }) => {
  await openFeature(phone, { files: { 'pages/trip.xml': controls }, application: trip })
  const boxes = phone.getByRole('group', { name: 'Towels' }).getByRole('checkbox')
  await boxes.first().waitFor()
  await phone.evaluate('container.standIn.delay = 200')
  const places = await boxes.evaluateAll(elements => elements.map(element => element.getBoundingClientRect()))
  for (const { x, y } of places) await phone.touchscreen.tap(x + 20, y + 20)
  await expect.poll(() => readTrip(phone, 'towels')).toEqual([1, 2])
  expect(await boxes.evaluateAll(elements => elements.map(element => element.ariaChecked))).toEqual([
    'true',
    'true',
    'false',
  ])
})

test('a picker opened from a popup keeps the focus, and returns it to the popup when it closes', async ({
  open,
}) => {
  const page = await open(ANDROID)
  const popup = view(`
      <zov:commandButton text="Pack"><zov:showPopupBehavior popupId="packing" align="after"/></zov:commandButton>
      <zov:popup id="packing">
        <zov:selectManyChoice label="Bags" value="#{trip.bags}">${ITEMS}</zov:selectManyChoice>
        <zov:inputText label="Remark"/>
      </zov:popup>`)
  await openFeature(page, { files: { 'pages/packing.xml': popup }, application: trip })
  await page.getByRole('button', { name: 'Pack' }).tap()
  const control = page.getByRole('button', { name: 'Bags' })
  await control.press('Enter')
  const picker = page.getByRole('dialog', { name: 'Bags' })
  await picker.getByRole('checkbox', { name: 'Small' }).press('Space')
  // Small, Medium, Large, Set, Cancel, and around again.
  for (let count = 0; count < 8; count++) {
    await page.keyboard.press('Tab')
    expect(await page.evaluate('document.activeElement.closest(".zov-popup")')).toBe(null)
  }
  await page.keyboard.press('Escape')
  await picker.waitFor({ state: 'detached' })
  expect(await hasFocus(control)).toBe(true)
  expect(await readTrip(page, 'bags')).toEqual([2])
})

test('on Android, a picker accepts several choices, and Cancel discards them', async ({ open }) => {
  const phone = await open(ANDROID)
  const files = {
    'pages/trip.xml': controls,
    'pages/home.xml': view('<zov:outputText value="Home"/>'),
    'tavoc-mobile-config.xml': flow('trip', 'home'),
  }
  await openFeature(phone, { files, application: trip })
  const control = phone.getByRole('button', { name: 'Bags' })
  const picker = phone.getByRole('dialog', { name: 'Bags' })
  await expect.poll(() => control.textContent()).toContain('Medium')

  await control.tap()
  await picker.getByRole('checkbox', { name: 'Large' }).tap()
  await picker.getByRole('button', { name: 'Cancel' }).tap()
  await picker.waitFor({ state: 'detached' })
  expect(await readTrip(phone, 'bags')).toEqual([2])

  await control.press('Enter')
  expect(await picker.getByRole('checkbox', { checked: true }).allTextContents()).toEqual(['Medium'])
  await picker.getByRole('checkbox', { name: 'Small' }).press('Space')
  await picker.getByRole('button', { name: 'Set' }).press('Enter')
  await expect.poll(() => control.textContent()).toContain('2 Items')
  await expect.poll(() => readTrip(phone, 'bags')).toEqual([1, 2])
  expect(await hasFocus(control)).toBe(true)

  await control.tap()
  await phone.evaluate(`tavo.qv.api.zov.doNavigation('home')`)
  await phone.getByText('Home').waitFor()
  expect(await picker.count()).toBe(0)
})

test('an empty required choice keeps the user on the page until they choose', async ({ phone }) => {
  const files = {
    'pages/size.xml': view(`
        <zov:validationGroup id="choices">
          <zov:selectOneChoice label="Size" value="#{order.size}" required="true">
            <zov:selectItems value="#{order.sizes}"/>
          </zov:selectOneChoice>
        </zov:validationGroup>
        <zov:commandButton text="Next" action="thanks"><zov:validationBehavior group="choices"/></zov:commandButton>`),
    'pages/thanks.xml': view('<zov:outputText value="Size #{order.size}"/>'),
    'tavoc-mobile-config.xml': flow('size', 'thanks'),
  }
  const application = () => ({ beans: { order: { size: null, sizes: { Small: 1, Large: 3 } } } })
  await openFeature(phone, { files, application })
  await phone.getByRole('button', { name: 'Next' }).tap()
  await phone.getByText('Size: You must make at least one selection.').waitFor()
  await phone.getByRole('button', { name: 'OK' }).tap()

  await phone.getByLabel('Size').selectOption('Small')
  await phone.getByRole('button', { name: 'Next' }).tap()
  await phone.getByText('Size 1').waitFor()
})

const SIZES = ['Small', 'Medium', 'Large']
  .map((label, at) => `<zov:selectItem label="${label}" value="${at + 1}"/>`)
  .join('')

test('choices written in a page document stand for numbers and Booleans, and are stored as such', async ({
  open,
}) => {
  const phone = await open(PHONE)
  const content = `
    <zov:selectOneButton label="Parking" value="#{trip.parking}">
      <zov:selectItem label="Yes" value="true"/><zov:selectItem label="No" value="false"/>
    </zov:selectOneButton>
    <zov:selectOneChoice label="Car" value="#{trip.room}">${SIZES}</zov:selectOneChoice>
    <zov:selectManyCheckbox label="Towels" value="#{trip.towels}">${SIZES}</zov:selectManyCheckbox>`
  await openFeature(phone, { files: { 'pages/trip.xml': view(content) }, application: trip })
  const chosen = phone.locator('[aria-selected=true], [aria-checked=true]')
  await expect.poll(() => chosen.count()).toBe(2)
  expect(await phone.getByRole('option', { selected: true }).allTextContents()).toEqual(['No', 'Large'])
  await phone.getByText('Yes').tap()
  await phone.getByLabel('Car').selectOption('Medium')
  for (const size of ['Large', 'Small', 'Large']) await phone.getByRole('checkbox', { name: size }).tap()
  await expect.poll(() => readTrip(phone, 'towels')).toEqual([1, 3])
  expect([await readTrip(phone, 'parking'), await readTrip(phone, 'room')]).toEqual([true, 2])
})

test('the picker on Android keeps values that it does not show, and follows its items while open', async ({
  open,
}) => {
  const phone = await open(ANDROID)
  const content = `
    <zov:selectManyChoice label="Bags" value="#{trip.bags}">${SIZES}
      <zov:selectItems value="#{trip.more}"/>
    </zov:selectManyChoice>`
  await openFeature(phone, {
    files: { 'pages/trip.xml': view(content) },
    application: () => ({ beans: { trip: { bags: [2, 9], more: { Huge: 4 } as object } } }),
  })
  const control = phone.getByRole('button', { name: 'Bags' })
  const item = (name: string) => phone.getByRole('checkbox', { name })
  const set = phone.getByRole('button', { name: 'Set' })
  await control.tap()
  await set.tap()
  await expect.poll(() => readTrip(phone, 'bags')).toEqual([2, 9])

  await control.press('Enter')
  for (const name of ['Small', 'Huge']) await item(name).tap()
  await item('Small').focus()
  await write(phone, '#{trip.more}', { Tiny: 0 })
  await item('Tiny').waitFor()
  expect(await phone.getByRole('checkbox', { checked: true }).allTextContents()).toEqual(['Small', 'Medium'])
  expect(await hasFocus(item('Small'))).toBe(true)
  await set.press('Enter')
  await expect.poll(() => readTrip(phone, 'bags')).toEqual([1, 2])
  expect(await hasFocus(control)).toBe(true)
})

test('a switch and a message are in the language of the user', async ({ phone }) => {
  const content = `
    <zov:selectBooleanSwitch label="Breakfast" value="#{trip.breakfast}"/>
    <zov:commandButton text="Book" actionListener="#{trip.book}"/>`
  await openFeature(phone, { files: { 'pages/trip.xml': view(content) }, application: trip }, '&lang=de')
  await phone.getByText('EIN', { exact: true }).waitFor()
  await phone.getByText('Book').tap()
  await phone.getByRole('alertdialog', { name: 'Fehler' }).waitFor()
})

test('the picker on Android keeps the ticks when records arrive as new copies', async ({ open }) => {
  const phone = await open(ANDROID)
  const content = `
    <zov:selectManyChoice label="Bags" value="#{trip.bags}">
      <zov:selectItems value="#{trip.offers}"/>
    </zov:selectManyChoice>`
  const offer = (size: number) => ({ label: `Size ${size}`, value: { size } })
  await openFeature(phone, {
    files: { 'pages/trip.xml': view(content) },
    application: () => ({ beans: { trip: { bags: [], offers: [] } } }),
  })
  await write(phone, '#{trip.offers}', [offer(1), offer(2)])
  await phone.getByRole('button', { name: 'Bags' }).tap()
  await phone.getByRole('checkbox', { name: 'Size 2' }).tap()
  await write(phone, '#{trip.offers}', [offer(1), offer(2), offer(3)])
  await phone.getByRole('checkbox', { name: 'Size 3' }).waitFor()
  await phone.getByRole('button', { name: 'Set' }).tap()
  await expect.poll(() => readTrip(phone, 'bags')).toEqual([{ size: 2 }])
})
