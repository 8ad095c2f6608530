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
