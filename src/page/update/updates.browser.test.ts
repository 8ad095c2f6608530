import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { Container } from '#container'
import { addErrorHandler, getLocalValue, removeErrorHandler, removeVariable } from '#el'
import { displayZovPage } from '../display/index.ts'
import { CORE_NAMESPACE } from '../document/index.ts'
import { registerConverter, registerRenderers } from '../index.ts'
import { showPage } from '../test-support.ts'

const box = (name: string) => ({
  create(node: any) {
    const root = document.createElement(name)
    root.append(...node.renderSubNodes())
    return root
  },
})

const fail = () => {
  throw new Error('broken handler')
}

beforeAll(() => {
  registerRenderers('zov', {
    page: box('main'),
    box: box('section'),
    text(node) {
      const root = document.createElement('p')
      root.textContent = node.getAttribute('value')
      return root
    },
    fragile: {
      create(node) {
        if (node.getAttribute('value') === 'bad') throw new Error('broken handler')
        return document.createElement('hr')
      },
      updateChildren: fail,
      refresh: fail,
    },
  })
  registerConverter('convertNumber', tag => ({
    getAsString: value => `${value} ${getLocalValue(tag.getAttribute('currencyCode')!)}`,
    getAsObject: text => text,
  }))
})

beforeEach(() => removeVariable('order')) // clears the cache of an earlier test

const texts = () => Array.from(document.querySelectorAll('p'), element => element.textContent)

async function show(content: string, order: Record<string, unknown>): Promise<Container> {
  return showPage(content, { beans: { order } })
}

test('a part of the page appears and disappears with its flag, and shows the latest values', async () => {
  const container = await show(
    `<zov:box rendered="#{order.isOpen}"><zov:text value="#{order.state}"/></zov:box>
    <zov:text value="always"/>
    <zov:text value="never" rendered="false"/>`,
    { isOpen: false, state: 'new' },
  )
  expect(texts()).toEqual(['always'])
  container.write('#{order.state}', 'paid')
  container.write('#{order.isOpen}', true)
  await vi.waitFor(() => expect(texts()).toEqual(['paid', 'always']))
  container.write('#{order.isOpen}', false)
  expect(texts()).toEqual(['always'])
})

test.each([true, false])('a page whose flag is %s at first appears and disappears with it', async isOpen => {
  const order = { isOpen, state: 'new' }
  const container = await showPage(
    '<zov:text value="#{order.state}"/>',
    { beans: { order } },
    'rendered="#{order.isOpen}"',
  )
  if (isOpen) await vi.waitFor(() => expect(texts()).toEqual(['new']))
  for (const state of ['paid', 'sent']) {
    container.write('#{order.isOpen}', false)
    expect(texts()).toEqual([])
    container.write('#{order.state}', state)
    container.write('#{order.isOpen}', true)
    await vi.waitFor(() => expect(texts()).toEqual([state]))
  }
})

test('a converter formats every value, and is replaced when a value that it depends on changes', async () => {
  const container = await show(
    `<zov:text value="#{order.total}"><zov:convertNumber currencyCode="#{order.currency}"/></zov:text>
    <zov:text value="5"><zov:convertNumber currencyCode="#{order.currency}"/></zov:text>`,
    { total: 4, currency: 'EUR' },
  )
  expect(texts()).toEqual(['4 EUR', '5 EUR'])
  container.write('#{order.currency}', 'CHF')
  expect(texts()).toEqual(['4 CHF', '5 CHF'])
  container.write('#{order.total}', 6)
  expect(texts()).toEqual(['6 CHF', '5 CHF'])
})

test('a handler that fails does not keep other parts from being shown or updated', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const container = await show(
    '<zov:fragile value="#{order.state}"/><zov:text value="#{order.state}"/><zov:unknown/>',
    { state: 'bad' },
  )
  expect(texts()).toEqual(['bad'])
  container.write('#{order.state}', 'good')
  expect(texts()).toEqual(['good'])
  const first = document.querySelector('hr')
  container.write('#{order.state}', 'better')
  expect(texts()).toEqual(['better'])
  expect(document.querySelector('hr')).not.toBe(first)
})

test('updates a value that is read from inside a list when the whole list changes', async () => {
  const order = { lines: [{ price: 5 }, { price: 6 }] }
  removeVariable('order')
  const reader = '<zov:text value="#{order.lines[1].price}"/><zov:text value="#{order.lines[0].price}"/>'
  const container = await show(`<zov:text value="#{order.lines.length}"/>${reader}`, order)
  await vi.waitFor(() => expect(texts()).toEqual(['2', '6', '5']))
  const [, , first] = document.querySelectorAll('p')
  container.push({ variableChanges: { 'order.lines': [{ price: 5 }, { price: 7 }] } })
  expect(texts()).toEqual(['2', '7', '5'])
  expect(first!.isConnected).toBe(true)
})

