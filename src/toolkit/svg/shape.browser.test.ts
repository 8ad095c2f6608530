import { afterEach, beforeEach, expect, test } from 'vitest'
import {
  KroCircle,
  KroClipPath,
  KroContainer,
  type KroFill,
  KroGlow,
  KroImageFill,
  KroLinearGradientFill,
  KroLinearGradientStroke,
  KroMarker,
  KroMatrix,
  KroPatternFill,
  KroPoint,
  KroRadialGradientFill,
  KroRect,
  KroRectangle,
  KroSolidFill,
  KroSolidStroke,
  KroStroke,
} from '#toolkit'
import { KroSvgDocumentUtils } from './document-utils.ts'
import { clearPage, testDrawing } from './test-drawing.ts'

let drawing: ReturnType<typeof testDrawing>
const GEOMETRY = ['fill', 'x', 'y', 'width', 'height']

beforeEach(() => {
  drawing = testDrawing()
})
afterEach(clearPage)

function addRect(id?: string): KroRect {
  const rect = new KroRect(drawing.context, 0, 0, 100, 50, id)
  drawing.stage.addChild(rect)
  return rect
}

function clipPath(id: string): KroClipPath {
  const path = new KroClipPath(id)
  path.addRect(0, 0, 50, 50, 0)
  return path
}

test.each(['matrix first', 'clip path first'])(
  'a shape with a matrix, a clip path and a child is wrapped, and unwrapped again: %s',
  order => {
    const { context, markup } = drawing
    const shape = addRect('r1')
    expect(markup()).toBe('<rect id="r1" fill="none" x="0" y="0" width="100" height="50"></rect>')
    const steps = [
      () => shape.setMatrix(new KroMatrix(context, 1, 0, 0, 1, 10, 20)),
      () => shape.setClipPath(clipPath('cp1')),
    ]
    for (const step of order === 'matrix first' ? steps : steps.reverse()) step()
    const child = new KroRect(context, 1, 2, 3, 4, 'c')
    shape.addChild(child)
    // Attributes that are set meanwhile also apply to the child, and stay when it is removed.
    shape.setAlpha(0.5)
    shape.setCursor('help')
    expect(markup(...GEOMETRY)).toBe(
      '<g id="r1_outer" clip-path="url(#cp1)" opacity="0.5">' +
        '<g id="r1_g" transform="matrix(1,0,0,1,10,20)" cursor="help">' +
        '<rect id="r1"></rect><rect id="c"></rect></g></g>',
    )
    shape.removeChild(child)
    expect(markup(...GEOMETRY)).toBe(
      '<g id="r1_outer" clip-path="url(#cp1)" opacity="0.5">' +
        '<rect id="r1" transform="matrix(1,0,0,1,10,20)" cursor="help"></rect></g>',
    )
    shape.destroy() // releases the id of the clip path for the next drawing
  },
)

test('elements are in the order of the display objects, above the figure of their parent', () => {
  const { context, stage, markup } = drawing
  const ids = () =>
    markup(...GEOMETRY)
      .match(/(?<=id=")[a-z]\d?(?=")/g)!
      .join(' ')
  for (const parent of [new KroContainer(context, 'p'), new KroRect(context, 0, 0, 9, 9, 'p')]) {
    stage.removeChildren()
    stage.addChild(parent)
    const [a, b, c] = ['a', 'b', 'c'].map(id => new KroRect(context, 0, 0, 1, 1, id))
    parent.addChildAt(a, 0)
    parent.addChildAt(c, 1)
    parent.addChildAt(b, 1)
    expect(ids()).toBe('p a b c')
    parent.swap(a!, c!)
    expect(ids()).toBe('p c b a')
    parent.addChild(c)
    expect(ids()).toBe('p b a c')
  }
})

test('two shapes share the definition of a gradient, which is removed with its last user', () => {
  const { defs } = drawing
  const [first, second] = [addRect(), addRect()]
  const gradient = new KroLinearGradientFill(90, ['red', 'blue'])
  first.setFill(gradient)
  second.setFill(gradient)
  const { id } = defs.firstElementChild!
  expect(drawing.markup('x', 'y', 'width', 'height')).toBe(`<rect fill="url(#${id})"></rect>`.repeat(2))
  first.setFill(new KroSolidFill('red'))
  expect(defs.children).toHaveLength(1)
  second.destroy()
  expect(defs.children).toHaveLength(0)
  first.setFill(gradient)
  expect(defs.firstElementChild!.id).toBe(id)
})

const named = <Fill extends KroFill>(fill: Fill): Fill => {
  fill.setId('id')
  return fill
}

