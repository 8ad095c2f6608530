import { expect } from 'vitest'
import { test } from './harness.ts'

test('the sample takes an order, from the login on', async ({ phone }) => {
  await phone.goto('')
  await phone.getByRole('heading', { name: 'Orders' }).waitFor()
  await phone.getByLabel('Username').fill('ada')
  await phone.getByLabel('Password').fill('welcome')
  await phone.getByRole('button', { name: 'Login' }).tap()

  await phone.getByLabel('Find a customer').fill('neil chester')
  await phone.getByLabel('Find a customer').blur()
  await phone.getByText("O'Neil's Tavern, Chester").waitFor()
  await phone.getByText('Take an order').tap()

  await phone.getByLabel('Product').fill('espresso')
  await phone.getByLabel('Quantity').fill('2')
  await phone.getByLabel('Quantity').blur()
  await phone.getByText('Add to order').tap()
  await phone.getByText('Total: 34.5').waitFor()
  await phone.getByText('Submit').tap()
  await phone.getByLabel('Find a customer').waitFor()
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
