import { beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { removeVariable } from '#el'
import { finger } from '../../page/gestures/test-support.ts'
import { showPage, useOlderWebView } from '../../page/test-support.ts'
import '../../styles/zov.css'
import '../common-tags/publish.ts'
import '../input-date/index.ts'
import '../list-view/index.ts'
import './index.ts'

beforeEach(() => (document.documentElement.dir = 'ltr'))

const text = '<zov:outputText value="A"/>'

/** Shows a page that only contains this panel, and returns the panel's element. */
async function show(tag: string, attributes = '', content = text): Promise<HTMLElement> {
  await showPage(`<zov:${tag} id="panel" ${attributes}>${content}</zov:${tag}>`)
  return document.getElementById('panel')!
}

test('a page frame only has bars for facets with content', async () => {
  const facet = (name: string, content = text) => `<zov:facet name="${name}">${content}</zov:facet>`
  const hidden = '<zov:outputText value="B" rendered="false"/>'
  const frame = await show('panelPage', '', facet('secondary') + facet('primary', hidden) + text)
  expect(Array.from(frame.querySelectorAll('[class*="panelPage-"]'), element => element.className)).toEqual([
    'zov-panelPage-header',
    'zov-panelPage-facet-secondary',
    'zov-panelPage-content zov-scrollable',
  ])
})

test('a form aligns its labels by widths that can be combined', async () => {
  for (const [attributes, widths] of [
    ['labelWidth="30" fieldWidth="60"', ['30px', '']],
    ['labelWidth="30%" fieldWidth="90%"', ['25%', '75%']],
    ['labelWidth="30%"', ['', '']],
    ['labelWidth="30%" fieldWidth="200px"', ['', '200px']],
    ['labelWidth="30 %" fieldWidth="-5"', ['', '']],
    ['labelPosition="topCenter" labelWidth="30"', []],
  ] as const) {
    const form = await show('panelFormLayout', attributes)
    const cells = form.querySelectorAll<HTMLElement>('.zov-panelFormLayout_sizing > *')
    expect([attributes, Array.from(cells, cell => cell.style.width)]).toEqual([attributes, widths])
  }
})

test('a group arranges its children in a row, a column or a line, and aligns them by the text direction', async () => {
  for (const [attributes, direction, html] of [
    [
      'layout="horizontal" halign="end" valign="top"',
      'ltr',
      '<table><tbody><tr><td width="100%"></td><td valign="top">A</td></tr></tbody></table>',
    ],
    ['halign="end"', 'ltr', '<div align="right">A</div>'],
    ['halign="end"', 'rtl', '<div align="left">A</div>'],
    ['layout="wrap" halign="end"', 'ltr', 'A'],
  ] as const) {
    document.documentElement.dir = direction
    const group = await show('panelGroupLayout', attributes)
    for (const output of group.querySelectorAll('.zov-outputText')) output.replaceWith('A')
    expect(group.innerHTML.replace(/ class="[^"]*"/g, '')).toBe(html)
  }
})

test('a table contains rows of cells, and omits anything else', async () => {
  const complain = vi.spyOn(console, 'error').mockImplementation(() => {})
  const cell = (attributes: string) => `<zov:cellFormat ${attributes}>${text}</zov:cellFormat>`
  const row = cell('columnSpan="2" header="yes"') + cell('columnSpan="-3" header="true" halign="end"')
  document.documentElement.dir = 'rtl'
  const panel = await show('tableLayout', 'layout="auto"', `<zov:rowLayout>${row}</zov:rowLayout>${text}`)
  const table = panel.querySelector('table')!
  expect(table.className).toBe('zov-tableLayout-fixed')
  expect(Array.from(table.children, child => child.tagName)).toEqual(['TR'])
  expect(
    Array.from(table.querySelectorAll<HTMLTableCellElement>('td, th'), cell => [
      cell.tagName,
      cell.colSpan,
      cell.align,
    ]),
  ).toEqual([
    ['TD', 2, 'right'],
    ['TH', 1, 'left'],
  ])
  expect(complain).toHaveBeenCalledOnce()
  complain.mockRestore()
})

test('one row of a table says how wide the columns are, even if rows and cells come and go', async () => {
  const [cell, narrow] = ['', 'width="#{t.width}"'].map(
    width => `<zov:cellFormat ${width}>${text}</zov:cellFormat>`,
  )
  const t = { hasMore: false, width: '20%' }
  const more = (tag: string) => `<zov:${tag} rendered="#{t.hasMore}">`
  const container = await showPage(
    `<zov:tableLayout id="panel" width="300">
      <zov:rowLayout>${narrow}${cell}${more('cellFormat')}${text}</zov:cellFormat></zov:rowLayout>
      <zov:rowLayout>${cell}${cell}</zov:rowLayout>
      ${more('rowLayout')}${cell}</zov:rowLayout>
    </zov:tableLayout>`,
    { beans: { t } },
  )
  const widths = () => Array.from(document.querySelectorAll('td'), ({ offsetWidth }) => offsetWidth)
  expect(widths()).toEqual([60, 240, 60, 240])
  container.change(() => (t.hasMore = true))
  await vi.waitFor(() => expect(widths()).toEqual([60, 120, 120, 60, 120, 60]))
  container.change(() => (t.width = '50%'))
  await vi.waitFor(() => expect(widths()).toEqual([150, 75, 75, 150, 75, 150]))
})

test('a column has its width in pixels, and the others share the rest, whatever they contain', async () => {
  removeVariable('t')
  const t = { state: 'A' }
  const cells = [
    ['width="56"', '<zov:image source="a.svg"/>'],
    ['', '<zov:outputText value="#{t.state}"/>'],
    ['width="40"', text],
    ['', text],
  ]
  const row = cells.map(([width, content]) => `<zov:cellFormat ${width}>${content}</zov:cellFormat>`).join('')
  const container = await showPage(
    `<zov:tableLayout width="300"><zov:rowLayout>${row}</zov:rowLayout></zov:tableLayout>`,
    { beans: { t } },
  )
  const widths = () => Array.from(document.querySelectorAll('td'), ({ offsetWidth }) => offsetWidth)
  expect(widths()).toEqual([56, 102, 40, 102])
  container.change(() => (t.state = 'A text that does not fit on a single line'))
  await vi.waitFor(() => expect(document.body.textContent).toContain(t.state))
  const [picture, state, number, last] = widths()
  expect([picture, number]).toEqual([56, 40])
  expect(Math.abs(state! - last!)).toBeLessThan(20)
})

test.each([
  [60, 'A'],
  [150, 'Description'],
])(
  'on a phone, a column that is %i pixels wide does not push others out of the table',
  async (width, value) => {
    const cells = [`width="${width}"`, '', ''].map(
      attribute => `<zov:cellFormat ${attribute}><zov:outputText value="${value}"/></zov:cellFormat>`,
    )
    await showPage(
      `<zov:tableLayout width="300"><zov:rowLayout>${cells.join('')}</zov:rowLayout></zov:tableLayout>`,
    )
    expect(document.querySelector('table')!.offsetWidth).toBe(300)
    expect(document.querySelector('td')!.offsetWidth).toBeGreaterThanOrEqual(60)
  },
)

test('fields in two columns of a table fit on a phone', async () => {
  const cells = [
    'inputText label="First name"',
    'inputText label="Last name"',
    'inputDate label="Birthday"',
  ].map(field => `<zov:cellFormat width="50%"><zov:${field}/></zov:cellFormat>`)
  const rows = [cells[0]! + cells[1], cells[2]! + cells[0]].map(
    row => `<zov:rowLayout>${row}</zov:rowLayout>`,
  )
  const panel = await show('tableLayout', 'width="300"', rows.join(''))
  expect(panel.querySelector('table')!.offsetWidth).toBe(300)
  for (const input of panel.querySelectorAll('input')) expect(input.offsetWidth).toBeGreaterThan(130)
})

test('a value that needs little space stays beside its label in a narrow column', async () => {
  const field = `<zov:panelLabelAndMessage label="Total">${text}</zov:panelLabelAndMessage>`
  const cell = `<zov:cellFormat>${field}</zov:cellFormat>`
  const panel = await show('tableLayout', 'width="300"', `<zov:rowLayout>${cell}${cell}</zov:rowLayout>`)
  const [label, value] = Array.from(panel.querySelectorAll('label, .zov-outputText'), element =>
    element.getBoundingClientRect(),
  )
  expect(value!.left).toBeGreaterThan(label!.right)
})

test('texts next to a cell that spans several rows are aligned', async () => {
  const [cell, tall] = ['', 'rowSpan="3"'].map(
    attribute => `<zov:cellFormat ${attribute}>${text}</zov:cellFormat>`,
  )
  const rows = [tall! + cell, cell, cell, cell].map(cells => `<zov:rowLayout>${cells}</zov:rowLayout>`)
  const panel = await show('tableLayout', '', rows.join(''))
  const texts = panel.querySelectorAll('.zov-outputText')
  const [first, upper, ...lower] = Array.from(texts, element => element.getBoundingClientRect().left)
  expect(lower).toEqual([upper, upper, first])
})

test('a table in a cell has columns of its own', async () => {
  const cell = `<zov:cellFormat>${text}</zov:cellFormat>`
  const row = `<zov:rowLayout>${cell}${cell}${cell}</zov:rowLayout>`
  const inner = `<zov:cellFormat><zov:tableLayout width="240">${row}${row}</zov:tableLayout></zov:cellFormat>`
  const panel = await show('tableLayout', '', `<zov:rowLayout>${cell}${inner}</zov:rowLayout>`)
  const widths = Array.from(panel.querySelectorAll<HTMLElement>('td td'), ({ offsetWidth }) => offsetWidth)
  expect(widths).toEqual(Array(6).fill(80))
})

test('the style sheet respects the dimensions of a table, and does not wrap the words of a group', async () => {
  const row = `<zov:rowLayout><zov:cellFormat>${text}</zov:cellFormat></zov:rowLayout>`
  const panel = await show('tableLayout', 'width="200" cellPadding="6"', row)
  expect(panel.querySelector('table')!.offsetWidth).toBe(200)
  expect(getComputedStyle(panel.querySelector('td')!).padding).toBe('6px')

  const words = '<zov:outputText value="three short words"/>'
  const group = await show('panelGroupLayout', 'layout="horizontal" halign="end"', words)
  const line = group.querySelector('.zov-outputText')!
  expect(line.getClientRects()).toHaveLength(1)
  expect(line.getBoundingClientRect().right).toBe(group.getBoundingClientRect().right)
})

test('page content keeps a distance from the edges, also inside a group, but forms extend to them', async () => {
  const form = '<zov:panelFormLayout><zov:inputText label="B"/></zov:panelFormLayout>'
  const group = `<zov:panelGroupLayout>${text}${form}</zov:panelGroupLayout>`
  for (const direction of ['ltr', 'rtl']) {
    document.documentElement.dir = direction
    const frame = await show('panelPage', '', text + form + group)
    const distances = (selector: string) =>
      Array.from(frame.querySelectorAll(selector), element => {
        const [outer, inner] = [frame.getBoundingClientRect(), element.getBoundingClientRect()]
        return direction === 'ltr' ? inner.left - outer.left : outer.right - inner.right
      })
    expect([direction, distances('.zov-outputText, label')]).toEqual([direction, [16, 16, 16, 16]])
    expect([direction, distances('.zov-panelFormLayout')]).toEqual([direction, [0, 0]])
  }
})

test('a list, form or group with a width of 100 % is as wide as without', async () => {
  const style = 'inlineStyle="width:100%"'
  const list = (attributes: string) =>
    `<zov:listView ${attributes}><zov:listItem>${text}</zov:listItem></zov:listView>`
  const panels = (attributes: string) =>
    `<zov:panelFormLayout ${attributes}/><zov:panelGroupLayout ${attributes}>${text}${list(attributes)}</zov:panelGroupLayout>` +
    `${list(attributes)}${list(`styleClass="zov-listView-insetList" ${attributes}`)}` +
    `<zov:panelGroupLayout styleClass="zov-style-groupbox" ${attributes}>${text}${list(attributes)}</zov:panelGroupLayout>`
  const widths = []
  for (const attributes of ['', style]) {
    const frame = await show('panelPage', '', panels(attributes))
    const all = frame.querySelectorAll<HTMLElement>(
      '.zov-panelFormLayout, .zov-panelGroupLayout, .zov-listView',
    )
    widths.push(Array.from(all, element => element.offsetWidth))
  }
  expect(widths[1]).toEqual(widths[0])
})

test.for([
  ['width: 100%; margin: 0', 368],
  ['width: 100%; max-width: 200px', 200],
  ['width: 200px; max-width: 100%', 200],
] as const)('a list has the width that its style specifies: %s', async ([style, width]) => {
  const list = `<zov:listView inlineStyle="${style}"><zov:listItem>${text}</zov:listItem></zov:listView>`
  const frame = await show('panelPage', 'inlineStyle="width: 400px"', list)
  expect(frame.querySelector<HTMLElement>('.zov-listView')!.offsetWidth).toBe(width)
})

test('a group at the edge of a page does not cut off its lists and forms', async () => {
  const form = '<zov:panelFormLayout><zov:inputText label="B"/></zov:panelFormLayout>'
  const list = `<zov:listView><zov:listItem>${text}</zov:listItem></zov:listView>`
  const group = (content: string) => `<zov:panelGroupLayout>${content}</zov:panelGroupLayout>`
  const validated = `<zov:validationGroup>${form}</zov:validationGroup>`
  for (const content of [form, list, group(text + list), form + text, validated].map(group)) {
    const frame = await show('panelPage', '', content)
    for (const area of frame.querySelectorAll('.zov-panelGroupLayout')) {
      const [outer, inner] = [area, area.querySelector('.zov-panelFormLayout, .zov-listView')!].map(element =>
        element.getBoundingClientRect(),
      )
      expect([content, inner!.top >= outer!.top, inner!.bottom <= outer!.bottom]).toEqual([
        content,
        true,
        true,
      ])
    }
  }
})

test('a form in a card is aligned with the heading of the card, also on a tablet', async () => {
  document.body.style.width = '1000px'
  const form = '<zov:panelFormLayout><zov:inputText label="B"/></zov:panelFormLayout>'
  const card = await show('panelGroupLayout', 'styleClass="zov-style-groupbox"', text + form)
  const [heading, label] = Array.from(card.querySelectorAll('.zov-outputText, label'), element =>
    element.getBoundingClientRect(),
  )
  expect(label!.left).toBe(heading!.left)
  document.body.style.width = ''
})

test('a heading has a line of its own, but not in a row of a list', async () => {
  const heading = '<zov:outputText value="Floor 1" styleClass="zov-text-sectiontitle"/>'
  const rooms = `<zov:panelGroupLayout layout="wrap">${button}</zov:panelGroupLayout>`
  const frame = await show('panelPage', '', heading + rooms + heading + text)
  const parts = Array.from(frame.querySelectorAll('.zov-outputText, .zov-commandButton'), element =>
    element.getBoundingClientRect(),
  )
  for (const [i, { top }] of parts.slice(1).entries()) expect(top).toBeGreaterThanOrEqual(parts[i]!.bottom)

  const row = await show('listItem', '', text + heading)
  const [first, second] = Array.from(row.querySelectorAll('.zov-outputText'), word =>
    word.getBoundingClientRect(),
  )
  expect(second!.top).toBeLessThan(first!.bottom)
})

test('the texts of a title bar are as far from the edges as those of its buttons', async () => {
  for (const content of [text, link, button]) {
    const facets = ['primary', 'secondary'].map(name => `<zov:facet name="${name}">${content}</zov:facet>`)
    const frame = await show('panelPage', '', facets.join(''))
    const [first, last] = Array.from(
      frame.querySelectorAll('.zov-outputText, .zov-goLink, .zov-commandButton-label'),
      element => element.getBoundingClientRect(),
    )
    expect([content, first!.left, Math.round(frame.clientWidth - last!.right)]).toEqual([content, 16, 16])
  }
})

test('a button that only has a picture does not move the title of a page', async () => {
  const picture = `<zov:commandButton icon="${document.createElement('canvas').toDataURL()}.png"/>`
  const tops = []
  for (const content of [text, picture]) {
    const title = `<zov:facet name="header">${text}</zov:facet><zov:facet name="primary">${content}</zov:facet>`
    const frame = await show('panelPage', '', title)
    const header = frame.querySelector<HTMLElement>('.zov-panelPage-header')!
    tops.push([header.offsetHeight, header.querySelector('[role=heading] span')!.getBoundingClientRect().top])
  }
  expect(tops[1]).toEqual(tops[0])
})

test('a group of buttons in a title bar is on one line', async () => {
  const group = `<zov:panelGroupLayout layout="horizontal">${button.repeat(2)}</zov:panelGroupLayout>`
  const title = '<zov:outputText value="A title that leaves little space"/>'
  const facets = `<zov:facet name="header">${title}</zov:facet><zov:facet name="secondary">${group}</zov:facet>`
  const frame = await show('panelPage', 'inlineStyle="width: 390px"', facets)
  const [first, last] = Array.from(frame.querySelectorAll('label'), label => label.getBoundingClientRect())
  expect(last!.top).toBe(first!.top)
})

test('a group of buttons in the footer does not wrap their words, and can align them', async () => {
  const names = ['Save as draft', 'Add to order', 'Submit']
  const buttons = names.map(name => `<zov:commandButton text="${name}"/>`).join('')
  const group = `<zov:panelGroupLayout layout="horizontal" halign="end">${buttons}</zov:panelGroupLayout>`
  const frame = await show('panelPage', '', `<zov:facet name="footer">${group}</zov:facet>`)
  const footer = frame.querySelector('.zov-panelPage-footer')!.getBoundingClientRect()
  const labels = Array.from(frame.querySelectorAll('label'), label => label.getBoundingClientRect())
  for (const { height } of labels) expect(height).toBeLessThan(25)
  expect(Math.round(footer.right - labels[2]!.right)).toBe(16)
})

test('fields are aligned to the columns of their form, whatever groups them', async () => {
  const field = '<zov:inputText label="B"/>'
  const group = (content: string, layout = '') =>
    `<zov:panelGroupLayout layout="${layout}">${content}</zov:panelGroupLayout>`
  const validated = `<zov:validationGroup>${field}</zov:validationGroup>`
  const content = field + validated + group(field + group(validated)) + group(field, 'wrap')
  for (const position of ['start', 'topStart']) {
    const form = await show('panelFormLayout', `labelPosition="${position}"`, content)
    const edges = Array.from(form.querySelectorAll('input'), input => {
      const { left, right } = input.getBoundingClientRect()
      return [left, right].join()
    })
    expect([position, new Set(edges).size, edges.length]).toEqual([position, 1, 5])
  }
})

test('a form without labels has no column for them', async () => {
  const field = (simple: boolean) => `<zov:inputText label="B" simple="${simple}"/>`
  const starts = []
  for (const content of [field(true), field(true) + field(false)]) {
    const form = await show('panelFormLayout', '', content)
    starts.push(form.querySelector('input')!.getBoundingClientRect().left - form.getBoundingClientRect().left)
  }
  expect(starts[0]).toBe(16)
  expect(starts[1]).toBeGreaterThan(100)
})

test('neighbours share the available space, and use another line if it is not enough', async () => {
  const row = (content: string) =>
    `<zov:panelGroupLayout layout="horizontal">${content}</zov:panelGroupLayout>`
  const fields = '<zov:inputText label="Zip"/><zov:inputText label="Town"/>'
  const addresses = '<zov:inputText label="Delivery address"/><zov:inputText label="Invoice address"/>'
  const dates = '<zov:inputDate label="From"/><zov:inputDate label="To"/>'
  const times = '<zov:inputDate label="Not to be opened before" inputType="datetime"/>'
  const simple = '<zov:inputText simple="true"/><zov:outputText value="kg"/>'
  const buttons = '<zov:commandButton text="Vertragsverlängerung"/><zov:commandButton text="Abbrechen"/>'
  const labelled = `<zov:panelLabelAndMessage label="Weight">${row(simple)}</zov:panelLabelAndMessage>`
  const rows = [fields, addresses, dates, times, buttons].map(row).join('')
  const form = await show('panelFormLayout', '', rows + labelled)
  const places = Array.from(form.querySelectorAll('input, .zov-commandButton'), control =>
    control.getBoundingClientRect(),
  )
  expect(Math.min(...places.map(({ width }) => width))).toBeGreaterThanOrEqual(80)
  expect(Math.max(...places.map(({ right }) => right))).toBeLessThan(form.clientWidth)
  const [zip, town] = places
  expect(zip!.top).toBe(town!.top)
})

test('a text field shrinks so that a date field fits next to it', async () => {
  const fields = '<zov:inputText label="Amount"/><zov:inputDate label="Due"/>'
  for (const halign of ['start', 'end']) {
    const row = await show('panelGroupLayout', `layout="horizontal" halign="${halign}"`, fields)
    const [amount, due] = Array.from(row.querySelectorAll('input'), input => input.getBoundingClientRect())
    expect(amount!.width).toBeGreaterThan(80)
    expect(amount!.right).toBeLessThan(due!.left)
    expect(due!.right).toBeLessThanOrEqual(row.clientWidth)
  }
})

test('forms in a row have room for dates on a small phone, and begin where other forms do', async () => {
  const form = (style: string) =>
    `<zov:panelFormLayout labelPosition="topStart" inlineStyle="${style}"><zov:inputDate label="B"/></zov:panelFormLayout>`
  const half = form('width: 50%')
  const row = `<zov:panelGroupLayout layout="horizontal">${half}${half}</zov:panelGroupLayout>`
  const frame = await show('panelPage', 'inlineStyle="width: 360px"', form('') + row)
  const [above, from, to] = Array.from(frame.querySelectorAll('input'), input =>
    input.getBoundingClientRect(),
  )
  expect([from!.left, to!.top]).toEqual([above!.left, from!.top])
})

test('cards with forms in a row have room for dates on a phone', async () => {
  const form =
    '<zov:panelFormLayout labelPosition="end"><zov:inputDate label="Founded"/></zov:panelFormLayout>'
  const card = `<zov:panelGroupLayout styleClass="zov-style-groupbox">${form}</zov:panelGroupLayout>`
  const row = await show('panelGroupLayout', 'layout="horizontal" inlineStyle="width: 358px"', card + card)
  const [first, second] = row.querySelectorAll('input')
  expect(first!.offsetWidth).toBeGreaterThan(130)
  expect([second!.offsetWidth, second!.offsetTop]).toEqual([first!.offsetWidth, first!.offsetTop])
  expect(row.querySelector('label')!.getBoundingClientRect().left).toBe(first!.getBoundingClientRect().left)
})

test('the children of a row have their share of it, also after it has changed', async () => {
  removeVariable('t')
  const t = { styles: ['', ''] }
  const field = (at: number) => `<zov:inputText label="#{t.styles[${at}]}" inlineStyle="#{t.styles[${at}]}"/>`
  const container = await showPage(
    `<zov:panelGroupLayout id="panel" layout="horizontal">${field(0)}${field(1)}</zov:panelGroupLayout>`,
    { beans: { t } },
  )
  const row = document.querySelector('#panel tr')!
  for (const shares of [
    [30, 70],
    [60, 40],
  ]) {
    const styles = shares.map(share => `width: ${share}%`)
    container.change(() => (t.styles = styles))
    await vi.waitFor(() => expect(row.textContent).toBe(styles.join('')))
    const widths = Array.from(
      row.querySelectorAll<HTMLElement>('.field'),
      field => (100 * field.offsetWidth) / row.clientWidth,
    )
    expect(widths).toEqual(shares.map(share => expect.closeTo(share, -1)))
  }
})

test('a text has its share of a row next to a long one', async () => {
  const texts = ['Name" inlineStyle="width: 30%', 'Breakfast with our partners from Finland']
  const row = await show(
    'panelGroupLayout',
    'layout="horizontal" inlineStyle="width: 300px"',
    texts.map(value => `<zov:outputText value="${value}"/>`).join(''),
  )
  expect(row.querySelector('td')!.offsetWidth).toBe(90)
})

test('fields with a share of a row are in line, and do not overlap where it is too small for them', async () => {
  const fields = ['Zip" inlineStyle="width: 20%', 'Town" inlineStyle="width: 80%; max-width: 150px']
  const content = fields.map(field => `<zov:inputText label="${field}"/>`).join('')
  for (const width of [200, 390]) {
    const row = await show('panelGroupLayout', `layout="horizontal" inlineStyle="width: ${width}px"`, content)
    const [zip, town] = Array.from(row.querySelectorAll('input'), input => input.getBoundingClientRect())
    expect(town!.top).toBe(zip!.top)
    expect(town!.left).toBeGreaterThan(zip!.right)
    expect(town!.width).toBeLessThanOrEqual(150)
  }
})

test('a field with a width of 100 % fills the row up to its button, and is in line with it', async () => {
  const search = '<zov:inputText label="Name" inlineStyle="width: 100%"/><zov:commandButton text="Find"/>'
  const row = await show('panelGroupLayout', 'layout="horizontal" inlineStyle="width: 800px"', search)
  const [field, button] = Array.from(row.querySelectorAll('input, .zov-commandButton'), element =>
    element.getBoundingClientRect(),
  )
  expect(button!.bottom).toBe(field!.bottom)
  expect(field!.width + button!.width).toBeGreaterThan(780)
})

test('a field with its label above it is in line with all buttons after it', async () => {
  const search = `<zov:inputText label="Name" inlineStyle="width: 40%"/>${button.repeat(2)}`
  const row = await show('panelGroupLayout', 'layout="horizontal" inlineStyle="width: 390px"', search)
  const parts = Array.from(row.querySelectorAll('input, .zov-commandButton'))
  const [field, ...buttons] = parts.map(part => part.getBoundingClientRect().bottom)
  expect(buttons).toEqual([field, field])
})

test('without a label, a value begins where other fields have their labels', async () => {
  const group = await show('panelGroupLayout', '', '<zov:inputText label="Name"/><zov:inputText/>')
  const [label, , value] = Array.from(group.querySelectorAll('label:not(:empty), input'), element =>
    element.getBoundingClientRect(),
  )
  expect(value!.left).toBe(label!.left)
})

test('a label is beside its value where both have room, and otherwise above it, but never broken', async () => {
  const group = (content: string, attributes = '') =>
    `<zov:panelGroupLayout ${attributes}>${content}</zov:panelGroupLayout>`
  const total = '<zov:inputText label="Total" value="7" readOnly="true"/>'
  const priority = (width: string) => `<zov:inputText label="Priority" inlineStyle="width: ${width}"/>`
  for (const [content, isBeside] of [
    [group(group(total), 'layout="horizontal"'), true],
    [group(priority('300px')), true],
    [group(priority('150px')), false],
    [group(priority('150px'), 'layout="horizontal"'), false],
  ] as const) {
    await showPage(content)
    const [label, value] = Array.from(document.querySelectorAll('.field label, .field-value'), element =>
      element.getBoundingClientRect(),
    )
    expect([content, label!.height < 30, label!.bottom > value!.top]).toEqual([content, true, isBeside])
  }
})

test('in a row on a phone, all labels are above their fields, and a unit is level with what is typed', async () => {
  const fields =
    '<zov:inputText label="Quantity"/><zov:outputText value="kg"/><zov:inputDate label="To" value="2026-12-24"/>'
  const row = await show('panelGroupLayout', 'layout="horizontal" inlineStyle="width: 420px"', fields)
  const [quantity, input, unit, to, date] = Array.from(
    row.querySelectorAll('label, input, .zov-outputText'),
    element => element.getBoundingClientRect(),
  )
  expect([to!.top, date!.top]).toEqual([quantity!.top, input!.top])
  expect(input!.top).toBeGreaterThanOrEqual(quantity!.bottom)
  expect(unit!.top + unit!.bottom).toBeCloseTo(input!.top + input!.bottom, -1)
})

test.for(['ltr', 'rtl'])('a text in a row can have a width, and be at the end (%s)', async direction => {
  document.documentElement.dir = direction
  const side = direction === 'ltr' ? 'right' : 'left'
  for (const align of ['end', side]) {
    for (const width of ['', 'width: 50px;', 'width: 40%;']) {
      const last = `<zov:outputText value="40" inlineStyle="${width} text-align: ${align}"/>`
      const row = await show(
        'panelGroupLayout',
        'layout="horizontal" inlineStyle="width: 300px"',
        text + last,
      )
      const number = document.createRange()
      const element = row.querySelectorAll<HTMLElement>('.zov-outputText')[1]!
      number.selectNodeContents(element)
      const end = row.querySelector('tr')!.getBoundingClientRect()[side]
      expect([width, align, Math.round(number.getBoundingClientRect()[side])]).toEqual([width, align, end])
      if (width.endsWith('px;')) expect(element.offsetWidth).toBe(50)
    }
  }
  document.documentElement.dir = ''
})

test.each([
  ['horizontal', 'styleClass="zov-style-groupbox"'],
  ['wrap', 'styleClass="zov-style-groupbox"'],
  ['wrap', 'inlineStyle="color: red; width: 100px"'],
])('in a %s group, groups with %s are side by side', async (layout, attributes) => {
  const card = (content: string) => `<zov:panelGroupLayout ${attributes}>${content}</zov:panelGroupLayout>`
  const group = await show('panelGroupLayout', `layout="${layout}"`, card(text) + card(text + text))
  const [first, second] = Array.from(group.querySelectorAll('.zov-panelGroupLayout'), element =>
    element.getBoundingClientRect(),
  )
  expect(second!.left).toBeGreaterThan(first!.right)
  expect(second!.top).toBe(first!.top)
  if (layout === 'horizontal') expect(second!.height).toBe(first!.height)
})

test('a group with a width in a text inside a card begins where the text does, and its content has that width', async () => {
  const tile = `<zov:panelGroupLayout inlineStyle="width: 100px">${text}</zov:panelGroupLayout>`
  const words = `<zov:panelGroupLayout layout="wrap">${tile}</zov:panelGroupLayout>`
  const card = await show('panelGroupLayout', 'styleClass="zov-style-groupbox"', text + words)
  const [above, inside] = card.querySelectorAll<HTMLElement>('.zov-outputText')
  expect(inside!.getBoundingClientRect().left).toBe(above!.getBoundingClientRect().left)
  expect(inside!.parentElement!.offsetWidth).toBe(100)
})

test('in a wrap group, a group that is as wide as the page and the fields of a form stay where they are', async () => {
  const fields = '<zov:inputText label="Street"/>'
  const form = (content: string) => `<zov:panelFormLayout>${fields}${content}</zov:panelFormLayout>`
  const inText = (width: string, content: string) =>
    `<zov:panelGroupLayout layout="wrap">
      <zov:panelGroupLayout inlineStyle="width: ${width}">${content}</zov:panelGroupLayout>
    </zov:panelGroupLayout>`
  await showPage(form(inText('300px', fields)) + inText('100%', form('')))
  const lefts = Array.from(document.querySelectorAll('input'), input => input.getBoundingClientRect().left)
  expect(new Set(lefts).size).toBe(1)
})

test('a long word in a value stays inside its card', async () => {
  const mail = 'johannes.kowalski@example.com'
  const field = `<zov:inputText label="E-mail" value="${mail}" readOnly="true"/>`
  const card = await show('panelGroupLayout', 'inlineStyle="width: 200px"', field)
  expect(card.querySelector<HTMLElement>('.field-value')!.offsetWidth).toBeLessThanOrEqual(200)
})

test('a field without a label can be narrow, does not cover its neighbour, and shows a whole number', async () => {
  const field =
    '<zov:inputText simple="true" inputType="number" value="140" inlineStyle="width: 50px; max-width: 100%"/>'
  const row = await show('panelGroupLayout', 'layout="horizontal"', field + text)
  const input = row.querySelector('input')!
  expect(input.offsetWidth).toBe(50)
  expect(input.scrollWidth).toBe(input.clientWidth)
})

test('fields that have a calculated share of a row keep room for their values', async () => {
  const field = '<zov:inputText simple="true" inlineStyle="width: calc(50% - 10px)"/>'
  const button = '<zov:commandButton text="Show all of the orders"/>'
  const row = await show('panelGroupLayout', 'layout="horizontal"', field + text + field + button)
  for (const input of row.querySelectorAll('input')) expect(input.offsetWidth).toBeGreaterThan(60)
})

test('a date in a table is whole, also inside a form', async () => {
  const cells = ['inputDate label="Delivery" inputType="datetime"', 'inputText label="Name"'].map(
    field => `<zov:cellFormat><zov:${field}/></zov:cellFormat>`,
  )
  const table = `<zov:tableLayout><zov:rowLayout>${cells.join('')}</zov:rowLayout></zov:tableLayout>`
  const form = await show('panelFormLayout', 'inlineStyle="width: 350px"', table)
  const date = form.querySelector<HTMLElement>('input')!
  const width = date.offsetWidth
  date.style.width = 'max-content'
  expect(width).toBeGreaterThanOrEqual(date.offsetWidth)
})

test('a text of limited length is cut where it leaves no room for its neighbours', async () => {
  const cut = '<zov:outputText value="Breakfast with our partners from Finland" truncateAt="40"/>'
  const row = await show('panelGroupLayout', 'layout="horizontal" inlineStyle="width: 200px"', cut + text)
  const [long, short] = Array.from(row.querySelectorAll('span'), span => span.getBoundingClientRect())
  expect(long!.height).toBeLessThan(1.5 * short!.height)
  expect(long!.right).toBeLessThan(short!.left)
})

test('a small picture keeps its size next to texts that can wrap', async () => {
  const picture = `<zov:image source="${document.createElement('canvas').toDataURL()}" inlineStyle="width: 60px"/>`
  const words = '<zov:outputText value="Breakfast with our partners from Finland"/>'
  const amount = '<zov:outputText value="1,234.50"/>'
  const row = await show('panelGroupLayout', 'layout="horizontal"', picture + words + amount)
  row.style.width = '260px'
  expect(row.querySelector('img')!.offsetWidth).toBe(60)
})

test('large pictures share a row, unless they have a width', async () => {
  const picture = (style: string) =>
    `<zov:image source="${document.createElement('canvas').toDataURL()}" inlineStyle="${style}"/>`
  for (const style of ['', 'width: 250px']) {
    const row = await show(
      'panelGroupLayout',
      'layout="horizontal" inlineStyle="width: 390px"',
      picture(style) + picture(style),
    )
    const pictures = Array.from(row.querySelectorAll('img'))
    await Promise.all(pictures.map(picture => picture.decode()))
    const [first, second] = pictures.map(picture => picture.getBoundingClientRect())
    if (style) expect([first!.width, second!.left]).toEqual([250, first!.left])
    else expect(second!.top).toBe(first!.top)
  }
})

const link = '<zov:goLink text="Terms" url="https://a.example"/>'
const button = '<zov:commandButton text="Save"/>'
const arabic = '<zov:outputText value="شركة"/>'

test.each([
  [text + text],
  [arabic + text],
  [link + link],
  [text + link],
  [link + text],
  [button + text],
  [button + button],
  [`<zov:panelGroupLayout layout="wrap">${link}</zov:panelGroupLayout>${text}`],
])('neighbours in a text have a gap between them: %s', async content => {
  const group = await show('panelGroupLayout', 'layout="wrap"', content)
  const words = document.createTreeWalker(group, NodeFilter.SHOW_TEXT)
  const [first, second] = [words.nextNode(), words.nextNode()].map(node => {
    const range = document.createRange()
    range.selectNode(node!)
    return range.getBoundingClientRect()
  })
  expect(second!.left - first!.right).toBeGreaterThanOrEqual(8)
  expect(second!.left - first!.right).toBeLessThan(50)
})

test('there is a gap between a button and the form above it', async () => {
  const form = '<zov:panelFormLayout><zov:inputText/></zov:panelFormLayout>'
  const frame = await show('panelPage', '', form + button)
  const [upper, lower] = ['.zov-panelFormLayout', '.zov-commandButton'].map(part =>
    frame.querySelector(part)!.getBoundingClientRect(),
  )
  expect(lower!.top - upper!.bottom).toBe(12)
})

test.each(['ltr', 'rtl'])(
  'a group that is aligned to the end is at the end of its row: %s',
  async direction => {
    document.documentElement.dir = direction
    const ends = ['', 'layout="horizontal"'].map(
      layout => `<zov:panelGroupLayout halign="end" ${layout}>${text}`,
    )
    for (const group of ends) {
      const row = await show(
        'panelGroupLayout',
        'layout="horizontal" inlineStyle="width: 300px"',
        `${text}${group}</zov:panelGroupLayout>`,
      )
      const last = Array.from(row.querySelectorAll('.zov-outputText')).at(-1)!.getBoundingClientRect()
      const whole = row.getBoundingClientRect()
      expect(direction === 'ltr' ? whole.right - last.right : last.left - whole.left).toBeLessThan(2)
    }
    document.documentElement.dir = ''
  },
)

test('a column of times or numbers that are aligned to the end stays at the start of its row', async () => {
  const times = `<zov:panelGroupLayout halign="end">${text}</zov:panelGroupLayout>`
  const row = await show('panelGroupLayout', 'layout="horizontal" inlineStyle="width: 300px"', times + text)
  const first = row.querySelector('.zov-outputText')!
  expect(first.getBoundingClientRect().left).toBe(row.getBoundingClientRect().left)
})

test('a centred row stays together if its last group is aligned to the end', async () => {
  const group = `<zov:panelGroupLayout halign="end">${text}</zov:panelGroupLayout>`
  const row = await show('panelGroupLayout', 'layout="horizontal" halign="center"', text + group)
  const [first, last] = Array.from(row.querySelectorAll('.zov-outputText'), element =>
    element.getBoundingClientRect(),
  )
  expect(last!.left - first!.right).toBe(8)
})

test('neighbours in a row do not touch, and an amount is not wrapped', async () => {
  const texts = ['Miller and Sons, purveyors of fine goods and more', '21,234.50']
  const content = texts.map(words => `<zov:outputText value="${words}"/>`).join('')
  document.body.style.width = '240px'
  const group = await show('panelGroupLayout', 'layout="horizontal"', content)
  const [name, amount] = group.querySelectorAll('.zov-outputText')
  expect(amount!.getClientRects()).toHaveLength(1)
  expect(amount!.getBoundingClientRect().left - name!.parentElement!.getBoundingClientRect().right).toBe(8)
  document.body.style.width = ''
})

test.each([
  ['tableLayout', ''],
  ['panelGroupLayout', ''],
  ['panelGroupLayout', 'layout="horizontal"'],
  ['panelFormLayout', ''],
])('a %s stays where the user has scrolled it while its rows change: %s', async (tag, attributes) => {
  removeVariable('plan')
  const row =
    tag === 'tableLayout'
      ? `<zov:rowLayout><zov:cellFormat>${text}</zov:cellFormat></zov:rowLayout>`
      : '<zov:spacer width="2000" height="200"/>'
  const container = await showPage(
    `<zov:${tag} id="panel" ${attributes} inlineStyle="height: 60px">
      <zov:iterator var="day" value="#{plan.days}">${row}${row}${row}${row}</zov:iterator>
    </zov:${tag}>`,
    { beans: { plan: { days: ['Monday'] } } },
  )
  const find = () => document.getElementById('panel')!
  await vi.waitFor(() => expect(find().scrollHeight).toBeGreaterThan(80))
  const before = find().scrollHeight
  find().scrollTop = 20
  await new Promise(requestAnimationFrame)
  for (const days of [['Monday', 'Tuesday'], ['Friday']]) {
    container.write('#{plan.days}', days)
    await vi.waitFor(() => expect(find().scrollHeight === before).toBe(days.length === 1))
    expect(find().scrollTop).toBe(20)
  }
})

test.for([false, true])(
  'the field that the user is in stays in its place while a form around it changes, in an older web view: %s',
  async isOlder => {
    if (isOlder) useOlderWebView()
    removeVariable('plan')
    const days =
      '<zov:iterator var="day" value="#{plan.days}"><zov:outputText value="#{day}"/></zov:iterator>'
    const container = await showPage(
      `<zov:panelFormLayout id="panel" inlineStyle="height: 250px">
        ${days}<zov:spacer height="400"/><zov:inputText id="name" value="Holidays"/><zov:spacer height="600"/>${days}
      </zov:panelFormLayout>`,
      { beans: { plan: { days: ['Monday'] } } },
    )
    const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
    await vi.waitFor(() => expect(find('#panel').scrollHeight).toBeGreaterThan(1000))
    find('#name').scrollIntoView({ block: 'center' })
    find('#name input').focus()
    await new Promise(requestAnimationFrame)
    const place = () => find('#name').getBoundingClientRect().top
    const before = place()
    const change = async (day: string, count: number) => {
      container.write('#{plan.days}', Array(count).fill(day))
      await vi.waitFor(() => expect(find('#panel').textContent).toContain(day))
      await new Promise(requestAnimationFrame)
    }
    await change('Friday', 15)
    expect(Math.abs(place() - before)).toBeLessThan(2)

    // Only a part of the field is in view.
    find('#panel').scrollTop += place() - find('#panel').getBoundingClientRect().top + 6
    await new Promise(requestAnimationFrame)
    const cut = place()
    await change('Saturday', 18)
    expect(Math.abs(place() - cut)).toBeLessThan(2)

    // They scroll up to read. The field is no longer in view.
    find('#panel').scrollTop = 20
    await new Promise(requestAnimationFrame)
    await change('Sunday', 20)
    expect(find('#panel').scrollTop).toBe(20)
  },
)

test.for([
  ['in', '#name8'],
  ['below', '#name25'],
] as const)(
  'the user can go on reading %s a form that shows another field, in an older web view',
  async ([, text]) => {
    useOlderWebView()
    removeVariable('plan')
    const plan = { isShared: false }
    const names = Array.from(
      { length: 30 },
      (_, at) => `<zov:inputText id="name${at}" label="Name" value="Ann"/>`,
    )
    const container = await showPage(
      `<zov:panelGroupLayout id="panel" inlineStyle="height: 250px">
      <zov:panelFormLayout>
        ${names.slice(0, 15).join('')}<zov:inputText label="Shared with" rendered="#{plan.isShared}"/>
      </zov:panelFormLayout>
      ${names.slice(15).join('')}
    </zov:panelGroupLayout>`,
      { beans: { plan } },
    )
    const place = () => document.querySelector(text)!.getBoundingClientRect().top
    document.querySelector(text)!.scrollIntoView()
    await new Promise(requestAnimationFrame)
    const before = place()
    container.change(() => (plan.isShared = true))
    await vi.waitFor(() => expect(document.body.textContent).toContain('Shared with'))
    await new Promise(requestAnimationFrame)
    expect(Math.abs(place() - before)).toBeLessThan(2)
  },
)

test('a field stays under the finger if the text of the one before makes the form show another', async () => {
  removeVariable('plan')
  const names = '<zov:inputText label="Name" value="Ann"/>'.repeat(15)
  await showPage(
    `<zov:panelGroupLayout id="panel" inlineStyle="height: 250px"><zov:panelFormLayout>
      ${names}<zov:inputText id="town" value="#{plan.town}"/><zov:inputText id="street" value="Main St"/>
      <zov:inputText label="Country" rendered="#{!empty plan.town}"/>${names}
    </zov:panelFormLayout></zov:panelGroupLayout>`,
    { beans: { plan: { town: '' } } },
  )
  const [town, street] = ['#town input', '#street input'].map(field => document.querySelector(field)!)
  town!.scrollIntoView({ block: 'center' })
  await new Promise(requestAnimationFrame)
  await finger.tap(town!)
  await userEvent.keyboard('Rome')
  const before = street!.getBoundingClientRect().top
  await finger.tap(street!)
  await vi.waitFor(() => expect(document.body.textContent).toContain('Country'))
  await new Promise(requestAnimationFrame)
  expect(Math.abs(street!.getBoundingClientRect().top - before)).toBeLessThan(2)
})
