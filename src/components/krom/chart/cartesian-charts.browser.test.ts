import $ from 'jquery'
import { expect, onTestFinished, test, vi } from 'vitest'
import { KroTouchManager } from '#toolkit'
import { finger, mouse } from '../../../page/gestures/test-support.ts'
import { type Sale, showSales } from '../test-support.ts'

const sale = (id: string, region: string, quarter: string, total: number): Sale => ({
  id,
  region,
  quarter,
  total,
})
const sales = () => [
  sale('r1', 'North', 'Q1', 5),
  sale('r2', 'North', 'Q2', 7),
  sale('r3', 'South', 'Q1', 1),
  sale('r4', 'South', 'Q2', 2),
  sale('r5', 'South', 'Q3', 3),
]

const chart = (attributes = '', parts = '') => `
  <krom:barChart id="chart" var="row" value="#{shop.sales.collectionModel}" ${attributes}>
    <zov:facet name="dataStamp">
      <krom:chartDataItem series="#{row.region}" group="#{row.quarter}" value="#{row.total}"/>
    </zov:facet>
    ${parts}
  </krom:barChart>`

const svg = () => document.querySelector('#chart svg')!
const bars = () => Array.from(svg()?.querySelectorAll('polygon') ?? [])
const heights = () => bars().map(bar => bar.getBoundingClientRect().height)
const texts = () => Array.from(svg().querySelectorAll('text'), ({ textContent }) => textContent)
const legendItem = (name: string) =>
  [...svg().querySelectorAll('text')].find(({ textContent }) => textContent === name)!
const click = (element: Element, ctrlKey = false) =>
  element.dispatchEvent(new MouseEvent('click', { bubbles: true, ctrlKey }))

test('a new value changes one bar in the same drawing, and keeps what the user has hidden and selected', async () => {
  const selections: unknown[] = []
  const { container, shop } = await showSales(
    chart(
      `hideAndShowBehavior="withoutRescale" dataSelection="multiple" animationOnDataChange="auto"
       animationDuration="200" selectionListener="#{shop.hear}"`,
      '<krom:yAxis axisMinValue="0" axisMaxValue="10"/>',
    ),
    sales(),
    { hear: (event: any) => selections.push(event.selectedRowKeys) },
  )
  await vi.waitFor(() => expect(bars()).toHaveLength(5))
  const drawing = svg()
  click(bars()[1]!)
  click(legendItem('South'))
  await vi.waitFor(() => expect(bars()).toHaveLength(2))
  const [low, high] = heights()

  container.change(() => (shop.sales.rows[0].total = 10))
  await vi.waitFor(() => expect(heights()).toEqual([expect.closeTo(2 * low!, 0), high]))
  expect(svg()).toBe(drawing)
  click(bars()[0]!, true)
  await vi.waitFor(() => expect(selections).toEqual([['r2'], ['r2', 'r1']]))
})

test.each([
  ['enabled', 'group="#{row.quarter}"'],
  ['mixedFrequency', 'x="#{row.quarter}"'],
  ['mixedFrequency', 'x="#{row.quarter}" group="#{row.quarter}"'],
])('lines run forward in time, even if the series have different dates: %s, %s', async (type, time) => {
  const rows = [
    sale('r1', 'North', '2026-01-01', 5),
    sale('r2', 'North', '2026-03-01', 7),
    sale('r3', 'South', '2026-03-01', 3),
    sale('r4', 'South', '2026-01-01', 1),
    sale('r5', 'South', '2026-02-01', 2),
  ]
  const content = chart(`timeAxisType="${type}"`).replace('group="#{row.quarter}"', time)
  await showSales(content.replaceAll('barChart', 'lineChart'), rows)
  const lines = () =>
    Array.from(svg()?.querySelectorAll('polyline') ?? [], ({ points }) => Array.from(points, ({ x }) => x))
  await vi.waitFor(() => expect(lines().map(({ length }) => length)).toEqual([2, 3]))
  for (const line of lines()) expect(line).toEqual(line.toSorted((one, other) => one - other))
})

