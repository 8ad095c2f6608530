/**
 * Measures lists on a phone that is slowed down four times, next to plain DOM code that shows the same texts in the
 * same page, in turn. Times are in milliseconds, from a change to the frame that shows it.
 */
import { type CDPSession, chromium, type Page } from 'playwright-core'
import { findChromium } from '../build/chromium.ts'
import { serve } from '../build/serve.ts'
import type { Collection as CollectionClass } from '../src/container/index.ts'
import { openFeature } from './feature.ts'
import { preparePage } from './timing.ts'

declare const Collection: typeof CollectionClass

const ROUNDS = 9

const createPage = (limits: string) => `
  <zov:view xmlns:zov="urn:quorix:tavoqv:zov">
    <zov:panelPage>
      <zov:inputText id="search" label="Search" value="#{staff.search}"/>
      <zov:listView id="list" var="row" value="#{staff.rows.collectionModel}" ${limits}>
        <zov:listItem actionListener="#{staff.open}">
          <zov:outputText value="#{row.name}"/>
          <zov:outputText value="#{row.team}"/>
          <zov:outputText value="#{row.hours}"/>
        </zov:listItem>
      </zov:listView>
    </zov:panelPage>
  </zov:view>`

type Times = Record<string, number>

/** Runs in the page before the measurements. Prepares two ways to show rows: with the package and by hand. */
function prepare(): void {
  const createRows = (count: number, version: number) =>
    Array.from({ length: count }, (_, at) => ({
      id: `r${at}`,
      name: `Employee ${at} v${version}`,
      team: `Team ${at % 13}`,
      hours: (at * 37) % 100,
    }))
  type Row = ReturnType<typeof createRows>[number]

  const collection = speed.collection('staff.rows')
  const list = { ...collection, add: (row: Row, rows: Row[]) => collection.show([row, ...rows]) }

  const host = document.createElement('div')
  host.style.cssText = 'position: fixed; inset: 0; z-index: 10; overflow: auto; background: white'
  const byHand = {
    names: new Map<string, HTMLElement>(),
    createItem({ id, name, team, hours }: Row) {
      const item = document.createElement('li')
      for (const text of [name, team, hours]) {
        const span = document.createElement('span')
        span.textContent = String(text)
        // Both ways have a gap between the texts.
        if (text !== hours) span.style.marginInlineEnd = '8px'
        item.append(span)
      }
      byHand.names.set(id, item.firstElementChild as HTMLElement)
      return item
    },
    show: (rows: Row[]) => () => {
      byHand.names.clear()
      const root = document.createElement('ul')
      for (const row of rows) root.append(byHand.createItem(row))
      host.replaceChildren(root)
      document.body.append(host)
    },
    add: (row: Row) => () => host.firstElementChild!.prepend(byHand.createItem(row)),
    change: (rows: Row[]) => () => {
      for (const { id, name } of rows) byHand.names.get(id)!.textContent = name
    },
  }

  Object.assign(speed, { createRows, list, byHand, host })
}

declare const speed: any

/** Runs in the page. Returns medians for a first display, 100 changed values, and an additional first row. */
async function measureList({ count, rounds }: { count: number; rounds: number }): Promise<Times> {
  const { createRows, list, byHand, host, timed, median } = speed
  const runs: Record<string, number[]> = {}
  const note = (name: string, time: number) => (runs[name] ??= []).push(time)
  for (let round = 0; round <= rounds; round++) {
    for (const [name, way] of Object.entries({ 'plain DOM': byHand, package: list }) as [string, any][]) {
      const rows = createRows(count, round)
      const isChanged = (_: unknown, at: number) => at % (count / 100) === 0
      const next = createRows(count, round + 1)
      const changed = next.filter(isChanged)
      const current = rows.map((row: unknown, at: number) => (isChanged(row, at) ? next[at] : row))
      const first = await timed(way.show(rows))
      const change = await timed(way.change(changed))
      const more = await timed(way.add({ ...rows[0], id: 'new' }, current))
      if (round > 0) {
        note(`${name}, first`, first)
        note(`${name}, change`, change)
        note(`${name}, more`, more)
      }
      way.show([])()
      host.remove()
    }
  }
  return Object.fromEntries(Object.entries(runs).map(([name, times]) => [name, median(times)]))
}

/** Runs in the page. Returns medians for loading 25 more rows, and for inserting copies of 25 rows instead. */
async function measureLoadMore({ count, rounds }: { count: number; rounds: number }): Promise<number[]> {
  const { createRows, list, timed, nextFrame, median } = speed
  const times: number[][] = [[], []]
  list.show(createRows(count + 25 * (rounds + 2), 0))()
  await nextFrame()
  for (let round = 0; round <= rounds; round++) {
    const item = document.querySelector<HTMLElement>('.zov-listItem-moreRows')!
    times[0]!.push(await timed(() => item.click()))
    const rows = Array.from(document.querySelectorAll('.zov-listItem')).slice(0, 25)
    const copies = rows.map(row => row.cloneNode(true) as Element)
    times[1]!.push(await timed(() => item.before(...copies)))
    for (const copy of copies) copy.remove()
  }
  return times.map(runs => median(runs.slice(1)))
}

