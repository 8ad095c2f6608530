import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Collection as CollectionClass } from '../src/container/index.ts'
import { flow, openFeature, read, view, write } from './feature.ts'
import { createFinger, middleOf } from './finger.ts'
import { test } from './harness.ts'
import { expectNothingLeft } from './memory.ts'

declare const Collection: typeof CollectionClass
declare const container: any

const visual = (content: string) => view(content, 'xmlns:krom="urn:quorix:tavoqv:krom"')
const bars = (page: Page) => page.locator('.current .krom-barChart polygon[fill^=url]')

test('each item of a row has its own action, and going back shows the whole chart', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/sales.xml': visual(`
        <krom:barChart var="row" value="#{shop.sales.collectionModel}" inlineStyle="height: 300px">
          <zov:facet name="dataStamp">
            <krom:chartDataItem series="Sold" group="#{row.id}" value="4" action="sold">
              <zov:setPropertyListener from="#{row.id}" to="#{shop.opened}"/>
            </krom:chartDataItem>
            <krom:chartDataItem series="Stock" group="#{row.id}" value="8" action="stock"/>
          </zov:facet>
        </krom:barChart>`),
      'pages/sold.xml': view(
        '<zov:outputText value="Sold #{shop.opened}"/><zov:commandButton text="Back" action="__back"/>',
      ),
      'pages/stock.xml': view('<zov:outputText value="In stock"/>'),
      'tavoc-mobile-config.xml': flow('sales', 'sold', 'stock'),
    },
    application: () => ({
      beans: {
        shop: { opened: '', sales: new Collection([{ id: 'Tea' }, { id: 'Coffee' }], { key: 'id' }) },
      },
    }),
  })
  // The bars of a series follow each other.
  await bars(phone).nth(1).tap()
  await phone.getByText('Sold Coffee').waitFor()
  await phone.getByRole('button', { name: 'Back' }).tap()
  await expect.poll(() => bars(phone).count()).toBe(4)
  await bars(phone).nth(2).tap()
  await phone.getByText('In stock').waitFor()
})

test('a dial says that it has no value, moves to a new one, and is set by a finger', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/dial.xml': visual(`
        <krom:dialGauge value="#{shop.discount}" readOnly="false" labelDisplay="on" shortDesc="Discount"
          emptyText="Not decided" valueChangeListener="#{shop.hear}" inlineStyle="width: 200px; height: 200px"/>`),
    },
    application: () => {
      const shop = { discount: null, heard: 0, hear: () => shop.heard++ }
      return { beans: { shop } }
    },
  })
  await phone.getByText('Not decided').waitFor()
  await write(phone, '#{shop.discount}', 40)
  const dial = phone.getByRole('slider', { name: 'Discount' })
  await expect.poll(() => dial.getAttribute('aria-valuetext')).toBe('40')

  // 60 of 100 is a little to the right of the top.
  const { x, y } = (await phone.locator('.krom-dialGauge').boundingBox())!
  const place = { x: x + 125, y: y + 50 }
  const finger = await createFinger(phone)
  await finger.press({ x: x + 50, y: y + 100 })
  await finger.move(place)
  await finger.lift()
  await expect.poll(() => read(phone, '#{shop.heard}')).toBe(1)
  expect(Math.round(Number(await read(phone, '#{shop.discount}')))).toBe(60)

  await finger.press(place)
  await finger.move({ x: x + 50, y: y + 100 })
  await finger.move(place)
  await finger.lift()
  await write(phone, '#{shop.discount}', 10)
  await expect.poll(() => dial.getAttribute('aria-valuetext')).toBe('10')
  expect(await read(phone, '#{shop.heard}')).toBe(1)
})

test('all quick taps count, even if the model responds late', async ({ phone }) => {
  const meters = [0, 1, 2, 3].map(
    at =>
      `<krom:statusMeterGauge value="#{shop.levels[${at}]}" readOnly="false" inlineStyle="height: 40px"/>`,
  )
  await openFeature(phone, {
    files: {
      'pages/charts.xml': visual(`
        <krom:barChart var="row" value="#{shop.sales.collectionModel}" dataSelection="multiple"
          selectionListener="#{shop.hear}" inlineStyle="height: 200px">
          <zov:facet name="dataStamp"><krom:chartDataItem group="#{row.id}" value="5"/></zov:facet>
        </krom:barChart>${meters.join('')}`),
    },
    application: () => {
      const rows = ['a', 'b', 'c', 'd'].map(id => ({ id }))
      const shop = {
        sales: new Collection(rows, { key: 'id' }),
        levels: [1, 1, 1, 1],
        selections: [] as unknown[],
        hear: (event: any) => shop.selections.push(event.selectedRowKeys),
      }
      return { beans: { shop } }
    },
  })
  await bars(phone).nth(3).waitFor()
  await phone.evaluate(() => (container.standIn.delay = 300))
  const finger = await createFinger(phone)
  /** Taps all elements where they are before the first tap, since selected ones move to the front. */
  const tapAll = async (elements: Locator) => {
    const places = await Promise.all((await elements.all()).map(middleOf))
    for (const place of places) {
      await finger.press(place)
      await finger.lift()
      await phone.waitForTimeout(150)
    }
  }
  await tapAll(bars(phone))
  await expect.poll(() => read(phone, '#{shop.selections}')).toHaveLength(4)
  expect(await read(phone, '#{shop.selections[3]}')).toEqual(['a', 'b', 'c', 'd'])
  await tapAll(phone.locator('.krom-statusMeterGauge'))
  await expect
    .poll(async () => ((await read(phone, '#{shop.levels}')) as number[]).map(Math.round))
    .toEqual([50, 50, 50, 50])
})

test('a preview of a chart over time has lines', async ({ phone, expectedErrors }) => {
  expectedErrors.push(/404/) // no mock model
  const chart = '<krom:lineChart timeAxisType="enabled" inlineStyle="height: 200px"/>'
  await openFeature(phone, { files: { 'pages/charts.xml': visual(chart) } }, '&zov_dtmode=true')
  await phone.locator('svg polyline').first().waitFor()
})

test('a source is found next to its page', async ({ phone }) => {
  const files = {
    'pages/page.xml': visual('<krom:sourceViewer src="source.xml"/>'),
    'pages/source.xml': 'Tea',
  }
  await openFeature(phone, { files, application: () => ({}) })
  await expect.poll(() => phone.locator('textarea').inputValue()).toBe('Tea')
})

test('drawings fill their space when the phone is turned, and are drawn when they become visible', async ({
  phone,
}) => {
  await openFeature(phone, {
    files: {
      'pages/charts.xml': visual(`
        <krom:barChart data="#{shop.stock}" inlineStyle="height: 50vh"/>
        <zov:commandButton id="open" text="Open"><zov:showPopupBehavior popupId="more"/></zov:commandButton>
        <zov:popup id="more"><krom:lineChart data="#{shop.stock}"/></zov:popup>`),
    },
    application: () => ({ beans: { shop: { stock: { series: [{ name: 'Tea', data: [3, 4] }] } } } }),
  })
  const background = phone.locator('.krom-barChart svg rect').first()
  const size = async () => (await background.boundingBox())!
  await expect.poll(size).toMatchObject({ width: 358, height: 422 })
  await phone.setViewportSize({ width: 844, height: 390 })
  await expect.poll(size).toMatchObject({ width: 812, height: 195 })
  await phone.getByRole('button', { name: 'Open' }).tap()
  await phone.locator('.krom-lineChart svg polyline').waitFor()
})

test('without a width of their own, drawings are wide enough in a row or a popup, also below a heading', async ({
  phone,
}) => {
  const row = (...parts: string[]) =>
    `<zov:panelGroupLayout layout="horizontal">${parts.join('')}</zov:panelGroupLayout>`
  const twice = (drawing: string) => {
    const group = `<zov:panelGroupLayout><zov:outputText value="Tea"/>${drawing}</zov:panelGroupLayout>`
    return row(group, group)
  }
  const chart = '<krom:barChart data="#{shop.stock}" inlineStyle="height: 100px"/>'
  const trend = '<krom:sparkChart inlineStyle="height: 24px"/>'
  await openFeature(phone, {
    files: {
      'pages/sales.xml': visual(`
        ${twice(chart)} ${twice('<krom:dialGauge value="3" inlineStyle="height: 100px"/>')}
        ${row('<zov:spacer width="92" height="24"/>', trend)}
        ${row(`<zov:panelGroupLayout inlineStyle="width: 120px">${trend}</zov:panelGroupLayout>`, '<zov:outputText id="beside" value="Tea"/>')}
        ${row('<krom:ledGauge inlineStyle="height: 24px"/>', '<krom:dialGauge/>', '<zov:outputText value="Tea"/>')}
        <zov:commandButton id="open" text="Open"><zov:showPopupBehavior popupId="more"/></zov:commandButton>
        <zov:popup id="more"><zov:outputText value="Tea"/>${chart}</zov:popup>`),
    },
    application: () => ({ beans: { shop: { stock: { series: [{ name: 'Tea', data: [3, 4] }] } } } }),
  })
  await phone.getByRole('button', { name: 'Open' }).tap()
  const widths = () =>
    phone.locator('[role=img]').evaluateAll(drawings => drawings.map(({ clientWidth }) => clientWidth))
  await expect.poll(widths).toEqual([175, 175, 175, 175, 258, 120, 100, 150, 300])
  await phone.setViewportSize({ width: 844, height: 390 })
  await expect.poll(widths).toEqual([300, 300, 300, 300, 712, 120, 100, 150, 300])
  expect((await phone.locator('#beside').boundingBox())!.x).toBe(144)
})

test('neither new values nor removed drawings leave anything behind', async ({ tablet }) => {
  await openFeature(tablet, {
    files: {
      'pages/all.xml': visual(`
        <krom:barChart var="row" value="#{shop.sales.collectionModel}" rendered="#{shop.isOpen}"
          animationOnDataChange="auto" dataSelection="single">
          <zov:facet name="dataStamp"><krom:chartDataItem group="#{row.id}" value="#{row.total}"/></zov:facet>
        </krom:barChart>
        <krom:dialGauge value="#{shop.total}" rendered="#{shop.isOpen}" animationOnDataChange="auto"/>
        <krom:sparkChart var="row" value="#{shop.sales.collectionModel}" rendered="#{shop.isOpen}">
          <zov:facet name="dataStamp"><krom:sparkDataItem value="#{row.total}"/></zov:facet>
        </krom:sparkChart>`),
    },
    application: () => {
      const rows = [3, 5].map(total => ({ id: `Tea ${total}`, total }))
      return { beans: { shop: { isOpen: true, total: 3, sales: new Collection(rows, { key: 'id' }) } } }
    },
  })
  await tablet.locator('.krom-sparkChart svg polyline').waitFor()
  await tablet.evaluate(() => {
    let version = 0
    const { standIn } = container
    const draw = () => {
      version++
      standIn.requests.length = 0
      standIn.write('#{shop.total}', version % 100)
      standIn.write('#{shop.isOpen}', version % 4 > 0)
      return new Promise(resolve => setTimeout(resolve))
    }
    Object.assign(window, { draw })
  })
  await expectNothingLeft(tablet, 200)
})