test('texts that are numbers are sorted as numbers, even if they could be years', async () => {
  const sizes = { A1: '1000', A2: '1200', B1: '1100', B2: '1200', C1: '800' }
  const rows = Object.entries(sizes).map(([id, size]) => sale(id, id[0]!, size, 5))
  await showSales(chart(), rows)
  const names = ['800', '1000', '1100', '1200']
  await vi.waitFor(() => expect(texts().filter(text => names.includes(text))).toEqual(names))
})

test.each([new Date(2026, 0, 2), '2026-01-02'])('a reference line marks the date %s', async today => {
  const line = '<krom:xAxis><krom:referenceObject color="red" lineValue="#{shop.today}"/></krom:xAxis>'
  const rows = ['2026-01-01', '2026-01-02', '2026-01-03'].map(day => sale(day, 'North', day, 5))
  await showSales(chart('timeAxisType="enabled"', line), rows, { today })
  await vi.waitFor(() => expect(svg().querySelectorAll('line[stroke="red"]')).toHaveLength(1))
})

test('rows with the same date are in the same group', async () => {
  const rows = ['North', 'South'].flatMap(region =>
    [1, 2].map(day => ({ ...sale(`${region}${day}`, region, '', day), day: new Date(2026, 11, day) })),
  )
  await showSales(chart().replace('row.quarter', 'row.day'), rows)
  await vi.waitFor(() => expect(bars()).toHaveLength(4))
  expect(texts().filter(text => text?.includes('/'))).toEqual(['12/1/26', '12/2/26'])
})

test('numbers that name or describe something are in the language of the page', async () => {
  document.documentElement.lang = 'de'
  onTestFinished(() => document.documentElement.removeAttribute('lang'))
  const rows = [1.125, 0.1 + 0.2, 2024].map((size, at) => ({ ...sale(`r${at}`, 'North', '', 100 / 3), size }))
  const content = chart().replace('row.quarter', 'row.size').replace('/>', ' shortDesc="#{row.total}"/>')
  await showSales(content, rows)
  await vi.waitFor(() => expect(texts()).toEqual(expect.arrayContaining(['1,125', '0,3', '2024'])))
  await mouse.move(bars()[0]!)
  await vi.waitFor(() => expect(document.querySelector('[id^=_kroTooltip]')!.textContent).toBe('33,33'))
})

test('the first drawing shows the rows together with the titles', async () => {
  const drawings: unknown[] = []
  const observer = new MutationObserver(() => svg() && drawings.push(texts()))
  observer.observe(document.body, { childList: true, subtree: true })
  const parts = '<krom:yAxis title="#{shop.unit}"/><krom:legend title="#{shop.regions}"/>'
  await showSales(chart('', parts), sales(), { unit: 'Boxes', regions: 'Regions' })
  await vi.waitFor(() => expect(drawings).not.toHaveLength(0))
  observer.disconnect()
  expect(drawings[0]).toEqual(expect.arrayContaining(['Boxes', 'Regions', 'Q1']))
})

test('a chart does not wait for values that take long', async () => {
  const late = chart('', '<krom:yAxis title="#{shop.unit}"/>')
  const { container } = await showSales(
    `<krom:sparkChart var="row" value="#{shop.sales.collectionModel}"/>
    <zov:group rendered="#{shop.isOpen}">${late}</zov:group>`,
    sales(),
    { isOpen: false, unit: 'Boxes' },
  )
  container.delay = 9000
  container.write('#{shop.isOpen}', true)
  await vi.waitFor(() => expect(bars()).toHaveLength(5), 8000)
  expect(texts()).not.toContain('Boxes')
})

test('missing rows are fetched, and the drawing follows rows that are added and removed', async () => {
  const rows = Array.from({ length: 60 }, (_, at) => sale(`r${at}`, 'North', `Day ${at}`, at + 1))
  const { container, shop } = await showSales(chart(), rows)
  await vi.waitFor(() => expect(bars()).toHaveLength(60))
  const drawing = svg()
  container.change(() => shop.sales.rows.splice(0, 58, sale('new', 'South', 'Day 58', 3)))
  await vi.waitFor(() => expect(bars()).toHaveLength(3))
  expect(svg()).toBe(drawing)
})

