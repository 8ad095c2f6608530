import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  KroArc,
  KroCanvasContext,
  KroCanvasUtils,
  KroCircle,
  type KroContext,
  type KroFill,
  KroImage,
  KroImageFill,
  KroLinearGradientFill,
  KroMarker,
  KroRadialGradientFill,
  KroRect,
  KroRectangle,
  KroSelectionEffectUtils,
  type KroShape,
  KroSolidFill,
  KroSolidStroke,
  KroStroke,
  KroSvgContext,
  KroSvgUtils,
  KroText,
} from '#toolkit'
import '../svg/index.ts'
import './index.ts'
import { SCENES } from './test-scenes.ts'

const SIZE = [200, 120] as const

let canvas: HTMLCanvasElement
let context: KroCanvasContext

beforeEach(() => {
  canvas = KroCanvasUtils.createCanvasDocument(...SIZE)
  context = new KroCanvasContext(canvas)
})
afterEach(() => {
  document.body.replaceChildren()
  document.documentElement.dir = ''
})

/** Returns the colour of a pixel as red, green, blue and alpha. */
function pixel(x: number, y: number): number[] {
  return [...canvas.getContext('2d')!.getImageData(x, y, 1, 1).data]
}

/** Returns the pixels of the picture on a white background. */
function pixelsOf(picture: CanvasImageSource): Uint8ClampedArray {
  const surface = new OffscreenCanvas(...SIZE).getContext('2d')!
  surface.fillStyle = 'white'
  surface.fillRect(0, 0, ...SIZE)
  surface.drawImage(picture, 0, 0)
  return surface.getImageData(0, 0, ...SIZE).data
}

