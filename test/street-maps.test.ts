import { readFile } from 'node:fs/promises'
import { expect } from 'vitest'
import { flow, openFeature, view, write } from './feature.ts'
import { press, test } from './harness.ts'

const map = (id: string) => `
  <krom:geographicMap id="${id}" inlineStyle="height: 300px">
    <krom:pointDataLayer var="row" value="#{shop.places}">
      <krom:pointLocation address="#{row.town}"><krom:marker shortDesc="#{row.town}"/></krom:pointLocation>
    </krom:pointDataLayer>
  </krom:geographicMap>`

const files = {
  'pages/maps.xml': view(
    `${map('one')}${map('two')}<zov:commandButton text="Leave" action="other"/>`,
    'xmlns:krom="urn:quorix:tavoqv:krom"',
  ),
  'pages/other.xml': view('<zov:outputText value="There"/>'),
  'tavoc-mobile-config.xml': flow('maps', 'other'),
}

test('maps report that their service is unavailable, and are drawn when new data find it available', async ({
  tablet,
  expectedErrors,
}) => {
  expectedErrors.push(/Failed to load/)
  const script = await readFile('dist-sample/map-server/google-maps.js', 'utf8')
  const answered: string[] = []
  let answer: string | undefined
  await tablet.route('https://maps.googleapis.com/**', route => {
    if (answer === undefined) return route.abort()
    answered.push(route.request().url())
    return route.fulfill({ contentType: 'text/javascript', body: answer })
  })
  await openFeature(tablet, {
    files,
    application: () => ({
      configuration: { mapProvider: 'other', geoMapKey: 'a&b', geoMapClientId: 'c' },
      beans: { shop: { places: [{ town: 'Bath' }] } },
    }),
  })
  await expect.poll(() => tablet.getByText('Failed to load Map API').count()).toBe(2)
  answer = '// what a proxy has to say'
  const failure = tablet.waitForEvent('console', message => message.text() === 'Failed to load Map API!')
  await write(tablet, '#{shop.places}', [{ town: 'Bath' }, { town: 'Leeds' }])
  await failure
  answer = script
  await write(tablet, '#{shop.places}', [{ town: 'Bath' }, { town: 'York' }])
  await expect.poll(() => tablet.getByRole('img', { name: 'York' }).count()).toBe(2)
  expect(await tablet.getByText('Failed to load Map API').count()).toBe(0)
  expect(await tablet.locator('#one').ariaSnapshot()).not.toContain('. .') // what makes room for it is not read aloud
  expect(answered).toHaveLength(2)
  expect(answered[1]).toMatch(/\?sensor=false&callback=renderMap&key=a%26b$/)
})

test('the geocoder of a map server is loaded once, and its results are ignored after leaving the page', async ({
  phone,
}) => {
  let answer = () => {}
  const requests: string[] = []
  await phone.route('**/quorixeplacer.js', async route => {
    requests.push(route.request().url())
    await new Promise<void>(resolve => (answer = resolve))
    await route.continue()
  })
  await openFeature(phone, {
    files,
    application: () => ({
      configuration: { mapProvider: 'QuorixMaps', kartexUrl: 'map-server' },
      beans: { shop: { places: Array.from({ length: 50 }, (_, at) => ({ town: `${at} Mill Lane, Bath` })) } },
    }),
  })
  await expect.poll(() => requests.length).toBe(1)
  await press(phone, 'Leave')
  await phone.getByText('There').waitFor()
  answer()
  const calls = () => phone.evaluate('mapServiceCalls.map(([name]) => name)') as Promise<string[]>
  await expect
    .poll(async () => (await calls()).filter(name => name === 'QuorixEPlacer.geocode').length)
    .toBe(100)
  expect(requests).toHaveLength(1)
  expect(await calls()).not.toContain('KXMapView.addFOI')
})

test('a map server without a geocoder is asked again with new data, and leaves no scripts behind', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(/Failed to load/)
  let requests = 0
  await phone.route('**/quorixeplacer.js', route => {
    requests++
    return route.abort()
  })
  await openFeature(phone, {
    files,
    application: () => ({
      configuration: { mapProvider: 'QuorixMaps', kartexUrl: 'map-server' },
      beans: { shop: { places: [{ town: 'Bath' }] } },
    }),
  })
  await expect.poll(() => requests).toBe(1)
  await phone.locator('script[src*=eplacer]').waitFor({ state: 'detached' })
  await write(phone, '#{shop.places}', [{ town: 'Leeds' }])
  await expect.poll(() => requests).toBe(2)
  await phone.locator('script[src*=eplacer]').waitFor({ state: 'detached' })
})

test('a map that follows a moving centre leaves no listeners of earlier maps behind', async ({ phone }) => {
  const content = '<krom:geographicMap id="map" centerX="#{car.x}" inlineStyle="height: 300px"/>'
  await openFeature(phone, {
    files: { 'pages/map.xml': view(content, 'xmlns:krom="urn:quorix:tavoqv:krom"') },
    application: () => ({
      configuration: { mapProvider: 'QuorixMaps', kartexUrl: 'map-server' },
      beans: { car: { x: 1 } },
    }),
  })
  const devTools = await phone.context().newCDPSession(phone)
  const countListeners = async (maps: number) => {
    await phone.waitForFunction(
      `globalThis.mapServiceCalls?.filter(([name]) => name === 'new KXMapView').length === ${maps}`,
    )
    const { result } = await devTools.send('Runtime.evaluate', {
      expression: 'document.querySelector("#map")',
    })
    const found = await devTools.send('DOMDebugger.getEventListeners', { objectId: result.objectId! })
    return found.listeners.length
  }
  const before = await countListeners(1)
  await write(phone, '#{car.x}', 2)
  expect(await countListeners(2)).toBe(before)
})

test('tapping a customer on the map of the sample opens the page of that customer', async ({ phone }) => {
  await phone.goto('bootstrap.html?featureRoot=customers&file=pages/customers.xml')
  await press(phone, 'Map')
  const customer = phone.getByRole('img', { name: 'Fernhill School' })
  await customer.tap()
  await phone.getByRole('heading', { name: 'Fernhill School' }).waitFor()
  await press(phone, 'Back')
  await customer.waitFor()
})
