import { beforeEach, expect, test, vi } from 'vitest'
import { KroGlow } from '../draw/effects.ts'
import { KroMatrix, KroPoint, KroRectangle } from '../draw/values.ts'
import { KroContainer } from './container.ts'
import type { KroContext } from './context.ts'
import { KroRect } from './shapes.ts'
import { testContext } from './test-back-end.ts'

let context: KroContext
let calls: string[]
let shape: KroRect

beforeEach(() => {
  ;({ context, calls } = testContext())
  shape = new KroRect(context, 0, 0, 10, 20, 'r')
  context.getStage().addChild(shape)
  calls.length = 0
})

const parts = (obj: KroContainer) => [
  ...[obj.getTranslateX(), obj.getTranslateY(), obj.getRotation(), obj.getScaleX(), obj.getScaleY()],
]

test('without a matrix there is no transform, and the returned identity is not kept', () => {
  shape.getMatrix().translate(5, 5)
  expect(parts(shape)).toEqual([0, 0, 0, 1, 1])
  expect(shape.getMatrix()).not.toBe(shape.getMatrix())
})

test('each part of the transform can be set separately', () => {
  shape.setTranslateX(10)
  expect(calls).toEqual(['r.setMatrix(KroMatrix)'])
  expect(shape.getMatrix().isLocked()).toBe(true)
  shape.setScaleX(2)
  shape.setScaleY(3)
  shape.setRotation(Math.PI / 2)
  shape.setTranslateY(20)
  expect(parts(shape)).toEqual([10, 20, Math.PI / 2, 2, 3])
  const corner = shape.localToStage(new KroPoint(1, 1))
  expect([corner.x, corner.y]).toEqual([expect.closeTo(7, 9), expect.closeTo(22, 9)])
})

test('a scale of 0 and mirroring can be undone', () => {
  shape.setRotation(0.5)
  shape.setScaleX(0)
  shape.setScaleY(0)
  expect(parts(shape)).toEqual([0, 0, 0.5, 0, 0])
  shape.setScaleX(-1)
  shape.setScaleY(1)
  expect(parts(shape)).toEqual([0, 0, 0.5, -1, 1])
  shape.setScaleX(1)
  shape.setRotation(0)
  expect(shape.getMatrix().isIdentity()).toBe(true)
})

test('a matrix with a horizontal scale of 0 still has its other parts', () => {
  shape.setMatrix(new KroMatrix(context, 0, 0, 0, 2, 7, 8))
  expect(parts(shape)).toEqual([7, 8, expect.closeTo(0, 9), 0, 2])
  shape.setScaleX(1)
  expect(shape.getMatrix().equals(new KroMatrix(context, 1, 0, 0, 2, 7, 8))).toBe(true)
})

test('a matrix belongs to one object until the object releases it', () => {
  const matrix = new KroMatrix(context, 2)
  const other = new KroRect(context, 0, 0, 1, 1, 'other')
  shape.setMatrix(matrix)
  other.setMatrix(matrix)
  shape.setMatrix(matrix)
  expect(calls).toEqual(['r.setMatrix(KroMatrix)'])
  shape.setMatrix(undefined)
  expect(calls[1]).toBe('r.setMatrix(undefined)')
  other.setMatrix(matrix)
  expect([shape.getScaleX(), other.getScaleX()]).toEqual([1, 2])
})

test('a box in the space of another object contains all four corners', () => {
  const target = new KroContainer(context)
  context.getStage().addChild(target)
  target.setTranslateX(5)
  expect(shape.getDimensions(shape)).toEqual(new KroRectangle(0, 0, 10, 20))
  expect(shape.getDimensions(target)).toEqual(new KroRectangle(-5, 0, 10, 20))
  shape.setRotation(Math.PI / 2)
  const { x, y, w, h } = shape.getDimensions(context.getStage())!
  expect([x, y, w, h]).toEqual([-20, 0, 20, 10].map(value => expect.closeTo(value, 9)))
})

test('listeners of a phase are called in order, each with its own `this`', () => {
  const heard: unknown[] = []
  function listener(this: unknown, event: unknown) {
    heard.push([this, event])
  }
  shape.addEventListener('click', listener, false, 'first')
  shape.addEventListener('click', listener, undefined, 'second')
  shape.addEventListener('click', listener, true, 'capture')
  const event = { type: 'click' }
  shape.FireListener(event)
  expect(heard).toEqual([
    ['first', event],
    ['second', event],
  ])
  shape.FireListener(event, true)
  expect(heard[2]).toEqual(['capture', event])
})

test('the back end is told of every added listener and of the last removed one', () => {
  const listener = vi.fn()
  shape.removeEventListener('click', listener)
  shape.addEventListener('click', listener)
  shape.addEventListener('click', listener)
  shape.removeEventListener('click', listener, true)
  shape.removeEventListener('click', listener, false, 'another object')
  shape.removeEventListener('click', listener)
  expect(calls).toEqual(['r.addListener(click,false)', 'r.addListener(click,false)'])
  shape.removeEventListener('click', listener)
  shape.removeEventListener('click', listener)
  expect(calls.slice(2)).toEqual(['r.removeListener(click,false)', 'r.removeListener(click,false)'])
})

test('listeners can be added and removed while an event is dispatched', () => {
  const late = vi.fn()
  const removed = vi.fn()
  shape.addEventListener('click', () => {
    shape.removeEventListener('click', removed)
    shape.addEventListener('click', late)
  })
  shape.addEventListener('click', removed)
  const last = vi.fn()
  shape.addEventListener('click', last)
  shape.FireListener({ type: 'click' })
  expect([removed, late, last].map(listener => listener.mock.calls.length)).toEqual([0, 0, 1])
})

test('the back end gets the whole list of effects after each change', () => {
  const [a, b, c, d] = ['a', 'b', 'c', 'd'].map(id => {
    const glow = new KroGlow()
    glow.setId(id)
    return glow
  })
  for (const effect of [a, b, c]) shape.addDrawEffect(effect!)
  shape.addDrawEffectAt(d!, -1)
  shape.removeDrawEffect(b!)
  shape.removeDrawEffectAt(9)
  shape.removeDrawEffect(b!)
  expect(calls.slice(-2)).toEqual(['r.applyDrawEffects([a,b,d,c])', 'r.applyDrawEffects([a,d,c])'])
  expect([b!.isLocked(), d!.isLocked(), shape.getDrawEffectIndex(d!)]).toEqual([false, true, 1])

  const other = new KroRect(context)
  other.addDrawEffect(a!)
  expect(other.getNumDrawEffects()).toBe(0)
  shape.destroy()
  expect(calls).toContain('r.applyDrawEffects(undefined)')
  other.addDrawEffect(a!)
  expect(other.getDrawEffectAt(0)).toBe(a)
})
