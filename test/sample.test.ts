import { expect } from 'vitest'
import { createFinger, middleOf } from './finger.ts'
import { press, test } from './harness.ts'

// This test is long, so it has its own timeout. Each step has one, too, and reports what was missing.
test('the sample leads through its features, from the login to the logout', { timeout: 120_000 }, async ({
  phone,
}) => {
  const open = async (feature: string) => {
    await phone.getByRole('link', { name: feature }).tap()
    await phone.getByRole('heading', { name: feature }).waitFor()
  }
  await phone.goto('')
  await phone.getByRole('heading', { name: 'Field Sales' }).waitFor()
  await phone.getByLabel('Username').fill('ada')
  await phone.getByLabel('Password').fill('welcome')
  await press(phone, 'Login')

  await open('Customers')
  await press(phone, 'New')
  await press(phone, 'Save')
  await phone.getByText('Town: You must enter a value.').waitFor()
  await press(phone, 'OK')
  await phone.getByLabel('Company').fill('Finch & Sons')
  await phone.getByLabel('Town').fill('Bristol')
  await phone.getByLabel('Phone').fill('0117 496 0300')
  await phone.getByLabel('Website').fill('www.finch.example')
  await press(phone, 'Save')
  await phone.getByText('Customers: 13').waitFor()
  await phone.waitForFunction('!zov?.transitioning')
  await phone.getByText('Finch & Sons').tap()
  const website = phone.getByRole('link', { name: 'www.finch.example' })
  expect(await website.getAttribute('href')).toBe('https://www.finch.example')
  await press(phone, 'Call')
  await phone.getByRole('dialog').getByText('0117 496 0300').waitFor()
  await press(phone, 'Close')
  await phone.getByRole('dialog').waitFor({ state: 'detached' })
  await press(phone, 'Navigator toggle')
  await phone.getByRole('navigation').getByText('Orders').tap()
  await phone.getByText('No orders yet').waitFor()

  await press(phone, 'Take an order')
  // The field is already visible while its page is still moving in.
  await phone.locator('.current').getByLabel('Product').selectOption('Espresso blend, 1 kg')
  await phone.getByLabel('Quantity').fill('0')
  await press(phone, 'Add to order')
  await phone.getByText('Enter a whole number of 1 or more.').waitFor()
  await press(phone, 'OK')
  await phone.getByLabel('Quantity').fill('2')
  await press(phone, 'Add to order')
  await phone.getByText('2 × 1 kg').waitFor()
  await phone.getByLabel('Product').selectOption('Earl Grey, 100 bags')
  await press(phone, 'Add to order')
  await phone.getByRole('listitem').filter({ hasText: 'Earl Grey' }).getByText('Remove').tap()
  await phone.getByText('1 × 100 bags').waitFor({ state: 'detached' })
  await press(phone, 'Submit')
  await phone.getByText('Your last order: 5065').waitFor()
  await phone.getByLabel('Find a customer').fill('finch bristol')
  await phone.getByLabel('Find a customer').blur()
  await phone.getByText('Customers: 2').waitFor()
  await press(phone, 'Home')

  await open('Orders')
  await phone.getByText('Finch & Sons').tap()
  await phone.getByRole('row', { name: 'Espresso blend 2 £34.50' }).waitFor()
  await press(phone, 'Back')
  await press(phone, 'Home')

  await open('Delivery')
  await phone.getByLabel('Customer').selectOption('Finch & Sons')
  await press(phone, 'Home')

  await open('Catalogue')
  await phone.getByRole('img', { name: 'Earl Grey' }).first().waitFor()
  await press(phone, 'Home')

  await press(phone, 'Log out')
  await phone.waitForURL(/login/)
  expect(await phone.getByLabel('Username').inputValue()).toBe('')
})

test('the sales of the sample change by themselves, and a chart leads to an order', async ({ phone }) => {
  await phone.goto('bootstrap.html?featureRoot=sales&file=pages/sales.xml')
  const dial = phone.getByRole('img', { name: 'Target reached' })
  const reached = await dial.getAttribute('aria-label')
  await expect.poll(() => dial.getAttribute('aria-label'), { timeout: 10_000 }).not.toBe(reached)
  await phone.getByText('Orders').tap()
  const chart = phone.getByRole('img', { name: 'Orders' })
  // The first one is in the legend.
  await chart.locator('[fill="rgb(232,113,10)"]').last().tap()
  await phone.getByRole('heading', { name: /Order \d+/ }).waitFor()
})

test('the sample keeps the delivery wishes of each customer', async ({ phone }) => {
  await phone.goto('bootstrap.html?featureRoot=delivery&file=pages/delivery.xml')
  await phone.getByRole('option', { name: 'Morning' }).tap()
  await phone.getByText('Friday').tap()
  await phone.getByLabel('Customer').selectOption('Ivy House')
  await phone.getByRole('option', { name: 'Any time', selected: true }).waitFor()
  await phone.getByLabel('Customer').selectOption('Alder & Finch')
  await phone.getByRole('option', { name: 'Morning', selected: true }).waitFor()
  await phone.getByRole('checkbox', { name: 'Friday', checked: true }).waitFor()
})

test('every feature of the sample uses the language in its address', async ({ phone }) => {
  await phone.goto('login.html?lang=ar&dir=rtl')
  await phone.getByRole('heading', { name: 'Field Sales' }).waitFor()
  await phone.getByLabel('اسم المستخدم').fill('ada')
  await phone.getByLabel('كلمة المرور').fill('welcome')
  await press(phone, 'تسجيل الدخول')
  await phone.getByRole('link', { name: 'العملاء' }).tap()
  await phone.getByRole('button', { name: 'الرئيسية' }).waitFor()
  expect(await phone.evaluate('document.documentElement.dir')).toBe('rtl')
})

test('a row of the gallery stays where the user drops it', async ({ phone }) => {
  await phone.goto('bootstrap.html?featureRoot=gallery&file=pages/gallery.xml')
  const rows = phone.locator('.zov-listItem:has(.zov-listItem-handle)')
  await rows.first().evaluate(row => row.scrollIntoView({ block: 'center' }))
  const finger = await createFinger(phone)
  const places = await Promise.all(
    [0, 1, 2].map(at => middleOf(rows.nth(at).locator('.zov-listItem-handle'))),
  )
  await finger.press(places[0]!)
  for (const place of [...places, places[2]!]) await finger.move(place)
  await finger.lift()
  await expect
    .poll(() => rows.allInnerTexts())
    .toEqual(['Apricots', 'Bananas', 'Apples', 'Blackcurrants', 'Cherries'])
})
