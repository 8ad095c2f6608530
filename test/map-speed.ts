/**
 * How long a map of the world takes on a slow phone, beside another map library: first display and new data, with each
 * country in one of five colours, and a step of a drag and of a pinch, with names and 300 markers. Both draw in one page,
 * in turn; the figures are medians in milliseconds, layout included.
 */
import { chromium } from 'playwright-core'
import { findChromium } from '../build/chromium.ts'
import { serve } from '../build/serve.ts'

const ROUNDS = 12
const SLOWDOWN = 4

type Times = Record<string, Record<string, number[]>>

/** Runs in the page. */
async function measure(rounds: number): Promise<Times> {
  const { KroSvgUtils, KroSvgContext, KroZovThematicMap, KroBaseMapManager, jsVectorMap, regionCodes } =
    globalThis as any
  const colors = ['#deebf7', '#9ecae1', '#6baed6', '#3182bd', '#08519c']
  const colorAt = (version: number, country: number) => (country * 37 + version * 13) % colors.length

  const countries = Object.keys(KroBaseMapManager.getAreaPaths('world', 'countries'))
  const dataOf = (version: number) => ({
    dataLayers: [
      {
        id: 'sales',
        associatedLayer: 'countries',
        data: countries.map((location, i) => ({
          type: 'area',
          location,
          _rowKey: location,
          clientId: location,
          color: colors[colorAt(version, i)],
          shortDesc: `${version}%`,
        })),
      },
    ],
  })
  const markers = Array.from({ length: 300 }, (_, i) => ({
    type: 'marker',
    x: ((i * 37) % 300) - 150,
    y: ((i * 17) % 120) - 50,
    _rowKey: i,
    clientId: `m${i}`,
  }))

  const mapIn = (host: HTMLElement, data: object) => {
    const svg = KroSvgUtils.createSvgDocument()
    host.append(svg)
    const context = new KroSvgContext(svg)
    const layers = [{ layer: 'countries', type: 'area' }]
    const map = KroZovThematicMap.newInstance(context, undefined, undefined, { basemap: 'world', layers })
    context.getStage().addChild(map)
    map.render(data, 800, 400)
    return map
  }

  /** Each draws into the host, and answers what shows new data. */
  const candidates: Record<string, (host: HTMLElement) => (version: number) => void> = {
    jsvectormap: host => {
      host.id = 'map'
      const valuesOf = (version: number) =>
        Object.fromEntries(regionCodes.map((code: string, i: number) => [code, `s${colorAt(version, i)}`]))
      const scale = Object.fromEntries(colors.map((color, i) => [`s${i}`, color]))
      const regions = [{ attribute: 'fill', scale, values: valuesOf(0) }]
      const map = new jsVectorMap({ selector: '#map', map: 'world', series: { regions } })
      return version => map.series.regions[0].setValues(valuesOf(version))
    },
    map: host => {
      const map = mapIn(host, dataOf(0))
      return version => map.render(dataOf(version))
    },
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
      if (name !== 'map') continue
      host.replaceChildren()
      const { dataLayers } = dataOf(0)
      const map = mapIn(host, { dataLayers: [...dataLayers, { id: 'offices', data: markers }] })
      const canvas = map._tmap.getPanZoomCanvas()
      canvas.handleTouchZoomMove(10)
      for (let step = 0; step < 5; step++) {
        await timed('step of a drag', () => canvas.handleTouchPanMove(5, 3))
        await timed('step of a pinch', () => canvas.handleTouchZoomMove(0.5))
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
await page.addScriptTag({ path: 'node_modules/jsvectormap/dist/jsvectormap.min.js' })
await page.evaluate(() => {
  const { jsVectorMap } = globalThis as any
  const { addMap } = jsVectorMap
  jsVectorMap.addMap = (name: string, map: { paths: object }) => {
    Object.assign(globalThis, { regionCodes: Object.keys(map.paths) })
    addMap(name, map)
  }
})
for (const path of [
  'node_modules/jsvectormap/dist/maps/world.js',
  'dist/js/toolkit/KroThematicMap.js',
  'dist/js/thematicMap/basemaps/KroBaseMapWorldCountries.js',
]) {
  await page.addScriptTag({ path })
}
const devTools = await page.context().newCDPSession(page)
await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
const times = await page.evaluate(measure, ROUNDS)
const median = (values: number[]) => Number(values.sort((a, b) => a - b)[values.length >> 1]!.toFixed(1))
console.log('\nThe countries of the world')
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
