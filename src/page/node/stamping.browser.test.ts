import { beforeEach, expect, test, vi } from 'vitest'
import { Collection } from '#container'
import { addVariable, getLocalValue } from '#el'
import {
  createIterator,
  markNodeForUpdate,
  registerRenderers,
  requireRows,
  stampRows,
  type TypeHandler,
  updateRows,
  visitRows,
  ZovNodeStates,
} from '../index.ts'
import { showPage } from '../test-support.ts'

/** Repeats its children for each row, as lists and charts do. */
const repeat: TypeHandler = {
  createChildrenNodes(node) {
    const rows = node.getAttribute('value')
    if (!rows) return true
    const goOn = () => markNodeForUpdate(node, { value: true })
    if (requireRows(rows, Number.POSITIVE_INFINITY, 'createChildrenNodes', goOn)) {
      stampRows(node, rows)
    } else node.setState(ZovNodeStates.INITIAL)
    return true
  },
  updateChildren: updateRows,
  refresh: () => true,
  visitChildren: visitRows,
  create(node) {
    const root = document.createElement('ul')
    const rows = createIterator(node.getAttribute('value') ?? [])
    while (rows.next()) root.append(...node.renderSubNodes(null, rows.getRowKey()))
    return root
  },
}

const created = vi.fn()

beforeEach(() => {
  created.mockClear()
  registerRenderers('zov', {
    repeat,
    text(node) {
      created(node.getId())
      const root = document.createElement('li')
      root.textContent = node.getAttribute('value')
      return root
    },
  })
})

const texts = () => Array.from(document.querySelectorAll('li'), element => element.textContent)

test('creates the nodes of each row once, when all rows are loaded', async () => {
  const rows = Array.from({ length: 60 }, (_, at) => ({ id: `r${at}`, name: `Row ${at}` }))
  const container = await showPage(
    '<zov:repeat id="list" var="row" value="#{shop.rows.collectionModel}"><zov:text id="t" value="#{row.name}"/></zov:repeat>',
    { beans: { shop: { rows: new Collection(rows, { key: 'id' }) } } },
  )
  await vi.waitFor(() => expect(texts()).toEqual(rows.map(row => row.name)))
  expect(document.getElementById('list:r7:t')!.textContent).toBe('Row 7')
  expect(created).toHaveBeenCalledTimes(60)
  expect(container.requests.filter(({ method }) => method === 'fetchSetRelativeTo')).toHaveLength(2)
})

test('an expression can choose between collections', async () => {
  const shop = {
    wantsTea: true,
    teas: new Collection([{ id: 't', name: 'Assam' }], { key: 'id' }),
    coffees: new Collection([{ id: 'c', name: 'Mocha' }], { key: 'id' }),
  }
  const container = await showPage(
    `<zov:repeat var="row" value="#{shop.wantsTea ? shop.teas.collectionModel : shop.coffees.collectionModel}">
      <zov:text value="#{row.name}"/>
    </zov:repeat>`,
    { beans: { shop } },
  )
  await vi.waitFor(() => expect(texts()).toEqual(['Assam']))
  container.change(() => (shop.wantsTea = false))
  await vi.waitFor(() => expect(texts()).toEqual(['Mocha']))
})

test('updates a row when a value that it looks up elsewhere changes', async () => {
  const shop = {
    goods: new Collection([{ id: 'tea' }, { id: 'milk' }], { key: 'id' }),
    stock: { tea: 3, milk: 5 },
  }
  const container = await showPage(
    '<zov:repeat var="row" value="#{shop.goods.collectionModel}"><zov:text value="#{shop.stock[row.id]}"/></zov:repeat>',
    { beans: { shop } },
  )
  await vi.waitFor(() => expect(texts()).toEqual(['3', '5']))
  container.change(() => (shop.stock.milk = 4))
  await vi.waitFor(() => expect(texts()).toEqual(['3', '4']))
})

test('a text in a row that appears later shows the result of a method that the row has called before', async () => {
  const shop = {
    goods: new Collection([{ id: 'tea' }, { id: 'milk' }], { key: 'id' }),
    isOpen: () => true,
    count: (id: string) => id.length,
  }
  await showPage(
    `<zov:repeat var="row" value="#{shop.goods.collectionModel}">
      <zov:text value="#{shop.count(row.id)}"/>
      <zov:text rendered="#{shop.isOpen()}" value="Left: #{shop.count(row.id)}"/>
    </zov:repeat>`,
    { beans: { shop } },
  )
  await vi.waitFor(() => expect(texts()).toEqual(['3', 'Left: 3', '4', 'Left: 4']))
})