test.for([
  ['made anew', false],
  ['refreshed', true],
] as const)(
  'a component whose children have no elements is %s when one of them changes or is removed',
  async ([how, drawsChildren]) => {
    const fill = (root: Element, node: any) =>
      (root.textContent = node.getRenderedChildren().map((item: any) => item.getAttribute('text')))
    registerRenderers('zov', {
      menu: {
        create(node) {
          const root = document.createElement('menu')
          fill(root, node)
          return root
        },
        refresh: node => Boolean(drawsChildren && fill(document.querySelector('menu')!, node)),
        drawsChildren,
      },
      item: {},
    })
    const items = '<zov:item text="#{order.tea}"/><zov:item text="Jam" rendered="#{order.hasJam}"/>'
    const order = { tea: 'Tea', hasJam: true }
    const container = await show(`<zov:menu title="${how}">${items}</zov:menu>`, order)
    const find = () => document.querySelector('menu')!
    await vi.waitFor(() => expect(find().textContent).toBe('Tea,Jam'))
    const before = find()
    container.change(() => Object.assign(order, { tea: 'Mint', hasJam: false }))
    expect(find().textContent).toBe('Mint')
    container.change(() => Object.assign(order, { hasJam: true }))
    expect(find().textContent).toBe('Mint,Jam')
    expect(find() === before).toBe(drawsChildren)
  },
)

test('methods are called again after each change of the model, and new results are shown', async () => {
  class Order {
    items = [{ name: 'Tea', price: 3 }]
    get count() {
      return this.items.length
    }
    total() {
      return this.items.reduce((sum, { price }) => sum + price, 0)
    }
    find(name: string) {
      return this.items.find(item => item.name === name)
    }
  }
  const order = new Order()
  const container = await showPage(
    `<zov:text value="#{order.count}"/><zov:text value="Total: #{order.total()}"/>
    <zov:box rendered="#{order.count gt 0}"><zov:text value="#{order.find('Tea').price}"/></zov:box>
    <zov:text value="#{order.total() gt 5}"/>`,
    { beans: { order } },
  )
  await vi.waitFor(() => expect(texts()).toEqual(['1', 'Total: 3', '3', 'false']))
  const reads = container.requests.filter(({ method }) => method === 'getValue')
  const calls = reads.filter(({ params }) => JSON.stringify(params).includes('find('))
  expect(calls).toHaveLength(1)
  const tea = document.querySelectorAll('p')[2]
  container.change(() => order.items.push({ name: 'Jam', price: 4 }))
  await vi.waitFor(() => expect(texts()).toEqual(['2', 'Total: 7', '3', 'true']))
  expect(document.querySelectorAll('p')[2]).toBe(tea)

  const asked = container.requests.length
  container.change(() => order.items.pop())
  await vi.waitFor(() => expect(texts()).toEqual(['1', 'Total: 3', '3', 'false']))
  expect(container.requests).toHaveLength(asked + 1)
})

test('the results of methods follow a model that changes faster than they arrive', async () => {
  const order = { count: 1, total: () => order.count * 2 }
  const container = await show(
    '<zov:text value="#{order.count}"/><zov:text value="#{order.total()}"/>',
    order,
  )
  await vi.waitFor(() => expect(texts()).toEqual(['1', '2']))
  container.lag = () => 100
  const asked = container.requests.length
  for (let change = 0; change < 20; change++) {
    container.change(() => order.count++)
    await new Promise(resolve => setTimeout(resolve, 30))
  }
  expect(Number(texts()[1])).toBeGreaterThan(20)
  await vi.waitFor(() => expect(texts()).toEqual(['21', '42']))
  expect(container.requests.length - asked).toBeLessThanOrEqual(20)
})

test('a part of the page does not disappear for a state that is over before its method has returned', async () => {
  const order = { note: 'new', isOpen: () => order.note !== 'saving' }
  const container = await show(
    '<zov:box rendered="#{order.isOpen()}"><zov:text value="here"/></zov:box><zov:text value="#{order.note}"/>',
    order,
  )
  await vi.waitFor(() => expect(texts()).toEqual(['here', 'new']))
  const part = document.querySelector('section')!
  const seen = new Set([part.isConnected])
  container.lag = () => 400
  for (const note of ['saving', 'saved']) {
    container.change(() => (order.note = note))
    await new Promise(resolve => setTimeout(resolve, 30))
  }
  for (let look = 0; look < 70; look++) {
    await new Promise(resolve => setTimeout(resolve, 10))
    seen.add(part.isConnected)
  }
  expect([...seen]).toEqual([true])
  expect(texts()).toEqual(['here', 'saved'])
})