test.each([
  [
    new KroLinearGradientFill(0, ['red', '#80ff0000'], [1]),
    '<linearGradient id="id" x1="0" y1="0" x2="1" y2="0">' +
      '<stop offset="0%" stop-color="red" stop-opacity="1"></stop>' +
      '<stop offset="100%" stop-color="rgba(255,0,0,0.5019607843137255)"></stop></linearGradient>',
  ],
  [
    new KroLinearGradientFill(45, [], undefined, undefined, [0, 0, 0, 0]),
    '<linearGradient id="id" x1="0" y1="1" x2="1" y2="0"></linearGradient>',
  ],
  [
    new KroLinearGradientFill(0, [], undefined, undefined, [10, 20, 100, 50]),
    '<linearGradient id="id" x1="0" y1="0.5" x2="1" y2="0.5" gradientUnits="userSpaceOnUse"' +
      ' gradientTransform="translate(10 20) scale(100 50)"></linearGradient>',
  ],
  [
    new KroRadialGradientFill([], undefined, undefined, 5, 6, 7, [0, 0, 1, 1]),
    '<radialGradient id="id" gradientUnits="userSpaceOnUse" cx="5" cy="6" fx="5" fy="6" r="7"></radialGradient>',
  ],
  [
    new KroImageFill('a.png', new KroRectangle(1, 2, 3, 4)),
    '<pattern id="id" x="1" y="2" width="3" height="4" patternUnits="userSpaceOnUse">' +
      '<image width="3" height="4" xlink:href="a.png"></image></pattern>',
  ],
  [
    new KroPatternFill('lTCh', '#ff0000', 'none'),
    '<pattern id="id" x="0" y="0" width="16" height="16" patternUnits="userSpaceOnUse"' +
      ' patternTransform="matrix(1,0,0,1,0,0)"><path stroke="rgb(255,0,0)" stroke-opacity="1"' +
      ' stroke-linecap="square" fill="rgb(255,0,0)" fill-opacity="1" d="M0,16L16,0L16,16Z"></path></pattern>',
  ],
])('the definition of a fill (%#)', (fill, expected) => {
  addRect().setFill(named(fill))
  expect(drawing.defs.innerHTML).toBe(expected)
})

test('a stroke replaces all attributes of the former one', () => {
  const rect = addRect()
  const stroke = new KroSolidStroke('#80ff0000', 0.5, 3)
  stroke.setStyle(KroStroke.DASHED, undefined, 'round')
  rect.setStroke(stroke)
  expect(drawing.markup(...GEOMETRY)).toBe(
    '<rect stroke="rgba(255,0,0,0.5019607843137255)" stroke-opacity="0.5" stroke-width="3" stroke-dasharray="6"' +
      ' stroke-linejoin="round"></rect>',
  )
  const gradient = new KroLinearGradientStroke(0, ['red', 'blue'])
  gradient.setId('line')
  rect.setStroke(gradient)
  expect(drawing.markup(...GEOMETRY)).toBe('<rect stroke="url(#line)" stroke-width="1"></rect>')
  rect.setStroke(new KroSolidStroke())
  expect(drawing.markup(...GEOMETRY)).toBe('<rect stroke-width="1"></rect>')
  rect.setStroke(undefined)
  expect([drawing.markup(...GEOMETRY), drawing.defs.innerHTML]).toEqual(['<rect></rect>', ''])
})

test('a hollow shape is an outline that takes input inside, and its paints can be restored', () => {
  const rect = addRect()
  const [fill, stroke] = [new KroSolidFill('red'), new KroSolidStroke('blue')]
  rect.setFill(fill)
  rect.setStroke(stroke)
  rect.setHollow('#80ff0000')
  const { left, top } = drawing.root.getBoundingClientRect()
  expect(document.elementFromPoint(left + 50, top + 25)!.outerHTML).toBe(
    '<rect fill="#ffffff" x="0" y="0" width="100" height="50" stroke="rgb(255,0,0)" stroke-width="1"' +
      ' fill-opacity="0.001" stroke-opacity="0.5019607843137255"></rect>',
  )
  rect.setHollow()
  expect([rect.getFill(), rect.getStroke(), rect.isHollow()]).toEqual([fill, stroke, false])
})

test('a clip path is defined once, replaces another one with its id, and is removed with its last user', () => {
  const { defs } = drawing
  const [first, second] = [addRect(), addRect()]
  const shared = clipPath('cut')
  first.setClipPath(shared)
  second.setClipPath(shared)
  expect(defs.innerHTML).toBe(
    '<clipPath id="cut"><rect x="0" y="0" width="50" height="50"></rect></clipPath>',
  )
  const other = new KroClipPath('cut')
  other.addCircle(1, 2, 3)
  second.setClipPath(other)
  expect(defs.innerHTML).toBe('<clipPath id="cut"><circle cx="1" cy="2" r="3"></circle></clipPath>')
  first.destroy()
  expect(defs.children).toHaveLength(1)
  second.setClipPath(undefined)
  expect([defs.innerHTML, drawing.markup(...GEOMETRY)]).toEqual(['', '<rect></rect><rect></rect>'])
  first.setClipPath(new KroClipPath('nothing'))
  expect(defs.innerHTML).toBe('')
})

