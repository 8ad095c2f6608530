import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { Collection, type Container } from '#container'
import { removeVariable } from '#el'
import { finger } from '../../page/gestures/test-support.ts'
import { showPage } from '../../page/test-support.ts'
import '../../styles/zov.css'
import '../common-tags/publish.ts'
import '../list-view/index.ts'
import './index.ts'

interface Product {
  id: string
  name: string
  note: string
  isSold: boolean
}

const COLLECTION = '#{shop.products.collectionModel}'
const LIST = '#{shop.products.rows}'

const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
const current = () => find('.p_ZOVSelected')
const name = () => current()?.querySelector('.zov-outputText')?.textContent
const position = () => find('.zov-carousel_spin-info').textContent

const createProduct = (number: number): Product => ({
  id: `P${number}`,
  name: `Product ${number}`,
  note: '',
  isSold: false,
})

/** Shows a carousel of products, each with its name and a field for a note. The web view gets 25 of them at a time. */
async function show(
  value: string,
  count: number,
  attributes = '',
  prepare: (container: Container) => void = () => {},
): Promise<{ container: Container; shop: Record<string, unknown>; rows: Product[] }> {
  removeVariable('shop')
  const rows = Array.from({ length: count }, (_, at) => createProduct(at + 1))
  const products = new Collection(rows, { key: 'id' })
  const shop = { products, wanted: 'P3', isShown: false, isClosed: false }
  const container = await showPage(
    `<zov:carousel id="carousel" var="product" value="${value}" rendered="#{shop.isShown}" ${attributes}>
      <zov:facet name="nodeStamp"><zov:carouselItem text="#{product.name}" rendered="#{!product.isSold}">
        <zov:outputText value="#{product.name}"/><zov:inputText value="#{product.note}"/>
      </zov:carouselItem></zov:facet>
    </zov:carousel>`,
    { beans: { shop } },
  )
  prepare(container)
  container.change(() => (shop.isShown = true))
  await vi.waitFor(() => expect(current()?.clientWidth).toBeGreaterThan(0))
  return { container, shop, rows: products.rows }
}

const press = (direction: 'n' | 'p') => document.getElementById(`carousel::s${direction}`)!.click()

test.for([COLLECTION, LIST])('the user can continue while rows are added and removed: %s', async value => {
  const { container, rows } = await show(value, 200)
  const root = find('.zov-carousel')
  let added = 200
  /** Adds two rows before the current item, removes one, and moves one there from the end. */
  const shuffle = () =>
    container.change(() => {
      rows.splice(0, 1)
      rows.unshift(createProduct(++added), createProduct(++added), rows.pop()!)
    })
  press('n')
  press('n')
  expect(position()).toBe('3 of 200')

  const field = current().querySelector('input')!
  await userEvent.click(field)
  await userEvent.keyboard('fra')
  shuffle()
  await vi.waitFor(() => expect(position()).toBe('5 of 201'))
  await userEvent.keyboard('gile')
  field.blur()
  await vi.waitFor(() => expect(rows.filter(({ note }) => note)).toEqual([rows[4]]))
  expect([rows[4]!.name, rows[4]!.note, name()]).toEqual(['Product 3', 'fragile', 'Product 3'])

  // A drag that is in progress continues from where it is.
  const { x, y, width } = find('.zov-carousel_view').getBoundingClientRect()
  const at = (way: number) => ({ x: x + width / 2 + way, y: y + 20 })
  const left = () => current().getBoundingClientRect().left
  await finger.press(at(0))
  await finger.move(at(-30))
  const pulled = left()
  shuffle()
  await vi.waitFor(() => expect(position()).toBe('7 of 202'))
  expect(left()).toBe(pulled)
  await finger.move(at(-90))
  await finger.lift()
  await vi.waitFor(() => expect(name()).toBe('Product 4'))

  // So does a held button. A busy machine may not see each item that it passes.
  const passed = () => Number(name()!.replace('Product ', ''))
  await finger.press(document.getElementById('carousel::sn')!)
  await vi.waitFor(() => expect(passed()).toBeGreaterThan(5))
  const before = passed()
  shuffle()
  await vi.waitFor(() => expect(passed() - before).toBeGreaterThan(5))
  expect(passed() - before).toBeLessThan(100)
  await finger.lift()
  expect(find('.zov-carousel')).toBe(root)
})

test('the page determines the first current item, and can request another one later', async () => {
  const { container, shop, rows } = await show(COLLECTION, 9, 'currentItemKey="#{shop.wanted}"')
  expect(name()).toBe('Product 3')
  press('n')
  container.change(() => rows.unshift(createProduct(10)))
  await vi.waitFor(() => expect(position()).toBe('5 of 10'))
  expect(name()).toBe('Product 4')
  container.change(() => (shop.wanted = 'P8'))
  await vi.waitFor(() => expect(name()).toBe('Product 8'))

  // The row arrives later than the request for it.
  container.change(() => {
    rows.push(createProduct(11))
    shop.wanted = 'P11'
  })
  await vi.waitFor(() => expect(name()).toBe('Product 11'))
})

