import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { Collection as CollectionClass } from '../src/container/index.ts'
import { flow, openFeature, read, view, write } from './feature.ts'
import { test } from './harness.ts'
import { expectNothingLeft } from './memory.ts'

declare const Collection: typeof CollectionClass
declare const container: any
declare const tavo: any
declare const krom: any

const maps = (content: string) => view(content, 'xmlns:krom="urn:quorix:tavoqv:krom"')

/** Returns the middle of the shape with this colour. */
async function find(page: Page, fill: string): Promise<{ x: number; y: number }> {
  const { x, y, width, height } = (await page.locator(`.krom-thematicMap [fill="${fill}"]`).boundingBox())!
  return { x: Math.round(x + width / 2), y: Math.round(y + height / 2) }
}

/** Asks the map as a page script does that implements drag and drop. */
function getDragged(): unknown {
  const { VisitContext, VisitResult, getPageRootNode } = tavo.qv.api.zov
  const components: any[] = []
  getPageRootNode().visit(new VisitContext(), (_context: unknown, node: any) => {
    components.push(node[krom.COMPONENT_INSTANCE] ?? [])
    return VisitResult.ACCEPT
  })
  return components.flat()[0]._tmap.getDragTransferable(0, 0)
}

test('a map follows its rows, and stays where the user has moved it', async ({ tablet }) => {
  await openFeature(tablet, {
    files: {
      'pages/map.xml': maps(`
        <krom:thematicMap basemap="world" zooming="auto" panning="auto" inlineStyle="height: 80vh">
          <krom:areaLayer layer="countries">
            <krom:areaDataLayer var="row" value="#{shop.sales.collectionModel}" dataSelection="single"
              selectionListener="#{shop.hear}">
              <krom:areaLocation name="#{row.id}">
                <krom:area fillColor="#{row.color}" shortDesc="#{row.share}"/>
              </krom:areaLocation>
            </krom:areaDataLayer>
          </krom:areaLayer>
        </krom:thematicMap>`),
    },
    application: () => {
      const rows = [
        { id: 'FRA', color: '#0000ff', share: '12%' },
        { id: 'DEU', color: '#00ff00', share: '31%' },
        { id: 'BRA', color: '#ff0000', share: '8%' },
      ]
      const shop = {
        sales: new Collection(rows, { key: 'id' }),
        heard: [] as unknown[],
        hear: ({ selectedRowKeys }: { selectedRowKeys: unknown }) => shop.heard.push(selectedRowKeys),
      }
      return { beans: { shop } }
    },
  })
  const france = () => find(tablet, '#0000ff')
  const countAreas = () => tablet.locator('.krom-thematicMap svg path').count()
  const before = await france()
  await tablet.mouse.move(before.x, before.y)
  await tablet.getByText('France: 12%').waitFor()
  await tablet.mouse.wheel(0, -360)
  await tablet.mouse.click(before.x, before.y)
  await expect.poll(() => read(tablet, '#{shop.heard}')).toEqual([['FRA']])
  expect(await tablet.evaluate(getDragged)).toEqual(['FRA'])
  // Moves the pointer away from all areas.
  await tablet.mouse.move(0, 0)
  const place = await france()
  const count = await countAreas()

  await tablet.evaluate(() => {
    const { rows } = container.standIn.read('#{shop.sales}')
    container.standIn.change(() => {
      rows[1].color = '#ffff00'
      rows.pop()
    })
  })
  await tablet.locator('[fill="#ffff00"]').waitFor()
  await expect.poll(() => tablet.locator('[fill="#ff0000"]').count()).toBe(0)
  expect([await france(), await countAreas()]).toEqual([place, count])
  expect(await tablet.locator('[fill="#0000ff"]').getAttribute('stroke')).toBe('rgb(0,0,0)')

  await tablet.setViewportSize({ width: 768, height: 1024 })
  await expect.poll(async () => (await france()).x - 768 / 2).toBeCloseTo(place.x - 1024 / 2, -2)
})