test('clip paths with the same id are kept as long as one of them is used', () => {
  const shapes = [addRect(), addRect(), addRect()]
  for (const shape of shapes) shape.setClipPath(clipPath('plot'))
  shapes[2]!.destroy()
  shapes[0]!.destroy()
  expect(drawing.defs.querySelectorAll('#plot > rect')).toHaveLength(1)
  shapes[1]!.destroy()
  expect(drawing.defs.innerHTML).toBe('')
})

test.each<[string, (shape: KroRect) => void]>([
  ['clip path', shape => shape.setClipPath(clipPath('area'))],
  ['gradient', shape => shape.setFill(sharedGradient)],
])('drawings on the same page never share the definition of a %s', (_, use) => {
  use(addRect())
  const other = testDrawing('other')
  const shape = new KroRect(other.context)
  other.stage.addChild(shape)
  use(shape)
  const [first, second] = [drawing, other].map(({ defs }) => defs.firstElementChild!.id)
  expect(second).not.toBe(first)
  expect(other.markup()).toContain(`#${second})`)
})

test('an object that moves to another drawing takes its definitions along', () => {
  const group = new KroContainer(drawing.context)
  const shape = new KroRect(drawing.context, 0, 0, 9, 9)
  group.addChild(shape)
  drawing.stage.addChild(group)
  shape.setFill(new KroLinearGradientFill(90, ['red', 'blue']))
  shape.setStroke(new KroLinearGradientStroke(0, ['red', 'blue']))
  shape.setClipPath(clipPath('moving'))
  shape.addDrawEffect(new KroGlow())
  const other = testDrawing('other')
  other.stage.addChild(group)
  expect(drawing.defs.childElementCount).toBe(0)
  const references = [...other.markup().matchAll(/url\((#[^)]+)\)/g)].map(([, id]) => id!)
  expect(references).toHaveLength(4)
  expect(references.map(id => other.defs.querySelector(id)?.nodeName).sort()).toEqual([
    'clipPath',
    'filter',
    'linearGradient',
    'linearGradient',
  ])
  group.destroy()
  expect(other.defs.childElementCount).toBe(0)
})

const sharedGradient = new KroLinearGradientFill(90, ['red', 'blue'])

test('points and boxes', () => {
  const { context, stage } = drawing
  const parent = new KroContainer(context)
  const shape = new KroCircle(context, 5, 5, 5)
  parent.addChild(shape)
  parent.setMatrix(new KroMatrix(context, 2, 0, 0, 2, 10, 0))
  shape.setMatrix(new KroMatrix(context, 1, 0, 0, 1, 0, 7))
  stage.addChild(parent)
  expect(shape.getDimensions()).toMatchObject({ x: 0, y: 0, w: 10, h: 10 })
  expect(parent.getDimensions()).toMatchObject({ x: 0, y: 7, w: 10, h: 10 })
  expect(shape.localToStage(new KroPoint(1, 1))).toMatchObject({ x: 12, y: 16 })
  expect(shape.stageToLocal(new KroPoint(12, 16))).toMatchObject({ x: 1, y: 1 })
  drawing.host.style.display = 'none'
  expect(parent.getDimensions()).toMatchObject({ x: 0, y: 7, w: 10, h: 10 })
})

test.each<[string, (obj: KroContainer, on: boolean) => void]>([
  ['hidden', (obj, on) => obj.setVisible(on)],
  ['disabled', (obj, on) => obj.setMouseEnabled(on)],
])('an object that is %s affects all of its descendants', (_, turn) => {
  const group = new KroContainer(drawing.context)
  const marker = new KroMarker(drawing.context, KroMarker.CIRCLE, 20, 20, 10, 10)
  const rect = addRect()
  rect.setFill(new KroSolidFill('red'))
  drawing.stage.addChild(group)
  group.addChild(marker)
  marker.addChild(rect)
  const isFound = () => !!KroSvgDocumentUtils.elementFromTouch({ clientX: 50, clientY: 25 })
  for (const parent of [group, marker]) {
    turn(rect, false)
    turn(parent, false)
    turn(rect, true)
    expect(isFound()).toBe(false)
    turn(parent, true)
    expect(isFound()).toBe(true)
  }
})

test('a copy shows the same without ids and input', () => {
  const { context } = drawing
  const container = new KroContainer(context, 'c')
  container.addChild(new KroRect(context, 0, 0, 1, 1, 's1'))
  const copy = container.createCopy()
  drawing.stage.addChild(copy)
  expect([copy.getNumChildren(), drawing.markup(...GEOMETRY)]).toEqual([
    0,
    '<g id="clonedContainer"><g id="c"><rect pointer-events="none"></rect></g></g>',
  ])
})
