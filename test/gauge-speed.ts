/**
 * Measures gauges and spark charts on a slow phone: a hundred status meters next to plain DOM code that makes the same
 * shapes, one step of a drag, and a hundred spark lines next to a plotting library. All of them draw in the same page,
 * in turn. The results are medians in milliseconds, including layout.
 */
import { chromium } from 'playwright-core'
import { findChromium } from '../build/chromium.ts'
import { serve } from '../build/serve.ts'

const ROUNDS = 12
const SLOWDOWN = 4

/** Runs in the page. */
async function measure(rounds: number): Promise<Record<string, number[]>> {
  const { KroSvgUtils, KroSvgContext, KroStatusMeterGauge, KroSparkChart, Plot, gc } = globalThis as any
  const indexes = Array.from({ length: 100 }, (_, i) => i)
  const valuesOf = (line: number) => Array.from({ length: 30 }, (_, i) => (line * 31 + i * 17) % 90)

  const newElement = (name: string, attributes: object, ...children: Element[]) => {
    const element = document.createElementNS('http://www.w3.org/2000/svg', name)
    for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, String(value))
    element.append(...children)
    return element
  }
  const newPlainMeter = (value: number) => {
    const bar = { x: 1, y: 1, width: (298 * value) / 100, height: 38, rx: 9.5 }
    const stops = [
      [0, 0.5],
      [0.3, 0.3125],
      [1, 0],
    ].map(([offset, opacity]) =>
      newElement('stop', { offset, 'stop-color': '#fff', 'stop-opacity': opacity }),
    )
    return newElement(
      'svg',
      { width: '100%', height: '100%' },
      newElement('defs', {}, newElement('linearGradient', { id: `gloss${value}`, x2: 0, y2: 1 }, ...stops)),
      newElement('rect', { ...bar, fill: '#313842' }),
      newElement('rect', { ...bar, fill: `url(#gloss${value})` }),
      newElement('rect', { x: 1, y: 1, width: 298, height: 38, 'fill-opacity': 0.001 }),
    )
  }

  /** Draws a component on a surface of its own, as pages do. */
  const show = (host: Element, Component: any, options: object, data: object, height: number) => {
    const svg = KroSvgUtils.createSvgDocument()
    host.append(svg)
    const context = new KroSvgContext(svg)
    const component = Component.newInstance(context, null, null, options)
    context.getStage().addChild(component)
    component.render(data, 300, height)
  }
  const range = { minValue: 0, maxValue: 100 }
  const candidates: Record<string, (host: Element) => void> = {
    '100 status meters': host => {
      for (const i of indexes) show(host, KroStatusMeterGauge, {}, { ...range, value: i + 1 }, 40)
    },
    '100 status meters, plain DOM': host => {
      for (const i of indexes) host.append(newPlainMeter(i + 1))
    },
    '100 spark lines': host => {
      for (const i of indexes) show(host, KroSparkChart, {}, { items: valuesOf(i) }, 40)
    },
    '100 spark lines, Observable Plot': host => {
      for (const i of indexes) {
        const marks = [Plot.lineY(valuesOf(i), { stroke: '#666699', strokeWidth: 1 })]
        host.append(Plot.plot({ width: 300, height: 40, axis: null, margin: 0, marks }))
      }
    },
  }

  const times: Record<string, number[]> = {}
  const timed = async (what: string, act: () => void) => {
    await new Promise(done => requestAnimationFrame(() => setTimeout(done, 20)))
    gc() // otherwise one pays for the garbage of another
    const start = performance.now()
    act()
    document.body.getBoundingClientRect()
    times[what] ??= []
    times[what].push(performance.now() - start)
  }
  for (let round = 0; round <= rounds; round++) {
    for (const [name, draw] of Object.entries(candidates)) {
      const host = document.createElement('div')
      host.style.cssText = 'width: 300px; height: 40px'
      document.body.replaceChildren(host)
      await timed(name, () => draw(host))
    }
    const host = document.createElement('div')
    host.style.cssText = 'position: absolute; top: 0; left: 0; width: 300px; height: 40px'
    document.body.replaceChildren(host)
    const options = { readOnly: false, labelDisplay: 'on' }
    show(host, KroStatusMeterGauge, options, { ...range, value: 50 }, 40)
    const send = (type: string, clientX: number, target: Element = document.body) =>
      target.dispatchEvent(new MouseEvent(type, { clientX, clientY: 20, bubbles: true }))
    send('mousedown', 50, document.elementFromPoint(50, 20)!)
    for (const clientX of [80, 120, 200]) await timed('step of a drag', () => send('mousemove', clientX))
    send('mouseup', 200)
  }
  return times
}

const site = await serve(0)
const browser = await chromium.launch({ executablePath: findChromium(), args: ['--js-flags=--expose-gc'] })
const page = await browser.newPage()
await page.addInitScript('globalThis.__name = value => value') // tsx inserts calls to it
await page.goto(`${site.address}drawing.html`)
for (const path of ['d3/dist/d3.min.js', '@observablehq/plot/dist/plot.umd.min.js']) {
  await page.addScriptTag({ path: `node_modules/${path}` })
}
const devTools = await page.context().newCDPSession(page)
await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
const times = await page.evaluate(measure, ROUNDS)
const median = (values: number[]) => Number(values.sort((a, b) => a - b)[values.length >> 1]!.toFixed(1))
console.log('\nGauges')
console.table(Object.fromEntries(Object.entries(times).map(([name, values]) => [name, median(values)])))
await browser.close()
site.close()
