import { afterEach, beforeEach, expect, test } from 'vitest'
import {
  type ArcClosure,
  KroArc,
  KroCSSStyle,
  KroImage,
  KroLine,
  KroOval,
  KroPath,
  KroPolygon,
  KroPolyline,
  KroRect,
  KroSolidFill,
  KroSolidStroke,
} from '#toolkit'
import { clearPage, testDrawing } from './test-drawing.ts'

let drawing: ReturnType<typeof testDrawing>

beforeEach(() => {
  drawing = testDrawing()
})
afterEach(clearPage)

test.each<[number, number, ArcClosure, string]>([
  [0, 90, 'OPEN', 'M 150 100 A 50,50 0 0,0 100,50'],
  [0, 90, 'PIE', 'M 150 100 A 50,50 0 0,0 100,50 L 100,100 z'],
  [0, 90, 'CHORD', 'M 150 100 A 50,50 0 0,0 100,50 z'],
  [90, -180, 'OPEN', 'M 100 50 A 50,50 0 0,1 100,150'],
])('an arc from %d over %d degrees, %s', (start, extent, closure, d) => {
  drawing.stage.addChild(new KroArc(drawing.context, 100, 100, 50, undefined, start, extent, closure))
  expect(drawing.root.querySelector('path')!.getAttribute('d')).toBe(d)
})

test('an arc follows its angles, is never quite a full circle, and has no fill while it is open', () => {
  const arc = new KroArc(drawing.context, 100, 100, 50)
  arc.setFill(new KroSolidFill('red'))
  arc.setArc(30, 360)
  expect([arc.getAngleStart(), arc.getAngleExtent(), arc.getFill()]).toEqual([30, 359.99, undefined])
  arc.setClosure('PIE')
  arc.setFill(new KroSolidFill('red'))
  arc.setRx(20)
  drawing.stage.addChild(arc)
  const path = drawing.root.querySelector('path')!
  expect([path.getAttribute('fill'), Math.round(path.getBBox().width)]).toEqual(['red', 40])
})

test('the attributes of shapes follow their geometry', () => {
  const { context, stage } = drawing
  const oval = new KroOval(context, 1, 2, 3, 4)
  oval.setRadius(5, 6)
  const path = new KroPath(context, ['M', 0, 0, undefined, 'L', 5, 5])
  path.setCmds('')
  const rect = new KroRect(context, 0)
  rect.setCornerRadius(4)
  rect.setCornerRadius(0)
  for (const shape of [
    oval,
    path,
    rect,
    new KroPolygon(context, [0, 0, 9, 5.5]),
    new KroPolyline(context, [1, 2]),
    new KroImage(context, 'data:,'),
  ]) {
    stage.addChild(shape)
  }
  expect(drawing.markup('fill').split('><')).toEqual([
    '<ellipse cx="1" cy="2" rx="5" ry="6"',
    '/ellipse',
    'path d="M 0 0 L 5 5"',
    '/path',
    'rect x="0" rx="0"',
    '/rect',
    'polygon points="0 0 9 5.5"',
    '/polygon',
    'polyline points="1 2"',
    '/polyline',
    'image xlink:href="data:," preserveAspectRatio="none"',
    '/image>',
  ])
  expect([oval.getRadius(), path.getCmds(), path.getCommands()]).toEqual([undefined, '', undefined])
})

test('a rectangle draws the box of its style', () => {
  const rect = new KroRect(drawing.context)
  const style = new KroCSSStyle(
    'background-color: #ff0000; border: 2px solid #0000ff; border-radius: 4px / 2px',
  )
  rect.setCSSStyle(style)
  drawing.stage.addChild(rect)
  expect(drawing.markup()).toBe(
    '<rect fill="#ff0000" stroke="#0000ff" stroke-width="2px" rx="4px" ry="2px"></rect>',
  )
  rect.setFill(new KroSolidFill('green'))
  expect(drawing.markup()).toContain('fill="green"')
})

test('a hollow line is a square, and the changes made meanwhile show when the line returns', () => {
  const { context, stage, root, markup } = drawing
  const line = new KroLine(context, 0, 10, 20, 10)
  line.setStroke(new KroSolidStroke('red'))
  line.setAlpha(0.5)
  stage.addChild(line)
  line.setHollow()
  expect(markup()).toBe(
    '<rect x="0" y="0" width="20" height="20" stroke="red" fill="#ffffff" fill-opacity="0.001"' +
      ' shape-rendering="crispEdges" opacity="0.5"></rect>',
  )
  line.setStroke(new KroSolidStroke('blue'))
  expect(root.querySelector('rect')!.getAttribute('stroke')).toBe('blue')
  line.setX2(30)
  line.setHollow()
  expect(markup()).toBe(
    '<line fill="none" x1="0" y1="10" x2="30" y2="10" stroke="blue" stroke-width="1" opacity="0.5"></line>',
  )
})
