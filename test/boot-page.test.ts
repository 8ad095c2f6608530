import { expect } from 'vitest'
import type { Application } from '../src/container/index.ts'
import { flow, openFeature, view, waitUntilIdle } from './feature.ts'
import { PHONE, test } from './harness.ts'

const emptyPage = { files: { 'pages/empty.xml': '' }, application: () => ({}) }

test('reports why a feature cannot start, and hides the loading indicator', async ({
  phone,
  expectedErrors,
}) => {
  expectedErrors.push(/Empty response/)
  const told: string[] = []
  phone.on('dialog', dialog => {
    told.push(dialog.message())
    dialog.accept()
  })
  await openFeature(phone, emptyPage)
  await expect
    .poll(() => told.join())
    .toBe('Unable to load the XML file: test-feature/public_html/pages/empty.xml (Empty response)')
  await waitUntilIdle(phone)

  await phone.goto('bootstrap.html?featureRoot=test-feature')
  await expect.poll(() => told.at(-1)).toBe('no feature entry point path found on URL')
})

test('tells the user when the phone is not ready in time, and keeps waiting', async ({ phone }) => {
  const told: string[] = []
  phone.on('dialog', dialog => {
    told.push(dialog.message())
    dialog.accept()
  })
  await phone.clock.install()
  await phone.route('**/phone-bridge.js', route =>
    route.fulfill({ contentType: 'text/javascript', body: 'PhoneBridge = { sessionKey: 1 }' }),
  )
  await openFeature(phone, {
    files: { 'pages/first.xml': view('<zov:outputText value="Hello"/>') },
    application: () => ({}),
  })
  await phone.clock.runFor(31_000)
  await expect.poll(() => told).toEqual(['The phone is not ready yet. The page goes on waiting.'])
  await phone.evaluate(() => document.dispatchEvent(new Event('deviceready')))
  await phone.getByText('Hello').waitFor()
})

test('a feature has its own scripts even if the phone has slept while it was starting', async ({ phone }) => {
  await phone.clock.install()
  await openFeature(phone, {
    files: {
      'pages/first.xml': view('<zov:outputText value="Hello"/>'),
      'js/own.js': 'globalThis.isOwnScriptThere = true',
    },
    application: () => {
      const page = globalThis as any
      page.setTimeout(() => {
        page.tavoqv.getZovIncludeList = (answer: unknown) => Object.assign(page, { answer })
      })
      return {}
    },
  })
  await phone.waitForFunction('globalThis.answer')
  await phone.clock.fastForward('10:00')
  await phone.evaluate(`answer([{ file: 'js/own.js', type: 'JavaScript' }])`)
  await phone.getByText('Hello').waitFor()
  expect(await phone.evaluate('globalThis.isOwnScriptThere')).toBe(true)
})

test('a phone never shows a preview, whatever its address asks for', async ({ phone }) => {
  await openFeature(
    phone,
    {
      files: { 'pages/first.xml': view('<zov:outputText value="#{order.name}"/>') },
      application: () => ({ beans: { order: { name: 'Bread' } } }),
    },
    '&zov_dtmode=true',
  )
  await phone.getByText('Bread').waitFor()
})

test.for(['bootstrap.html', 'login.html'])(
  '%s runs under a policy that allows only scripts of the package',
  async (file, { phone, expectedErrors }) => {
    expectedErrors.push(/'unsafe-eval'/, /inline style/, /Note that 'script-src' was not explicitly set/)
    await phone.route(`**/${file}**`, async route => {
      const response = await route.fetch()
      const policy = "default-src 'self'; img-src 'self' data:"
      const headers = { ...response.headers(), 'Content-Security-Policy': policy }
      await route.fulfill({ response, headers })
    })
    if (file === 'login.html') {
      await phone.goto('login.html?lang=fr')
      await phone.getByText('Se connecter').first().waitFor()
      return
    }
    const files = {
      'pages/form.xml': view(`
        <zov:verbatim><![CDATA[<p style="height: 70px">Notice</p>]]></zov:verbatim>
        <zov:commandButton text="Next" action="maps"/>`),
      'js/own.js': 'globalThis.isOwnScriptThere = true',
      'pages/maps.xml': view(
        `<krom:barChart id="chart" inlineStyle="height: 200px"/>
       <krom:thematicMap id="map" basemap="usa" inlineStyle="height: 300px">
         <krom:areaLayer layer="states"/>
       </krom:thematicMap>`,
        'xmlns:krom="urn:quorix:tavoqv:krom"',
      ),
      'tavoc-mobile-config.xml': flow('form', 'maps'),
    }
    const application = (): Application => ({ includes: [{ file: 'js/own.js', type: 'JavaScript' }] })
    await openFeature(phone, { files, application }, '&lang=fr')
    await phone.getByText('Notice').waitFor()
    expect((await phone.getByText('Notice').boundingBox())!.height).toBe(70)
    await phone.getByText('Next').tap()
    await phone.locator('#map svg path').nth(40).waitFor({ state: 'attached' })
    await phone.getByText('Aucune donnée').waitFor()
    expect((await phone.locator('#chart').boundingBox())!.height).toBe(200)
    expect(await phone.evaluate('isOwnScriptThere')).toBe(true)
  },
)

test.for([
  ['ar-EG', '', 'ar-EG', 'rtl'],
  ['ar-EG', 'dir=ltr', 'ar-EG', 'ltr'],
  ['de-DE', '', 'de-DE', 'ltr'],
  ['de-DE', 'lang=iw_IL&dir=', 'iw-IL', 'rtl'],
  ['de-DE', 'lang=ps', 'ps', 'rtl'],
] as const)(
  'on a phone in %s, a page with "%s" in its address is in %s and runs %s',
  async ([locale, query, lang, dir], { open }) => {
    const page = await open({ ...PHONE, locale })
    await page.goto(`login.html?${query}`)
    expect(await page.locator('html').getAttribute('lang')).toBe(lang)
    expect(await page.locator('html').getAttribute('dir')).toBe(dir)
  },
)
