import { beforeEach, expect, test, vi } from 'vitest'
import { callBack } from '../core/callback.ts'
import type { KroContext } from '../display/context.ts'
import { type AnimatableObject, KroDataAnimationHandler } from './data-animation.ts'
import { KroPlayable } from './playable.ts'
import { timedContext } from './test-time.ts'

let context: KroContext

beforeEach(() => {
  context = timedContext()
})

test('old and new objects with the same id are paired, each only once', () => {
  const log: string[] = []
  const obj = (id: unknown, name: string): AnimatableObject & { name: string } => ({
    name,
    getId: () => id,
    animateUpdate: (_handler, old) => log.push(`${old.name}>${name}`),
    animateInsert: () => log.push(`+${name}`),
    animateDelete: () => log.push(`-${name}`),
  })
  const pair = (oldObjects: AnimatableObject[] | undefined, newObjects: (AnimatableObject | null)[]) => {
    log.length = 0
    new KroDataAnimationHandler(context).constructAnimation(oldObjects, newObjects)
    return log.join(' ')
  }
  const old = [obj('A', 'a'), obj('B', 'b'), obj('C', 'c')]
  expect(pair(old, [obj('C', 'C'), null, obj('A', 'A'), obj('D', 'D')])).toBe('a>A -b c>C +D')
  expect(pair([obj('A', 'a1'), obj('A', 'a2')], [obj('A', 'A1'), obj('A', 'A2'), obj('A', 'A3')])).toBe(
    'a1>A1 a2>A2 +A3',
  )
  expect(pair([obj(1, 'number')], [obj('1', 'text')])).toBe('-number +text')
  expect(pair(undefined, [obj('A', 'A')])).toBe('+A')
})

test('slots play one after another, and the animations in a slot at the same time', () => {
  const log: string[] = []
  const playable = (name: string) => {
    const part = new KroPlayable(context)
    part.play = () => {
      log.push(name)
      setTimeout(() => callBack(part.getOnEnd()), 100)
    }
    return part
  }
  const handler = new KroDataAnimationHandler(context)
  handler.add(undefined)
  expect(handler.getNumPlayables()).toBe(0)
  handler.add(playable('third'), 2)
  handler.add(playable('first'))
  handler.add(playable('second'))
  expect(handler.getNumPlayables()).toBe(3)
  handler.getAnimation().play()
  expect(log).toEqual(['first', 'second'])
  vi.runAllTimers()
  expect(log).toEqual(['first', 'second', 'third'])
})
