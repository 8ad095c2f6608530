import { beforeEach, expect, test, vi } from 'vitest'
import type { KroContext } from '../display/context.ts'
import { KroAnimator } from './animator.ts'
import { KroEasing } from './easing.ts'
import { timedContext } from './test-time.ts'
import { KroTimer } from './timer.ts'

let context: KroContext

beforeEach(() => {
  context = timedContext()
})

/** A value that an animator moves from 0 to 100, linearly. */
function moving(duration?: number, delay?: number) {
  const dot = { x: 0, getX: () => dot.x, setX: (x: number) => (dot.x = x) }
  const animator = new KroAnimator(context, duration, delay, KroEasing.linear)
  animator.addProp(KroAnimator.TYPE_NUMBER, dot, dot.getX, dot.setX, 100)
  return { dot, animator }
}

test('a timer stops after its repeat count, and ticks once more each time it is started again', () => {
  const tick = vi.fn()
  const timer = new KroTimer(context, 10, tick, undefined, 3)
  timer.start()
  timer.start()
  vi.advanceTimersByTime(100)
  expect([tick.mock.calls.length, timer.isRunning()]).toEqual([3, false])
  timer.start()
  vi.advanceTimersByTime(100)
  expect(tick).toHaveBeenCalledTimes(4)
  timer.reset()
  timer.start()
  vi.advanceTimersByTime(100)
  expect(tick).toHaveBeenCalledTimes(7)
})

test('a timer of one tick does not repeat when its callback throws', () => {
  const timer = new KroTimer(
    context,
    0,
    () => {
      throw new Error('broken callback')
    },
    undefined,
    1,
  )
  timer.start()
  expect(() => vi.advanceTimersByTime(0)).toThrow('broken callback')
  expect(timer.isRunning()).toBe(false)
  expect(vi.getTimerCount()).toBe(0)
})

test('a running timer adopts a new interval', () => {
  const tick = vi.fn()
  const timer = new KroTimer(context, 1000, tick)
  timer.start()
  timer.setInterval(10)
  vi.advanceTimersByTime(30)
  expect(tick).toHaveBeenCalledTimes(3)
  timer.setInterval(-5)
  expect(timer.getInterval()).toBe(0)
  timer.stop()
  expect(vi.getTimerCount()).toBe(0)
})

test('an animation ends in time although the clock is set back meanwhile', () => {
  const { dot, animator } = moving(1)
  animator.play()
  vi.advanceTimersByTime(500)
  vi.setSystemTime(Date.now() - 3_600_000)
  vi.advanceTimersByTime(550)
  expect([dot.x, vi.getTimerCount()]).toEqual([100, 0])
})

test('an animator waits for its delay, and ends at its destination', () => {
  const { dot, animator } = moving(2, 1)
  const steps = vi.fn()
  animator.setOnStep(steps)
  animator.play()
  vi.advanceTimersByTime(950)
  expect(steps).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1050)
  expect(dot.x).toBeGreaterThan(45)
  expect(dot.x).toBeLessThanOrEqual(50)
  vi.advanceTimersByTime(1050)
  expect(dot.x).toBe(100)
  expect(steps).toHaveBeenLastCalledWith(1)
  expect(vi.getTimerCount()).toBe(0)
})

test('a paused animator continues where it was', () => {
  const { dot, animator } = moving(1)
  const starts = vi.fn()
  animator.setOnStart(starts)
  animator.play()
  vi.advanceTimersByTime(400)
  const paused = dot.x
  animator.pause()
  vi.advanceTimersByTime(10_000)
  expect(dot.x).toBe(paused)
  animator.play()
  vi.advanceTimersByTime(100)
  expect(dot.x).toBeLessThanOrEqual(paused + 10)
  expect(dot.x).toBeGreaterThan(paused)
  vi.advanceTimersByTime(600)
  expect(dot.x).toBe(100)
  expect(starts).toHaveBeenCalledOnce()
})