test('if rows cannot be fetched, the page appears without the chart, and the log says why', async () => {
  const log = vi.spyOn(console, 'log')
  const rows = Array.from({ length: 60 }, (_, at) => sale(`r${at}`, 'North', `Day ${at}`, at + 1))
  const page = showSales(`${chart()}<krom:sourceViewer id="other"/>`, rows)
  ;(globalThis as any).container.standIn.failNext('fetchSetRelativeTo')
  await page
  await vi.waitFor(() => expect(document.querySelector('#other')).not.toBe(null))
  const reasons = () => log.mock.calls.filter(([line]) => /SEVERE.*createChildrenNodes/.test(line))
  await vi.waitFor(() => expect(reasons()).toHaveLength(1))
  expect(document.querySelector('#chart')).toBe(null)
})

test('a data record is combined with what the tags say, but not modified', async () => {
  const stock = { groups: ['Q1'], series: [{ name: 'Stock', data: [5] }] }
  const { container, shop } = await showSales(
    `<krom:barChart id="chart" data="#{shop.stock}" title="#{shop.title}">
      <krom:yAxis title="Boxes"/>
    </krom:barChart>`,
    [],
    { stock, title: '<img src=x onerror=alert(1)>' },
  )
  await vi.waitFor(() => expect(bars()).toHaveLength(1))
  expect(texts()).toEqual(expect.arrayContaining(['<img src=x onerror=alert(1)>', 'Boxes', 'Stock', 'Q1']))
  container.change(() => (shop.stock = { ...stock, series: [...stock.series, { name: 'Sold', data: [4] }] }))
  await vi.waitFor(() => expect(bars()).toHaveLength(2))
})

test('a data record does not reset what the user has hidden or selected', async () => {
  // Two series with the same name are still separate.
  const series = ['Tea', 'Milk', 'Milk'].map(name => ({ name, data: [4] }))
  const { container, shop } = await showSales(
    `<krom:barChart id="chart" data="#{shop.stock}" title="#{shop.title}" dataSelection="single"
        hideAndShowBehavior="withRescale"/>`,
    [],
    { stock: { series, selection: [{ series: 'Tea', group: 'Group 1' }] }, title: 'Stock' },
  )
  await vi.waitFor(() => expect(bars()).toHaveLength(3))
  // Selected bars have a shadow, and lie above the others.
  const inPlace = () =>
    bars().sort((one, other) => one.getBoundingClientRect().x - other.getBoundingClientRect().x)
  const selected = () => inPlace().findIndex(bar => bar.hasAttribute('filter'))
  expect(selected()).toBe(0)
  click(legendItem('Milk'))
  await vi.waitFor(() => expect(bars()).toHaveLength(2))
  click(inPlace()[1]!)
  container.change(() => (shop.title = 'Today'))
  await vi.waitFor(() => expect(texts()).toContain('Today'))
  expect([bars().length, selected()]).toEqual([2, 1])
})

test('a series stays hidden when the rows are loaded again', async () => {
  const { container, shop } = await showSales(chart('hideAndShowBehavior="withoutRescale"'), sales())
  await vi.waitFor(() => expect(bars()).toHaveLength(5))
  click(legendItem('South'))
  await vi.waitFor(() => expect(bars()).toHaveLength(2))
  container.change(() => (shop.sales.rows = []))
  await vi.waitFor(() => expect(texts()).toContain('No data to display'))
  container.change(() => (shop.sales.rows = sales()))
  await vi.waitFor(() => expect(texts()).toContain('South'))
  expect(bars()).toHaveLength(2)
  click(legendItem('South'))
  await vi.waitFor(() => expect(bars()).toHaveLength(5))
})

