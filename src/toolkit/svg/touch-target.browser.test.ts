import { afterEach, expect, test } from 'vitest'
import { type KroDisplayable, KroEventManager, KroMarker, KroRect, KroSolidFill } from '#toolkit'
import { KroSvgDocumentUtils } from './document-utils.ts'
import { clearPage, testDrawing } from './test-drawing.ts'

afterEach(clearPage)

/** Draws a country with two markers. Beside it are a thin bar, a small island, and a lake with a town. */
function drawCountry() {
  const drawing = testDrawing()
  const { context, stage } = drawing
  const manager = new KroEventManager(context)
  const names = new Map<KroDisplayable | undefined, string>()
  const add = (name: string, shape: KroRect | KroMarker) => {
    shape.setFill(new KroSolidFill('steelblue'))
    stage.addChild(shape)
    names.set(shape, name)
    if (name === 'sea') return
    manager.associate(shape, { getId: () => name, isSelectable: () => name !== 'lake' })
  }
  const marker = (x: number, y: number) => new KroMarker(context, KroMarker.CIRCLE, x - 4, y - 4, 8, 8)
  add('sea', new KroRect(context, 0, 0, 300, 200))
  add('country', new KroRect(context, 20, 20, 100, 100))
  add('neighbour', new KroRect(context, 120, 20, 10, 100))
  add('bar', new KroRect(context, 200, 20, 4, 100))
  add('lake', new KroRect(context, 210, 20, 80, 100))
  add('town', new KroRect(context, 240, 60, 10, 10))
  add('island', new KroRect(context, 250, 150, 10, 10))
  add('one', marker(50, 50))
  add('two', marker(76, 50))
  const at = (clientX: number, clientY: number) =>
    names.get(KroSvgDocumentUtils.elementFromTouch({ clientX, clientY }))
  return { ...drawing, at }
}

test.each([
  [50, 50, 'one'],
  [58, 50, 'one'],
  [62, 50, 'one'],
  [64, 50, 'two'],
  [50, 68, 'one'],
  [50, 75, 'country'],
  [118, 100, 'country'],
  [190, 60, 'bar'],
  [170, 60, 'sea'],
  [240, 140, 'island'],
  [255, 55, 'town'],
  [280, 100, 'lake'],
])('a touch at %i, %i hits the %s', (x, y, name) => {
  expect(drawCountry().at(x, y)).toBe(name)
})

test('touches hit the right object if the page has scaled and moved the drawing', () => {
  const { root, host, context } = drawCountry()
  host.style.transform = 'translate(100px, 50px) scale(0.5)'
  host.style.transformOrigin = '0 0'
  root.setAttribute('viewBox', '0 0 600 400')
  // The drawing is now shown at a quarter of its size.
  const touched = KroSvgDocumentUtils.elementFromTouch({ clientX: 100 + 76 / 4 + 3, clientY: 50 + 50 / 4 })
  expect((touched as KroMarker).getX()).toBe(72)
  const { x, y } = context.getRelativePosition(100 + 76 / 4, 50 + 50 / 4)!
  expect([x, y]).toEqual([expect.closeTo(76), expect.closeTo(50)])
})
