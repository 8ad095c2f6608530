import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { finger, mouse } from '../../../page/gestures/test-support.ts'
import { KroAgent } from '../../browser/agent.ts'
import { KroContainer } from '../../display/container.ts'
import { KroRect } from '../../display/shapes.ts'
import { KroSolidFill } from '../../draw/fills.ts'
import { KroContextMenuSelectEvent } from '../../events/component-events.ts'
import type { KroTouch, KroTouchEvent } from '../../events/input-events.ts'
import { KroContextMenuHandler, KroContextMenuItem } from '../../popups/context-menu.ts'
import { KroShowPopupBehavior } from '../../popups/popup-behavior.ts'
import { clearPage } from '../../svg/test-drawing.ts'
import { KroDragSource } from '../drag-and-drop.ts'
import { KroEventManager } from './event-manager.ts'
import { selectableObject, testSquares } from './test-squares.ts'

// The touches are real, but the toolkit's timers are fake: a tap must not become a hold on a busy machine.
beforeEach(() => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  clearPage()
})

const A = { x: 50, y: 50 }
const B = { x: 150, y: 50 }
const C = { x: 250, y: 50 }
const BESIDE = { x: 150, y: 150 }

const wait = (milliseconds: number) => vi.advanceTimersByTime(milliseconds)

async function lift(): Promise<void> {
  await finger.lift()
  wait(1)
}

async function tap(place: typeof A | Element): Promise<void> {
  await finger.press(place)
  await lift()
}

const selections = (heard: any[]) => heard.map(event => event.getSelection())
const popup = () => document.querySelector<HTMLElement>('[id^=_kroCustomTooltip]')
const tip = () => document.querySelector<HTMLElement>('[id^=_kroTooltip]')

test('taps select and deselect; a tap outside all objects clears, and asks first if several are selected', async () => {
  const { heard } = testSquares()
  for (const place of [A, C, A, A]) await tap(place)
  expect(selections(heard)).toEqual([['A'], ['A', 'C'], ['C'], ['C', 'A']])

  await tap(BESIDE)
  expect([popup()!.textContent, popup()!.style.visibility]).toEqual(['Clear Selection', 'visible'])
  await tap({ x: 20, y: 190 })
  expect(popup()!.style.visibility).toBe('hidden')
  await tap(BESIDE)
  expect(heard).toHaveLength(4)
  await tap(popup()!)
  wait(1)
  expect(selections(heard).slice(4)).toEqual([[]])
  expect(popup()!.style.visibility).toBe('hidden')

  await tap(B)
  await tap(BESIDE)
  expect(selections(heard).slice(5)).toEqual([['B'], []])

  for (const place of [A, B, BESIDE]) await tap(place)
  expect(popup()!.style.visibility).toBe('visible')
  await tap({ x: 200, y: 600 })
  expect(popup()!.style.visibility).toBe('hidden')
})

test('a held finger highlights the object under it and shows its tooltip; lifting it selects the object', async () => {
  const { heard, squares } = testSquares()
  const alphas = () => squares.map(square => square.getAlpha())
  await finger.press(B)
  wait(200)
  expect([tip()!.textContent, ...alphas()]).toEqual(['Tip of B', 1, 0.5, 1])
  await finger.move(C)
  expect([tip()!.textContent, ...alphas()]).toEqual(['Tip of C', 1, 1, 0.5])
  expect(tip()!.getBoundingClientRect().bottom).toBeLessThan(C.y)
  await lift()
  expect(selections(heard)).toEqual([['C']])
  expect([tip()!.style.visibility, ...alphas()]).toEqual(['hidden', 1, 1, 1])
})

test('a finger that scrolls the page does nothing else; a slight tremble still counts as a tap', async () => {
  const { heard } = testSquares()
  document.body.style.height = '3000px'
  await finger.press(B)
  for (const y of [40, 30, 20, 10]) await finger.move({ x: B.x, y })
  wait(500)
  await lift()
  expect(window.scrollY).toBeGreaterThan(0)
  expect([tip(), heard]).toEqual([null, []])
  window.scrollTo(0, 0)
  document.body.style.height = ''

  await finger.press(B)
  await finger.move({ x: B.x + 2, y: B.y - 3 })
  await lift()
  expect(selections(heard)).toEqual([['B']])
})

