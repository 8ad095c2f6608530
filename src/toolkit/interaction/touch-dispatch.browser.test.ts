import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { finger } from '../../page/gestures/test-support.ts'
import { KroAgent } from '../browser/agent.ts'
import { clearPage } from '../svg/test-drawing.ts'
import { testSquares } from './test-squares.ts'

beforeEach(() => {
  vi.spyOn(KroAgent.getAgent(), 'isTouchDevice').mockReturnValue(true)
})
afterEach(() => {
  vi.restoreAllMocks()
  clearPage()
})

const A = { x: 50, y: 50 }
const B = { x: 150, y: 50 }
const C = { x: 250, y: 50 }

const selections = (heard: any[]) => heard.map(event => event.getSelection())
const tip = () => document.querySelector<HTMLElement>('[id^=_kroTooltip]')!

test('taps select and deselect', async () => {
  const { heard } = testSquares()
  for (const place of [A, C, A]) await finger.tap(place)
  await expect.poll(() => selections(heard)).toEqual([['A'], ['A', 'C'], ['C']])
  await finger.tap({ x: 150, y: 150 })
  await expect.poll(() => selections(heard).at(-1)).toEqual([])
})

test('a held finger lights what it lies on and shows its tip; lifted, it selects', async () => {
  const { heard, squares } = testSquares()
  await finger.press(B)
  await expect.poll(() => tip().textContent).toBe('Tip of B')
  expect(squares.map(square => square.getAlpha())).toEqual([1, 0.5, 1])
  await finger.move(C)
  await expect.poll(() => tip().textContent).toBe('Tip of C')
  expect(squares.map(square => square.getAlpha())).toEqual([1, 1, 0.5])
  expect(tip().getBoundingClientRect().bottom).toBeLessThan(C.y)
  await finger.lift()
  await expect.poll(() => selections(heard)).toEqual([['C']])
  expect(tip().style.visibility).toBe('hidden')
  expect(squares.map(square => square.getAlpha())).toEqual([1, 1, 1])
})
