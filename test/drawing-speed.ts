/**
 * Measures how long the toolkit takes to draw and change many shapes, in SVG and on a canvas, next to plain code and
 * the renderers of a drawing library. All of them draw the same picture in the same page, in turn. The results are
 * medians in milliseconds, including layout and painting onto the canvas.
 */
import { chromium } from 'playwright-core'
import { findChromium } from '../build/chromium.ts'
import { serve } from '../build/serve.ts'

const ROUNDS = 9

/** Runs in the page. A renderer draws shapes and returns a function that changes them all. */
function measure({ count, rounds }: { count: number; rounds: number }): Record<string, [number, number]> {
  const { KroSvgUtils, KroSvgContext, KroCanvasUtils, KroCanvasContext } = globalThis as any
  const { KroRect, KroCircle, KroSolidFill, zrender } = globalThis as any
  const color = (i: number) => `rgb(${i % 256},${(i * 7) % 256},${(i * 13) % 256})`
  const place = (i: number) => [(i * 17) % 900, (i * 31) % 600] as const
  const isRect = (i: number) => i % 2 === 0

  /** Draws with the toolkit, and returns a function that changes everything. */
  const drawWithToolkit = (context: any, paint: () => void) => {
    const shapes = Array.from({ length: count }, (_, i) => {
      const [x, y] = place(i)
      const shape = isRect(i) ? new KroRect(context, x, y, 20, 10) : new KroCircle(context, x, y, 8)
      shape.setFill(new KroSolidFill(color(i), 1))
      context.getStage().addChild(shape)
      return shape
    })
    paint()
    return () => {
      shapes.forEach((shape, i) => {
        const [x, y] = place(i + 1)
        if (isRect(i)) shape.setPos(x, y)
        else shape.setCenter(x, y)
        shape.setFill(new KroSolidFill(color(i + 1), 1))
      })
      paint()
    }
  }

  const drawWithZrender = (host: HTMLElement, renderer: 'canvas' | 'svg') => {
    const drawing = zrender.init(host, { renderer })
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
  }

  const newCanvas = (host: HTMLElement): HTMLCanvasElement => {
    const canvas = KroCanvasUtils.createCanvasDocument(960, 640)
    host.append(canvas)
    return canvas
  }

  const renderers: Record<string, (host: HTMLElement) => () => void> = {
    'SVG, plain DOM': host => {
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
    'SVG, toolkit': host => {
      const svg = KroSvgUtils.createSvgDocument()
      host.append(svg)
      return drawWithToolkit(new KroSvgContext(svg), () => {})
    },
    'SVG, zrender': host => drawWithZrender(host, 'svg'),
    'canvas, plain': host => {
      const canvas = newCanvas(host)
      const surface = canvas.getContext('2d')!
      const shapes = Array.from({ length: count }, (_, i) => ({ place: place(i), color: color(i) }))
      const paint = () => {
        surface.clearRect(0, 0, canvas.width, canvas.height)
        shapes.forEach(({ place: [x, y], color }, i) => {
          surface.fillStyle = color
          if (isRect(i)) {
            surface.fillRect(x, y, 20, 10)
          } else {
            surface.beginPath()
            surface.arc(x, y, 8, 0, 2 * Math.PI)
            surface.fill()
          }
        })
      }
      paint()
      return () => {
        shapes.forEach((shape, i) => {
          shape.place = place(i + 1)
          shape.color = color(i + 1)
        })
        paint()
      }
    },
    'canvas, toolkit': host => {
      const context = new KroCanvasContext(newCanvas(host))
      return drawWithToolkit(context, () => context.getStage().getImpl().render())
    },
    'canvas, zrender': host => drawWithZrender(host, 'canvas'),
  }

  const timed = <Result>(host: HTMLElement, act: () => Result): [number, Result] => {
    const start = performance.now()
    const result = act()
    host.querySelector<SVGGraphicsElement>('svg')?.getBBox()
    host.querySelector('canvas')?.getContext('2d')?.getImageData(0, 0, 1, 1)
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
await page.addInitScript('globalThis.__name = value => value') // tsx inserts calls to it
await page.goto(site.address)
for (const path of [
  'dist/js/toolkit/KroToolkit.js',
  'dist/js/toolkit/KroSvgToolkit.js',
  'dist/js/toolkit/KroCanvasToolkit.js',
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
