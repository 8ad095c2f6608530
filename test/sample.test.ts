import { expect } from 'vitest'
import { test } from './harness.ts'

test('the sample takes an order, from the login to the logout', async ({ phone }) => {
  const press = async (name: string) => {
    await phone.getByRole('button', { name, exact: true }).waitFor()
    // Pages on their way take no taps.
    await phone.waitForFunction('!zov?.transitioning')
    await phone.getByRole('button', { name, exact: true }).tap()
  }
  await phone.goto('')
  await phone.getByRole('heading', { name: 'Orders' }).waitFor()
  await phone.getByLabel('Username').fill('ada')
  await phone.getByLabel('Password').fill('welcome')
  await press('Login')

  await phone.getByLabel('Find a customer').fill('neil chester')
  await phone.getByLabel('Find a customer').blur()
  await phone.getByText('1 customers').waitFor()
  await phone.getByText("O'Neil's Tavern").tap()

  await phone.getByText('2 Bridge Street').waitFor()
  await press('Navigator toggle')
  await phone.getByRole('navigation').getByText('Orders').tap()
  await phone.getByText('28 Aug').waitFor()
  await press('Call')
  await phone.getByRole('dialog').getByText('01244 496 075').waitFor()
  await press('Close')
  await phone.getByRole('dialog').waitFor({ state: 'detached' })

  await press('Take an order')
  await phone.getByLabel('Product').fill('espresso')
  await phone.getByLabel('Quantity').fill('2')
  await phone.getByLabel('Quantity').blur()
  await press('Add to order')
  await phone.getByText('Total: 34.5').waitFor()
  await press('Submit')

  await press('Orders')
  await phone.getByText('£34.50').waitFor()
  await press('Back')
  await press('Log out')
  await phone.waitForURL(/login/)
  expect(await phone.getByLabel('Username').inputValue()).toBe('')
})

test('a new customer is complete before the sample saves him', async ({ phone }) => {
  await phone.goto('bootstrap.html?featureRoot=customers&file=pages/form.xml')
  await phone.getByLabel('Company').fill('Finch & Sons')
  await phone.getByRole('button', { name: 'Save' }).tap()
  await phone.getByText('Town: You must enter a value.').waitFor()
  await phone.getByRole('button', { name: 'OK' }).tap()

  await phone.getByLabel('Town').fill('Bristol')
  await phone.getByLabel('Website').fill('www.finch.example')
  await phone.getByRole('button', { name: 'Save' }).tap()
  await phone.getByRole('heading', { name: 'Finch & Sons' }).waitFor()
  const website = phone.getByRole('link', { name: 'www.finch.example' })
  expect(await website.getAttribute('href')).toBe('https://www.finch.example')
  await phone.getByRole('link', { name: 'Enter another customer' }).tap()
  await expect.poll(() => phone.getByLabel('Company').inputValue()).toBe('')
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