test('a reference line is visible only while the page shows it', async () => {
  const { container, shop } = await showSales(
    chart(
      '',
      `<krom:yAxis>
        <krom:referenceObject lineValue="6" text="Target" color="red" displayInLegend="on" rendered="#{shop.hasTarget}"/>
      </krom:yAxis>`,
    ),
    sales(),
    { hasTarget: true },
  )
  await vi.waitFor(() => expect(texts()).toContain('Target'))
  container.change(() => (shop.hasTarget = false))
  await vi.waitFor(() => expect(texts()).not.toContain('Target'))
})

test('a chart loses its bars when the model removes its list, even if its title arrives later', async () => {
  const { container } = await showSales(
    chart('title="#{shop.describe(shop.list)}"').replace('shop.sales.collectionModel', 'shop.list'),
    [],
    { list: sales(), describe: (list: Sale[] | null) => `${list?.length ?? 'No'} sales` },
  )
  await vi.waitFor(() => expect(texts()).toContain('5 sales'))
  container.write('#{shop.list}', null)
  await vi.waitFor(() => expect(texts()).toContain('No data to display'))
})

test('an axis has its title and its range only while the page shows its tag', async () => {
  const axis = '<krom:yAxis title="#{shop.unit}" axisMaxValue="100" rendered="#{shop.hasUnit}"/>'
  const { container } = await showSales(chart('', axis), sales(), { unit: 'Boxes', hasUnit: true })
  await vi.waitFor(() => expect(texts()).toEqual(expect.arrayContaining(['Boxes', '100'])))
  container.write('#{shop.hasUnit}', false)
  await vi.waitFor(() => expect(texts()).not.toContain('Boxes'))
  expect(texts()).not.toContain('100')
})

test('a point stays selected when another one is added before it', async () => {
  const { container, shop } = await showSales(
    `<krom:scatterChart id="chart" var="row" value="#{shop.sales.collectionModel}" dataSelection="multiple"
        selectionListener="#{shop.hear}">
      <zov:facet name="dataStamp"><krom:chartDataItem x="#{row.total}" y="#{row.total}"/></zov:facet>
    </krom:scatterChart>`,
    sales(),
    { selected: [], hear: (event: any) => (shop.selected = event.selectedRowKeys) },
  )
  const points = () => svg()?.querySelectorAll('[fill="rgb(0,51,102)"]') ?? []
  await vi.waitFor(() => expect(points()).toHaveLength(5))
  click(points()[1]!)
  await vi.waitFor(() => expect(shop.selected).toEqual(['r2']))
  container.change(() => shop.sales.rows.unshift(sale('new', 'North', 'Q1', 9)))
  await vi.waitFor(() => expect(points()).toHaveLength(6))
  click(points()[5]!, true)
  await vi.waitFor(() => expect(shop.selected).toEqual(['r2', 'r5']))
})

test.each([
  ['that only shows is also for the row around it', '', 1],
  ['with a selection is for the chart alone', 'dataSelection="single"', 0],
])('a tap on a chart %s', async (_, attributes, taps) => {
  await showSales(chart(attributes), sales())
  await vi.waitFor(() => expect(bars()).toHaveLength(5))
  const onTap = vi.fn()
  $(svg()).parents().eq(1).tap(onTap)
  await mouse.click(bars()[0]!)
  expect(onTap).toHaveBeenCalledTimes(taps)
})

test('points are distinguished by attribute groups, which the legend can explain and hide', async () => {
  const { container, shop } = await showSales(
    `<krom:scatterChart id="chart" var="row" value="#{shop.sales.collectionModel}"
        hideAndShowBehavior="withRescale">
      <zov:facet name="dataStamp">
        <krom:chartDataItem x="#{row.total}" y="#{row.total}">
          <krom:attributeGroups id="regions" type="color shape" value="#{row.region}"/>
        </krom:chartDataItem>
      </zov:facet>
      <krom:legend rendered="#{shop.isExplained}">
        <krom:legendSection source="regions" title="Region"/>
      </krom:legend>
    </krom:scatterChart>`,
    sales(),
    { isExplained: true },
  )
  const colors = () =>
    Array.from(svg()?.querySelectorAll('[fill="rgb(0,51,102)"], [fill="rgb(204,51,0)"]') ?? [], shape =>
      shape.getAttribute('fill'),
    )
  await vi.waitFor(() => expect(texts()).toEqual(expect.arrayContaining(['Region', 'North', 'South'])))
  expect(colors()).toHaveLength(7)
  click(legendItem('North'))
  await vi.waitFor(() => expect(colors()).toHaveLength(4))
  container.change(() => (shop.isExplained = false))
  await vi.waitFor(() => expect(texts()).not.toContain('South'))
})

