/**
 * How long the toolkit takes to draw and to change many shapes, beside plain DOM code and the SVG renderer of a drawing
 * library. All draw the same picture in one page, in turn; the figures are medians in milliseconds, layout included.
 */
import { chromium } from 'playwright-core'
import { findChromium } from '../build/chromium.ts'
import { serve } from '../build/serve.ts'

const ROUNDS = 9

/** Runs in the page. A renderer draws shapes and answers how to change them all. */
function measure({ count, rounds }: { count: number; rounds: number }): Record<string, [number, number]> {
  const { KroSvgUtils, KroSvgContext, KroRect, KroCircle, KroSolidFill, zrender } = globalThis as any
  const color = (i: number) => `rgb(${i % 256},${(i * 7) % 256},${(i * 13) % 256})`
  const place = (i: number) => [(i * 17) % 900, (i * 31) % 600] as const
  const isRect = (i: number) => i % 2 === 0

  const renderers: Record<string, (host: HTMLElement) => () => void> = {
    'plain DOM': host => {
      const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
      svg.setAttribute('width', '100%')
      svg.setAttribute('height', '100%')
      host.append(svg)
      const shapes = Array.from({ length: count }, (_, i) => {
        const [x, y] = place(i)
        const shape = document.createElementNS('http://www.w3.org/2000/svg', isRect(i) ? 'rect' : 'circle')
        const geometry = isRect(i) ? { x, y, width: 20, height: 10 } : { cx: x, cy: y, r: 8 }
        for (const [name, value] of Object.entries(geometry)) shape.setAttribute(name, String(value))
        shape.setAttribute('fill', color(i))
        svg.append(shape)
        return shape
      })
      return () =>
        shapes.forEach((shape, i) => {
          const [x, y] = place(i + 1)
          shape.setAttribute(isRect(i) ? 'x' : 'cx', String(x))
          shape.setAttribute(isRect(i) ? 'y' : 'cy', String(y))
          shape.setAttribute('fill', color(i + 1))
        })
    },
    toolkit: host => {
      const svg = KroSvgUtils.createSvgDocument()
      host.append(svg)
      const context = new KroSvgContext(svg)
      const shapes = Array.from({ length: count }, (_, i) => {
        const [x, y] = place(i)
        const shape = isRect(i) ? new KroRect(context, x, y, 20, 10) : new KroCircle(context, x, y, 8)
        shape.setFill(new KroSolidFill(color(i), 1))
        context.getStage().addChild(shape)
        return shape
      })
      return () =>
        shapes.forEach((shape, i) => {
          const [x, y] = place(i + 1)
          if (isRect(i)) shape.setPos(x, y)
          else shape.setCenter(x, y)
          shape.setFill(new KroSolidFill(color(i + 1), 1))
        })
    },
    zrender: host => {
      const drawing = zrender.init(host, { renderer: 'svg' })
      const shapes = Array.from({ length: count }, (_, i) => {
        const [x, y] = place(i)
        const style = { fill: color(i) }
        const shape = isRect(i)
          ? new zrender.Rect({ shape: { x, y, width: 20, height: 10 }, style })
          : new zrender.Circle({ shape: { cx: x, cy: y, r: 8 }, style })
        drawing.add(shape)
        return shape
      })
      drawing.refreshImmediately()
      return () => {
        shapes.forEach((shape, i) => {
          const [x, y] = place(i + 1)
          shape.attr({ shape: isRect(i) ? { x, y } : { cx: x, cy: y }, style: { fill: color(i + 1) } })
        })
        drawing.refreshImmediately()
      }
    },
  }

  const timed = <Result>(host: HTMLElement, act: () => Result): [number, Result] => {
    const start = performance.now()
    const result = act()
    host.querySelector<SVGGraphicsElement>('svg')!.getBBox()
    return [performance.now() - start, result]
  }
  const times = Object.entries(renderers).map(([name, draw]) => ({
    name,
    draw,
    runs: [] as [number, number][],
  }))
  for (let round = 0; round <= rounds; round++) {
    for (const { draw, runs } of times) {
      const host = document.createElement('div')
      host.style.cssText = 'width: 960px; height: 640px'
      document.body.replaceChildren(host)
      const [first, change] = timed(host, () => draw(host))
      const [changed] = timed(host, change)
      if (round > 0) runs.push([first, changed])
    }
  }
  const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1]!
  return Object.fromEntries(
    times.map(({ name, runs }) => [name, [median(runs.map(run => run[0])), median(runs.map(run => run[1]))]]),
  )
}

const site = await serve(0)
const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
await page.addInitScript('globalThis.__name = value => value') // tsx puts calls of it into functions
await page.goto(site.address)
for (const path of [
  'dist/js/toolkit/KroToolkit.js',
  'dist/js/toolkit/KroSvgToolkit.js',
  'node_modules/zrender/dist/zrender.min.js',
]) {
  await page.addScriptTag({ path })
}
for (const count of [5000, 20_000]) {
  const times = await page.evaluate(measure, { count, rounds: ROUNDS })
  console.log(`\n${count} shapes`)
  console.table(
    Object.fromEntries(
      Object.entries(times).map(([name, [first, change]]) => [
        name,
        { 'first drawing': Number(first.toFixed(1)), change: Number(change.toFixed(1)) },
      ]),
    ),
  )
}
await browser.close()
site.close()
