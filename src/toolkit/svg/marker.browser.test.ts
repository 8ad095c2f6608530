import { afterEach, beforeEach, expect, test } from 'vitest'
import { KroDomXmlParser, KroMarker, KroMarkerUtils, KroMatrix, KroRect, type KroShape } from '#toolkit'
import type { KroSvgMarker } from './marker.ts'
import { clearPage, testDrawing } from './test-drawing.ts'

let drawing: ReturnType<typeof testDrawing>

beforeEach(() => {
  drawing = testDrawing()
})
afterEach(clearPage)

function addMarker(
  ...args: ConstructorParameters<typeof KroMarker> extends [unknown?, ...infer Rest] ? Rest : never
) {
  const marker = new KroMarker(drawing.context, ...args)
  drawing.stage.addChild(marker)
  return marker
}

function define(attributes: string, parts: string): void {
  const xml = `<markerDef ${attributes}>${parts}</markerDef>`
  KroMarkerUtils.createMarkerDef(drawing.context, new KroDomXmlParser().parse(xml)!)
}

test('the human figure is centred in the box', () => {
  const marker = addMarker(KroMarker.HUMAN, 10, 20, 40, 40)
  const { x, y, w, h } = marker.getDimensions()!
  expect([x + w / 2, y, h].map(Math.round)).toEqual([30, 20, 40])
  expect(w).toBeLessThan(20)
})

test('the human figure is also drawn if the drawing is hidden at first', () => {
  drawing.host.style.display = 'none'
  const marker = addMarker(KroMarker.HUMAN, 0, 0, 40, 40)
  drawing.host.style.display = ''
  expect(marker.getDimensions()!.h).toBeCloseTo(40, -1)
})

test.each([
  [false, 'M 0 0 L 10 10 ', 1],
  [true, 'M 0 2.5 L 10 7.5 ', 1],
])('a definition of one path is scaled to its box (aspect kept: %s)', (keepsAspect, d, strokeWidth) => {
  define('id="pin" dx="0" dy="0" dw="20" dh="10"', '<p d="M0,0L20,10" fc="red" bc="blue" lw="2"/>')
  const marker = addMarker('pin', 0, 0, 10, 10, 'm', 1, 1, keepsAspect)
  expect(drawing.markup()).toBe(
    `<path id="m" fill="red" d="${d}" stroke="blue" stroke-width="${strokeWidth}"></path>`,
  )
  expect((marker.getImpl() as KroSvgMarker).getDefaultScale()).toBe(0.5)
})

test('a definition of several paths becomes the children of the marker', () => {
  define('id="pin" dx="0" dy="0" dw="10" dh="10"', '<p d="M0,0L10,10" fc="red"/><p d="M5,5"/>')
  addMarker('pin', 0, 0, 20, 20, 'm')
  expect(drawing.markup()).toBe(
    '<g id="m" fill="none"><g id="custompin_x">' +
      '<path id="pin_0" fill="red" d="M 0 0 L 20 20 "></path><path id="pin_1" fill="none" d="M 10 10 "></path></g></g>',
  )
})

test('the image follows the state', () => {
  const marker = addMarker(['n', 's', 'h'], 0, 0, 10, 10)
  const picture = () => drawing.root.querySelector('image')!.href.baseVal
  const seen = [picture()]
  marker.setSelected(true)
  seen.push(picture())
  marker.showHoverEffect()
  seen.push(picture())
  marker.setSelected(false)
  expect([...seen, picture()]).toEqual(['n', 's', 's', 'h'])
})

test('an underlay is beneath the marker, moves with it, and can be hidden separately', () => {
  const marker = addMarker(KroMarker.SQUARE, 0, 0, 10, 10, 'm')
  marker.setUnderlay(KroMarker.CIRCLE, 'red', 0.5)
  marker.setMatrix(new KroMatrix(drawing.context, 2))
  const child = new KroRect(drawing.context) as KroShape
  marker.addChild(child)
  marker.removeChild(child)
  expect(drawing.markup('d')).toBe(
    '<g id="m_g" transform="matrix(2,0,0,1,0,0)"><path fill="red" fill-opacity="0.5"></path>' +
      '<path id="m" fill="none"></path></g>',
  )
  marker.setUnderlayVisible(false)
  const paths = [...drawing.root.querySelectorAll('path')]
  expect(paths.map(path => path.checkVisibility({ visibilityProperty: true }))).toEqual([false, true])
})
