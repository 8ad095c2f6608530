import { beforeEach, expect, test, vi } from 'vitest'
import { KroDomXmlParser } from '../browser/xml.ts'
import type { KroSolidFill } from '../draw/fills.ts'
import type { KroSolidStroke } from '../draw/strokes.ts'
import { KroPoint } from '../draw/values.ts'
import { KroContainer, type KroShape } from './container.ts'
import type { KroDisplayable } from './displayable.ts'
import { KroOval, KroPath, KroRect } from './shapes.ts'
import { KroShapeUtils } from './svg-shapes.ts'
import { testContext } from './test-back-end.ts'
import type { KroText } from './text.ts'

let context: ReturnType<typeof testContext>['context']
let calls: string[]

beforeEach(() => {
  ;({ context, calls } = testContext())
  vi.spyOn(console, 'log')
    .mockClear()
    .mockImplementation(() => {})
})

function convert(content: string, areaShapes?: Record<string, KroDisplayable>): KroContainer {
  const parent = new KroContainer(context, 'parent')
  const xlink = 'xmlns:xlink="http://www.w3.org/1999/xlink"'
  const root = new KroDomXmlParser().parse(`<svg ${xlink}>${content}</svg>`)!
  KroShapeUtils.convertBasemapSvg(parent, 'map.svg', root, areaShapes)
  return parent
}

/** The tree of ids. */
const tree = (obj: KroDisplayable): string =>
  `${obj.getId()}${obj._getChildren() ? `(${obj._getChildren()!.map(tree).join()})` : ''}`

test('elements become display objects with their children', () => {
  const parent = convert(`
    <g id="g"><rect id="r" x="1" y="2" width="3" height="4"/><circle id="c" cx="1" cy="2" r="3"/></g>
    <path id="p" d="M0,0"/><image id="i" xlink:href="a.png"/><text id="t">a<b/>b</text><ellipse id="e"/>`)
  expect(tree(parent)).toBe('parent(g(r,c),p,i,t)')
  expect((parent.getChildAt(3) as KroText).getTextString()).toBe('ab')
  const lines = vi.mocked(console.log).mock.calls.flat()
  expect(lines).toEqual(['b', 'ellipse'].map(name => `SVG element of type ${name} is not currently handled`))
})

test('a "use" is replaced by a new copy of the element, with the given clip path', () => {
  const areas: Record<string, KroDisplayable> = {}
  const parent = convert(
    `<use id="early" xlink:href="#KRO_a"/>
    <defs><clipPath id="clip"><rect width="5" height="5"/></clipPath><path id="KRO_a" d="M0,0"/></defs>
    <use id="u1" xlink:href="#KRO_a" clip-path="url(#clip)"/><use id="u2" xlink:href="#KRO_a"/>`,
    areas,
  )
  expect(tree(parent)).toBe('parent(u1(KRO_a),u2(KRO_a))')
  expect(calls).toContain('KRO_a.setClipPath(map.svgclip)')
  const [first, second] = parent._getChildren()!.map(use => use._getChildren()![0])
  expect(areas['KRO_a']).toBe(second)
  expect(first).not.toBe(second)
})

test('a "use" that references itself is left out', () => {
  expect(tree(convert('<g id="g"><rect id="r"/><use xlink:href="#g"/></g>'))).toBe('parent(g(r))')
  const loop = '<defs><g id="a"><use xlink:href="#b"/></g><g id="b"><use xlink:href="#a"/></g></defs>'
  expect(tree(convert(`${loop}<use id="u" xlink:href="#a"/>`))).toBe('parent(u(a(undefined(b))))')
})

test.each([
  ['translate(10)', [11, 0]],
  ['translate(10, 20)', [11, 20]],
  ['translate(10 20)scale(2)', [12, 20]],
  ['scale(2) translate(10,0)', [22, 0]],
  ['rotate(90)', [0, 1]],
  ['rotate(90 1 1)', [2, 1]],
  ['skewY(45)', [1, 1]],
  ['matrix(1 2 3 4 5 6)', [6, 8]],
  ['scale() unknown(1)', [1, 0]],
])('the transform %s moves (1, 0) as in SVG', (transform, [x, y]) => {
  const shape = convert(`<rect transform="${transform}"/>`).getChildAt(0)!
  const point = shape.getMatrix().transformPoint(new KroPoint(1, 0))
  expect([point.x, point.y]).toEqual([expect.closeTo(x!, 9), expect.closeTo(y!, 9)])
})

test('the position of a "use" is subject to its transform', () => {
  const use = convert('<rect id="r"/><use xlink:href="#r" x="5" y="6" transform="scale(2)"/>').getChildAt(1)!
  expect([use.getTranslateX(), use.getTranslateY()]).toEqual([10, 12])
})

test('an inline style paints a shape', () => {
  const [plain, styled] = convert(
    '<rect style="stroke-width:3"/><rect style="fill:#f00;stroke:blue;stroke-width:2;opacity:0.5"/>',
  )._getChildren() as KroShape[]
  expect([plain!.getFill(), plain!.getStroke()]).toEqual([undefined, undefined])
  const fill = styled!.getFill() as KroSolidFill
  const stroke = styled!.getStroke() as KroSolidStroke
  expect([fill.getColor(), fill.getAlpha()]).toEqual(['#f00', 0.5])
  expect([stroke.getColor(), stroke.getAlpha(), stroke.getWidth()]).toEqual(['blue', 0.5, 2])
})

test('an outline has the geometry of the shape and its children, but no paint', () => {
  const area = convert(
    '<path id="a" d="M0,0" style="fill:red"><path id="b" d="M1,1"/><image/></path>',
  ).getChildAt(0)
  const outline = KroShapeUtils.getShapeOutline(area)!
  expect(outline).toBeInstanceOf(KroPath)
  expect([tree(outline), outline.getFill()]).toEqual(['a(b)', undefined])
  const rect = KroShapeUtils.getShapeOutline(new KroRect(context, 1, 2, 3, 4)) as KroRect
  expect([rect.getX(), rect.getHeight()]).toEqual([1, 4])
  expect(KroShapeUtils.getShapeOutline(new KroOval(context, 1, 2, 3, 4))).toBeUndefined()
  expect(KroShapeUtils.getShapeOutline(undefined)).toBeUndefined()
})