test.each([
  ['a series', '<krom:chartDataItem series="#{row.region}" value="#{row.total}"/>'],
  [
    'a value of an attribute group',
    `<krom:chartDataItem series="Sales" value="#{row.total}">
       <krom:attributeGroups id="paid" type="color" value="#{row.region}"/>
     </krom:chartDataItem>`,
  ],
])('the legend names %s that is 0 or false', async (_, item) => {
  const named = (id: string, region: unknown) => sale(id, region as string, '', 5)
  await showSales(
    `<krom:barChart id="chart" var="row" value="#{shop.sales.collectionModel}">
      <zov:facet name="dataStamp">${item}</zov:facet>
      <krom:yAxis axisMinValue="1"/>
      <krom:legend><krom:legendSection source="paid"/></krom:legend>
    </krom:barChart>`,
    [named('r1', 0), named('r2', false)],
  )
  await vi.waitFor(() => expect(texts()).toEqual(expect.arrayContaining(['0', 'false'])))
})

test('equal dates are one value of an attribute group, which the legend can hide', async () => {
  const rows = [1, 1, 2].map((day, id) => ({ ...sale(`r${id}`, '', '', id), day: new Date(2026, 11, day) }))
  await showSales(
    `<krom:scatterChart id="chart" var="row" value="#{shop.sales.collectionModel}"
        hideAndShowBehavior="withoutRescale">
      <zov:facet name="dataStamp">
        <krom:chartDataItem x="#{row.total}" y="#{row.total}">
          <krom:attributeGroups id="days" type="color" value="#{row.day}"/>
        </krom:chartDataItem>
      </zov:facet>
      <krom:legend><krom:legendSection source="days"/></krom:legend>
    </krom:scatterChart>`,
    rows,
  )
  await vi.waitFor(() => expect(texts().filter(text => text.includes('/'))).toEqual(['12/1/26', '12/2/26']))
  const symbols = () => svg().querySelectorAll('[fill="rgb(0,51,102)"], [fill="rgb(204,51,0)"]')
  expect(symbols()).toHaveLength(5)
  click(legendItem('12/1/26'))
  await vi.waitFor(() => expect(symbols()).toHaveLength(2))
})

test('a value of an attribute group keeps its look when others are added and removed', async () => {
  const { container, shop } = await showSales(
    `<krom:scatterChart id="chart" var="row" value="#{shop.sales.collectionModel}">
      <zov:facet name="dataStamp">
        <krom:chartDataItem x="#{row.total}" y="#{row.total}">
          <krom:attributeGroups id="regions" type="color" value="#{row.region}"/>
        </krom:chartDataItem>
      </zov:facet>
      <krom:legend><krom:legendSection source="regions"/></krom:legend>
    </krom:scatterChart>`,
    [sale('a', 'North', 'Q1', 1), sale('b', 'South', 'Q1', 2)],
  )
  /** Returns the regions with the colours beside their names. */
  const readLegend = () => {
    const names = [...svg().querySelectorAll('text')].filter(text => /[a-z]/.test(text.textContent!))
    return names.map(name => [name.textContent, name.previousElementSibling?.getAttribute('fill')])
  }
  const [north, south] = ['rgb(0,51,102)', 'rgb(204,51,0)']
  await vi.waitFor(() =>
    expect(readLegend()).toEqual([
      ['North', north],
      ['South', south],
    ]),
  )
  container.change(() => shop.sales.rows.shift())
  await vi.waitFor(() => expect(readLegend()).toEqual([['South', south]]))
  container.change(() => shop.sales.rows.push(sale('c', 'East', 'Q1', 3), sale('d', 'North', 'Q1', 3)))
  await vi.waitFor(() => expect(readLegend()).toHaveLength(3))
  expect(readLegend()).toEqual([
    ['South', south],
    ['East', 'rgb(102,102,153)'],
    ['North', north],
  ])
})

