import { expect } from 'vitest'
import { openFeature, read, view, write } from './feature.ts'
import { ANDROID, test } from './harness.ts'

test('the typed text, the caret and the focus stay when labels, hints and other texts change', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: {
      'pages/note.xml': view(`
        <zov:inputText id="note" label="#{note.label}" hintText="#{note.hint}" value="#{note.text}"/>
        <zov:outputText value="#{note.time}"/>`),
    },
    application: () => ({
      beans: { note: { label: 'Note', hint: 'Write', text: 'Ring twice', time: '9:00' } },
    }),
  })
  const input = phone.getByRole('textbox')
  await input.tap()
  await input.press('Home')
  await phone.keyboard.type('Please ')
  await write(phone, '#{note.label}', 'Notes')
  await write(phone, '#{note.hint}', 'Write here')
  await write(phone, '#{note.time}', '9:01')
  await phone.getByText('9:01').waitFor()
  await phone.keyboard.type('do ')
  expect(await phone.getByLabel('Notes').inputValue()).toBe('Please do Ring twice')
  expect(await input.getAttribute('placeholder')).toBe('Write here')
  expect(await read(phone, '#{note.text}')).toBe('Ring twice')
  await input.blur()
  await expect.poll(() => read(phone, '#{note.text}')).toBe('Please do Ring twice')
})

const form = view(`
  <zov:inputText label="Name" value="#{customer.name}" required="true"/>
  <zov:inputText label="PIN" value="#{customer.pin}" secret="true"/>
  <zov:inputText label="Number" value="C101" readOnly="true"/>
  <zov:inputText label="Notes" value="#{customer.notes}" rows="2"/>
  <zov:inputDate label="Next visit" value="#{customer.visit}"/>
  <zov:inputNumberSlider label="Discount" value="#{customer.discount}" maximum="25" stepSize="0.5"/>
  <zov:goLink text="Website" url="https://customer.example"/>
  <zov:commandLink text="Orders" actionListener="#{customer.count}"/>
  <zov:commandButton text="Save" actionListener="#{customer.count}"/>
  <zov:commandButton text="Delete" disabled="true"/>`)

const application = () => {
  const customer = {
    name: 'Alder',
    pin: '1234',
    notes: '',
    visit: '2024-02-29T12:00:00Z',
    discount: 7.5,
    counted: 0,
    count: () => customer.counted++,
  }
  return { beans: { customer } }
}

test('assistive technology gets the role, the name and the state of each control', async ({ tablet }) => {
  await openFeature(tablet, { files: { 'pages/customer.xml': form }, application })
  await tablet.getByText('Delete').waitFor()
  expect(await tablet.locator('.zov-view').ariaSnapshot()).toMatchInlineSnapshot(`
    "- text: Name
    - textbox "Name" [required]:
      - /placeholder: ""
      - text: Alder
    - text: PIN
    - textbox "PIN":
      - /placeholder: ""
      - text: "1234"
    - text: Number
    - textbox "Number"
    - text: Notes
    - textbox "Notes":
      - /placeholder: ""
    - text: Next visit
    - textbox "Next visit": 2024-02-29
    - text: Discount
    - slider "Discount"
    - link "Website":
      - /url: https://customer.example
    - link "Orders":
      - /url: "#"
    - button "Save"
    - button "Delete" [disabled]"
  `)
  const slider = tablet.getByRole('slider')
  const state = ['valuemin', 'valuemax', 'valuenow'].map(name => slider.getAttribute(`aria-${name}`))
  expect(await Promise.all(state)).toEqual(['0', '25', '7.5'])
})

test('the keyboard alone operates every control', async ({ tablet }) => {
  await openFeature(tablet, { files: { 'pages/customer.xml': form }, application })
  await tablet.getByText('Delete').waitFor()
  const press = async (...keys: string[]) => {
    for (const key of keys) await tablet.keyboard.press(key)
  }
  const expectValue = (name: string, value: unknown) =>
    expect.poll(() => read(tablet, `#{customer.${name}}`), { timeout: 10_000 }).toEqual(value)

  await press('Tab', 'End', 's', 'Tab')
  await expectValue('name', 'Alders')
  await press('5', 'Tab')
  await expectValue('pin', '5')
  await press('a', 'Enter', 'b', 'Tab')
  await expectValue('notes', 'a\nb')
  await press('0', '3', '0', '1', '2', '0', '2', '5', 'Tab', 'Tab')
  await expectValue('visit', '2025-03-01T12:00:00.000Z')
  await press('ArrowRight', 'ArrowUp')
  await expectValue('discount', 8.5)
  await press('ArrowLeft')
  await expectValue('discount', 8)
  await press('End')
  await expectValue('discount', 25)
  await press('Tab', 'Tab', 'Enter')
  await expectValue('counted', 1)
  await press('Tab', 'Enter')
  await expectValue('counted', 2)
  await press('Space')
  await expectValue('counted', 3)
})

test('a field for numbers accepts separators, and formats a new number like the one before', async ({
  open,
}) => {
  const phone = await open({ locale: 'de-DE', hasTouch: true })
  const page = view(`
    <zov:inputText label="Limit" value="#{customer.limit}" inputType="number">
      <zov:convertNumber minFractionDigits="2"/>
    </zov:inputText>`)
  const application = () => ({ beans: { customer: { limit: 1500 } } })
  await openFeature(phone, { files: { 'pages/limit.xml': page }, application })
  const input = phone.getByLabel('Limit')
  await expect.poll(() => input.inputValue()).toBe('1.500,00')
  await input.fill('1.234,5')
  await input.blur()
  await expect.poll(() => read(phone, '#{customer.limit}')).toBe(1234.5)
  await expect.poll(() => input.inputValue()).toBe('1.234,50')
})

test.for([
  ['ar', 'at the left', 'Call +44 117 - 0112.', 0],
  ['en', 'at the right', 'اتصل: 0117 - 0112.', 18],
] as const)(
  'a field on a page in %s begins a text %s if its language does',
  async ([lang, , text, atLeft], { phone }) => {
    const files = { 'pages/note.xml': view(`<zov:inputText value="${text}"/>`) }
    await openFeature(phone, { files, application: () => ({}) }, `&lang=${lang}`)
    const input = phone.getByRole('textbox')
    await input.click({ position: { x: 5, y: 20 } })
    expect(await input.evaluate((element: HTMLInputElement) => element.selectionStart)).toBe(atLeft)
  },
)

test('on Android, choices begin where dates do', async ({ open }) => {
  const page = await open(ANDROID)
  const content = `
    <zov:panelFormLayout>
      <zov:inputDate label="Day" value="#{stay.day}"/>
      <zov:selectManyChoice label="Room" value="a"><zov:selectItem label="A" value="a"/></zov:selectManyChoice>
    </zov:panelFormLayout>`
  await openFeature(page, {
    files: { 'pages/stay.xml': view(content) },
    application: () => ({ beans: { stay: { day: '2026-05-25' } } }),
  })
  await page.getByRole('button', { name: 'Day' }).waitFor()
  const texts = page.locator(':is(.zov-inputDate-text, .zov-selectManyChoice-text)')
  const [date, choice] = await texts.evaluateAll(elements =>
    elements.map(element => {
      const range = document.createRange()
      range.selectNodeContents(element)
      return Math.round(range.getBoundingClientRect().x)
    }),
  )
  expect(choice).toBe(date)
})