test('a running animator reports its end within `stop`, and a paused one does not report it', () => {
  const { dot, animator } = moving(1)
  const ends = vi.fn()
  animator.setOnEnd(ends)
  animator.play()
  vi.advanceTimersByTime(500)
  const stopped = dot.x
  animator.stop(false)
  expect([dot.x, ends.mock.calls.length]).toEqual([stopped, 1])

  animator.play()
  animator.stop(true)
  expect([dot.x, ends.mock.calls.length]).toEqual([100, 2])

  animator.play()
  animator.pause()
  animator.stop(true)
  expect(ends).toHaveBeenCalledTimes(2)

  const fresh = moving(1)
  fresh.animator.stop(true)
  expect(fresh.dot.x).toBe(100)
})

test('an animator can be played again by its own end callback', () => {
  const { dot, animator } = moving(0.1)
  let rounds = 0
  animator.setOnEnd(() => {
    if (++rounds < 3) animator.play()
  })
  animator.play()
  vi.advanceTimersByTime(150)
  expect([rounds, dot.x < 100]).toEqual([1, true])
  vi.advanceTimersByTime(500)
  expect([rounds, dot.x]).toEqual([3, 100])
})

test('an animator that is played again keeps its start values, until it is reset', () => {
  const { dot, animator } = moving(0.1)
  animator.play()
  vi.advanceTimersByTime(200)
  dot.x = 60
  animator.play()
  vi.advanceTimersByTime(34)
  expect(dot.x).toBeLessThan(60)
  animator.stop()
  dot.x = 60
  animator.reset()
  animator.play()
  vi.advanceTimersByTime(34)
  expect(dot.x).toBeGreaterThan(60)
})

test('when an item ends, the items after it are still processed in that tick', () => {
  const all = [moving(0.1), moving(10), moving(10)]
  for (const { animator } of all) animator.play()
  let last: number[] = []
  all[0]!.animator.setOnEnd(() => {
    last = all.map(({ dot }) => dot.x)
    all[2]!.animator.stop()
  })
  vi.advanceTimersByTime(134)
  expect(all[1]!.dot.x).toBeGreaterThan(last[1]!)
  expect(all[2]!.dot.x).toBe(last[2])
})

test('an animator that throws an error ends, and the others continue', () => {
  const [broken, sound] = [moving(0.5), moving(0.5)]
  const end = vi.fn()
  broken.animator.setOnEnd(end)
  broken.animator.setOnStep(() => {
    throw new Error('broken step')
  })
  broken.animator.play()
  sound.animator.play()
  expect(() => vi.advanceTimersByTime(34)).toThrow('broken step')
  vi.advanceTimersByTime(600)
  expect([end.mock.calls.length, sound.dot.x, vi.getTimerCount()]).toEqual([1, 100, 0])
})

test('a property is identified by its object and getter', () => {
  const { dot, animator } = moving()
  animator.addProp(KroAnimator.TYPE_NUMBER, dot, dot.getX, dot.setX, 7)
  expect(animator.getDestVal(dot, dot.getX)).toBe(7)
  expect(animator.removeProp(dot, dot.getX)).toBe(7)
  expect(animator.getDestVal(dot, dot.getX)).toBeUndefined()
  animator.stop(true)
  expect(dot.x).toBe(0)
})

test('pausing the scheduler pauses all animations', () => {
  const { dot, animator } = moving(1)
  animator.play()
  vi.advanceTimersByTime(300)
  const paused = dot.x
  context.getScheduler().pause()
  vi.advanceTimersByTime(1000)
  expect([dot.x, animator.isRunning()]).toEqual([paused, false])
  context.getScheduler().play()
  vi.advanceTimersByTime(800)
  expect(dot.x).toBe(100)
})

test('animations end when their drawing is removed from the page, even those that restart themselves', () => {
  const root = { isConnected: true }
  context._root = root as Element
  const [once, pulse] = [moving(10), moving(0.1)]
  const end = vi.fn()
  once.animator.setOnEnd(end)
  pulse.animator.setOnEnd(pulse.animator.play, pulse.animator)
  once.animator.play()
  pulse.animator.play()
  vi.advanceTimersByTime(1000)
  root.isConnected = false
  vi.advanceTimersByTime(100)
  expect([once.dot.x, end.mock.calls.length, vi.getTimerCount()]).toEqual([100, 1, 0])
})
