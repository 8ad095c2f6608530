/**
 * How long a chart of 1,000 bars takes on a slow phone, beside a plotting library: first display, new data, and a move of
 * the data cursor. Both draw in one page, in turn; the figures are medians in milliseconds, layout included.
 */
import { chromium } from 'playwright-core'
import { findChromium } from '../build/chromium.ts'
import { serve } from '../build/serve.ts'

const ROUNDS = 12
const SLOWDOWN = 4

type Times = Record<string, Record<string, number[]>>

/** Runs in the page. */
async function measure(rounds: number): Promise<Times> {
  const { KroSvgUtils, KroSvgContext, KroChart, Plot } = globalThis as any
  const groups = Array.from({ length: 50 }, (_, i) => `G${i}`)
  const names = Array.from({ length: 20 }, (_, i) => `S${i}`)
  const valueAt = (version: number, series: number, group: number) =>
    10 + ((series * 31 + group * 17 + version * 13) % 90)

  const plotOf = (version: number): HTMLElement => {
    const values = names.flatMap((series, s) =>
      groups.map((group, g) => ({ series, group, value: valueAt(version, s, g) })),
    )
    const bars = { fx: 'group', x: 'series', y: 'value', fill: 'series', inset: 0 }
    return Plot.plot({
      width: 800,
      height: 400,
      color: { legend: true, domain: names },
      x: { axis: null, padding: 0, round: false },
      fx: { domain: groups, padding: 0.1, round: false },
      marks: [Plot.barY(values, bars)],
    })
  }
  const dataOf = (version: number) => ({
    groups,
    series: names.map((name, s) => ({ name, data: groups.map((_, g) => valueAt(version, s, g)) })),
  })

  const chartIn = (host: HTMLElement, options?: object) => {
    const svg = KroSvgUtils.createSvgDocument()
    host.append(svg)
    const context = new KroSvgContext(svg)
    const chart = KroChart.newInstance(context, undefined, undefined, options)
    context.getStage().addChild(chart)
    chart.render(dataOf(0), 800, 400)
    return (version: number) => chart.render(dataOf(version))
  }

  /** Each draws into the host, and answers what shows new data. */
  const candidates: Record<string, (host: HTMLElement) => (version: number) => void> = {
    'Observable Plot': host => {
      host.append(plotOf(0))
      return version => host.replaceChildren(plotOf(version))
    },
    chart: host => chartIn(host),
  }

  const times: Times = {}
  const idle = () => new Promise(done => requestAnimationFrame(() => setTimeout(done, 20)))
  for (let round = 0; round <= rounds; round++) {
    for (const [name, draw] of Object.entries(candidates)) {
      const host = document.createElement('div')
      host.style.cssText = 'width: 800px; height: 400px'
      document.body.replaceChildren(host)
      const timed = async <Result>(what: string, act: () => Result): Promise<Result> => {
        await idle()
        const start = performance.now()
        const result = act()
        document.body.getBoundingClientRect()
        const runs = ((times[name] ??= {})[what] ??= [])
        // The first round warms up.
        if (round > 0) runs.push(performance.now() - start)
        return result
      }
      const show = await timed('first display', () => draw(host))
      for (const version of [1, 2, 3]) await timed('new data', () => show(version))
      if (name !== 'chart') continue
      chartIn(host, { chart: { dataCursor: 'on' } })
      host.firstChild!.remove()
      for (const clientX of [200, 300, 400]) {
        const event = new MouseEvent('mousemove', { clientX, clientY: 200, bubbles: true })
        const target = document.elementFromPoint(clientX, 200)!
        await timed('move of the cursor', () => target.dispatchEvent(event))
      }
    }
  }
  return times
}

const site = await serve(0)
const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
await page.addInitScript('globalThis.__name = value => value') // tsx puts calls of it into functions
await page.goto(`${site.address}charts.html`)
for (const path of ['d3/dist/d3.min.js', '@observablehq/plot/dist/plot.umd.min.js']) {
  await page.addScriptTag({ path: `node_modules/${path}` })
}
const devTools = await page.context().newCDPSession(page)
await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
const times = await page.evaluate(measure, ROUNDS)
const median = (values: number[]) => Number(values.sort((a, b) => a - b)[values.length >> 1]!.toFixed(1))
console.log('\n1,000 bars')
console.table(
  Object.fromEntries(
    Object.entries(times).map(([name, kinds]) => [
      name,
      Object.fromEntries(Object.entries(kinds).map(([kind, values]) => [kind, median(values)])),
    ]),
  ),
)
await browser.close()
site.close()
