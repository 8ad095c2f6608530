import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { finger } from '../../page/gestures/test-support.ts'
import { KroAgent } from '../browser/agent.ts'
import { clearPage } from '../svg/test-drawing.ts'
import { testSquares } from './test-squares.ts'
import '../../styles/krom.css'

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
const BESIDE = { x: 150, y: 150 }

const selections = (heard: any[]) => heard.map(event => event.getSelection())
const popup = () => document.querySelector<HTMLElement>('[id^=_kroCustomTooltip]')
const tip = () => document.querySelector<HTMLElement>('[id^=_kroTooltip]')!

test('taps select and deselect; beside all objects they clear, and ask before they clear several', async () => {
  const { heard } = testSquares()
  for (const place of [A, C, A, A]) await finger.tap(place)
  await expect.poll(() => selections(heard)).toEqual([['A'], ['A', 'C'], ['C'], ['C', 'A']])

  await finger.tap(BESIDE)
  await expect.poll(() => popup()?.textContent).toBe('Clear Selection')
  await finger.tap({ x: 20, y: 190 })
  await expect.poll(() => popup()!.style.visibility).toBe('hidden')
  await finger.tap(BESIDE)
  await expect.poll(() => popup()!.style.visibility).toBe('visible')
  expect(heard).toHaveLength(4)
  await finger.tap(popup()!)
  await expect.poll(() => selections(heard).slice(4)).toEqual([[]])
  expect(popup()!.style.visibility).toBe('hidden')

  await finger.tap(B)
  await finger.tap(BESIDE)
  await expect.poll(() => selections(heard).slice(5)).toEqual([['B'], []])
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