test('the user stays at an item while the page waits for another one', async () => {
  const attributes = 'currentItemKey="#{shop.wanted}" styleClass="#{shop.isClosed}"'
  const { container, shop, rows } = await show(COLLECTION, 9, attributes)
  press('n')
  container.change(() => (shop.wanted = 'P10'))
  // Another look makes the page render the carousel again.
  container.change(() => (shop.isClosed = true))
  await vi.waitFor(() => expect(find('#carousel').matches('.true')).toBe(true))
  expect(name()).toBe('Product 4')
  container.change(() => (shop.wanted = 'P3'))
  await vi.waitFor(() => expect(name()).toBe('Product 3'))

  container.change(() => (shop.wanted = 'P10'))
  await userEvent.fill(current().querySelector('input')!, 'fragile')
  container.change(() => rows.push(createProduct(10)))
  await vi.waitFor(() => expect(position()).toBe('3 of 10'))
})

test.for([
  ['goes', (rows: Product[]): unknown => rows.splice(4, 1)],
  ['is no longer rendered', (rows: Product[]): unknown => (rows[4]!.isSold = true)],
  ['goes with all behind it', (rows: Product[]): unknown => rows.splice(4), 'Product 4'],
] as const)('when the current item %s, its neighbour follows', async ([, change, next = 'Product 6']) => {
  const { container, rows } = await show(LIST, 9, 'currentItemKey="4"')
  const other = current().previousElementSibling!
  expect(name()).toBe('Product 5')
  container.change(() => change(rows))
  await vi.waitFor(() => expect(name()).toBe(next))
  expect(other.isConnected).toBe(true)
})

test.for([
  ['stays at an item of a list when its record is replaced', [5], 'Product 15', '5 of 9'],
  ['begins with the first item of another list', [1, 2, 3, 4, 5, 6, 7, 8, 9], 'Product 11', '1 of 9'],
] as const)('the user %s', async ([, numbers, next, place]) => {
  const { container, rows } = await show(LIST, 9, 'currentItemKey="4"')
  expect(name()).toBe('Product 5')
  container.change(() =>
    rows.splice(numbers[0] - 1, numbers.length, ...numbers.map(at => createProduct(at + 10))),
  )
  await vi.waitFor(() => expect(name()).toBe(next))
  expect(position()).toBe(place)
})

test('the user can continue to type while the carousel is disabled, but cannot turn it', async () => {
  const { container, shop } = await show(COLLECTION, 9, 'disabled="#{shop.isClosed}"')
  await userEvent.click(current().querySelector('input')!)
  for (const [isClosed, next] of [
    [true, 'Product 1'],
    [false, 'Product 2'],
  ] as const) {
    const field = document.activeElement
    container.change(() => (shop.isClosed = isClosed))
    await vi.waitFor(() => expect(find('#carousel').matches('.zov-disabled')).toBe(isClosed))
    expect(document.activeElement).toBe(field)
    press('n')
    expect(name()).toBe(next)
  }
})

test('a carousel that has lost all its rows accepts new ones', async () => {
  const { container, rows } = await show(COLLECTION, 2)
  container.change(() => rows.splice(0))
  await vi.waitFor(() => expect(find('.zov-carousel_empty')).toBeTruthy())
  container.change(() => rows.push(createProduct(7), createProduct(8)))
  await vi.waitFor(() => expect(name()).toBe('Product 7'))
  expect(find('.zov-carousel_empty')).toBe(null)
  press('n')
  expect(position()).toBe('2 of 2')

  // The same rows are loaded again.
  const loaded = [...rows]
  container.change(() => rows.splice(0))
  await vi.waitFor(() => expect(find('.zov-carousel_empty')).toBeTruthy())
  container.change(() => rows.push(...loaded))
  await vi.waitFor(() => expect(name()).toBe('Product 8'))
})

test('a carousel shows the rows that can be fetched, and adds the others later', async () => {
  const fail = (container: Container) => container.failNext('fetchSetRelativeTo')
  const { container, rows } = await show(COLLECTION, 40, '', fail)
  expect(position()).toBe('1 of 25')
  fail(container)
  container.change(() => (rows[0]!.name = 'Tea'))
  await vi.waitFor(() => expect(name()).toBe('Tea'))
  expect(position()).toBe('1 of 25')
  container.change(() => (rows[0]!.name = 'Coffee'))
  await vi.waitFor(() => expect(position()).toBe('1 of 40'))
  expect(name()).toBe('Coffee')
})

test('a carousel has a default width if the element around it is sized by its content', async () => {
  await show(LIST, 3)
  const root = find('#carousel')
  root.parentElement!.style.width = 'max-content'
  expect(root.clientWidth).toBe(320)
  root.parentElement!.style.maxWidth = '200px'
  expect(root.clientWidth).toBe(200)
})

test('a list changes while its item leaves the carousel', async () => {
  removeVariable('shop')
  const log = vi.spyOn(console, 'log').mockImplementation(() => {})
  const rows = [1, 2].map(createProduct)
  const products = new Collection(rows, { key: 'id' })
  const container = await showPage(
    `<zov:carousel id="carousel" var="product" value="${COLLECTION}" maxRows="2">
      <zov:facet name="nodeStamp"><zov:carouselItem>
        <zov:listView var="row" value="${COLLECTION}"><zov:listItem><zov:outputText value="#{row.name}"/></zov:listItem></zov:listView>
      </zov:carouselItem></zov:facet>
    </zov:carousel>`,
    { beans: { shop: { products } } },
  )
  const names = () => Array.from(document.querySelectorAll('.zov-listItem'), ({ textContent }) => textContent)
  await vi.waitFor(() => expect(names()).toHaveLength(4))
  container.change(() => rows.unshift(createProduct(3)))
  await vi.waitFor(() => expect(names()).toHaveLength(6))
  expect(log.mock.calls.flat().filter(line => String(line).includes('SEVERE'))).toEqual([])
  log.mockRestore()
})