test('a row variable refers to the nearest row, and keys that ids cannot contain stay distinct', async () => {
  const group = (id: string) => ({ id, rowKey: () => id, items: [{ name: `${id} 1` }, { name: `${id} 2` }] })
  addVariable('groups', [group('a b'), group('a/b')])
  await showPage(`
    <zov:repeat id="outer" var="row" value="#{groups}">
      <zov:repeat id="inner" var="row" value="#{row.items}"><zov:text value="#{row.name}"/></zov:repeat>
      <zov:text id="after" value="after #{row.id}"/>
    </zov:repeat>`)
  expect(texts()).toEqual(['a b 1', 'a b 2', 'after a b', 'a/b 1', 'a/b 2', 'after a/b'])
  const ids = Array.from(document.querySelectorAll('[id]'), element => element.id)
  expect(new Set(ids).size).toBe(ids.length)
})

test('rows that are null keep their places and are rendered once each', async () => {
  addVariable('entries', ['a', null, 'b', null])
  registerRenderers('zov', { repeat: { ...repeat, create: undefined, isFlattenable: () => true } })
  await showPage('<zov:repeat var="row" value="#{entries}"><zov:text value="[#{row}]"/></zov:repeat>')
  expect(texts()).toEqual(['[a]', '[]', '[b]', '[]'])
  expect(new Set(created.mock.calls.flat()).size).toBe(4)
})

test('a key such as "constructor" does not stand for a row that is missing', () => {
  const treeNodeBindings = { keys: ['a', 'constructor'], providers: { a: { name: 'Ann' } } }
  addVariable('codes', { '.type': 'TreeBindings', id: 'codes', treeNodeBindings })
  const rows = createIterator(getLocalValue('#{codes.iterator}'))
  rows.next()
  expect(rows.hasNext()).toBe(false)
})

test('re-renders the elements of a changed row and keeps those of the others', async () => {
  const rows = [
    { id: "O'Neil", name: 'Ann' },
    { id: 'x', name: 'Bob' },
  ]
  const container = await showPage(
    `<zov:repeat id="list" var="row" value="#{team.people.collectionModel}">
      <zov:text value="#{row.name}"/>
      <zov:repeat id="letters" var="letter" value="#{row.letters}"><zov:text value="#{letter}"/></zov:repeat>
    </zov:repeat>`,
    { beans: { team: { people: new Collection(rows, { key: 'id' }) } } },
  )
  const [ann, bob] = document.querySelectorAll('li')
  container.change(() => Object.assign(rows[0]!, { name: 'Anna', letters: ['A'] }))
  expect(texts()).toEqual(['Anna', 'A', 'Bob'])
  expect(ann!.isConnected).toBe(false)
  expect(bob!.isConnected).toBe(true)

  // A single value, named as the model names it after a page has written it.
  const path = "team.people.collectionModel.treeNodeBindings.providers['O\\'Neil'].name"
  container.push({ variableChanges: { [path]: 'Sinéad' } })
  expect(texts()).toEqual(['Sinéad', 'A', 'Bob'])
  expect(bob!.isConnected).toBe(true)
})

test('keeps elements and focus in the other rows when rows are added, removed or moved', async () => {
  registerRenderers('zov', {
    repeat: { ...repeat, create: undefined, isFlattenable: () => true },
    field: () => document.createElement('input'),
  })
  const rows = [{ id: 'a' }, { id: 'b' }, { id: 'c' }]
  const crew = { rows: new Collection(rows, { key: 'id' }) }
  const container = await showPage(
    '<zov:repeat id="list" var="row" value="#{crew.rows.collectionModel}"><zov:field id="f" title="#{row.id}"/></zov:repeat>',
    { beans: { crew } },
  )
  const [, second, third] = document.querySelectorAll('input')
  second!.focus()
  const left = vi.fn()
  second!.addEventListener('blur', left)
  container.change(() => (crew.rows.rows = [{ id: 'new' }, rows[2]!, rows[1]!]))
  const [, ...others] = document.querySelectorAll('input')
  expect(others).toEqual([third, second])
  expect(document.activeElement).toBe(second)
  expect(left).not.toHaveBeenCalled()
})
