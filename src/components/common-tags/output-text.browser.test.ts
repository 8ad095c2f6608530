import { expect, onTestFinished, test } from 'vitest'
import { showPage } from '../../page/test-support.ts'
import '../../styles/zov.css'
import '../converter/index.ts'
import '../list-view/index.ts'
import '../panels/index.ts'
import './publish.ts'

const TEXT = 'abcdefghijklmnopqrst'

test.for([
  ['truncateAt="5"', 'abcdefghijkl...'],
  ['truncateAt="18"', 'abcdefghijklmno...'],
  ['truncateAt="20"', TEXT],
  ['truncateAt="0"', TEXT],
  ['truncateAt="short"', TEXT],
])('a text with %s', async ([attribute, shown]) => {
  await showPage(`<zov:outputText id="text" value="${TEXT}" ${attribute}/>`)
  const element = document.getElementById('text')!
  expect(element.textContent).toBe(shown)
  const isLimited = Number.parseInt(attribute!.slice(12), 10) > 0
  expect(element.getAttribute('zov-data-value')).toBe(isLimited ? TEXT : null)
})

test('does not split characters when truncating, and accepts any class', async () => {
  await showPage(
    '<zov:outputText id="text" value="#{chat.last}" truncateAt="15" styleClass="#{chat.unread}"/>',
    {
      beans: { chat: { last: 'See you soon😀 and bring cake', unread: 3 } },
    },
  )
  await expect.poll(() => document.getElementById('text')?.textContent).toBe('See you soon...')
  expect(document.getElementById('text')!.classList).toContain('3')
})

test('escapes markup in values, and makes only section titles headings', async () => {
  await showPage(
    `
      <zov:outputText id="title" value="#{shop.name}" styleClass="big zov-text-sectiontitle"/>
      <zov:outputText id="note" value="Open" styleClass="zov-text-sectiontitle-small"/>
    `,
    { beans: { shop: { name: '<b>Finch</b>' } } },
  )
  await expect.poll(() => document.getElementById('title')?.textContent).toBe('<b>Finch</b>')
  expect(document.getElementById('title')!.role).toBe('heading')
  expect(document.getElementById('note')!.role).toBe(null)
})

test('keeps the order of texts with different directions', async () => {
  await showPage('<zov:outputText id="name" value="شركة النور"/><zov:outputText id="count" value=" 12 "/>')
  const [name, count] = ['name', 'count'].map(id => document.getElementById(id)!.getBoundingClientRect().left)
  expect(name).toBeLessThan(count!)
})

test('an Arabic date in a narrow column is not broken', async () => {
  const date = '<zov:outputText id="date" value="٢١\u200f/٣\u200f/٢٠٢٦"/>'
  await showPage(`<zov:panelGroupLayout inlineStyle="width: min-content">${date}</zov:panelGroupLayout>`)
  expect(document.getElementById('date')!.offsetHeight).toBeLessThan(30)
})

test('on a mirrored page, phone numbers keep the order of their parts, and arrows are mirrored', async () => {
  document.documentElement.dir = 'rtl'
  onTestFinished(() => document.documentElement.removeAttribute('dir'))
  await showPage(`
    <zov:outputText value="+44 20"/><zov:goLink text="+44 20"/><zov:commandLink text="+44 20"/>
    <zov:commandButton text="+44 20"/><zov:commandLink text="|&lt;"/><zov:commandButton text="|&lt;"/>
  `)
  const texts = document.createTreeWalker(
    document.querySelector('.zov-outputText')!.parentNode!,
    NodeFilter.SHOW_TEXT,
  )
  const orders: Record<string, boolean[]> = { '+44 20': [], '|<': [] }
  while (texts.nextNode()) {
    const text = texts.currentNode.textContent!
    const [first, last] = [0, text.length - 1].map(at => {
      const range = document.createRange()
      range.setStart(texts.currentNode, at)
      range.setEnd(texts.currentNode, at + 1)
      return range.getBoundingClientRect().left
    })
    orders[text]?.push(first! < last!)
  }
  expect(orders).toEqual({ '+44 20': [true, true, true, true], '|<': [false, false] })
})

test('an Arabic date begins at the right, whatever the direction of the page', async () => {
  await showPage('<zov:outputText id="date" value="23\u200f/12\u200f/2026"/>')
  const text = document.getElementById('date')!.firstChild!
  const [day, year] = [0, 8].map(at => {
    const range = document.createRange()
    range.setStart(text, at)
    range.setEnd(text, at + 2)
    return range.getBoundingClientRect()
  })
  expect(day!.left).toBeGreaterThan(year!.right)
})

test('formats a date the same way alone, inside a text and with a default converter', async () => {
  await showPage(
    `
      <zov:outputText id="alone" value="#{task.due}"/>
      <zov:outputText id="text" value="Due #{task.due}#{task.note}"/>
      <zov:outputText id="converted" value="#{task.due}"><zov:convertDateTime/></zov:outputText>
      <zov:outputText id="late" value="late" rendered="#{task.due lt task.now}"/>
    `,
    { beans: { task: { due: new Date(2013, 0, 5, 12), now: new Date(2013, 0, 6), note: null } } },
  )
  const read = () =>
    ['alone', 'text', 'converted', 'late'].map(id => document.getElementById(id)?.textContent)
  await expect.poll(read).toEqual(['1/5/13', 'Due 1/5/13', '1/5/13', 'late'])
})

const NAME = 'Northern Lighthouse Trading Company of Greater Hamburg'
const ADDRESS = 'northern.lighthouse.trading@hamburg-company.example'
const group = (...parts: string[]) =>
  `<zov:panelGroupLayout layout="horizontal">${parts.join('')}</zov:panelGroupLayout>`
const table = (...parts: string[]) => `
  <zov:tableLayout width="100%"><zov:rowLayout>
    ${parts.map(part => `<zov:cellFormat>${part}</zov:cellFormat>`).join('')}
  </zov:rowLayout></zov:tableLayout>`
const fourCells = (...sums: string[]) => table(...sums, ...sums)

test.for([
  ['a name', group, NAME, '<zov:outputText value="€21,234.50"/>'],
  ['an address', group, ADDRESS, '<zov:outputText value="€21,234.50"/>'],
  ['an address in a table', table, ADDRESS, '<zov:outputText value="€21,234.50"/>'],
  ['others in a table', fourCells, '€9.50', '<zov:outputText value="€121,234.50"/>'],
  ['a name, as a field', group, NAME, '<zov:inputText label="Sum" readOnly="true" value="€21,234.50"/>'],
] as const)('an amount stays whole and visible beside %s', async ([, frame, long, amount]) => {
  const text = `<zov:outputText id="long" value="${long}"/>`
  await showPage(`<zov:listView><zov:listItem>${frame(text, amount)}</zov:listItem></zov:listView>`)
  const placesOf = (selector: string) => {
    const range = document.createRange()
    range.selectNodeContents(document.querySelector(selector)!)
    return [...range.getClientRects()]
  }
  const [lines, sum] = [placesOf('#long'), placesOf('td:last-child :is(.zov-outputText, .readOnlyLabel)')]
  expect(sum).toHaveLength(1)
  const row = document.querySelector('.zov-listItem')!.getBoundingClientRect()
  expect(sum[0]!.right).toBeLessThanOrEqual(row.right - 16)
  expect(Math.max(...lines.map(({ right }) => right))).toBeLessThanOrEqual(sum[0]!.left)
})
