import { expect, test } from 'vitest'
import {
  KroCanvasContext,
  KroCanvasUtils,
  KroPathUtils,
  KroRadialGradientFill,
  KroRect,
  KroShadow,
  KroSolidStroke,
  KroStroke,
  KroText,
} from '#toolkit'
import { KroCanvasDrawUtils as draw, type KroCanvasShape } from './index.ts'

type Surface = CanvasRenderingContext2D

function newSurface(): Surface {
  return KroCanvasUtils.createCanvasDocument(20, 20).getContext('2d')!
}

/** Returns a row of pixels as text, with "#" for each pixel that is more than half opaque. */
function rowOf(surface: Surface, y: number): string {
  const { data } = surface.getImageData(0, y, 20, 1)
  return Array.from({ length: 20 }, (_, x) => (data[x * 4 + 3]! > 127 ? '#' : '.')).join('')
}

const pictureOf = (surface: Surface) => Array.from({ length: 20 }, (_, y) => rowOf(surface, y))

test.each<[string, 'fill' | 'stroke', (surface: Surface) => void, Record<number, string>]>([
  ['dashes', 'stroke', s => draw.drawDashedLine(s, 0, 5.5, 20, 5.5, '6'), { 5: '######......######..' }],
  [
    'dashes backwards',
    'stroke',
    s => draw.drawDashedLine(s, 20, 5.5, 0, 5.5, '6'),
    { 5: '..######......######' },
  ],
  [
    'an odd pattern',
    'stroke',
    s => draw.drawDashedLine(s, 0, 5.5, 20, 5.5, '5,3,2'),
    { 5: '#####...##.....###..' },
  ],
  [
    'a pattern without end',
    'stroke',
    s => draw.drawDashedLine(s, 0, 5.5, 20, 5.5, '0'),
    { 5: '####################' },
  ],
  [
    'a sharp line',
    'stroke',
    s => draw.drawLine(s, 0, 5, 9, 5),
    { 4: '.'.repeat(20), 5: '#########...........' },
  ],
  [
    'a solid line after a dashed one',
    'stroke',
    s => {
      draw.drawLine(s, 0, 5.5, 20, 5.5, '6')
      draw.drawLine(s, 0, 8, 20, 8)
    },
    { 5: '######......######..', 8: '####################' },
  ],
  [
    'a line that goes on',
    'fill',
    s => {
      draw.drawLine(s, 0, 0, 12, 6)
      draw.continueLine(s, 12, 6, 0, 12)
    },
    { 2: '#####...............' },
  ],
  [
    'a polyline',
    'stroke',
    s => draw.drawPolyline(s, [0, 5, 9, 5, 9, 20]),
    { 5: '##########..........', 9: '.........#..........' },
  ],
  [
    'a dashed polyline',
    'stroke',
    s => draw.drawPolyline(s, [0, 5.5, 8, 5.5, 20, 5.5], '6'),
    { 5: '######..######......' },
  ],
  [
    'polygons',
    'fill',
    s => {
      draw.drawPolygon(s, [0, 0, 5, 0, 5, 9, 0, 9])
      draw.drawPolygon(s, [10, 0, 15, 0, 15, 9, 10, 9])
    },
    { 5: '#####.....#####.....' },
  ],
  [
    'a circle',
    'fill',
    s => draw.drawEllipse(s, 10, 10, 5),
    { 5: '........####........', 10: '.....##########.....' },
  ],
  [
    'an ellipse',
    'fill',
    s => draw.drawEllipse(s, 10, 10, 10, 4),
    { 5: '.'.repeat(20), 10: '####################' },
  ],
  [
    'a slice',
    'fill',
    s => draw.drawArc(s, 10, 10, 8, 8, 0, 90, 'PIE'),
    { 5: '..........#######...', 12: '.'.repeat(20) },
  ],
  [
    'a segment',
    'fill',
    s => draw.drawArc(s, 10, 10, 10, 5, 0, -90, 'CHORD'),
    { 5: '.'.repeat(20), 12: '...............####.' },
  ],
  [
    'a sharp rectangle, filled already',
    'stroke',
    s => draw.drawRect(s, 2, 2, 9, 9),
    { 5: '..##########........' },
  ],
  [
    'a rounded rectangle',
    'fill',
    s => draw.drawRect(s, 0, 0, 20, 20, 0, 15),
    { 0: '.......######.......', 10: '####################' },
  ],
])('%s', (_, action, addTo, rows) => {
  const surface = newSurface()
  surface.beginPath()
  addTo(surface)
  surface[action]()
  expect(Object.fromEntries(Object.keys(rows).map(y => [y, rowOf(surface, Number(y))]))).toEqual(rows)
})

test.each([
  'm2 2 h6v6H2z m8 0q8 0 8 16c0 0-8 0-8-16',
  'M10 2a8 8 0 1 0 8 8L10 10z',
  'M2 10A1 1 0 0 1 18 10',
  'M4 4A9 5 30 1 1 12 14zM10 10a0 5 0 0 0 9 0v9',
])('the path %s looks like the same Path2D', data => {
  const [surface, expected] = [newSurface(), newSurface()]
  surface.beginPath()
  draw.drawPath(surface, KroPathUtils.createPathArray(data)!)
  surface.fill()
  expected.fill(new Path2D(data))
  const pixels = expected.getImageData(0, 0, 20, 20).data
  // The anti-aliasing of edges differs.
  const isDifferent = (value: number, i: number) => Math.abs(value - pixels[i]!) > 60
  expect(surface.getImageData(0, 0, 20, 20).data.filter(isDifferent)).toHaveLength(0)
  expect(pictureOf(surface).join('')).toContain('#')
})

test('drawText paints the same as a text object', () => {
  const canvas = KroCanvasUtils.createCanvasDocument(20, 20)
  const context = new KroCanvasContext(canvas)
  const text = new KroText(context, 'ab', 5, 2)
  text.alignBaseline()
  text.setFontSize(14)
  text.setRotatePoint(5, 2)
  text.setAngle(270)
  context.getStage().addChild(text)
  context._render()
  const surface = newSurface()
  draw.drawText(surface, 'ab', 5, 2, 90, 5, 2, 'tahoma, sans-serif', '14')
  const expected = canvas.getContext('2d')!
  expect(pictureOf(surface)).toEqual(pictureOf(expected))
  expect(pictureOf(surface).join('')).toContain('#')
})

test('the fill, stroke and shadow of an object are applied to a surface', () => {
  const rect = new KroRect(new KroCanvasContext(KroCanvasUtils.createCanvasDocument(20, 20)), 0, 0, 10, 10)
  const stroke = new KroSolidStroke('blue', 1, 2)
  stroke.setType(KroStroke.DASHED)
  rect.setStroke(stroke)
  rect.addDrawEffect(new KroShadow('black', 5, 0, 0, 0))
  const surface = newSurface()
  expect(draw.applyDrawAttrs(surface, rect.getImpl() as unknown as KroCanvasShape)).toBe(draw.STROKE)
  expect(surface).toMatchObject({ strokeStyle: '#0000ff', lineWidth: 2, shadowOffsetX: 5 })

  rect.setFill(new KroRadialGradientFill(['red', 'blue']))
  expect(draw.applyDrawAttrs(surface, rect.getImpl() as unknown as KroCanvasShape)).toBe(
    draw.FILL | draw.STROKE,
  )
  surface.fillRect(0, 0, 10, 10)
  expect(surface.getImageData(5, 5, 1, 1).data[0]).toBeGreaterThan(200)
})
