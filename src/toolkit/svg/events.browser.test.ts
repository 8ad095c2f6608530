import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { KroCircle, type KroContainer, type KroDisplayable, KroRect, KroSolidFill } from '#toolkit'
import { finger, mouse } from '../../page/gestures/test-support.ts'
import { standInFor } from '../core/test-stand-in.ts'
import { KroSvgDocumentUtils } from './document-utils.ts'
import {
  KroSvgEventFactory,
  type KroSvgKeyboardEvent,
  KroSvgMouseEvent,
  type KroSvgTouchEvent,
} from './events.ts'
import { clearPage, testDrawing } from './test-drawing.ts'

let drawing: ReturnType<typeof testDrawing>

beforeEach(() => {
  drawing = testDrawing()
})
afterEach(() => {
  window.scrollTo(0, 0)
  clearPage()
})

function addRect(parent: KroContainer = drawing.stage): KroRect {
  const rect = new KroRect(drawing.context, 10, 10, 50, 50)
  rect.setFill(new KroSolidFill('red'))
  parent.addChild(rect)
  return rect
}

test('a click on a nested shape goes through all phases with a single event object', () => {
  const outer = addRect()
  const heard: unknown[][] = []
  // The listeners are added before the child, whose group has to take them over.
  for (const [name, obj] of Object.entries<KroDisplayable>({ stage: drawing.stage, shape: outer })) {
    obj.addEventListener('click', event => heard.push([`${name} bubble`, event]))
    obj.addEventListener('click', event => heard.push([`${name} capture`, event]), true)
    obj.addEventListener('click', () => {}, true)
  }
  const inner = addRect(outer)
  inner.dispatchDisplayableEvent('click')
  expect(heard.map(([name]) => name)).toEqual([
    'stage capture',
    'shape capture',
    'shape bubble',
    'stage bubble',
  ])
  expect(new Set(heard.map(([, event]) => event)).size).toBe(1)
  expect(heard[0]![1]).toMatchObject({ type: 'click', target: inner, pageX: 10, pageY: 10, wheelDelta: 1 })

  outer.removeChild(inner)
  heard.length = 0
  outer.dispatchDisplayableEvent('click')
  expect(heard).toHaveLength(4)
})

test('a listener is only called for its event type, until it is removed', () => {
  const rect = addRect()
  const listener = vi.fn()
  rect.addEventListener('mouseover', listener)
  rect.dispatchDisplayableEvent('dblclick')
  rect.removeEventListener('mouseover', listener)
  rect.dispatchDisplayableEvent('mouseover')
  expect(listener).not.toHaveBeenCalled()
})

test('a tap is a click for objects without touch listeners', async () => {
  const rect = addRect()
  const heard: string[] = []
  const hear = ({ type }: { type: string }) => void heard.push(type)
  rect.addEventListener('click', hear)
  await finger.tap({ x: 20, y: 20 })
  await vi.waitFor(() => expect(heard).toEqual(['click']))
  rect.addEventListener('touchend', hear)
  await finger.tap({ x: 20, y: 20 })
  await mouse.click({ x: 20, y: 20 })
  await vi.waitFor(() => expect(heard).toEqual(['click', 'touchend', 'click']))
})

test('display objects are found by client position, even on a scrolled page', () => {
  document.body.style.height = '5000px'
  drawing.host.style.top = '1000px'
  window.scrollTo(0, 900)
  const rect = addRect()
  const touch = { clientX: 20, clientY: 120 }
  expect(KroSvgDocumentUtils.elementFromTouch(touch)).toBe(rect)
  expect(KroSvgDocumentUtils.elementFromPoint(200, 120)).toBeUndefined()
  expect(drawing.context.getRelativePosition(20, 1020)).toMatchObject({ x: 20, y: 20 })

  const heard = vi.fn()
  rect.addEventListener('click', heard)
  rect.dispatchDisplayableEvent('click')
  expect(heard.mock.lastCall![0]).toMatchObject({ pageX: 10, pageY: 1010 })
  document.body.style.height = ''
})

test('key events reach the objects that listen for them, with the pressed modifiers', () => {
  const rect = addRect()
  const heard: KroSvgKeyboardEvent[] = []
  rect.addEventListener('keydown', event => heard.push(event))
  const press = (type: string, code: string) => rect.dispatchDisplayableEvent(type, code)
  press('keydown', '17')
  press('keydown', '65')
  press('keyup', '17')
  press('keydown', '65')
  expect(heard.map(({ keyCode, ctrlKey }) => [keyCode, ctrlKey])).toEqual([
    [17, true],
    [65, true],
    [65, false],
  ])
  drawing.host.focus()
  drawing.host.dispatchEvent(new KeyboardEvent('keydown', { keyCode: 40, bubbles: true }))
  expect(heard.at(-1)!.keyCode).toBe(40)
})

test('a cancelled touch also ends, and one listener can block the hold for all', () => {
  const rect = addRect()
  const finger = (identifier: number) => new Touch({ identifier, target: drawing.root, clientX: 7 })
  const heard: KroSvgTouchEvent[] = []
  const send = (type: string, touches: Touch[], changedTouches: Touch[]) => {
    const init = { bubbles: true, cancelable: true, touches, changedTouches }
    drawing.root.querySelector('rect')!.dispatchEvent(new TouchEvent(type, init))
    return heard.at(-1)!
  }
  rect.addEventListener('touchstart', event => event.blockTouchHold())
  for (const type of ['touchstart', 'touchend']) {
    drawing.stage.addEventListener(type, event => heard.push(event))
  }
  const first = send('touchstart', [finger(0)], [finger(0)])
  expect([first.isInitialTouch(), first.isTouchHoldBlocked(), first.touches[0]!.clientX]).toEqual([
    true,
    true,
    7,
  ])
  expect(send('touchstart', [finger(0), finger(1)], [finger(1)]).isInitialTouch()).toBe(false)
  expect(send('touchcancel', [], [finger(0)])).toMatchObject({ type: 'touchend', target: rect })

  const postEventBubble = vi.fn()
  function TouchManager() {
    return { postEventBubble }
  }
  standInFor('KroTouchManager', TouchManager)
  rect.addEventListener('touchend', event => event.stopPropagation())
  const count = heard.length
  send('touchend', [], [finger(0)])
  expect([heard.length, postEventBubble.mock.calls.length]).toEqual([count, 1])
})

test('the wrapper of a mouse event', () => {
  const rect = addRect()
  const [from, to] = [addRect(), new KroCircle(drawing.context, 0, 0, 1)]
  drawing.stage.addChild(to)
  const related = drawing.root.querySelector('circle')
  const native = new MouseEvent('mouseover', { metaKey: true, relatedTarget: related })
  expect(new KroSvgMouseEvent(native)).toMatchObject({ ctrlKey: true, relatedTarget: to, target: undefined })
  const wheel = new WheelEvent('mousewheel')
  Object.defineProperty(wheel, 'wheelDelta', { value: -120 })
  expect(new KroSvgMouseEvent(wheel).wheelDelta).toBe(-3)

  const keyEvent = { ctrlKey: true, target: from } as unknown as KroSvgKeyboardEvent
  const click = KroSvgEventFactory.generateMouseEventFromKeyboardEvent(
    keyEvent,
    drawing.context,
    'click',
    drawing.stage,
    5,
    6,
  )
  expect(click).toMatchObject({ type: 'click', target: from, ctrlKey: true, pageX: 5, pageY: 6 })
  expect(rect).not.toBe(from)
})