async function drawAsSvg(scene: (typeof SCENES)[string]): Promise<Uint8ClampedArray> {
  const svg = KroSvgUtils.createSvgDocument()
  svg.style.cssText = 'width: 200px; height: 120px'
  document.body.append(svg)
  const drawing = new KroSvgContext(svg)
  for (const obj of scene(drawing)) drawing.getStage().addChild(obj)
  const filters = [...svg.querySelectorAll('filter')]
  await vi.waitFor(() => expect(filters.every(filter => filter.hasAttribute('width'))).toBe(true))
  const image = new Image(...SIZE)
  image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(svg))}`
  await image.decode()
  return pixelsOf(image)
}

test.each(Object.entries(SCENES))('%s look the same as in SVG', async (_, scene) => {
  const expected = await drawAsSvg(scene)
  for (const obj of scene(context)) context.getStage().addChild(obj)
  context._render()
  const painted = pixelsOf(canvas)
  const isDifferent = (value: number, i: number) => Math.abs(value - expected[i]!) > 60
  // The anti-aliasing of edges and letters differs.
  expect(painted.filter(isDifferent).length / painted.length).toBeLessThan(0.01)
  expect(expected.filter(value => value < 200).length).toBeGreaterThan(1000)
})

test('several requests cause one repaint, and a change shows with the next one', async () => {
  const paint = vi.spyOn(context, '_render')
  const rect = new KroRect(context, 10, 10, 50, 20)
  rect.setFill(new KroSolidFill('red'))
  rect.setStroke(new KroSolidStroke('black', 1, 1))
  context.getStage().addChild(rect)
  for (let i = 0; i < 3; i++) context.queueRender()
  await vi.waitFor(() => expect(pixel(30, 20)).toEqual([255, 0, 0, 255]))
  expect([pixel(10, 10), pixel(60, 20)]).toEqual([black, black])
  expect([pixel(9, 9), pixel(61, 20)]).toEqual([empty, empty])

  rect.setFill(new KroSolidFill('blue'))
  expect([paint.mock.calls.length, pixel(30, 20)]).toEqual([1, [255, 0, 0, 255]])
  context._render()
  expect(pixel(30, 20)).toEqual([0, 0, 255, 255])
})

const black = [0, 0, 0, 255]
const empty = [0, 0, 0, 0]

const picture = (color: string) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect width="9" height="9" fill="${color}"/></svg>`)}`

test('a failed picture does not hold up the others, and a new address is loaded', async () => {
  const missing = new KroImage(context, 'data:image/png,nothing', 0, 0, 20, 20)
  context.getStage().addChild(missing)
  context.getStage().addChild(new KroImage(context, picture('red'), 40, 0, 20, 20))
  context.queueRender()
  await vi.waitFor(() => expect(pixel(50, 10)).toEqual([255, 0, 0, 255]))
  expect(pixel(10, 10)).toEqual(empty)
  missing.setSrc(picture('blue'))
  context.queueRender()
  await vi.waitFor(() => expect(pixel(10, 10)).toEqual([0, 0, 255, 255]))
})

test('a picture fills the shapes of every drawing that uses it', async () => {
  const fill = new KroImageFill(picture('lime'), new KroRectangle(0, 0, 9, 9))
  const other = new KroCanvasContext(KroCanvasUtils.createCanvasDocument(...SIZE))
  for (const drawing of [other, context]) {
    const rect = new KroRect(drawing, 0, 0, 50, 50)
    rect.setFill(fill)
    drawing.getStage().addChild(rect)
    drawing._render()
  }
  await vi.waitFor(() => expect(pixel(10, 10)).toEqual([0, 255, 0, 255]))
})

test('a selected marker has a stroke on a canvas, and a glow in SVG', () => {
  const markerOn = (drawing: KroContext) => new KroMarker(drawing, KroMarker.CIRCLE, 0, 0, 9, 9)
  const { SEL_TYPE_STROKE_NO_FILTERS, SEL_TYPE_STROKE_FILTERS } = KroSelectionEffectUtils
  expect(markerOn(context).getSelectionType()).toBe(SEL_TYPE_STROKE_NO_FILTERS)
  const svg = new KroSvgContext(KroSvgUtils.createSvgDocument())
  expect(markerOn(svg).getSelectionType()).toBe(SEL_TYPE_STROKE_FILTERS)
})

test('a gradient without bounds follows its shape, whose getFill returns the fill that was set', () => {
  const rect = new KroRect(context, 0, 0, 20, 20)
  const fill = new KroLinearGradientFill(0, ['red', 'red', 'blue', 'blue'], undefined, [0, 0.5, 0.5, 1])
  rect.setFill(fill)
  rect.setX(100)
  rect.setWidth(80)
  context.getStage().addChild(rect)
  context._render()
  expect([pixel(135, 10), pixel(145, 10)]).toEqual([
    [255, 0, 0, 255],
    [0, 0, 255, 255],
  ])
  expect(rect.getFill()).toBe(fill)
})

test('shapes and paints that cannot be painted do not stop the others', () => {
  const add = <Shape extends KroShape>(shape: Shape, fill?: KroFill): Shape => {
    if (fill) shape.setFill(fill)
    context.getStage().addChild(shape)
    return shape
  }
  const red = new KroSolidFill('red')
  add(new KroCircle(context, 10, 10, -5), red)
  add(new KroArc(context, 10, 10, -5, 5, 0, 90, 'PIE'), red)
  add(new KroRect(context, 80, 0, -20, 20), red).setCornerRadius(5)
  add(new KroText(context, 12.5 as unknown as string, 0, 40))

  const colors = ['no colour', 'red', 'blue']
  const gradients = [
    new KroRadialGradientFill(colors, [1, 0.5], [-1, 2], 1, 1, -5, [0, 0, 9, 9]),
    new KroLinearGradientFill(0, colors, undefined, [0, 1]),
    new KroLinearGradientFill(0, colors, undefined, undefined, [0, 0, Infinity, 9]),
  ]
  for (const gradient of gradients) add(new KroRect(context, 0, 0, 20, 20), gradient)
  add(new KroRect(context, 0, 0, 20, 0), new KroLinearGradientFill(30, ['red', 'blue']))

  const stroke = new KroSolidStroke('red', 1, 4)
  stroke.setType(KroStroke.DASHED, 'x,-3')
  add(new KroRect(context, 40, 0, 20, 20)).setStroke(stroke)
  add(new KroRect(context, 80, 0, 20, 20), new KroSolidFill('no colour', 1))
  context._render()
  expect([pixel(50, 0), pixel(70, 10), pixel(90, 10)]).toEqual([[255, 0, 0, 255], empty, black])
})

test.each(['', 'rtl'])('a text is painted inside its box (dir=%j)', dir => {
  document.documentElement.dir = dir
  document.body.append(canvas)
  const text = new KroText(context, 'مرحبا 12!', 100, 50)
  text.setFontSize(30)
  context.getStage().addChild(text)
  context._render()
  const { data } = canvas.getContext('2d')!.getImageData(0, 0, ...SIZE)
  const columns = Array.from({ length: SIZE[0] }, (_, x) => x).filter(x =>
    Array.from({ length: SIZE[1] }, (_, y) => data[(y * SIZE[0] + x) * 4 + 3]!).some(Boolean),
  )
  const { x, w } = text.getDimensions()
  expect(columns[0]).toBeGreaterThanOrEqual(x - 2)
  expect(columns.at(-1)).toBeLessThanOrEqual(x + w + 2)
  expect(columns.length).toBeGreaterThan(w / 2)
})
