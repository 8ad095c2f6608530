import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { finger, mouse } from '../../../page/gestures/test-support.ts'
import { KroAgent } from '../../browser/agent.ts'
import { KroEventManager } from '../../interaction/event-manager/event-manager.ts'
import { clearPage, testDrawing } from '../../svg/test-drawing.ts'
import { KroScrollbar } from './scrollbar.ts'

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  clearPage()
})

/** Returns a bar of 200 by 15 that starts at 20, 50. Its thumb can move between 35 and 205. */
function testScrollbar(isZoomable = false) {
  const { context, stage } = testDrawing()
  const bar = new KroScrollbar(context, 20, 50, 200, 15, true, isZoomable)
  stage.addChild(bar)
  new KroEventManager(context).addListeners(stage)
  const heard: unknown[][] = []
  for (const type of [
    'scrollbarMove',
    'scrollbarMoveComplete',
    'scrollbarResize',
    'scrollbarResizeComplete',
  ]) {
    bar.addEventListener(type, event => {
      const places = [event.getStartCoord(), event.getEndCoord(), event.getMovedDelta()]
      heard.push([type, ...places.map(place => place && Math.round(place))])
    })
  }
  return { bar, heard: () => heard.splice(0) }
}

const y = 57
const LEFT_ARROW = { x: 27, y }
const RIGHT_ARROW = { x: 212, y }

test('the thumb stays within the scroll area', () => {
  const { bar, heard } = testScrollbar()
  expect([bar.getThumbStart(), bar.getThumbLength()]).toEqual([15, 170])
  bar.setThumbStartAndLength(100, 50)
  expect([bar.getThumbStart(), bar.getThumbLength()]).toEqual([100, 43])
  bar.moveTo(500)
  expect(bar.getThumbStart()).toBe(142)
  bar.moveTo(-5)
  expect(bar.getThumbStart()).toBe(15)
  bar.move(10, true, false)
  expect(heard()).toEqual([['scrollbarMove', 17, 60, 17]])
  bar.moveSliderPercent(101)
  expect(bar.getThumbStart()).toBe(32)
})

test('with a thousand entries, the thumb is still large enough for a finger, and reaches them all', async () => {
  const { bar, heard } = testScrollbar()
  bar.setThumbStartAndLength(0, 0.2)
  expect([bar.getThumbStart(), bar.getThumbLength()]).toEqual([15, 30])
  await mouse.press({ x: 40, y })
  await mouse.move({ x: 110, y })
  await mouse.lift({ x: 110, y })
  expect(heard()).toEqual([
    ['scrollbarMove', 85, 85, 85],
    ['scrollbarMoveComplete', 85, 85, 0],
  ])
  expect(bar.getThumbStart()).toBe(85)
  await mouse.press({ x: 110, y })
  await mouse.move({ x: 300, y })
  await mouse.lift({ x: 300, y })
  expect([heard()[0]!.slice(0, 3), bar.getThumbStart()]).toEqual([['scrollbarMove', 170, 170], 155])
  const place = bar._thumbStartPos
  await mouse.click(LEFT_ARROW)
  expect(place - bar._thumbStartPos).toBeCloseTo(0.17 / 5)
})

test('a held arrow keeps scrolling, pauses while the mouse is beside it, and stops wherever it is released', async () => {
  const { bar, heard } = testScrollbar()
  bar.setThumbStartAndLength(0, 59)
  await mouse.press(RIGHT_ARROW)
  expect(heard()).toEqual([['scrollbarMove', 10, 60, 10]])
  vi.advanceTimersByTime(500)
  expect(heard()).toHaveLength(2)
  await mouse.move({ x: 212, y: 150 })
  vi.advanceTimersByTime(500)
  expect(heard()).toEqual([])
  await mouse.lift({ x: 212, y: 300 })
  expect(heard()).toEqual([['scrollbarMoveComplete', 30, 80, 0]])
  vi.advanceTimersByTime(500)
  await mouse.click(LEFT_ARROW)
  expect(heard()).toEqual([
    ['scrollbarMove', 20, 70, -10],
    ['scrollbarMoveComplete', 20, 70, 0],
  ])
})

test('a click beside the thumb scrolls by a page, and a drag moves the thumb even outside the drawing', async () => {
  const { bar, heard } = testScrollbar()
  bar.setThumbStartAndLength(0, 59)
  await mouse.click({ x: 190, y })
  expect(heard()).toEqual([
    ['scrollbarMove', 50, 100, 50],
    ['scrollbarMoveComplete', 50, 100, 0],
  ])
  await mouse.press({ x: 100, y })
  await mouse.move({ x: 110, y: 400 })
  await mouse.lift({ x: 110, y: 400 })
  expect(heard()).toEqual([
    ['scrollbarMove', 60, 110, 10],
    ['scrollbarMoveComplete', 60, 110, 0],
  ])
})

test('a gripper resizes the thumb, but does not move it', async () => {
  const { bar, heard } = testScrollbar(true)
  await mouse.move({ x: 100, y })
  await mouse.press({ x: 201, y })
  await mouse.move({ x: 101, y })
  await mouse.lift({ x: 101, y })
  expect(heard().map(([type, start, end]) => [type, start, end])).toEqual([
    ['scrollbarResize', 0, 170],
    ['scrollbarResize', 0, 70],
    ['scrollbarResizeComplete', 0, 70],
  ])
  bar.moveStart(80)
  expect([bar.getThumbStart(), bar.getThumbLength()]).toEqual([55, 30])
})

test('fingers can drag the thumb, and tap to scroll by a page; a touch that the system cancels does nothing', async () => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  const { bar, heard } = testScrollbar(true)
  bar.setThumbStartAndLength(0, 100)
  await finger.press({ x: 70, y })
  vi.advanceTimersByTime(1000)
  await finger.move({ x: 90, y })
  await finger.lift()
  expect(heard()).toEqual([
    ['scrollbarMove', 20, 105, 20],
    ['scrollbarMoveComplete', 20, 105, 0],
  ])
  vi.advanceTimersByTime(1)
  await finger.press({ x: 200, y })
  await finger.cancel()
  expect(heard()).toEqual([])
  vi.advanceTimersByTime(1)
  await finger.press({ x: 200, y })
  await finger.lift()
  expect(heard()).toHaveLength(2)
})

test.each([true, false])(
  'mouse and touch input can be used alternately, on a touch device (%s) or on any other',
  async isTouch => {
    vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(isTouch)
    const { bar, heard } = testScrollbar(true)
    bar.setThumbStartAndLength(0, 59)
    for (const pointer of [mouse, finger, mouse]) {
      await pointer.press({ x: 60, y })
      await pointer.move({ x: 90, y })
      await pointer.lift({ x: 90, y })
      vi.advanceTimersByTime(1)
      expect(heard().map(([type]) => type)).toEqual(['scrollbarMove', 'scrollbarMoveComplete'])
      bar.moveTo(0)
      await pointer.press(RIGHT_ARROW)
      await pointer.lift(RIGHT_ARROW)
      vi.advanceTimersByTime(1)
      expect(heard()).toHaveLength(2)
      bar.moveTo(0)
    }
  },
)