test('a touch that the system cancels is not a tap', async () => {
  const { heard } = testSquares()
  await finger.press(A)
  await finger.cancel()
  wait(1)
  await tap(B)
  expect(selections(heard)).toEqual([['B']])
})

test.for([
  ['B', [['B']]],
  ['D', []],
] as const)(
  'when a new drawing replaces B with %s during a tap on it, %o is selected',
  async ([id, selected]) => {
    const { context, stage, manager, squares, heard } = testSquares()
    await finger.press(B)
    stage.removeChild(squares[1]!)
    const successor = new KroRect(context, 120, 20, 60, 60)
    successor.setFill(new KroSolidFill('gray'))
    stage.addChild(successor)
    const obj = selectableObject(id, successor)
    manager.associate(successor, obj)
    manager.getSelectionHandler()!.replaceTargets([obj])
    await lift()
    expect(selections(heard)).toEqual(selected)
  },
)

test('a hold that the system cancels ends, and selects nothing', async () => {
  const { heard, squares } = testSquares()
  await finger.press(B)
  wait(200)
  expect([tip()!.style.visibility, squares[1]!.getAlpha()]).toEqual(['visible', 0.5])
  await finger.cancel()
  await vi.waitFor(() => expect(tip()!.style.visibility).toBe('hidden'))
  expect([squares[1]!.getAlpha(), heard]).toEqual([1, []])
  await tap(C)
  expect(selections(heard)).toEqual([['C']])
})

test.each([true, false])(
  'touch and mouse input can be used alternately, on a touch device (%s) or on any other',
  async isTouch => {
    vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(isTouch)
    const { heard, stage } = testSquares()
    const onWheel = vi.fn()
    stage.addEventListener('mousewheel', onWheel)
    await mouse.click(A)
    await tap(B)
    await mouse.turnWheel(A, 120)
    await vi.waitFor(() => expect(onWheel).toHaveBeenCalled())
    await mouse.move({ x: A.x + 1, y: A.y })
    expect(tip()!.textContent).toBe('Tip of A')
    await mouse.click(C)
    await tap(A)
    expect(selections(heard)).toEqual([['A'], ['A', 'B'], ['C'], ['C', 'A']])
  },
)

test('a held finger stays active when a new drawing removes the object under it', async () => {
  const { stage, squares, heard } = testSquares()
  await finger.press(B)
  wait(200)
  stage.removeChild(squares[1]!)
  await finger.move(C)
  expect(tip()!.textContent).toBe('Tip of C')
  await lift()
  expect(selections(heard)).toEqual([['C']])
})

test('a resting finger keeps its tooltip when the data change, and shows the new value', async () => {
  const values = { B: '1' }
  const { context, stage, manager, squares, heard } = testSquares({ B: { getDatatip: () => values.B } })
  await finger.press(B)
  wait(200)
  expect(tip()!.textContent).toBe('1')
  manager.hideTooltip()
  values.B = '2'
  wait(100)
  expect([tip()!.textContent, tip()!.style.visibility]).toEqual(['2', 'visible'])

  stage.removeChild(squares[1]!)
  const successor = new KroRect(context, 120, 20, 60, 60)
  successor.setFill(new KroSolidFill('gray'))
  manager.associate(successor, selectableObject('D', successor))
  stage.addChild(successor)
  wait(100)
  expect([tip()!.textContent, successor.getAlpha()]).toEqual(['Tip of D', 0.5])
  await lift()
  wait(100)
  expect([selections(heard), tip()!.style.visibility]).toEqual([[['D']], 'hidden'])
})

test('a tap counts once, even if the end of the previous touch was never received', async () => {
  const { heard } = testSquares()
  await finger.press(A)
  wait(200)
  window.addEventListener('touchend', event => event.stopPropagation(), { capture: true, once: true })
  await lift()
  await tap(B)
  expect(selections(heard)).toEqual([['B']])
})

