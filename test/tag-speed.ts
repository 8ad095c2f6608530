/**
 * Measures a chart tag bound to a collection, next to the same chart drawn by a script with the toolkit alone. The
 * results are medians in milliseconds, from the data of the Java layer to the finished drawing.
 */
import { chromium } from 'playwright-core'
import { findChromium } from '../build/chromium.ts'
import { serve } from '../build/serve.ts'
import type { Collection as CollectionClass } from '../src/container/index.ts'
import { openFeature } from './feature.ts'
import { preparePage, type Timing } from './timing.ts'

declare const Collection: typeof CollectionClass
declare const speed: Timing

const ROUNDS = 15
/** In these rounds the browser still compiles code, and the tag has more of it. */
const WARM_UP = 30
const SERIES = 20
const GROUPS = 50

const PAGE = `
  <zov:view xmlns:zov="urn:quorix:tavoqv:zov" xmlns:krom="urn:quorix:tavoqv:krom">
    <krom:barChart id="chart" var="row" value="#{shop.sales.collectionModel}" inlineStyle="height: 400px">
      <zov:facet name="dataStamp">
        <krom:chartDataItem series="#{row.region}" group="#{row.day}" value="#{row.total}"/>
      </zov:facet>
    </krom:barChart>
  </zov:view>`

/** Runs in the page. */
async function measure({
  rounds,
  warmUp,
  series,
  groups,
}: Record<'rounds' | 'warmUp' | 'series' | 'groups', number>) {
  const { KroSvgUtils, KroSvgContext, KroChart, tavo } = globalThis as any
  // Each line on the console takes time while the browser is automated.
  tavo.qv.log.Performance.init(tavo.qv.log.level.SEVERE)
  const createRows = (version: number) =>
    Array.from({ length: series * groups }, (_, at) => ({
      id: `r${at}`,
      region: `Region ${at % series}`,
      day: `Day ${Math.floor(at / series)}`,
      total: 1 + ((at * 37 + Math.abs(version) * 11) % 100),
    }))
  type Row = ReturnType<typeof createRows>[number]
  const tag = speed.collection<Row>('shop.sales')

  const host = document.createElement('div')
  let chart: any
  const toData = (rows: Row[]) => ({
    groups: Array.from({ length: groups }, (_, group) => `Day ${group}`),
    series: Array.from({ length: series }, (_, at) => ({
      id: `Region ${at}`,
      name: `Region ${at}`,
      data: rows.filter((_, place) => place % series === at).map(({ id, total }) => ({ id, y: total })),
    })),
  })
  const alone = {
    show(rows: Row[]) {
      const data = toData(rows)
      return () => {
        host.style.cssText = 'position: fixed; inset: 0 0 auto; height: 400px'
        const svg = KroSvgUtils.createSvgDocument()
        host.replaceChildren(svg)
        document.body.append(host)
        const context = new KroSvgContext(svg)
        chart = KroChart.newInstance(context, null, null, {})
        context.getStage().addChild(chart)
        chart.render(data, host.clientWidth, 400)
      }
    },
    change(rows: Row[]) {
      const data = toData(rows)
      return () => chart.render(data)
    },
  }

  const runs: Record<string, number[][]> = {}
  for (let round = -warmUp; round < rounds; round++) {
    for (const [name, way] of Object.entries({ alone, tag })) {
      const rows = createRows(round)
      const first = await speed.timed(way.show(rows))
      const all = await speed.timed(way.change(createRows(round + 1)))
      const one = await speed.timed(way.change(name === 'tag' ? [{ ...rows[7]!, total: 99 }] : rows))
      if (round >= 0) (runs[name] ??= []).push([first, all, one])
      if (name === 'tag') tag.show([])()
      else chart.destroy()
      host.remove()
    }
  }
  return Object.fromEntries(
    Object.entries(runs).map(([name, times]) => [
      name,
      [0, 1, 2].map(at => speed.median(times.map(run => run[at]!))),
    ]),
  )
}

const site = await serve(0)
const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage({ baseURL: site.address })
await page.addInitScript('globalThis.__name = value => value') // tsx inserts calls to it
await openFeature(page, {
  files: { 'pages/chart.xml': PAGE },
  application: () => ({
    beans: {
      shop: { sales: new Collection([{ id: 'r0', region: 'A', day: 'B', total: 1 }], { key: 'id' }) },
    },
  }),
})
await page.locator('#chart svg').waitFor()
await page.evaluate(preparePage)
const times = await page.evaluate(measure, {
  rounds: ROUNDS,
  warmUp: WARM_UP,
  series: SERIES,
  groups: GROUPS,
})
console.log(`\nBars of ${SERIES} series by ${GROUPS} groups`)
console.table(
  Object.fromEntries(
    Object.entries(times).map(([name, [first, all, one]]) => [
      name,
      {
        'first drawing': first!.toFixed(1),
        'all values new': all!.toFixed(1),
        'one value new': one!.toFixed(1),
      },
    ]),
  ),
)
await browser.close()
site.close()
