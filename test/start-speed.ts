/**
 * Measures how long the user waits for the first screen of a feature, and after a tap for a page with a chart. If the
 * checkout of another build is given, both are compared: `npx tsx test/start-speed.ts ../before`.
 */
import { type Browser, chromium, type Page } from 'playwright-core'
import { findChromium } from '../build/chromium.ts'
import { serve } from '../build/serve.ts'
import type { Collection as CollectionClass } from '../src/container/index.ts'
import { type Feature, flow, serveFeature, view } from './feature.ts'

const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }

declare const Collection: typeof CollectionClass

const ROUNDS = 9

/** How long the response to a request and the loading of a file take, in milliseconds. */
interface Delays {
  answer: number
  file: number
}

const SLOW_PHONE: Delays = { answer: 50, file: 5 }
/** Longer than all other work until the first screen, so that the time shows how many waits followed each other. */
const LONG = 2000

const fields = Array.from(
  { length: 20 },
  (_, at) => `<zov:inputText id="field${at}" label="Field ${at}" value="#{person.field${at}}"/>`,
)
const form = view(`
  <zov:panelPage>
    <zov:facet name="primary"><zov:commandButton id="next" text="Sales" action="sales"/></zov:facet>
    <zov:panelFormLayout>${fields.join('')}</zov:panelFormLayout>
  </zov:panelPage>`)
const chart = view(
  `<krom:barChart id="chart" var="row" value="#{shop.sales.collectionModel}" inlineStyle="height: 400px">
    <zov:facet name="dataStamp">
      <krom:chartDataItem series="#{row.region}" group="#{row.day}" value="#{row.total}"/>
    </zov:facet>
  </krom:barChart>`,
  'xmlns:krom="urn:quorix:tavoqv:krom"',
)
const textsAndForm = form.replace('<zov:panelPage>', '<zov:loadBundle basename="texts" var="texts"/>$&')
const taskFlow = `
  <tavoc-mobile-config>
    <task-flow-definition id="entry">
      <default-activity>first</default-activity>
      <view id="first"><page>/pages/form.xml</page></view>
    </task-flow-definition>
  </tavoc-mobile-config>`

const application = () => {
  const fields = Array.from({ length: 20 }, (_, at) => [`field${at}`, `Value ${at}`])
  const rows = Array.from({ length: 24 }, (_, at) => ({
    id: `r${at}`,
    region: `Region ${at % 4}`,
    day: `Day ${Math.floor(at / 4)}`,
    total: 1 + ((at * 37) % 100),
  }))
  return {
    beans: { person: Object.fromEntries(fields), shop: { sales: new Collection(rows, { key: 'id' }) } },
    bundles: { texts: { hello: 'Hello' } },
  }
}

interface Screen {
  files: Feature['files']
  /** Selects what the user waits for. */
  shows: string
  query?: string
}

const FORM = '.current #field19 input'
const CHART = '.current #chart svg path, .current #chart svg rect'
const files = { 'pages/form.xml': form, 'pages/sales.xml': chart }
const screens: Record<string, Screen> = {
  form: { files: { ...files, 'tavoc-mobile-config.xml': flow('form', 'sales') }, shows: FORM },
  'form with a bundle': { files: { 'pages/form.xml': textsAndForm }, shows: FORM },
  'form of a task flow': { files: { 'flow.xml': taskFlow, ...files }, shows: FORM, query: '%23entry' },
  chart: { files: { 'pages/sales.xml': chart }, shows: CHART },
}

/** Runs in the page before all other scripts. */
function watch({ answer, shows }: { answer: number; shows: string }): void {
  const page = globalThis as any
  addEventListener('DOMContentLoaded', () => (page.container.standIn.delay = answer))
  page.waitFor = (selector: string) =>
    new Promise(resolve => {
      const look = () => {
        if (document.querySelector(selector)) setTimeout(() => resolve(performance.now()))
        else requestAnimationFrame(look)
      }
      look()
    })
  page.firstScreen = page.waitFor(shows)
}

/** Opens a feature on a new phone. */
async function open(
  browser: Browser,
  address: string,
  { files, shows, query = '' }: Screen,
  { answer, file }: Delays,
  slowdown = 1,
): Promise<{ page: Page; time: number }> {
  const context = await browser.newContext({ baseURL: address, ...PHONE })
  const page = await context.newPage()
  await page.addInitScript('globalThis.__name = value => value') // tsx inserts calls to it
  await page.addInitScript(watch, { answer, shows })
  const path = await serveFeature(page, { files, application })
  await page.route('**', async route => {
    await new Promise(passed => setTimeout(passed, file))
    await route.fallback()
  })
  const devTools = await context.newCDPSession(page)
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
  await page.goto(path + query)
  return { page, time: await page.evaluate(() => (globalThis as any).firstScreen) }
}

/** Returns the time from the tap on the form's button to the chart of the next page. */
async function measureTap(page: Page): Promise<number> {
  await page.waitForTimeout(1500) // the user reads
  await page.evaluate(shows => {
    const page = globalThis as any
    addEventListener('touchend', ({ timeStamp }) => {
      page.tapped = page.waitFor(shows).then((time: number) => time - timeStamp)
    })
  }, CHART)
  await page.locator('#next').tap()
  await page.waitForFunction(() => 'tapped' in globalThis)
  return page.evaluate(() => (globalThis as any).tapped)
}

const builds = { now: '.', ...(process.argv[2] && { before: process.argv[2] }) }
const browser = await chromium.launch({ executablePath: findChromium() })
const sites = await Promise.all(
  Object.entries(builds).map(async ([build, checkout]) => ({ build, site: await serve(0, checkout) })),
)

const waits: Record<string, Record<string, number>> = {}
for (const [name, screen] of Object.entries(screens)) {
  const counts = sites.flatMap(({ build, site }) => {
    const count = async (what: string, delays: Delays) => {
      const { page, time } = await open(browser, site.address, screen, delays)
      await page.context().close()
      return [`${what}, ${build}`, Math.floor(time / LONG)]
    }
    return [count('answers', { answer: LONG, file: 0 }), count('files', { answer: 0, file: LONG })]
  })
  waits[name] = Object.fromEntries(await Promise.all(counts))
}
console.log('\nWaits in series until the first screen')
console.table(waits)

const times: Record<string, Record<string, number[]>> = {}
for (let round = 0; round < ROUNDS; round++) {
  for (const [name, screen] of Object.entries(screens)) {
    for (const { build, site } of sites) {
      const note = (what: string, time: number) => ((times[what] ??= {})[build] ??= []).push(time)
      const { page, time } = await open(browser, site.address, screen, SLOW_PHONE, 4)
      note(name, time)
      if (name === 'form') note('tap for a chart', await measureTap(page))
      await page.context().close()
    }
  }
}
const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1]!
console.log('\nMilliseconds until the first screen on a slow phone')
console.table(
  Object.fromEntries(
    Object.entries(times).map(([name, { now, before }]) => {
      const row = { now: Math.round(median(now!)) }
      if (!before) return [name, row]
      return [
        name,
        { ...row, before: Math.round(median(before)), '×': (median(now!) / median(before)).toFixed(2) },
      ]
    }),
  ),
)
await browser.close()
for (const { site } of sites) site.close()