test.each(['#{shop.sales.collectionModel}', '#{shop.list}'])(
  'when rows of %s move or are removed during a tap, it acts on the touched row or on none',
  async value => {
    // A busy machine must not turn the taps into holds.
    vi.spyOn(KroTouchManager.prototype, 'startTouchHold').mockReturnValue()
    const { container, shop } = await showSales(
      `<krom:barChart id="chart" var="row" value="${value}">
        <zov:facet name="dataStamp">
          <krom:chartDataItem group="#{row.id}" value="#{row.total}">
            <zov:setPropertyListener from="#{row.region}" to="#{shop.opened}"/>
          </krom:chartDataItem>
        </zov:facet>
      </krom:barChart>`,
      [],
      { list: [], opened: '' },
    )
    const change = (...names: string[]) =>
      container.change(() => {
        shop.list = names.map((name, at) => sale(name, name, '', 5 + at))
        shop.sales.rows = shop.list
      })
    change('Tea', 'Jam', 'Rum')
    for (const [names, opened] of [
      [['Jam', 'Rum'], ''],
      [['Milk', 'Rum', 'Jam'], 'Jam'],
    ] as const) {
      await vi.waitFor(() => expect(bars().length).toBeGreaterThan(1))
      const [first] = bars()
      await finger.press(first!)
      change(...names)
      await vi.waitFor(() => expect(first!.isConnected).toBe(false))
      await finger.lift()
      // Taps are recognised after a moment.
      await new Promise(resolve => setTimeout(resolve, 100))
      expect(shop.opened).toBe(opened)
    }
    vi.restoreAllMocks()
  },
)

test('a new row of a plain list does not inherit the selection of a removed one', async () => {
  const selections: unknown[] = []
  const [tea, jam] = [sale('a', 'Tea', 'Q1', 1), sale('b', 'Jam', 'Q1', 2)]
  const { container, shop } = await showSales(
    `<krom:barChart id="chart" var="row" value="#{shop.list}" dataSelection="multiple"
        selectionListener="#{shop.hear}">
      <zov:facet name="dataStamp"><krom:chartDataItem group="#{row.region}" value="#{row.total}"/></zov:facet>
    </krom:barChart>`,
    [],
    { list: [tea, jam], hear: (event: any) => selections.push(event.selectedRowKeys) },
  )
  await vi.waitFor(() => expect(bars()).toHaveLength(2))
  click(bars()[1]!)
  await vi.waitFor(() => expect(selections).toEqual([[1]]))
  container.change(() => (shop.list = [tea]))
  await vi.waitFor(() => expect(bars()).toHaveLength(1))
  container.change(() => (shop.list = [tea, sale('c', 'Rum', 'Q1', 3)]))
  await vi.waitFor(() => expect(bars()).toHaveLength(2))
  click(bars()[0]!, true)
  await vi.waitFor(() => expect(selections).toEqual([[1], [0]]))
})

test('a chart says that there are no data only if none are being loaded', async () => {
  const { container } = await showSales(
    `<zov:group rendered="#{shop.isOpen}">
      <krom:barChart id="chart" var="row" value="#{shop.sales.collectionModel}" emptyText="Nothing">
        <zov:facet name="dataStamp"><krom:chartDataItem value="#{shop.totals[row.id]}"/></zov:facet>
      </krom:barChart>
    </zov:group>`,
    [sale('a', 'North', 'Q1', 1)],
    { isOpen: false, totals: { a: 5 } },
  )
  let isDenied = false
  const observer = new MutationObserver(() => (isDenied ||= document.body.textContent.includes('Nothing')))
  observer.observe(document.body, { childList: true, subtree: true })
  container.delay = 450
  container.write('#{shop.isOpen}', true)
  await vi.waitFor(() => expect(bars()).toHaveLength(1), 5000)
  observer.disconnect()
  expect(isDenied).toBe(false)
})
