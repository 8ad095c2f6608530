import { expect, vi } from 'vitest'
import { openFeature, view } from './feature.ts'
import { ANDROID, test } from './harness.ts'

const OLD_ANDROID = {
  ...ANDROID,
  viewport: { width: 360, height: 640 },
  userAgent: 'Mozilla/5.0 (Linux; U; Android 2.3; en-us) AppleWebKit/533.1 Version/4.0 Mobile Safari/533.1',
}
const CHARTS = 'bootstrap.html?featureRoot=sales&file=pages/months.xml'

/**
 * Runs in the page. Returns the size of everything that is painted, or painted in roughly this colour, and the largest
 * number of pieces in one row of pixels.
 */
function findPainted(canvas: HTMLCanvasElement, color?: number[]) {
  const { width, height } = canvas
  const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height)
  const isFound = (at: number) =>
    color
      ? color.every((value, i) => Math.abs(value - data[at + i]!) < 60) && data[at + 3]! > 200
      : !!data[at + 3]
  let [left, top, right, bottom, pieces] = [width, height, 0, 0, 0]
  for (let y = 0; y < height; y++) {
    let piecesInRow = 0
    for (let x = 0; x < width; x++) {
      if (!isFound((y * width + x) * 4)) continue
      if (x === 0 || !isFound((y * width + x - 1) * 4)) piecesInRow++
      left = Math.min(left, x)
      right = Math.max(right, x + 1)
      top = Math.min(top, y)
      bottom = y + 1
    }
    pieces = Math.max(pieces, piecesInRow)
  }
  return {
    width: right - left,
    height: bottom - top,
    pieces,
    isCut: !left || !top || right === width || bottom === height,
  }
}

test('a web view without SVG draws maps and charts on canvases, which fill their space when the phone turns', async ({
  open,
}) => {
  const phone = await open(OLD_ANDROID)
  await openFeature(phone, {
    files: {
      'pages/states.xml': view(
        `<krom:thematicMap basemap="usa" inlineStyle="height: 45vh">
          <krom:areaLayer layer="states">
            <krom:areaDataLayer var="row" value="#{shop.states}">
              <krom:areaLocation name="#{row}">
                <krom:marker shape="square" scaleX="4" scaleY="4" fillColor="#0000ff" fillPattern="sCh"/>
              </krom:areaLocation>
            </krom:areaDataLayer>
          </krom:areaLayer>
        </krom:thematicMap>
        <krom:lineChart data="#{shop.sales}" inlineStyle="height: 45vh"><krom:legend position="none"/></krom:lineChart>`,
        'xmlns:krom="urn:quorix:tavoqv:krom"',
      ),
    },
    application: () => {
      const series = [{ data: [2, 2, 2], lineStyle: 'dashed', color: '#ff0000' }]
      return { beans: { shop: { states: ['TX'], sales: { groups: ['May', 'June', 'July'], series } } } }
    },
  })
  const [map, chart] = ['.krom-thematicMap canvas', '.krom-lineChart canvas'].map(name => phone.locator(name))
  for (const viewport of [OLD_ANDROID.viewport, { width: 640, height: 360 }]) {
    await phone.setViewportSize(viewport)
    await vi.waitFor(async () => {
      const line = await chart!.evaluate(findPainted, [255, 0, 0])
      expect(line.width).toBeGreaterThan(viewport.width * 0.7)
      expect(line.pieces).toBeGreaterThan(20)

      const marker = await map!.evaluate(findPainted, [0, 0, 255])
      expect(marker.width / marker.height).toBeCloseTo(1, 1)
      expect(marker.pieces).toBeGreaterThan(3)

      const country = await map!.evaluate(findPainted)
      expect(country.isCut).toBe(false)
      expect(country.height).toBeGreaterThan(viewport.height / 4)
      expect(country.width / country.height).toBeCloseTo(1.6, 0)
    }, 20_000)
  }
})

test('a web view with SVG never loads the canvas back end', async ({ phone }) => {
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
    await expect.poll(async () => (await picture.evaluate(findPainted)).width).toBeGreaterThan(100)
  }
})
