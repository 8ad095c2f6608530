import { expect } from 'vitest'
import type { Collection as CollectionClass, Container } from '../src/container/index.ts'
import { flow, openFeature, read, view, write } from './feature.ts'
import { test } from './harness.ts'

declare const Collection: typeof CollectionClass
declare const container: { standIn: Container }
declare const tavo: any
declare const zov: any

test('the next page ignores late values of the previous one', async ({ phone }) => {
  const name = '<zov:outputText id="name" value="#{bindings.name.inputValue}"/>'
  await openFeature(phone, {
    files: {
      'pages/customer.xml': view(`
        <zov:commandButton text="Next" action="product"/>
        <zov:outputText rendered="#{m.on}" value="#{bindings.name.inputValue}"/>`),
      'pages/product.xml': view(`<zov:outputText value="Product"/>${name}`),
      'tavoc-mobile-config.xml': flow('customer', 'product'),
    },
    application: () => ({
      beans: { m: { on: false } },
      bindings: {
        '/pages/customer.xml': { name: { inputValue: 'Ann' } },
        '/pages/product.xml': { name: { inputValue: 'Bread' } },
      },
    }),
  })
  await phone.getByText('Next').waitFor()
  await phone.evaluate(() => {
    const lags = [400]
    container.standIn.lag = () => lags.shift() ?? 0
    container.standIn.write('#{m.on}', true)
    tavo.qv.api.zov.doNavigation('product')
  })
  await phone.getByText('Product').waitFor()
  await phone.waitForTimeout(600)
  expect(await phone.locator('#name').last().textContent()).toBe('Bread')
})

test('the next page gets its values even if leaving the last one is not confirmed', async ({ phone }) => {
  await phone.clock.install()
  await openFeature(phone, {
    files: {
      'pages/customer.xml': view('<zov:commandButton text="Next" action="product"/>'),
      'pages/product.xml': view('<zov:outputText value="#{bindings.name.inputValue}"/>'),
      'tavoc-mobile-config.xml': flow('customer', 'product'),
    },
    application: () => ({ bindings: { '/pages/product.xml': { name: { inputValue: 'Bread' } } } }),
  })
  await phone.getByText('Next').waitFor()
  await phone.evaluate(() => container.standIn.loseNext('setContext'))
  await phone.getByText('Next').tap()
  await phone.clock.runFor(31_000)
  await phone.getByText('Bread').waitFor()
})

test('the page keeps its bindings if calling a method from a task flow is not confirmed', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(/Navigation failed/)
  await phone.clock.install()
  await openFeature(phone, {
    files: {
      'pages/customer.xml': view(`
        <zov:inputText label="Name" value="#{bindings.customer.name}"/>
        <zov:commandButton text="Check" action="check"/>`),
      'tavoc-mobile-config.xml': flow('customer', 'check').replace(
        /<view id="check">.*?<\/view>/,
        '<method-call id="check"><method>#{customers.check}</method></method-call>',
      ),
    },
    application: () => ({
      beans: { customers: { check() {} } },
      bindings: { '/pages/customer.xml': { customer: { name: 'Ann' } } },
    }),
  })
  await phone.getByText('Check').waitFor()
  await phone.evaluate(() => container.standIn.loseNext('setContext'))
  await phone.getByText('Check').tap()
  await phone.clock.runFor(31_000)
  await phone.getByText('OK').tap()
  await phone.getByLabel('Name').fill('Bob')
  await phone.getByLabel('Name').blur()
  await expect.poll(() => read(phone, '#{bindings.customer.name}')).toBe('Bob')
})

