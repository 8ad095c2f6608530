import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  type KroBaseDrawEffect,
  KroBevel,
  KroContainer,
  type KroDisplayable,
  KroGlow,
  KroLine,
  KroMatrix,
  KroRect,
  KroShadow,
  KroSolidFill,
  KroSolidStroke,
} from '#toolkit'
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

/** Each primitive with its attributes. */
function filterOf(...effects: KroBaseDrawEffect[]): string[] {
  const rect = addRect()
  for (const effect of effects) rect.addDrawEffect(effect)
  const filter = drawing.defs.querySelector('filter')!
  return Array.from(filter.children, elem =>
    elem.localName === 'feMerge'
      ? Array.from(elem.children, node => node.getAttribute('in')).join(' < ')
      : [elem.localName, ...Array.from(elem.attributes, ({ name, value }) => `${name}=${value}`)].join(' '),
  )
}

test('the default shadow', () => {
  const grey = 0.18823529411764706
  expect(filterOf(new KroShadow())).toEqual([
    `feColorMatrix in=SourceGraphic type=matrix values=0 0 0 ${grey} 0 0 0 0 ${grey} 0 0 0 0 ${grey} 0 0 0 0 0.35 0`,
    'feGaussianBlur stdDeviation=1.3333333333333333 result=blur0',
    'feOffset in=blur0 dx=2.8284271247461903 dy=2.82842712474619 result=offset1',
    'offset1 < SourceGraphic',
  ])
})

test('an outer glow', () => {
  expect(filterOf(new KroGlow(undefined, 60, 60, 2))).toEqual([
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

test('an object has a single filter, which its transform does not affect', () => {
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

type Draw = (add: <T extends KroDisplayable>(obj: T, parent?: KroContainer) => T) => unknown

const thick = new KroSolidStroke('red', 1, 20)

test.each<[string, number, Draw]>([
  [
    'a bar that grows',
    0,
    add => {
      const bar = add(new KroRect(drawing.context, 0, 50, 60, 0))
      return () => bar.setHeight(100)
    },
  ],
  [
    'a group that is filled later',
    0,
    add => {
      const group = add(new KroContainer(drawing.context))
      return () => add(new KroRect(drawing.context, 90, 90, 60, 60), group)
    },
  ],
  [
    'a level line with a transform',
    10,
    add => {
      const line = new KroLine(drawing.context, 0, 0, 100, 0)
      line.setStroke(thick)
      line.setTranslateY(40)
      add(line)
    },
  ],
  [
    'an object scaled down',
    0,
    add => {
      const rect = new KroRect(drawing.context, 0, 0, 600, 600)
      rect.setScaleX(0.05)
      rect.setScaleY(0.05)
      add(rect)
    },
  ],
  [
    'a stroke that gets thick, within a group',
    10,
    add => {
      const group = add(new KroContainer(drawing.context))
      const rect = add(new KroRect(drawing.context, 50, 50, 60, 60), group)
      return () => rect.setStroke(thick)
    },
  ],
  [
    'a thick stroke that comes into a group without making it larger',
    10,
    add => {
      const group = add(new KroContainer(drawing.context))
      add(new KroRect(drawing.context, 50, 50, 60, 60), group)
      const rect = new KroRect(drawing.context, 50, 50, 60, 60)
      rect.setStroke(thick)
      return () => add(rect, group)
    },
  ],
  [
    'a drawing that was hidden',
    0,
    add => {
      drawing.host.style.display = 'none'
      add(new KroRect(drawing.context, 50, 50, 60, 60))
      return () => drawing.host.style.removeProperty('display')
    },
  ],
  [
    'a shape that gets a child',
    0,
    add => {
      const rect = add(new KroRect(drawing.context, 50, 50, 60, 60))
      return () => add(new KroRect(drawing.context, 0, 0, 20, 20), rect)
    },
  ],
])('the region of a filter contains the whole object: %s', async (_, strokeReach, draw) => {
  const shadow = new KroShadow('black', 12, 9, 9, 180)
  const change = draw((obj, parent = drawing.stage) => {
    parent.addChild(obj)
    if (parent === drawing.stage) obj.addDrawEffect(shadow)
    return obj
  })
  // Let the first size be reported before it changes.
  await new Promise(requestAnimationFrame)
  await new Promise(requestAnimationFrame)
  if (change instanceof Function) change()
  await vi.waitFor(() => {
    const elem = drawing.root.querySelector<SVGGraphicsElement>('[filter]')!
    const { x, y, width, height } = elem.getBBox()
    const filter = drawing.defs.querySelector('filter')!
    const [left, top, w, h] = ['x', 'y', 'width', 'height'].map(name => Number(filter.getAttribute(name)))
    const region =
      filter.getAttribute('filterUnits') === 'userSpaceOnUse'
        ? new DOMRect(left, top, w, h)
        : new DOMRect(x + left! * width, y + top! * height, w! * width, h! * height)
    // The blur extends by its size, and the shadow falls to the left.
    expect(region.left).toBeLessThanOrEqual(x - strokeReach - 9 - 12)
    expect(region.top).toBeLessThanOrEqual(y - strokeReach - 9)
    expect(region.right).toBeGreaterThanOrEqual(x + width + strokeReach)
    expect(region.bottom).toBeGreaterThanOrEqual(y + height + strokeReach + 9)
    expect(width + height).toBeGreaterThan(0)
  })
})

test('objects that are not on the page do not affect the filter regions of others', async () => {
  const lost = addRect()
  lost.addDrawEffect(new KroShadow())
  await vi.waitFor(() => expect(drawing.defs.querySelectorAll('filter[width]')).toHaveLength(1))
  drawing.stage.removeChild(lost)
  new KroRect(drawing.context, 0, 0, 9, 9).addDrawEffect(new KroShadow())
  addRect().addDrawEffect(new KroShadow())
  await vi.waitFor(() => expect(drawing.defs.querySelectorAll('filter[width]')).toHaveLength(2))
})

test.each([
  [undefined, [48, 48, 48, 0.35]],
  ['rgba(200,100,50,0.5)', [200, 100, 50, 0.5]],
])(
  'the pixels of a shadow have the colour that was specified: %s',
  async (color, [red, green, blue, alpha]) => {
    const rect = addRect()
    rect.setFill(new KroSolidFill('red'))
    rect.addDrawEffect(new KroShadow(color, 60, 0, 0, 90))
    await vi.waitFor(() => expect(drawing.defs.querySelector('filter[width]')).toBeTruthy())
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