test('each layer reports its selection by row keys, and items have actions', async ({ phone }) => {
  await openFeature(phone, {
    files: {
      'pages/map.xml': maps(`
        <krom:thematicMap basemap="usa" inlineStyle="height: 300px">
          <krom:areaLayer layer="states">
            <krom:areaDataLayer var="row" value="#{shop.states}" dataSelection="multiple"
              selectionListener="#{shop.hearStates}">
              <krom:areaLocation name="#{row.state}"><krom:area fillColor="#00ff00"/></krom:areaLocation>
              <krom:areaLocation name="#{row.neighbour}">
                <krom:marker fillColor="#0000ff" scaleX="3" scaleY="3" action="details">
                  <zov:setPropertyListener from="#{row.state}" to="#{shop.opened}"/>
                </krom:marker>
              </krom:areaLocation>
            </krom:areaDataLayer>
          </krom:areaLayer>
          <krom:pointDataLayer var="row" value="#{shop.states}" dataSelection="single"
            selectionListener="#{shop.hearPoints}">
            <krom:pointLocation pointX="#{row.longitude}" pointY="40">
              <krom:marker fillColor="#ff0000" scaleX="3" scaleY="3"/>
            </krom:pointLocation>
          </krom:pointDataLayer>
        </krom:thematicMap>`),
      'pages/details.xml': view('<zov:outputText value="Details of #{shop.opened}"/>'),
      'tavoc-mobile-config.xml': flow('map', 'details'),
    },
    application: () => {
      type Selection = { selectedRowKeys: unknown }
      const shop = {
        // Rows of a plain list are identified by position.
        states: [{ state: 'TX', neighbour: 'NV', longitude: -80 }],
        opened: '',
        heard: [] as unknown[],
        hearStates: ({ selectedRowKeys }: Selection) => shop.heard.push('states', selectedRowKeys),
        hearPoints: ({ selectedRowKeys }: Selection) => shop.heard.push('points', selectedRowKeys),
      }
      return { beans: { shop } }
    },
  })
  const tap = async (fill: string) => {
    const { x, y } = await find(phone, fill)
    await phone.touchscreen.tap(x, y)
  }
  const heard = () => read(phone, '#{shop.heard}')
  await tap('#00ff00')
  await expect.poll(heard).toEqual(['states', [0]])
  await tap('#ff0000')
  await expect.poll(heard).toEqual(['states', [0], 'points', [0]])
  const { x, y } = (await phone.locator('.krom-thematicMap').boundingBox())!
  await phone.touchscreen.tap(x + 5, y + 5)
  await expect.poll(heard).toEqual(['states', [0], 'points', [0], 'states', [], 'points', []])
  await tap('#0000ff')
  await phone.getByText('Details of TX').waitFor()
})

test('a tap on a map is only for the row around it if the map does not react', async ({ phone }) => {
  const areas = (color: string, listener: string) => `
    <krom:thematicMap basemap="usa" inlineStyle="height: 200px">
      <krom:areaLayer layer="states">
        <krom:areaDataLayer var="sale" value="#{customer.sales.collectionModel}">
          <krom:areaLocation name="#{sale.state}">
            <krom:area fillColor="${color}">${listener}</krom:area>
          </krom:areaLocation>
        </krom:areaDataLayer>
      </krom:areaLayer>
    </krom:thematicMap>`
  await openFeature(phone, {
    files: {
      'pages/map.xml': maps(`
        <zov:listView var="customer" value="#{shop.customers}">
          <zov:listItem actionListener="#{shop.open}">
            ${areas('#00ff00', '<zov:actionListener binding="#{shop.showSale}"/>')}
            ${areas('#0000ff', '')}
          </zov:listItem>
        </zov:listView>`),
    },
    application: () => {
      const shop = {
        customers: [{ sales: new Collection([{ state: 'TX' }], { key: 'state' }) }],
        heard: [] as string[],
        open: () => void shop.heard.push('customer'),
        showSale: () => void shop.heard.push('sale'),
      }
      return { beans: { shop } }
    },
  })
  const heard = () => read(phone, '#{shop.heard}')
  // Keys are only for the map, too.
  await phone.locator('.krom-thematicMap').last().press('Enter')
  for (const [fill, expected] of [
    ['#00ff00', ['sale']],
    ['#0000ff', ['sale', 'customer']],
  ] as const) {
    const { x, y } = await find(phone, fill)
    await phone.touchscreen.tap(x, y)
    await expect.poll(heard).toEqual(expected)
  }
})

