import { expect, test, vi } from 'vitest'
import { type Sale, showSales } from '../test-support.ts'

const sale = (region: string, total: number): Sale => ({ id: region, region, quarter: '', total })

const svg = () => document.querySelector('svg')!
const texts = () => Array.from(svg()?.querySelectorAll('text') ?? [], ({ textContent }) => textContent)

test('a pie has a slice for each row, reports the rows of selected slices, and keeps hidden slices hidden', async () => {
  const selections: unknown[] = []
  const { container, shop } = await showSales(
    `<krom:pieChart id="chart" var="row" value="#{shop.sales.collectionModel}" dataSelection="single"
        hideAndShowBehavior="withRescale" selectionListener="#{shop.hear}">
      <zov:facet name="dataStamp">
        <krom:pieDataItem label="#{row.region}" value="#{row.total}" rendered="#{row.total > 0}"/>
      </zov:facet>
    </krom:pieChart>`,
    [sale('Tea', 1), sale('Coffee', 1), sale('Cocoa', 2), sale('Milk', 0)],
    { hear: (event: any) => selections.push(event.selectedRowKeys) },
  )
  const shares = () => texts().filter(text => text?.endsWith('%'))
  await vi.waitFor(() => expect(shares().sort()).toEqual(['25.00%', '25.00%', '50.00%']))
  const slice = svg().querySelectorAll('path[fill^=url]')[1]!
  slice.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await vi.waitFor(() => expect(selections).toEqual([['Coffee']]))

  const legendItem = [...svg().querySelectorAll('text')].find(({ textContent }) => textContent === 'Tea')!
  legendItem.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await vi.waitFor(() => expect(shares()).toHaveLength(2))
  container.change(() => (shop.sales.rows[2].total = 1))
  await vi.waitFor(() => expect(shares()).toEqual(['50.00%', '50.00%']))
})

test('an invalid colour in the data leaves the default', async () => {
  const draw = async (color: string) => {
    await showSales(
      `<krom:pieChart id="chart" var="row" value="#{shop.sales.collectionModel}">
        <zov:facet name="dataStamp"><krom:pieDataItem color="#{row.quarter}" value="#{row.total}"/></zov:facet>
      </krom:pieChart>`,
      [{ ...sale('', 1), quarter: color }],
    )
    await vi.waitFor(() => expect(svg()?.querySelector('path')).toBeTruthy())
    return svg().innerHTML.match(/stop-color="[^"]+"/g)
  }
  const standard = await draw('')
  expect(await draw('tomato')).not.toEqual(standard)
  expect(await draw('url(http://foreign.example/a.svg#a)')).toEqual(standard)
})

test.each(['label="Smith"', '', 'label="Smith" sliceId="7"'])(
  'a tap on a slice runs the action of its own row, whatever its label says: %j',
  async attributes => {
    const { shop } = await showSales(
      `<krom:pieChart id="chart" var="row" value="#{shop.sales.collectionModel}" hideAndShowBehavior="withRescale">
        <zov:facet name="dataStamp">
          <krom:pieDataItem ${attributes} value="#{row.total}">
            <zov:setPropertyListener from="#{row.id}" to="#{shop.opened}"/>
          </krom:pieDataItem>
        </zov:facet>
      </krom:pieChart>`,
      [
        { ...sale('', 1), id: 'r1' },
        { ...sale('', 3), id: 'r2' },
      ],
      { opened: '' },
    )
    const slices = () => [...(svg()?.querySelectorAll('path[fill^=url]') ?? [])]
    await vi.waitFor(() => expect(slices()).toHaveLength(2))
    for (const id of ['r1', 'r2']) {
      slices()[id === 'r1' ? 0 : 1]!.dispatchEvent(new MouseEvent('click', { bubbles: true }))
      await vi.waitFor(() => expect(shop.opened).toBe(id))
    }
    const second = texts().lastIndexOf('Smith')
    if (second < 0) return
    // Hiding the second slice leaves only the first.
    svg()
      .querySelectorAll('text')
      [second]!.dispatchEvent(new MouseEvent('click', { bubbles: true }))
    await vi.waitFor(() => expect(texts()).toContain('100.0%'))
  },
)

test('rows with the same label have separate slices, and a new row gets a look that no other slice has', async () => {
  const selections: unknown[] = []
  const rows = ['a', 'b', 'c'].map(id => ({ ...sale('Smith', 1), id }))
  const { container, shop } = await showSales(
    `<krom:pieChart id="chart" var="row" value="#{shop.sales.collectionModel}" dataSelection="single"
        selectionListener="#{shop.hear}">
      <zov:facet name="dataStamp"><krom:pieDataItem label="#{row.region}" value="#{row.total}"/></zov:facet>
    </krom:pieChart>`,
    rows,
    { hear: (event: any) => selections.push(event.selectedRowKeys) },
  )
  const slices = () => [...(svg()?.querySelectorAll('path[fill^=url]') ?? [])]
  await vi.waitFor(() => expect(slices()).toHaveLength(3))
  // Slices are not drawn in the order of the rows.
  for (const slice of slices()) slice.dispatchEvent(new MouseEvent('click', { bubbles: true }))
  await vi.waitFor(() => expect(selections.flat().sort()).toEqual(['a', 'b', 'c']))
  for (let at = 1; at < 14; at++) {
    container.change(() => (shop.sales.rows = [...rows.slice(0, 2), { ...sale('Guest', 1), id: `g${at}` }]))
    await vi.waitFor(() => expect(texts()).toContain('Guest'))
    const fills = slices().map(
      slice =>
        document.querySelector(slice.getAttribute('fill')!.slice(4, -1).replaceAll('"', ''))!.innerHTML,
    )
    expect(new Set(fills).size).toBe(3)
  }
})

test('a pie that appears later does not wait for the legend that the model hides', async () => {
  const { container } = await showSales(
    `<zov:group rendered="#{shop.isOpen}">
      <krom:pieChart id="pie" var="row" value="#{shop.sales.collectionModel}">
        <zov:facet name="dataStamp"><krom:pieDataItem label="#{row.region}" value="#{row.total}"/></zov:facet>
        <krom:legend rendered="#{shop.hasLegend}"/>
      </krom:pieChart>
    </zov:group>`,
    [{ id: 'r1', region: 'North', quarter: '', total: 3 }],
    { isOpen: false, hasLegend: false },
  )
  container.write('#{shop.isOpen}', true)
  await vi.waitFor(() => expect(document.querySelector('#pie svg')).not.toBe(null))
})

test('slices show their values only while the model asks for them', async () => {
  const { container } = await showSales(
    `<krom:pieChart var="row" value="#{shop.sales.collectionModel}">
      <zov:facet name="dataStamp"><krom:pieDataItem value="#{row.total}"/></zov:facet>
      <krom:sliceLabel textType="#{shop.text}" rendered="#{shop.hasValues}"/>
    </krom:pieChart>`,
    [sale('North', 30), sale('South', 90)],
    { text: 'value', hasValues: true },
  )
  await vi.waitFor(() => expect(texts().sort()).toEqual(['30', '90']))
  container.write('#{shop.hasValues}', false)
  await vi.waitFor(() => expect(texts().sort()).toEqual(['25.00%', '75.00%']))
})