test('a part of the page follows another record although the model changes faster than its method returns', async () => {
  const order = { status: 'open', count: 0, isSent: (status: string) => status === 'sent' }
  const container = await show(
    '<zov:box rendered="#{order.isSent(order.status)}"><zov:text value="sent"/></zov:box><zov:text value="#{order.count}"/>',
    order,
  )
  container.lag = () => 100
  container.change(() => (order.status = 'sent'))
  const ticking = setInterval(() => container.change(() => order.count++), 30)
  onTestFinished(() => clearInterval(ticking))
  await vi.waitFor(() => expect(texts()).toContain('sent'))
})

test('a page opens with the results of methods even if the model keeps changing', async () => {
  const order = { count: 1, total: () => order.count * 2 }
  const container = await show('<zov:text value="#{order.count}"/>', order)
  // Each response is overtaken by an event.
  container.lag = () => {
    container.change(() => order.count++)
    return 1
  }
  const page = `<zov:page xmlns:zov="${CORE_NAMESPACE}"><zov:text value="#{order.total()}"/></zov:page>`
  const view = await displayZovPage(`data:text/xml,${encodeURIComponent(page)}`)
  container.mend()
  expect(view.text()).toMatch(/^\d+$/)
})

test('a text that appears later shows the result of a method that was called before', async () => {
  await show(
    `<zov:box rendered="#{order.isOpen()}"><zov:text value="Lines: #{order.count()}"/></zov:box>
    <zov:text value="#{order.count()}"/>`,
    { isOpen: () => true, count: () => 3 },
  )
  await vi.waitFor(() => expect(texts()).toEqual(['Lines: 3', '3']))
})

test('the results of methods stay on screen when they cannot be read again, until they can', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const order = { note: '', open: true, isOpen: () => order.open, count: () => 3 }
  const container = await show(
    '<zov:box rendered="#{order.isOpen()}"><zov:text value="Lines: #{order.count()}"/></zov:box><zov:text value="#{order.note}"/>',
    order,
  )
  await vi.waitFor(() => expect(texts()).toEqual(['Lines: 3', '']))
  const settled = vi.fn()
  addErrorHandler(settled)
  container.failNext('getValue')
  container.write('#{order.note}', 'late')
  await vi.waitFor(() => expect(settled).toHaveBeenCalledOnce())
  removeErrorHandler(settled)
  expect(texts()).toEqual(['Lines: 3', 'late'])
  order.open = false
  container.write('#{order.note}', 'sent')
  await vi.waitFor(() => expect(texts()).toEqual(['sent']))
})

test('the result of a method for other arguments does not stay on screen', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const totals: Record<string, number> = { Ann: 120, Bob: 7 }
  const order = { customer: 'Ann', totalOf: (customer: string) => totals[customer] }
  const container = await show(
    '<zov:text value="#{order.customer}"/><zov:text value="Total: #{order.totalOf(order.customer)}"/>',
    order,
  )
  await vi.waitFor(() => expect(texts()).toEqual(['Ann', 'Total: 120']))
  container.failNext('getValue')
  container.write('#{order.customer}', 'Bob')
  await vi.waitFor(() => expect(texts()).toEqual(['Bob', '']))
  container.write('#{order.customer}', 'Ann')
  await vi.waitFor(() => expect(texts()).toEqual(['Ann', 'Total: 120']))
})

test.each(['#{order count}', '#{order.count(}'])('shows what is wrong with the expression %s', async text => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  await show(`<zov:text value="${text}"/>`, {})
  expect(texts()).toEqual([expect.stringContaining('EL Parsing Error')])
})

test('an empty field appears once the settings of its converter are loaded', async () => {
  const container = await show(
    `<zov:box rendered="#{order.isOpen}">
      <zov:text><zov:convertNumber currencyCode="#{order.currency}"/></zov:text>
    </zov:box>`,
    { isOpen: false, currency: 'EUR' },
  )
  container.write('#{order.isOpen}', true)
  await vi.waitFor(() => expect(texts()).toEqual(['']))
})

test('the result of a method is shown in the new currency when only that has changed', async () => {
  const container = await show(
    `<zov:text value="#{order.total()}"><zov:convertNumber currencyCode="#{order.currency}"/></zov:text>`,
    { currency: 'EUR', total: () => 5 },
  )
  await vi.waitFor(() => expect(texts()).toEqual(['5 EUR']))
  container.write('#{order.currency}', 'USD')
  await vi.waitFor(() => expect(texts()).toEqual(['5 USD']))
})