test("a page's own map uses the picture that fits, and the page is shown even if the map is missing", async ({
  tablet,
  expectedErrors,
}) => {
  expectedErrors.push(/404/)
  // The oldest supported web views lack these.
  await tablet.addInitScript('delete URL.canParse; delete Element.prototype.checkVisibility')
  const messages: string[] = []
  tablet.on('console', message => messages.push(message.text()))
  const picture = (width: number, height: number) =>
    `<image source="images/${width}.png" width="${width}" height="${height}"/>`
  const office = (source: string, size: string) => `
    <krom:thematicMap basemap="office" source="${source}" inlineStyle="${size}">
      <krom:areaLayer layer="floor">
        <krom:pointDataLayer var="row" value="#{shop.desks.collectionModel}">
          <krom:pointLocation pointName="#{row.id}"><krom:marker fillColor="#{shop.color}"/></krom:pointLocation>
        </krom:pointDataLayer>
      </krom:areaLayer>
    </krom:thematicMap>`
  await tablet.route('**/images/*.png', route => route.fulfill({ contentType: 'image/png', body: '' }))
  await openFeature(tablet, {
    files: {
      'pages/map.xml': maps(
        office('/maps/missing.xml', 'height: 100px') +
          office('/maps/office.xml', 'width: 1000px; height: 600px') +
          // Another map of the same name, with the window elsewhere.
          office('/maps/annex.xml', 'width: 1000px; height: 600px').replace('#{shop.color}', '#0000ff'),
      ),
      'maps/office.xml': `<?xml version="1.0"?>
        <basemap id="office">
          <layer id="floor">${picture(800, 500)}${picture(1600, 1000)}</layer>
          <points><point name="window" x="400" y="250"/></points>
        </basemap>`,
      'maps/annex.xml': `
        <basemap id="office">
          <layer id="floor">${picture(800, 500)}</layer>
          <points><point name="window" x="200" y="250"/></points>
        </basemap>`,
    },
    application: () => {
      const shop = { color: '#ff0000', desks: new Collection([{ id: 'window' }], { key: 'id' }) }
      return { beans: { shop } }
    },
  })
  await tablet.locator('[fill="#ff0000"]').waitFor()
  await write(tablet, '#{shop.color}', '#00ff00')
  const { x, width } = (await tablet.locator('.krom-thematicMap').last().boundingBox())!
  expect((await find(tablet, '#00ff00')).x).toBeCloseTo(x + width / 2, -1)
  expect((await find(tablet, '#0000ff')).x).toBeLessThan(x + width / 2 - 100)
  const images = tablet.locator('.krom-thematicMap').nth(1).locator('image')
  expect(await images.evaluateAll(all => all.map(image => (image as SVGImageElement).href.baseVal))).toEqual([
    expect.stringMatching(/1600\.png$/),
  ])
  // Each drawing looks for the file again.
  const missing = expect.stringContaining('missing.xml')
  expect(messages.filter(text => text.includes('SEVERE'))).toEqual([missing, missing])
})

test("the sample's maps show names in the page's language, and load each file once", async ({ phone }) => {
  const files: string[] = []
  phone.on('request', request => {
    const [, file] = /thematicMap\/resource\/(.+)\.js/.exec(request.url()) ?? []
    if (file) files.push(file)
  })
  await phone.goto('bootstrap.html?featureRoot=maps&file=pages/maps.xml')
  await phone.locator('.krom-thematicMap [fill="#d6336c"]').first().waitFor()
  expect(files).toEqual([])

  await phone.getByRole('link', { name: 'Deutsch' }).tap()
  await phone.getByRole('combobox').selectOption('africa, continent')
  await phone.getByText('Afrika').waitFor()
  expect(files).toEqual([
    'WorldCountriesBundle_de',
    'WorldCitiesBundle_de',
    'AfricaContinentBundle_de',
    'AfricaCitiesBundle_de',
  ])
})

test('neither new data nor removed maps leave anything behind', { timeout: 120_000 }, async ({ tablet }) => {
  await openFeature(tablet, {
    files: {
      'pages/map.xml': maps(`
        <krom:thematicMap basemap="world" rendered="#{shop.isOpen}" inlineStyle="height: 400px">
          <krom:areaLayer layer="countries">
            <krom:areaDataLayer var="row" value="#{shop.sales.collectionModel}" dataSelection="single"
              selectedRowKeys="FRA">
              <krom:areaLocation name="#{row.id}">
                <krom:area fillColor="#{shop.color}"/>
                <krom:marker value="#{shop.color}" labelDisplay="on" gradientEffect="#{row.effect}"/>
              </krom:areaLocation>
            </krom:areaDataLayer>
          </krom:areaLayer>
        </krom:thematicMap>`),
    },
    application: () => {
      const rows = ['FRA', 'DEU', 'BRA'].map((id, i) => ({ id, effect: i ? 'auto' : 'none' }))
      return {
        beans: { shop: { isOpen: true, color: '#111111', sales: new Collection(rows, { key: 'id' }) } },
      }
    },
  })
  await tablet.locator('.krom-thematicMap svg path').first().waitFor()
  await tablet.evaluate(() => {
    let version = 0
    const { standIn } = container
    const draw = () => {
      version++
      standIn.requests.length = 0
      standIn.write('#{shop.color}', `#1111${10 + (version % 80)}`)
      if (version % 10 === 0) standIn.write('#{shop.isOpen}', version % 20 > 0)
    }
    Object.assign(window, { draw })
    // The browser still compiles the code of maps during these drawings.
    for (let i = 0; i < 400; i++) draw()
  })
  await expectNothingLeft(tablet, 400)
})
