import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { KroEventManager, KroObj, KroRect, KroSolidFill } from '#toolkit'
import { mouse } from '../../../page/gestures/test-support.ts'
import { clearPage, testDrawing } from '../../svg/test-drawing.ts'
import { KroPanZoomCanvasKeyboardHandler } from './keyboard-handler.ts'
import { KroAbstractPanZoomComponent } from './pan-zoom-component.ts'

afterEach(() => {
  window.scrollTo(0, 0)
  document.body.style.height = ''
  clearPage()
})

class TestComponent extends KroAbstractPanZoomComponent {
  override LoadXmlInitial(): void {}
}
KroObj.createSubclass(TestComponent, KroAbstractPanZoomComponent, 'TestComponent')

/** Returns a component of 200 by 200 pixels, beside a legend of 100, with a square in its centre. */
function show() {
  const { context, stage, host } = testDrawing()
  const component = new TestComponent()
  component.Init(context)
  component.setTranslateX(100)
  component.setBackgroundColor('none')
  stage.addChild(component)
  component.render('<md/>', 200, 200)
  const canvas = component.getPanZoomCanvas()
  canvas.setMaxZoom(4)
  const square = new KroRect(context, 50, 50, 100, 100)
  square.setFill(new KroSolidFill('#ff0000'))
  canvas.getContentPane().addChild(square)
  const clicks: unknown[] = []
  component.addEventListener('click', event => clicks.push(event.target))
  const place = () => [canvas.getZoom(), canvas.getPanX(), canvas.getPanY()]
  return { host, component, canvas, square, clicks, place }
}

const MIDDLE = { x: 200, y: 100 }
const CONTROL = { modifiers: 2 }

test('the mouse drags the content until its button is released, which does not count as a click', async () => {
  const { square, clicks, place } = show()
  await mouse.press(MIDDLE)
  await mouse.move({ x: 210, y: 120 })
  await mouse.lift({ x: 210, y: 120 })
  expect([place(), clicks]).toEqual([[1, 10, 20], []])

  await mouse.press({ x: 210, y: 120 })
  await mouse.move({ x: 350, y: 300 })
  await mouse.lift({ x: 350, y: 300 })
  await mouse.move(MIDDLE)
  expect(place()).toEqual([1, 150, 200])

  await mouse.press({ x: 290, y: 190 })
  await mouse.move({ x: 140, y: -10 })
  await mouse.lift({ x: 140, y: -10 })
  await mouse.press(MIDDLE)
  await mouse.move({ x: 202, y: 101 })
  await mouse.lift({ x: 202, y: 101 })
  expect([place(), clicks]).toEqual([[1, 0, 0], [square]])
})

test('with the control key, a drag zooms about the point where it began', async () => {
  const { canvas, place } = show()
  await mouse.press({ x: 100, y: 100 }, CONTROL)
  await mouse.move({ x: 100, y: 90 }, CONTROL)
  await mouse.lift({ x: 100, y: 90 }, CONTROL)
  expect(place()).toEqual([1.1, 0, expect.closeTo(-10)])
  canvas.setPanningEnabled(false)
  canvas.zoomTo(1)
  canvas.getContentPane().setMatrix()
  await mouse.press({ x: 100, y: 100 }, CONTROL)
  await mouse.move({ x: 100, y: 90 }, CONTROL)
  await mouse.lift({ x: 100, y: 90 }, CONTROL)
  expect(place()).toEqual([1.1, expect.closeTo(-10), expect.closeTo(-10)])
})

test('the wheel zooms about the pointer, or scrolls the page if zooming is disabled', async () => {
  const { canvas, place } = show()
  document.body.style.height = '5000px'
  await mouse.turnWheel({ x: 200, y: 100 }, -120)
  await vi.waitFor(() => expect(place()).toEqual([1.2, expect.closeTo(-20), expect.closeTo(-20)]))
  expect(window.scrollY).toBe(0)
  canvas.setZoomingEnabled(false)
  await mouse.turnWheel({ x: 200, y: 100 }, 120)
  await vi.waitFor(() => expect(window.scrollY).toBeGreaterThan(0))
  expect(canvas.getZoom()).toBe(1.2)
})

test('keys move and zoom the content, and are not passed on to the page', async () => {
  const { host, component, canvas, place } = show()
  const manager = new KroEventManager(canvas.getContext())
  manager.addListeners(component)
  manager.setKeyboardHandler(new KroPanZoomCanvasKeyboardHandler(component, manager))
  const others = vi.fn()
  document.body.addEventListener('keydown', others)
  host.focus()
  await userEvent.keyboard('{PageUp}{PageUp}{Control>}{PageDown}{/Control}')
  expect(place()).toEqual([1, -15, 30])
  await userEvent.keyboard('=')
  expect(canvas.getZoom()).toBe(1.2)
  await userEvent.keyboard('--')
  expect(canvas.getZoom()).toBeCloseTo(1 / 1.2)
  await userEvent.keyboard('0')
  expect(place()).toEqual([1.6, expect.closeTo(-60), expect.closeTo(-60)])
  expect(others.mock.calls.map(([event]) => event.key)).toEqual(['Control'])
  await userEvent.keyboard('a')
  expect(others).toHaveBeenCalledTimes(2)
})

test('a new size keeps the canvas and its content', () => {
  const { component, canvas, square } = show()
  component.render(undefined, 100, 50)
  expect([component.getPanZoomCanvas(), square.getParent()]).toEqual([canvas, canvas.getContentPane()])
  const { _backgroundPane } = canvas
  expect([_backgroundPane.getWidth(), _backgroundPane.getHeight()]).toEqual([100, 50])
})