test('popups of the page open before the selection changes; a hover opens its own popup, and hides it', async () => {
  const popups = ['click', 'action', 'mouseHover'].map(type => new KroShowPopupBehavior(type, type))
  const { heard } = testSquares({ B: { getShowPopupBehaviors: () => popups } })
  const log = () => heard.map(event => event.getShowPopupBehavior?.().getPopupId() ?? event.getType())
  await tap(B)
  expect(log()).toEqual(['click', 'action', 'selection'])
  expect(heard[0].getParamValue('clientRowKey')).toBe('B')
  await finger.press(B)
  wait(700)
  expect(log().slice(3)).toEqual(['mouseHover'])
  expect(heard[3].getLauncherBounds()).toMatchObject({ x: B.x, y: B.y - 5, w: 1, h: 5 })
  await lift()
  expect(log().slice(4)).toEqual(['hidePopup'])
})

test('a callback that throws does not make earlier taps act again', async () => {
  const { heard } = testSquares({}, () => {
    if (heard.length === 1) throw new Error('The page has failed')
  })
  await finger.press(A)
  await finger.lift()
  expect(() => wait(1)).toThrow('The page has failed')
  await tap(B)
  wait(1000)
  expect(selections(heard)).toEqual([['A'], ['A', 'B']])
})

test('a tap that an inner component has handled is ignored by the outer one', async () => {
  const { context, stage, heard } = testSquares()
  await tap(A)
  const button = new KroRect(context, 20, 120, 60, 60)
  button.setFill(new KroSolidFill('gray'))
  stage.addChild(button)
  const inner = new KroEventManager(context)
  const handled = vi.spyOn(inner, 'HandleTouchClickInternal').mockReturnValue(true)
  inner.addListeners(button)
  // The next touch starts before the first one has been processed.
  for (let i = 0; i < 2; i++) {
    await finger.press({ x: 50, y: 150 })
    await finger.lift()
  }
  wait(1)
  expect([handled.mock.calls.length, selections(heard)]).toEqual([2, [['A']]])
})

test('a tap that closes the menu of a held object selects nothing else, even on an inner component', async () => {
  const { context, stage, manager, heard } = testSquares()
  const menu = new KroContextMenuHandler(context)
  const item = new KroContextMenuItem(new KroContextMenuSelectEvent('contextMenu'), 'Open')
  vi.spyOn(menu, 'getMenuItems').mockReturnValue([item])
  manager.setContextMenuHandler(menu)
  const within = new KroRect(context, 20, 120, 60, 60)
  within.setFill(new KroSolidFill('gray'))
  stage.addChild(within)
  new KroEventManager(context).addListeners(within)
  for (const place of [BESIDE, { x: 50, y: 150 }]) {
    await finger.press(B)
    wait(200)
    await lift()
    expect([popup()!.textContent, popup()!.style.visibility]).toEqual(['Open', 'visible'])
    await tap(place)
    expect(popup()!.style.visibility).toBe('hidden')
  }
  expect(selections(heard)).toEqual([['B']])
  await finger.press(B)
  wait(200)
  new KroDragSource(context).initiateDrag()
  expect(popup()!.style.visibility).toBe('hidden')
  await lift()
})

test('a widget keeps the finger that it has claimed, even if other components are added later', async () => {
  const { context, stage, heard } = testSquares()
  const log: string[] = []
  const knob = new KroRect(context, 20, 120, 60, 60)
  knob.setFill(new KroSolidFill('gray'))
  stage.addChild(knob)
  const widget = {
    immediateTouchAttempted(event: KroTouchEvent, touch: KroTouch) {
      context.getTouchManager().saveProcessedTouchDefault(touch.identifier, widget, knob, widget, '', widget)
      event.blockTouchHold()
      log.push('claimed')
    },
    immediateTouchMoved: () => log.push('moved'),
    immediateTouchEnded: () => log.push('ended'),
  }
  for (const type of ['touchstart', 'touchmove', 'touchend']) {
    knob.addEventListener(type, event =>
      context.getTouchManager().processAssociatedTouchDefault(event, widget),
    )
  }
  for (let i = 0; i < 2; i++) {
    const component = new KroContainer(context)
    stage.addChild(component)
    new KroEventManager(context).addListeners(component)
  }
  await finger.press({ x: 50, y: 150 })
  wait(2000)
  await finger.move({ x: 90, y: 150 })
  await lift()
  expect(log).toEqual(['claimed', 'moved', 'ended'])
  expect(heard).toEqual([])
})
