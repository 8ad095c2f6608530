import { afterEach, expect, test, vi } from 'vitest'
import { standInFor } from '../core/test-stand-in.ts'
import { testContext } from '../display/test-back-end.ts'
import { KroCanvasContext } from './canvas-context.ts'

afterEach(() => {
  vi.useRealTimers()
})

test('several requests cause one repaint, and so do several loading images', () => {
  vi.useFakeTimers()
  const render = vi.fn()
  const factory = testContext().context.getImplFactory()
  const newStage = factory.newStage
  factory.newStage = (...args) => Object.assign(newStage(...args), { render })
  function Factory() {
    return factory
  }
  standInFor('KroCanvasImplFactory', Factory)
  const context = new KroCanvasContext()

  context.queueRender()
  context.queueRender()
  expect(render).not.toHaveBeenCalled()
  render.mockImplementationOnce(() => context.queueRender())
  vi.advanceTimersToNextTimer()
  expect(render).toHaveBeenCalledTimes(1)
  vi.runAllTimers()
  expect(render).toHaveBeenCalledTimes(2)

  context.incAsyncLoadCount()
  context.incAsyncLoadCount()
  context.decAsyncLoadCount()
  expect(vi.getTimerCount()).toBe(0)
  context.decAsyncLoadCount()
  vi.runAllTimers()
  expect(render).toHaveBeenCalledTimes(3)
  context.decAsyncLoadCount()
  context.incAsyncLoadCount()
  context.decAsyncLoadCount()
  vi.runAllTimers()
  expect(render).toHaveBeenCalledTimes(4)
})
