import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { finger } from '../../../page/gestures/test-support.ts'
import { KroAgent } from '../../browser/agent.ts'
import { KroRectangle } from '../../draw/values.ts'
import { clearPage } from '../../svg/test-drawing.ts'
import { testSquares } from './test-squares.ts'

beforeEach(() => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  clearPage()
})

test('a held finger moves a magnifying lens, with the tooltip beside it', async () => {
  const { manager, stage, host } = testSquares()
  host.style.top = '200px'
  vi.spyOn(manager, 'IsMagnifyLensEnabled').mockReturnValue(true)
  vi.spyOn(manager, 'GetMagnifyLensRegion').mockReturnValue(new KroRectangle(0, 0, 300, 200))
  vi.spyOn(manager, 'GetMagnifyContent').mockReturnValue(stage)
  const lens = () => document.querySelector<HTMLElement>('[id$=MagLens]')!
  const tip = () => document.querySelector<HTMLElement>('[id^=_kroCustomTooltip][id$=Tooltip]')!
  const boxes = () => [lens(), tip()].map(elem => elem.getBoundingClientRect())

  await finger.press({ x: 140, y: 240 })
  vi.advanceTimersByTime(200)
  await finger.move({ x: 165, y: 240 })
  const [left, beside] = boxes()
  expect([left!.x + left!.width / 2, left!.bottom].map(Math.round)).toEqual([165, 240])
  expect(beside!.right).toBeGreaterThan(left!.right)

  // Near the edge of the window, the tooltip moves to the other side.
  await finger.move({ x: 275, y: 240 })
  const [right, other] = boxes()
  expect(other!.left).toBeLessThan(right!.left)
  expect(tip().textContent).toBe('Tip of C')
  await finger.lift()
  vi.advanceTimersByTime(1)
  expect([lens(), tip()].map(elem => elem.style.visibility)).toEqual(['hidden', 'hidden'])
})
