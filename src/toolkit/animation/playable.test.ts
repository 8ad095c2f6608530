import { beforeEach, expect, test, vi } from 'vitest'
import type { KroContext } from '../display/context.ts'
import { KroCustomAnimation } from './animation.ts'
import { KroAnimator } from './animator.ts'
import { KroParallelPlayable, KroPlayable, KroSequentialPlayable } from './playable.ts'
import { timedContext } from './test-time.ts'

let context: KroContext

beforeEach(() => {
  context = timedContext()
})

function moving(duration: number) {
  const dot = { x: 0, getX: () => dot.x, setX: (x: number) => (dot.x = x) }
  const animation = new KroCustomAnimation(context, undefined, duration)
  animation.getAnimator().addProp(KroAnimator.TYPE_NUMBER, dot, dot.getX, dot.setX, 100)
  return { dot, animation }
}

test('functions are chained without losing existing ones', () => {
  const heard: string[] = []
  const say = (word: string) => heard.push(word)
  const playable = new KroPlayable(context)
  const owner = { name: 'owner' }
  function first(this: typeof owner) {
    say(this.name)
  }
  KroPlayable.appendOnEnd(playable, first, owner)
  expect(playable.getOnEnd()).toEqual([first, owner])
  KroPlayable.appendOnEnd(playable, () => say('second'))
  KroPlayable.appendOnEnd(playable, () => say('third'))
  KroPlayable.prependOnEnd(playable, () => say('before'))
  const [callback, obj] = playable.getOnEnd()
  callback!.call(obj)
  expect(heard).toEqual(['before', 'owner', 'second', 'third'])

  // Only animators report a start.
  const { animation } = moving(1)
  const start = vi.fn()
  KroPlayable.appendOnStart(animation, start)
  KroPlayable.appendOnStart(animation.getAnimator(), start)
  animation.play()
  expect(start).toHaveBeenCalledOnce()
})

test.each([KroParallelPlayable, KroSequentialPlayable])(
  'an empty composite ends after play: %o',
  Composite => {
    const end = vi.fn()
    const composite = new Composite(context)
    composite.setOnEnd(end)
    composite.play()
    expect(end).not.toHaveBeenCalled()
    vi.advanceTimersByTime(1000)
    expect(end).toHaveBeenCalledOnce()
    expect(vi.getTimerCount()).toBe(0)
  },
)

test('a parallel set ends with the last of its children, each time it is played', () => {
  const [short, long] = [moving(0.5), moving(1)]
  const list = [short.animation, long.animation]
  const set = new KroParallelPlayable(context, list)
  expect(set.getPlayables()).toBe(list)
  const end = vi.fn()
  set.play()
  set.setOnEnd(end)
  vi.advanceTimersByTime(900)
  expect([short.dot.x, end.mock.calls.length]).toEqual([100, 0])
  vi.advanceTimersByTime(200)
  expect([long.dot.x, end.mock.calls.length]).toEqual([100, 1])
  set.play()
  vi.advanceTimersByTime(1100)
  expect(end).toHaveBeenCalledTimes(2)
})

test('an entry that is no playable is skipped, but keeps a parallel set from ending', () => {
  const { dot, animation } = moving(0.5)
  const end = vi.fn()
  const set = new KroParallelPlayable(context, null, animation)
  set.setOnEnd(end)
  set.play()
  vi.advanceTimersByTime(1000)
  expect([dot.x, end.mock.calls.length]).toEqual([100, 0])
})

test('a sequence plays one animation after another, and skips a gap', () => {
  const [first, last] = [moving(0.5), moving(0.5)]
  const end = vi.fn()
  const sequence = new KroSequentialPlayable(context, first.animation, undefined, last.animation)
  sequence.setOnEnd(end)
  sequence.play()
  vi.advanceTimersByTime(400)
  expect(last.dot.x).toBe(0)
  sequence.pause()
  vi.advanceTimersByTime(1000)
  expect(first.dot.x).toBeLessThan(100)
  sequence.play()
  vi.advanceTimersByTime(400)
  expect(first.dot.x).toBe(100)
  expect(last.dot.x).toBeGreaterThan(0)
  vi.advanceTimersByTime(400)
  expect([last.dot.x, end.mock.calls.length]).toEqual([100, 1])

  Object.assign(first.dot, { x: 0 })
  Object.assign(last.dot, { x: 0 })
  sequence.play()
  vi.advanceTimersByTime(400)
  expect([first.dot.x > 0, last.dot.x]).toEqual([true, 0])
  vi.advanceTimersByTime(1000)
  expect([first.dot.x, last.dot.x, end.mock.calls.length]).toEqual([100, 100, 2])
})

test('a sequence ends as a whole when its drawing leaves the page', () => {
  const root = { isConnected: true }
  context._root = root as Element
  const children = [moving(1), moving(1), moving(1)]
  const end = vi.fn()
  const sequence = new KroSequentialPlayable(context, ...children.map(({ animation }) => animation))
  sequence.setOnEnd(end)
  sequence.play()
  vi.advanceTimersByTime(300)
  root.isConnected = false
  vi.advanceTimersByTime(100)
  expect(children.map(({ dot }) => dot.x)).toEqual([100, 100, 100])
  expect([end.mock.calls.length, vi.getTimerCount()]).toEqual([1, 0])
})

test('stopping a sequence takes every child to its end', () => {
  const children = [moving(1), moving(1), moving(1)]
  const end = vi.fn()
  const sequence = new KroSequentialPlayable(context, ...children.map(({ animation }) => animation))
  sequence.setOnEnd(end)
  sequence.play()
  vi.advanceTimersByTime(300)
  sequence.stop(true)
  expect(children.map(({ dot }) => dot.x)).toEqual([100, 100, 100])
  expect(end).toHaveBeenCalledOnce()
  vi.advanceTimersByTime(100)
  expect(vi.getTimerCount()).toBe(0)
})
