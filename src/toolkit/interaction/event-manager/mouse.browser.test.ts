import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { mouse } from '../../../page/gestures/test-support.ts'
import { KroRectangle } from '../../draw/values.ts'
import { KroKeyboardEvent } from '../../events/input-events.ts'
import { KroContextMenuHandler } from '../../popups/context-menu.ts'
import { KroShowPopupBehavior } from '../../popups/popup-behavior.ts'
import { clearPage } from '../../svg/test-drawing.ts'
import { KroMarqueeHandler } from '../../widgets/marquee.ts'
import { KroKeyboardHandler } from '../keyboard-handler.ts'
import type { LogicalObject } from '../logical-object.ts'
import { selectableObject, testSquares } from './test-squares.ts'

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout'] })
})
afterEach(async () => {
  vi.useRealTimers()
  clearPage()
  await mouse.move({ x: 350, y: 800 })
})

const A = { x: 50, y: 50 }
const B = { x: 150, y: 50 }
const C = { x: 250, y: 50 }
const BESIDE = { x: 150, y: 150 }
const CONTROL = { modifiers: 2 }

const selections = (heard: any[]) => heard.map(event => event.getSelection())
const tip = () => document.querySelector<HTMLElement>('[id^=_kroTooltip]')!

test('a click selects one object, a click with the control key adds to the selection', async () => {
  const { heard, squares } = testSquares()
  await mouse.click(A)
  await mouse.click(B, CONTROL)
  await mouse.click(C)
  await mouse.click(BESIDE)
  expect(selections(heard)).toEqual([['A'], ['A', 'B'], ['C'], []])
  await mouse.move(A)
  expect([tip().textContent, ...squares.map(square => square.getAlpha())]).toEqual(['Tip of A', 0.5, 1, 1])
  await mouse.move(BESIDE)
  expect([tip().style.visibility, ...squares.map(square => square.getAlpha())]).toEqual(['hidden', 1, 1, 1])
})

test.each([
  ['only the innermost object', A, false, [['A']]],
  ['the innermost object and then those around it', A, true, [['A'], ['around']]],
  ['the object around a shape without one', BESIDE, false, [['around']]],
])('a click reaches %s', async (_, place, isPropagated, expected) => {
  const { heard, manager, stage, background } = testSquares()
  manager.associate(stage, selectableObject('around', background))
  manager.IsPropagationEnabled = () => isPropagated
  await mouse.click(place)
  expect(selections(heard)).toEqual(expected)
})

test('the tooltip of a removed object is hidden when the pointer moves on or leaves', async () => {
  const { stage, squares } = testSquares()
  for (const [index, place] of [BESIDE, { x: 350, y: 800 }].entries()) {
    await mouse.move([A, B][index]!)
    expect(tip().style.visibility).toBe('visible')
    stage.removeChild(squares[index]!)
    await mouse.move(place)
    expect(tip().style.visibility).toBe('hidden')
  }
})

test('a double click is never reported as a click', async () => {
  const { heard, manager } = testSquares({ A: { isDoubleClickable: () => true } })
  const onDblClick = vi.spyOn(manager, 'OnDblClick')
  await mouse.click(A)
  await mouse.click(A, { clickCount: 2 })
  vi.advanceTimersByTime(1000)
  expect([heard.length, onDblClick.mock.calls.length]).toEqual([0, 1])
  await mouse.click(A)
  expect(heard).toEqual([])
  vi.advanceTimersByTime(250)
  expect(selections(heard)).toEqual([['A']])
})

test('arrow keys move the focus from object to object; the first key only shows where it is', async () => {
  const focused = new Set<string>()
  const navigables = new Map<string, LogicalObject>()
  const navigable = (id: string, x: number): LogicalObject => ({
    getNextNavigable: event => {
      const objects = [...navigables.values()] as any[]
      const current = objects.find(obj => obj.getId() === id)
      if (!(event instanceof KroKeyboardEvent)) return current
      return KroKeyboardHandler.getNextNavigable(current, event, objects)
    },
    getKeyboardBoundingBox: () => new KroRectangle(x, 20, 60, 60),
    showKeyboardFocusEffect: () => focused.add(id),
    hideKeyboardFocusEffect: () => focused.delete(id),
    isShowingKeyboardFocusEffect: () => focused.has(id),
  })
  const more = { A: navigable('A', 20), B: navigable('B', 120), C: navigable('C', 220) }
  const { manager, squares, host, heard } = testSquares(more)
  for (const square of squares) {
    const obj = manager.GetLogicalObject(square)!
    navigables.set(obj.getId!() as string, obj)
  }
  manager.setKeyboardHandler(new KroKeyboardHandler(manager))
  manager.setFocus(navigables.get('C') as any)
  host.focus()
  const seen: string[] = []
  for (let i = 0; i < 4; i++) {
    await userEvent.keyboard('{ArrowLeft}')
    seen.push([...focused].join())
  }
  expect(seen).toEqual(['C', 'B', 'A', 'A'])
  host.blur()
  expect([...focused]).toEqual([])
  host.focus()
  expect([...focused]).toEqual(['A'])

  const menus = new KroContextMenuHandler(manager.getContext())
  menus.add({ getAttribute: (name: string) => ({ t: 'contextMenu', id: 'menu' })[name] } as any)
  manager.setContextMenuHandler(menus)
  await userEvent.keyboard('{Control>}{Alt>}m{/Alt}{/Control}')
  expect(heard.map(event => event.getMenuId?.() ?? event.getSelection())).toEqual([['A'], 'menu'])
  expect(heard[1].getNativeEvent()).toMatchObject({ pageX: 80, pageY: 20 })
})

test('a click that opens a popup does not fire an action', async () => {
  const command = { isCommandComponent: () => true }
  const popups = [new KroShowPopupBehavior('popup', 'click')]
  const { heard } = testSquares({ A: command, B: { ...command, getShowPopupBehaviors: () => popups } })
  await mouse.click(A)
  await mouse.click(B)
  expect(heard.map(event => event.getType())).toEqual(['selection', 'kroAct', 'selection', 'showPopup'])
  expect([heard[1].getCommandId(), heard[1].getParamValue('clientRowKey')]).toEqual(['A', 'A'])
})

test('a marquee follows the mouse, and ends where the button is released', async () => {
  const { manager, stage, context } = testSquares()
  const marquee = new KroMarqueeHandler(context, stage, new KroRectangle(20, 10, 200, 100))
  const done = vi.spyOn(marquee, 'HandleMarqueeDone')
  manager.setMarqueeHandler(marquee)
  await mouse.press({ x: 100, y: 50 })
  await mouse.move({ x: 60, y: 90 })
  const band = stage.getChildAt(stage.getNumChildren() - 1)!
  expect(band.getDimensions()).toMatchObject({ x: 59, y: 50, w: 40, h: 40 })
  await mouse.move({ x: 350, y: 400 })
  await mouse.lift({ x: 350, y: 400 })
  expect(done).toHaveBeenCalledOnce()
  expect(marquee._coords).toMatchObject({ x: 80, y: 40, w: 120, h: 60 })
  await mouse.move({ x: 60, y: 60 })
  expect(band.getDimensions()).toMatchObject({ w: 40 })
})