test('a list in a row stays even if a task flow calls a method while the row is changing', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: {
      'pages/orders.xml': view(`
        <zov:listView var="order" value="#{bindings.orders.collectionModel}"><zov:listItem>
          <zov:outputText id="total" value="#{order.total}"/>
          <zov:iterator var="line" value="#{order.lines.collectionModel}">
            <zov:outputText value="#{line.name}"/>
          </zov:iterator>
        </zov:listItem></zov:listView>`),
      'tavoc-mobile-config.xml': flow('orders', 'check').replace(
        /<view id="check">.*?<\/view>/,
        '<method-call id="check"><method>#{m.check}</method></method-call>',
      ),
    },
    application: () => {
      const order = { id: 'a', total: 1, lines: new Collection([{ name: 'Tea' }], { key: 'name' }) }
      const orders = new Collection([order], { key: 'id' })
      return { beans: { m: { order, check() {} } }, bindings: { '/pages/orders.xml': { orders } } }
    },
  })
  await phone.getByText('Tea').waitFor()
  await phone.evaluate(async () => {
    for (const total of [2, 3]) container.standIn.write('#{m.order.total}', total)
    container.standIn.delay = 150
    await tavo.qv.api.zov.doNavigation('check')
  })
  await phone.waitForTimeout(500)
  expect(await phone.getByText('Tea').count()).toBe(1)
})

test('a late response does not replace newer values of the model', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/stock.xml': view(`
        <zov:outputText id="stock" value="#{s.stock}"/>
        <zov:outputText id="missing" rendered="#{m.on}" value="[#{s.missing}]"/>`),
    },
    application: () => ({ beans: { m: { on: false }, s: { stock: 10, other: 1, missing: null } } }),
  })
  await phone.getByText('10').waitFor()
  await phone.evaluate(() => {
    container.standIn.lag = () => 200
    tavo.qv.el.removeVariable('s')
    tavo.qv.el.getValue(['#{s.stock}', '#{s.other}'], null, null)
  })
  await phone.waitForTimeout(50)
  await write(phone, '#{s.stock}', 3)
  await phone.waitForTimeout(300)
  expect(await phone.locator('#stock').textContent()).toBe('3')
  expect(await phone.evaluate(() => tavo.qv.el.getLocalValue('#{s.stock}'))).toBe(3)

  // A value missing from a response is requested once, and shown as empty.
  const asked = await phone.evaluate(async () => {
    container.standIn.isTerse = true
    container.standIn.requests.length = 0
    container.standIn.write('#{m.on}', true)
    await new Promise(resolve => setTimeout(resolve, 1000))
    return container.standIn.requests.length
  })
  expect(asked).toBeLessThan(3)
  expect(await phone.locator('#missing').textContent()).toBe('[]')
})

test('a value refused in a batch does not affect sums, and a refused tick is reverted', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/order.xml': view(`
        <zov:inputText label="Quantity" value="#{o.quantity}"/>
        <zov:inputText label="Price" value="#{o.price}"/>
        <zov:selectBooleanCheckbox label="Gift" value="#{o.isGift}"/>
        <zov:outputText id="total" value="#{o.price * o.quantity}"/>`),
    },
    application: () => {
      const refuse = () => {
        throw new Error('At most 10.')
      }
      const order = { price: 5 }
      Object.defineProperty(order, 'quantity', { get: () => 1, set: refuse, enumerable: true })
      Object.defineProperty(order, 'isGift', { get: () => false, set: refuse, enumerable: true })
      return { beans: { o: order } }
    },
  })
  await phone.getByLabel('Gift').waitFor()
  await phone.evaluate(() => {
    zov._useBatchProcessing = true
  })
  const closeMessage = () => phone.getByRole('button', { name: 'OK' }).click()
  await phone.getByLabel('Quantity').fill('19')
  await phone.getByLabel('Quantity').press('Tab')
  await closeMessage()
  await phone.getByLabel('Price').fill('20')
  await phone.getByLabel('Price').press('Tab')
  await phone.locator('#total', { hasText: /^20$/ }).waitFor()
  await phone.getByLabel('Gift').click()
  await closeMessage()
  expect(await phone.getByLabel('Gift').isChecked()).toBe(false)
})
