import { expect } from 'vitest'
import { ANDROID, test } from './harness.ts'

const OLD_ANDROID = {
  ...ANDROID,
  viewport: { width: 360, height: 640 },
  userAgent: 'Mozilla/5.0 (Linux; U; Android 2.3; en-us) AppleWebKit/533.1 Version/4.0 Mobile Safari/533.1',
}
const CHARTS = 'bootstrap.html?featureRoot=sales&file=pages/months.xml'

/** Runs in the page: the width of the canvas, and how much of it is painted from edge to edge. */
function paintedWidth(canvas: HTMLCanvasElement): { width: number; host: number; painted: number } {
  const { width, height } = canvas
  const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height)
  const columns = Array.from({ length: width }, (_, x) => x).filter(x => {
    for (let y = 0; y < height; y++) if (data[(y * width + x) * 4 + 3]) return true
    return false
  })
  return {
    width,
    host: canvas.parentElement!.clientWidth,
    painted: (columns.at(-1) ?? 0) - (columns[0] ?? 0),
  }
}

test('a web view without SVG has its charts on a canvas, which fills its space when the phone turns', async ({
  open,
}) => {
  const phone = await open(OLD_ANDROID)
  await phone.goto(CHARTS)
  const canvas = phone.locator('canvas').first()
  for (const viewport of [OLD_ANDROID.viewport, { width: 640, height: 360 }]) {
    await phone.setViewportSize(viewport)
    await expect
      .poll(async () => {
        const { width, host, painted } = await canvas.evaluate(paintedWidth)
        return width === host && host > viewport.width * 0.8 && painted > width * 0.8
      })
      .toBe(true)
  }
})

test('a web view with SVG never asks for the canvas', async ({ phone }) => {
  const scripts: string[] = []
  phone.on('request', request => scripts.push(request.url()))
  await phone.goto(CHARTS)
  await phone.locator('svg text').first().waitFor()
  expect(scripts.filter(url => url.includes('KroChart'))).toHaveLength(1)
  expect(scripts.filter(url => url.includes('Canvas'))).toEqual([])
})

test('the page of the drawing toolkit shows every example on a canvas too', async ({ phone }) => {
  await phone.goto('drawing.html')
  await phone.getByLabel('Draw on a canvas').check()
  const pictures = phone.locator('.picture canvas')
  expect(await pictures.count()).toBeGreaterThan(6)
  for (const picture of await pictures.all()) {
    await expect.poll(async () => (await picture.evaluate(paintedWidth)).painted).toBeGreaterThan(100)
  }
})
