import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { KroAnimator, KroRectangle } from '#toolkit'
import { testContext } from '../../display/test-back-end.ts'
import { KroPanZoomCanvas } from './pan-zoom-canvas.ts'

let canvas: KroPanZoomCanvas
let heard: string[]

beforeEach(() => {
  vi.useFakeTimers()
  canvas = new KroPanZoomCanvas(testContext().context, 400, 300)
  canvas.setMaxZoom(4)
  heard = []
  for (const type of ['kroPan', 'kroZoom']) {
    canvas.addEventListener(type, event => heard.push(event.getSubType()))
  }
})
afterEach(() => {
  vi.useRealTimers()
})

const place = () => [canvas.getZoom(), canvas.getPanX(), canvas.getPanY()]
const animate = () => new KroAnimator(canvas.getContext(), 1)

test('zooming keeps the given point in place, or else the centre', () => {
  canvas.zoomBy(2)
  expect(place()).toEqual([2, -200, -150])
  canvas.zoomTo(1, 0, 0)
  expect(place()).toEqual([1, -100, -75])
  canvas.panTo(30, 40)
  expect([place(), canvas.getViewport()]).toEqual([
    [1, 30, 40],
    expect.objectContaining({ x: -30, y: -40, w: 400, h: 300 }),
  ])
})

test.each([
  ['the greatest zoom', 8, 4, ['zooming', 'zoomed']],
  ['the smallest zoom', 0.01, 0.1, ['zooming', 'zoomed']],
  ['hardly a change', 1.000001, 1, []],
])('%s: by %d the zoom is %d', (_name, factor, zoom, events) => {
  canvas.zoomBy(factor)
  canvas.zoomBy(factor)
  expect([canvas.getZoom(), heard]).toEqual([zoom, events])
})

test('the centre of the pane stays on the ground, however far that is moved and zoomed', () => {
  canvas.setGround(new KroRectangle(0, 0, 400, 300))
  canvas.panBy(1000, -1000)
  expect(place()).toEqual([1, 200, -150])
  canvas.zoomBy(4, 400, 0)
  canvas.panTo(-9000, 9000)
  expect(place()).toEqual([4, -1400, 150])
  canvas.zoomBy(0.25, 0, 300)
  expect(place()).toEqual([1, -200, 150])
})

test('fitted content is centred, even if the user may not move it', () => {
  canvas.setPanningEnabled(false)
  canvas.setZoomingEnabled(false)
  canvas.zoomToFit(undefined, new KroRectangle(0, 0, 720, 520))
  expect(place()).toEqual([0.5, 20, 20])
  canvas.panBy(10, 10)
  canvas.zoomBy(2)
  expect(place()).toEqual([0.5, 20, 20])
  expect(heard).toEqual(['zoomToFit', 'zooming', 'zoomed', 'panning', 'panned'])

  canvas.setMinZoom(null)
  canvas.setMaxZoom(null)
  for (const bounds of [new KroRectangle(5, 5), new KroRectangle()]) canvas.zoomToFit(undefined, bounds)
  canvas.setSize(0, 0)
  canvas.zoomToFit(undefined, new KroRectangle(0, 0, 720, 520))
  expect(place()).toEqual([0.5, 20, 20])
})

test('steps with one animator build on each other, and end with it', () => {
  const animator = animate()
  canvas.zoomToFit(animator, new KroRectangle(100, 100, 720, 520))
  expect([place(), heard]).toEqual([
    [1, 0, 0],
    ['zoomToFit', 'zooming', 'panning'],
  ])
  animator.play()
  vi.advanceTimersByTime(1100)
  expect(place()).toEqual([0.5, -30, -30])
  expect(heard.slice(3)).toEqual(['zoomed', 'panned'])
})

test('a new step stops a running animation at its current position', () => {
  const animator = animate()
  canvas.panTo(100, 0, animator)
  animator.play()
  vi.advanceTimersByTime(500)
  const x = canvas.getPanX()
  expect(x).toBeGreaterThan(0)
  canvas.panBy(5, 0)
  vi.advanceTimersByTime(1000)
  expect(canvas.getPanX()).toBe(x + 5)
  expect(heard).toEqual(['panning', 'panned', 'panning', 'panned'])
})

test('a touch gesture fires one event at its start and one at its end', () => {
  canvas.handleTouchPanEnd()
  for (const dx of [1, 2, 3]) canvas.handleTouchPanMove(dx, 0)
  canvas.handleTouchPanEnd()
  canvas.handleTouchPanEnd()
  expect(heard.filter(subType => !/ann/.test(subType))).toEqual(['dragPanBegin', 'dragPanEnd'])
  canvas.handleTouchZoomMove(-1)
  canvas.handleTouchZoomMove(5)
  canvas.handleTouchZoomEnd()
  expect(heard.filter(subType => /Zoom/.test(subType))).toEqual(['dragZoomBegin', 'dragZoomEnd'])
  expect(canvas.getZoom()).toBeCloseTo(0.9 * 1.5)
})
