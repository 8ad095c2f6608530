import { afterEach, beforeEach, expect, test } from 'vitest'
import {
  type KroBaseDrawEffect,
  KroBevel,
  KroGlow,
  KroMatrix,
  KroPolyline,
  KroRect,
  KroShadow,
  KroSolidFill,
  KroSolidStroke,
} from '#toolkit'
import { KroSvgShadowUtils } from './shadow-filter.ts'
import { clearPage, testDrawing } from './test-drawing.ts'

let drawing: ReturnType<typeof testDrawing>

beforeEach(() => {
  drawing = testDrawing()
})
afterEach(clearPage)

function addRect(): KroRect {
  const rect = new KroRect(drawing.context, 0, 0, 100, 50)
  drawing.stage.addChild(rect)
  return rect
}

/** Each primitive with its attributes, and the region of the filter. */
function filterOf(...effects: KroBaseDrawEffect[]): string[] {
  const rect = addRect()
  for (const effect of effects) rect.addDrawEffect(effect)
  const filter = drawing.defs.querySelector('filter')!
  const describe = (elem: Element, hidden: string[] = []) =>
    [...elem.attributes]
      .filter(({ name }) => !hidden.includes(name))
      .map(({ name, value }) => `${name}=${value}`)
      .join(' ')
  return [
    describe(filter, ['id', 'color-interpolation-filters']),
    ...Array.from(filter.children, elem =>
      elem.localName === 'feMerge'
        ? Array.from(elem.children, node => node.getAttribute('in')).join(' < ')
        : `${elem.localName} ${describe(elem)}`,
    ),
  ]
}

test('the default shadow', () => {
  const grey = 0.18823529411764706
  expect(filterOf(new KroShadow())).toEqual([
    'height=132%',
    `feColorMatrix in=SourceGraphic type=matrix values=0 0 0 ${grey} 0 0 0 0 ${grey} 0 0 0 0 ${grey} 0 0 0 0 0.35 0`,
    'feGaussianBlur stdDeviation=1.3333333333333333 result=blur0',
    'feOffset in=blur0 dx=2.8284271247461903 dy=2.82842712474619 result=offset1',
    'offset1 < SourceGraphic',
  ])
})

test('an outer glow, and the room that it takes', () => {
  expect(filterOf(new KroGlow(undefined, 60, 60, 2))).toEqual([
    'x=-40% y=-80% width=180% height=260%',
    'feColorMatrix in=SourceGraphic type=matrix values=0 0 0 1 0 0 0 0 1 0 0 0 0 1 0 0 0 0 1 0',
    'feGaussianBlur stdDeviation=20 20 result=blur0',
    'feColorMatrix in=blur0 result=colMat1 type=matrix values=1 0 0 0 0 0 1 0 0 0 0 0 1 0 0 0 0 0 2 0',
    'colMat1 < SourceGraphic',
  ])
})

test('the default bevel has two bands above the object', () => {
  const bevel = new KroBevel(0, 0)
  bevel._type = 'inner'
  expect(filterOf(bevel)).toEqual([
    '',
    'feGaussianBlur in=SourceAlpha stdDeviation=2 2 result=blur0',
    'feOffset in=blur0 dx=0 dy=0 result=offset1',
    'feFlood in=SourceAlpha flood-opacity=0.3333333333333333 flood-color=rgb(255,255,255) result=flood2',
    'feComposite in=flood2 in2=offset1 operator=out result=comp3',
    'feComposite in=comp3 in2=SourceGraphic operator=in result=comp4',
    'feOffset in=blur0 dx=0 dy=0 result=offset5',
    'feFlood in=SourceAlpha flood-opacity=2 flood-color=rgb(0,0,0) result=flood6',
    'feComposite in=flood6 in2=offset5 operator=out result=comp7',
    'feComposite in=comp7 in2=SourceGraphic operator=in result=comp8',
    'SourceGraphic < comp4 < comp8',
  ])
})

test('effects stack in their order, outer ones beneath the object and inner ones above', () => {
  const inner = (effect: KroGlow | KroShadow) => Object.assign(effect, { _bInner: true })
  const merged = filterOf(
    new KroShadow(),
    inner(new KroGlow()),
    new KroGlow(),
    inner(new KroShadow()),
    new KroBevel(),
  )
  expect(merged.at(-1)).toBe('offset1 < colMat8 < SourceGraphic < comp6 < comp13')
})

test('an object has one filter, which stays where its transform does not move it', () => {
  const { context, defs, markup } = drawing
  const rect = addRect()
  const [shadow, glow] = [new KroShadow(), new KroGlow()]
  rect.addDrawEffect(shadow)
  rect.setMatrix(new KroMatrix(context, 2))
  rect.addDrawEffect(glow)
  const { id } = defs.firstElementChild!
  expect([defs.children.length, markup('fill', 'x', 'y', 'width', 'height')]).toEqual([
    1,
    `<g filter="url(#${id})"><rect transform="matrix(2,0,0,1,0,0)"></rect></g>`,
  ])
  rect.destroy()
  expect([defs.innerHTML, markup()]).toEqual(['', expect.not.stringContaining('filter')])
})

test('a straight line is filtered in a region of its own', () => {
  const { context, stage, defs } = drawing
  const line = new KroPolyline(context, [10, 20, 60, 20])
  line.setStroke(new KroSolidStroke('red', 1, 2))
  stage.addChild(line)
  line.addDrawEffect(new KroShadow())
  const filter = defs.querySelector('filter')!
  const region = ['x', 'y', 'width', 'height', 'filterUnits'].map(name => filter.getAttribute(name))
  expect(region).toEqual(['4', '14', '70', '20', 'userSpaceOnUse'])
})

test('effects that came before the object was on the page get their room then', async () => {
  const rect = new KroRect(drawing.context, 0, 0, 10, 10)
  rect.addDrawEffect(new KroShadow())
  drawing.stage.addChild(rect)
  await Promise.resolve()
  expect(drawing.defs.querySelector('filter')!.getAttribute('width')).toBe('260%')
})

test('a shadow that nobody holds has a filter of its own', () => {
  const rect = addRect().getImpl() as unknown as Parameters<typeof KroSvgShadowUtils.createFilter>[1]
  const shadow = new KroShadow()
  expect(KroSvgShadowUtils.createFilter(shadow, rect)!.id).toBe(shadow._Id)
  shadow.__lock()
  expect(KroSvgShadowUtils.createFilter(shadow, rect)).toBeUndefined()
})

test.each([
  [undefined, [48, 48, 48, 0.35]],
  ['rgba(200,100,50,0.5)', [200, 100, 50, 0.5]],
])(
  'the pixels of a shadow have the colour that was asked for: %s',
  async (color, [red, green, blue, alpha]) => {
    const rect = addRect()
    rect.setFill(new KroSolidFill('red'))
    rect.addDrawEffect(new KroShadow(color, 60, 0, 0, 90))
    const svg = drawing.root.cloneNode(true) as Element
    svg.setAttribute('width', '300')
    svg.setAttribute('height', '200')
    const image = new Image()
    image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(svg))}`
    await image.decode()
    const canvas = new OffscreenCanvas(300, 200).getContext('2d')!
    canvas.fillStyle = 'white'
    canvas.fillRect(0, 0, 300, 200)
    canvas.drawImage(image, 0, 0)
    const onWhite = (channel: number) => expect.closeTo(255 - (255 - channel) * alpha!, -0.5)
    const seen = [...canvas.getImageData(50, 90, 1, 1).data.slice(0, 3)]
    expect(seen).toEqual([onWhite(red!), onWhite(green!), onWhite(blue!)])
  },
)