/** Returns the time from the end of a tap to the first request that it causes. */
async function measureTaps(page: Page): Promise<number> {
  await page.evaluate(() => {
    const { vmchannel } = (globalThis as any).container.internal.device.integration
    const invoke = vmchannel.invoke
    const times: number[] = []
    let tapped = 0
    window.addEventListener('touchend', event => (tapped = event.timeStamp), true)
    vmchannel.invoke = (...args: unknown[]) => {
      if (tapped) times.push(performance.now() - tapped)
      tapped = 0
      invoke(...args)
    }
    Object.assign(speed, { taps: times })
  })
  for (let tap = 0; tap < ROUNDS; tap++) {
    await page.touchscreen.tap(100, 300 + 40 * (tap % 3))
    await page.waitForFunction(count => speed.taps.length > count, tap)
    await page.waitForTimeout(100)
  }
  return page.evaluate(() => speed.median(speed.taps))
}

/** Returns the time from a key press to the frame that shows its character, as the 95th percentile. */
async function measureTyping(page: Page): Promise<number> {
  await page.locator('input').first().focus()
  await page.evaluate(() => {
    Object.assign(speed, { keys: [] })
    window.addEventListener(
      'keydown',
      async event => {
        await speed.nextFrame()
        speed.keys.push(performance.now() - event.timeStamp)
      },
      true,
    )
  })
  await page.keyboard.type('the quick brown fox jumps over the lazy dog', { delay: 60 })
  await page.waitForTimeout(200)
  return page.evaluate(() => {
    const sorted = speed.keys.sort((a: number, b: number) => a - b)
    return sorted[Math.floor(0.95 * (sorted.length - 1))]
  })
}

/** Returns how many frames are dropped while the list scrolls for three seconds. */
async function measureFling(page: Page, cdp: CDPSession): Promise<number> {
  await page.evaluate(() => {
    const frames: number[] = []
    const note = (time: number) => {
      frames.push(time)
      requestAnimationFrame(note)
    }
    requestAnimationFrame(note)
    Object.assign(speed, { frames })
  })
  await cdp.send('Input.synthesizeScrollGesture', { x: 200, y: 500, yDistance: -9000, speed: 3000 })
  return page.evaluate(() => {
    const frames: number[] = speed.frames
    const lasted = frames.at(-1)! - frames[0]!
    return Math.max(0, Math.round(lasted / (1000 / 60)) + 1 - frames.length)
  })
}

const site = await serve(0)
const browser = await chromium.launch({ executablePath: findChromium() })

/** Opens a page with an empty list on a slow phone. */
async function open(limits = ''): Promise<{ page: Page; cdp: CDPSession }> {
  const context = await browser.newContext({
    baseURL: site.address,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
  })
  const page = await context.newPage()
  await page.addInitScript('globalThis.__name = value => value') // tsx inserts calls to it
  await openFeature(page, {
    files: { 'pages/staff.xml': createPage(limits) },
    application: () => ({
      beans: { staff: { rows: new Collection([], { key: 'id' }), search: '', open() {} } },
    }),
  })
  await page.locator('#list').waitFor({ state: 'attached' })
  await page.evaluate(preparePage)
  await page.evaluate(prepare)
  const cdp = await context.newCDPSession(page)
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return { page, cdp }
}

const { page, cdp } = await open()
const lists: Record<string, Record<string, string>> = {}
for (const count of [100, 1000, 5000]) {
  const times = await page.evaluate(measureList, { count, rounds: count > 1000 ? 3 : ROUNDS })
  const compare = (what: string) => {
    const [own, plain] = [times[`package, ${what}`]!, times[`plain DOM, ${what}`]!]
    return `${own.toFixed(1)} beside ${plain.toFixed(1)}, × ${(own / plain).toFixed(2)}`
  }
  lists[`${count} rows`] = {
    'first display': compare('first'),
    '100 values': compare('change'),
    'one row more': compare('more'),
  }
}
console.table(lists)

const others: Record<string, string | number> = {}
for (const count of [100, 5000]) {
  const { page } = await open(`maxRows="${count}" fetchSize="25"`)
  const [own, copies] = await page.evaluate(measureLoadMore, { count, rounds: 5 })
  others[`25 more rows beneath ${count}`] =
    `${own!.toFixed(1)} beside ${copies!.toFixed(1)} for copied elements`
  await page.close()
}
await page.evaluate(() => speed.list.show(speed.createRows(1000, 0))())
others['tap to request'] = (await measureTaps(page)).toFixed(1)
others['typing to paint, 95th percentile'] = (await measureTyping(page)).toFixed(1)
others['frames dropped in a fling of three seconds'] = await measureFling(page, cdp)
console.table(others)
await browser.close()
site.close()
